#include "game/auction/hud/screens/LotFinishedUI.h"

#include "engine/ui/ParticleBurst.h"
#include "framework/services/localization/Localize.h"
#include "game/auction/match/screens/HudLayout.h"
#include "game/auction/match/screens/Match.h"
#include "game/auction/match/screens/PlayerAvatar.h"
#include "game/core/screens/PlayerName.h"

namespace Gavelon {
namespace {

constexpr Vector2 CardSize{1000, 252};
constexpr float FaceSize = 204;
constexpr float TextColumn = 268;
constexpr double Arrival = 0.35, Suspense = 0.4, Reveal = 0.35, Departure = 0.3;
constexpr double Stay = Match::LotFinishedDelay - Arrival - Suspense - Reveal - Departure;

// The profit follows the price after a moment. The card has left when the scene is unloaded.
const AnimatorController CardMotion{.States = {
                                        {.Name = "Hidden", .Moves = {FadeTo(0), FadeTo(0).Of("ProfitAmount")}},
                                        {.Name = "Show",
                                         .Length = Arrival,
                                         .Next = "Suspense",
                                         .Moves = {FadeFrom(1), SlideXFrom(1100, 0, Ease::OutBack)}},
                                        {.Name = "Suspense", .Length = Suspense, .Next = "Reveal"},
                                        {.Name = "Reveal",
                                         .Length = Reveal,
                                         .Next = "Stay",
                                         .Moves = {FadeFrom(1).Of("ProfitAmount"), ScaleFrom(2).Of("ProfitAmount")}},
                                        {.Name = "Stay", .Length = Stay, .Next = "Exit"},
                                        {.Name = "Exit", .Length = Departure, .Moves = {SlideXTo(-1100, Ease::InBack)}},
                                    }};

Image& AddWinnerFace(Box& card) {
  Box& frame = AddWidget<Box>(card, "Face").Sized(FaceSize, FaceSize).At(Anchor::Left, {Theme::Gap, 0});
  frame.Style = Theme::Surface(Theme::Amber, Theme::CardRadius, 5);
  AddImage(frame, "Rays", "Hud/rays").Filling(6);
  Image& avatar = AddImage(frame, "Avatar", "person").Filling(6);
  AddImage(frame, "Crown", "crown").Sized(104, 104).At(Anchor::UpperLeft, {-52, 18}).GetObject().Rotation = 22;
  return avatar;
}

Label& AddWinnerName(Box& card) {
  Label& name = AddTitle(card, "Winner", "").Sized(700, 76).At(Anchor::UpperLeft, {TextColumn, -14});
  name.Style.size = Theme::Heading;
  name.Style.horizontal = Align::Start;
  FitPlayerName(name);
  return name;
}

Label& AddAmount(Box& card, const std::string& name, std::string_view captionKey, float x) {
  Box& well = AddWidget<Box>(card, name).Sized(344, 136).At(Anchor::LowerLeft, {x, 24});
  well.Style = Theme::Inset(Theme::Kraft, Theme::CardRadius);
  AddText(well, "Caption", Localized(captionKey), Theme::Small, Theme::Faded).Style.weight = FontWeight::Bold;
  IconLabel& amount = AddIconLabel(well, name + "Amount", "coin", "", Theme::Title).Sized(0, 76);
  amount.GetObject().Position.y = -18;
  return *amount.Text;
}

}  // namespace

void LotFinishedUI::Init(const PlayerData& playerData, int profitValue, int bidValue, const std::string& avatarId) {
  playerName->SetText(playerData.PlayerName);
  lastBid->SetText(std::to_string(bidValue));
  profit->SetText(std::to_string(profitValue));
  profit->Style.color = profitValue < 0 ? Theme::Bad : Theme::Good;
  ShowPlayerAvatar(avatarImage, avatarId, AvatarImageSize::ZOOM);
  animator->SetTrigger("Show");
  if (profitValue < 0 || !Match::GetInstance()->IsLocalPlayer(playerData)) return;
  ParticleBurst& confetti = PlayBurst(*this, "Particles/confetti", Bursts::Confetti);
  confetti.At(Anchor::Bottom, {0, HudLayout::BottomHeight - CardSize.y / 2}).GetObject().SetSiblingIndex(0);
}

void BuildLotFinishedUI(Object& root) {
  auto& sale = root.Add<LotFinishedUI>();
  Box& card =
      AddWidget<Box>(root, "Sale").Sized(CardSize.x, CardSize.y).At(Anchor::Bottom, {0, HudLayout::UpperRow - 16});
  card.Style = Theme::Surface(Theme::Cardboard, Theme::PanelRadius, 6, 20);
  card.Style.depth = Theme::PanelDepth;
  sale.avatarImage = AddWinnerFace(card);
  sale.playerName = AddWinnerName(card);
  sale.lastBid = AddAmount(card, "Paid", "LotFinishedPaid", TextColumn - Theme::Tight);
  sale.profit = AddAmount(card, "Profit", "ResultsProfit", TextColumn + 356);
  sale.animator = card.GetObject().Add<Animator>(CardMotion);
}

}  // namespace Gavelon
