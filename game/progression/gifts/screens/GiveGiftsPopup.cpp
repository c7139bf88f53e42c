#include "game/progression/gifts/screens/GiveGiftsPopup.h"

#include <ranges>

#include "framework/core/logging/KvDebug.h"
#include "framework/services/localization/Localize.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/popups/screens/BasicPopup.h"
#include "game/lobby/screens/LobbyController.h"
#include "game/progression/gifts/GiftsModel.h"
#include "game/progression/milestones/screens/LevelWidgets.h"
#include "game/progression/rewards/RewardLook.h"

namespace Gavelon {

static constexpr char FirstPower[] = "firstPower";
static constexpr int ShownRewards = 2;

Task<> TriggerGiveGifts(Ref<LobbyController> lobby) {
  auto& model = GameServices::GetService<GiftsModel>();
  for (const GiftsResponse& gift : co_await model.GetGifts()) {
    if (gift.notified) continue;
    model.MarkGiftAsNotified(gift.id);
    const GiftConfig* config = GameServices::GetService<GiftRepository>().GetConfig(gift.id);
    if (!config || gift.id != FirstPower) continue;
    lobby->DisableLobbyLoading();
    co_await ShowPopup(SceneNameConstants::PopupGiveGifts, OnGiveGiftsOpenedSignal{*config});
  }
}

static void AddGift(Stack& row, const RewardConfig& reward) {
  const RewardLook look = LookOf(reward);
  if (!look.IsShown()) KvDebug::LogError(Format("Failed to load {0} icon", reward.rewardId));
  Widget& gift = AddWidget<Widget>(row, reward.rewardId).Sized(300, 330);
  AddTurningRays(gift, 380);
  if (look.IsShown()) AddImage(gift, "Icon", look.Picture).At(Anchor::Top).Sized(230, 230);
  AddOutlinedText(gift, "Amount", std::to_string(reward.amount), Theme::Title).Across(Anchor::Bottom, 90);
}

// Without a record it closes at once.
void BuildGiveGiftsPopup(Object& root) {
  auto& popup = root.Add<BasicPopup>();
  const auto opened = GameServices::GetService<SignalBoard>().Consume<OnGiveGiftsOpenedSignal>();
  if (!opened) return popup.Close();
  Stack& panel = AddPopup(root, Localized("GiftTitle"));
  AddParagraph(panel, "Message", Localized("GiftMessage"));
  Stack& row = AddRow(panel, "Rewards", 330);
  for (const RewardConfig& reward : opened->giftConfig.giftRewards | std::views::take(ShownRewards))
    AddGift(row, reward);
  popup.okButton = AddButton(panel, "Collect", Localized("ButtonClaim"));
}

}  // namespace Gavelon
