#include "game/store/screens/StoreDetailUI.h"

#include "engine/ui/Widgets.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/signals/GameServices.h"
#include "framework/services/localization/Localize.h"
#include "game/core/constants/ContentConstants.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/popups/screens/BasicPopup.h"
#include "game/progression/gacha/GachaSignals.h"
#include "game/progression/rewards/RewardLook.h"
#include "game/store/RewardOdds.h"
#include "game/store/StoreSignals.h"

namespace Gavelon {

using namespace Theme;

static void AddLine(ScrollView& list, const RewardOdds& odds) {
  const RewardLook look = LookOf(odds.Reward);
  Box& line = AddWidget<Box>(list, odds.Reward.rewardId).Across(Anchor::Top, 116);
  line.Style = Inset(Kraft, CardRadius, 3);
  AddImage(line, "Picture").At(Anchor::Left, {Gap, 0}).Sized(96, 96).Load(look.Picture);
  Label& amount = AddText(line, "Amount", std::to_string(odds.Reward.amount), Heading).At(Anchor::Left, {148, 0});
  amount.Sized(180, 90).Style.weight = FontWeight::Bold;
  amount.Style.horizontal = Align::Start;
  if (!look.NameKey.empty()) {
    Label& name = AddText(line, "Name", Localized(look.NameKey), Small, Faded).At(Anchor::Left, {250, 0});
    name.Sized(320, 100).Style.horizontal = Align::Start;
  }
  Label& percent = AddText(line, "Percent", Format("{0:F1}%", odds.Percent), Heading).At(Anchor::Right, {-Gap, 0});
  percent.Sized(210, 90).Style.horizontal = Align::End;
}

Task<> ShowOfferDetails(StoreItemConfig offer) {
  KvApp::Audio().PlaySound("sfx_button_select");
  const RewardConfig& first = offer.Rewards.front();
  if (first.rewardType != RewardTypes::GACHA) {
    co_await ShowPopup(SceneNameConstants::PopupStoreRewardDetails, StoreItemDetailSignal{offer});
  } else if (const auto* chest = GameServices::GetService<GachaRepository>().GetConfig(first.rewardId)) {
    co_await ShowPopup(SceneNameConstants::PopupGachaInfo, GachaTimerInfoSignal{.Config = *chest, .Timer = {}});
  }
}

void BuildStoreRewardDetailsPopup(Object& root) {
  const auto details = GameServices::GetService<SignalBoard>().Consume<StoreItemDetailSignal>();
  auto& popup = root.Add<BasicPopup>();
  Stack& panel = AddPopup(root, Localized("StoreOddsTitle"));
  popup.okButton = AddCloseButton(panel);
  if (!details) return;
  const StoreItemConfig& offer = details->StoreItemConfig;
  const auto& chests = GameServices::GetService<GachaRepository>();
  AddParagraph(panel, "HowToRead", Localized("StoreOddsExplained", CountRewards(offer, chests)), Faded);
  AddParagraph(panel, "UnneededTokens", Localized("GachaUnneededTokens"), Faded).Style.size = Small;
  ScrollView& list = AddScrollView(panel, "Odds").Across(Anchor::Top, 1000);
  list.Spacing = list.Padding = Tight;
  const auto odds = OddsOf(offer, chests, GameServices::GetService<GachaQualityRepository>());
  if (odds.empty()) KvDebug::LogError("[StoreDetailUI] This item store does not have any gacha chest.");
  for (const RewardOdds& each : odds) AddLine(list, each);
}

}  // namespace Gavelon
