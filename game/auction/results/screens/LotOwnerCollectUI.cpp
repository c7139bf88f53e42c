#include "game/auction/results/screens/LotOwnerCollectUI.h"

#include "framework/services/localization/Localize.h"
#include "game/auction/match/screens/Match.h"
#include "game/auction/match/screens/PlayerAvatar.h"
#include "game/core/screens/PlayerName.h"

namespace Gavelon {

void LotOwnerCollectUI::UpdateResults(int lotIndex) {
  const Match& match = *Match::GetInstance();
  const auto owner = match.Room().GetLotOwner(lotIndex);
  if (!owner) return;
  playerName->SetText(owner->PlayerName);
  paidValue->SetText(Format("${0}", match.Room().GetLotBidValue(lotIndex)));
  const std::string avatarId = match.GetPlayerAvatarId(*owner);
  ShowPlayerAvatar(*avatarImageFull, avatarId, AvatarImageSize::FULL);
  ShowPlayerAvatar(*avatarImageZoom, avatarId, AvatarImageSize::ZOOM);
}

LotOwnerCollectUI& AddLotOwnerPanel(WidgetParent parent, std::string name) {
  Widget& panel = AddWidget<Widget>(parent, std::move(name)).At(Anchor::LowerLeft, {16, 30}).Sized(720, 480);
  auto& owner = panel.GetObject().Add<LotOwnerCollectUI>();
  AddImage(panel, "Shadow", "Avatars/shadow").At(Anchor::LowerLeft, {20, -100}).Sized(230, 230);
  owner.avatarImageFull = AddImage(panel, "Figure").At(Anchor::LowerLeft).Sized(270, 442);

  Box& plate = AddWidget<Box>(panel, "Plate").At(Anchor::LowerRight, {0, 20}).Sized(450, 150);
  plate.Style = Theme::Surface(Theme::Cardboard, Theme::CardRadius, 5, 12);
  Box& frame = AddWidget<Box>(plate, "Frame").At(Anchor::Left, {16, 0}).Sized(118, 118);
  frame.Style = Theme::Inset(Theme::Kraft, 20);
  owner.avatarImageZoom = AddImage(frame, "Face").Filling(4);
  owner.playerName = AddText(plate, "Name", "", 36).At(Anchor::UpperRight, {-16, -14}).Sized(286, 52);
  FitPlayerName(*owner.playerName);
  owner.playerName->Style.weight = FontWeight::Bold;
  IconLabel& paid = AddIconLabel(plate, "Paid", "Logo/gavel", "", 46, Theme::Bad).At(Anchor::Bottom, {66, 14});
  owner.paidValue = paid.Text;
  return owner;
}

}  // namespace Gavelon
