#include "game/progression/gifts/screens/GiveGiftsPopup.h"

#include <ranges>

#include "framework/core/logging/KvDebug.h"
#include "framework/services/localization/Localize.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/popups/screens/BasicPopup.h"
#include "game/core/screens/TurningRays.h"
#include "game/progression/rewards/RewardLook.h"

namespace Gavelon {

static constexpr int ShownRewards = 2;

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
