#include "game/progression/milestones/screens/MilestonePanelUI.h"

#include <algorithm>
#include <fmt/format.h>

#include "framework/services/localization/Localize.h"
#include "game/core/constants/ContentConstants.h"
#include "game/core/currencies/CurrencyAmounts.h"
#include "game/core/screens/TurningRays.h"
#include "game/progression/milestones/screens/LevelWidgets.h"
#include "game/progression/rewards/RewardLook.h"

namespace Gavelon {
namespace {

constexpr float PanelHeight = 460;  // as the bends are drawn
constexpr float RoadReach = 322;    // from the middle of the screen to the outermost point of a bend
constexpr float PrizeWidth = 200, PrizeHeight = 232, CardWidthLimit = 690;

const AnimatorController StatusMotion{
    .States = {{.Name = "Open", .Moves = {FadeTo(0).Of("Light"), FadeTo(0).Of("Tick")}},
               {.Name = "Active",
                .Length = 0.8,
                .Moves = {FadeFrom(1).Of("Light"), ScaleFrom(1.1f, 1.25f, Ease::InOutSine).Of("LevelStar")},
                .Loop = MoveLoop::BackAndForth},
               {.Name = "Collected", .Moves = {FadeTo(1).Of("Tick"), FadeTo(0.55f).Of("Prizes")}}}};

struct Prop {
  const char* picture;
  float size;
};
constexpr Prop Props[] = {{"scenery/cactus", 190},     {"scenery/carton", 120}, {"Milestones/rocks", 140},
                          {"scenery/gramophone", 140}, {"scenery/cactus", 150}, {"scenery/crate", 110},
                          {"dustwick/tumbleweed", 110}};

// `side` is -1 for a left bend and 1 for a right one.
void AddScenery(Widget& panel, int rank, float side) {
  const char* bend = side < 0 ? "Milestones/bend-left" : "Milestones/bend-right";
  AddImage(panel, "Bend", bend).Filling(-1).Style.keepsAspect = false;  // overlaps its neighbours, to leave no seam
  const Prop& prop = Props[static_cast<size_t>(rank) % std::size(Props)];
  AddImage(panel, "Prop", prop.picture).At(Anchor::Center, {side * 450, 130}).Sized(prop.size, prop.size);
  AddImage(panel, "Tuft", "Milestones/tuft").At(Anchor::Center, {side * 310, -200}).Sized(56, 56);
}

Label& AddDistanceSign(Widget& panel, float side) {
  Image& sign = AddImage(panel, "Sign", "Milestones/sign").At(Anchor::Center, {side * 452, -150}).Sized(160, 160);
  Label& distance = AddText(sign, "Distance", "", Theme::Body, Theme::Cream).At(Anchor::Center, {0, 23}).Sized(120, 54);
  distance.Style.weight = FontWeight::Bold;
  return distance;
}

}  // namespace

void MilestonePanelUI::Init(const MilestoneConfig& config) {
  distanceText->SetText(fmt::format("{:03}", std::max(1, config.rank * 10)));
  for (const RewardConfig& reward : config.rewards) AddPrize(reward);
  const auto count = static_cast<float>(prizes->GetObject().Children().size());
  Object& card = *prizes->GetObject().Parent();
  card.GetWidget()->Size.x = std::min(CardWidthLimit, count * PrizeWidth + 2 * Theme::Gap);
  card.SetActive(count > 0);
}

void MilestonePanelUI::AddPrize(const RewardConfig& reward) {
  RewardLook look = LookOf(reward);
  if (reward.rewardType == RewardTypes::CITY) {
    look = {.Picture = CityBadgeOf(reward.rewardId), .NameKey = reward.rewardId};
    if (!look.IsShown()) spinLightGroup->Alpha = 0;
  } else if (!look.IsShown()) {
    return;
  }
  const bool isGems = reward.rewardId == CurrencyAmounts::HardCurrencyString;
  if (isGems) look = {.Picture = "store/textures/hcpack2", .Amount = "$" + look.Amount};  // on this screen only

  Widget& prize = AddWidget<Widget>(*prizes, reward.rewardId).Across(Anchor::Top, PrizeHeight);
  AddImage(prize, "Picture", look.Picture).Across(Anchor::Top, 156, 4);
  Label& text = look.Amount.empty() ? AddText(prize, "Text", Localized(look.NameKey), Theme::Small)
                                    : AddText(prize, "Text", look.Amount);
  text.Across(Anchor::Bottom, 76, 4).Style.weight = FontWeight::Bold;
  if (isGems) text.Style.color = Theme::Teal.Bottom;
}

MilestonePanelUI& AddMilestonePanel(WidgetParent road, int rank, RoadBend bend) {
  const float side = bend == RoadBend::Left ? -1 : 1;
  auto& panel = AddWidget<MilestonePanelUI>(road, fmt::format("Level {}", rank + 1)).Across(Anchor::Top, PanelHeight);
  AddScenery(panel, rank, side);
  panel.spinLightGroup = AddWidget<Widget>(panel, "Light").At(Anchor::Center, {side * RoadReach, 0});
  AddImage(*panel.spinLightGroup, "Glow", "Milestones/glow").Sized(560, 560);
  AddTurningRays(*panel.spinLightGroup, 900);
  panel.distanceText = AddDistanceSign(panel, side);

  Box& card = AddWidget<Box>(panel, "Card").Sized(0, PrizeHeight + Theme::Gap);
  card.At(Anchor::Center, {side * (RoadReach - 146), 0}).Pivot = side < 0 ? Anchor::Left : Anchor::Right;
  card.Style = Theme::Surface(Theme::Cardboard, Theme::CardRadius, 5, 16);
  card.Style.depth = Theme::Tight;
  panel.prizes = AddRow(card, "Prizes").Filling(Theme::Tight);
  panel.prizes->Spacing = 0;
  AddImage(card, "Tick", "ok").At(side < 0 ? Anchor::UpperRight : Anchor::UpperLeft, {-side * 16, 44}).Sized(100, 100);

  AddLevelStar(panel, 200).At(Anchor::Center, {side * RoadReach, 0}).number->SetText(std::to_string(rank + 1));
  panel.statusAnimator = panel.GetObject().Add<Animator>(StatusMotion);
  return panel;
}

}  // namespace Gavelon
