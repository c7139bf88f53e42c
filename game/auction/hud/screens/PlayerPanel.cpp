#include "game/auction/hud/screens/PlayerPanel.h"

#include "game/auction/match/screens/HudLayout.h"
#include "game/core/screens/PlayerName.h"

namespace Gavelon {
namespace {

constexpr float FaceSize = 112;
constexpr float TextColumn = 134;
constexpr float PowerSize = 68;
constexpr float LoweredAngle = -70;

const AnimatorController PanelMotion{
    .States = {
        {.Name = "Rest", .Moves = {FadeTo(0).Of("Gold"), ScaleTo(0).Of("Paddle"), RotateTo(LoweredAngle).Of("Paddle")}},
        {.Name = "IsWinning",
         .Length = Theme::Smooth,
         .Moves = {ScaleFrom(1.14f), FadeFrom(1).Of("Gold"), Flash(Theme::Cream).Of("Gold"),
                   ScaleTo(1, Ease::OutBack).Of("Paddle"), RotateTo(-10, Ease::OutBack).Of("Paddle")}},
        {.Name = "IsNotWinning",
         .Length = 0.2,
         .Moves = {ScaleTo(1), FadeTo(0).Of("Gold"), ScaleTo(0).Of("Paddle"), RotateTo(LoweredAngle).Of("Paddle")}},
    }};

AnimatorController SkillMotion(std::string trigger) {
  return {.States = {{.Name = "Hidden", .Moves = {FadeTo(0)}},
                     {.Name = std::move(trigger), .Length = 0.4, .Next = "Shown", .Moves = {FadeFrom(1), ScaleFrom(0)}},
                     {.Name = "Shown", .Length = 1.6, .Next = "Out", .Moves = {ShakeY(8)}},
                     {.Name = "Out", .Length = 0.2, .Next = "Hidden", .Moves = {FadeTo(0), ScaleTo(1.4f)}}}};
}
const AnimatorController XRayMotion = SkillMotion("xray");
const AnimatorController PimpMyBidMotion = SkillMotion("pimpmybid");

Box& AddDisc(WidgetParent parent, std::string name, float size, const Theme::Shade& shade) {
  Box& disc = AddWidget<Box>(parent, std::move(name)).Sized(size, size);
  disc.Style = Theme::Surface(shade, size / 2, 3);
  return disc;
}

void AddFace(PlayerUIController& panel) {
  Box& frame = AddWidget<Box>(panel, "Face").Sized(FaceSize, FaceSize).At(Anchor::LowerLeft, {12, 12});
  frame.Style = Theme::Inset(Theme::Kraft, 20, 3);
  panel.avatarImage = AddImage(frame, "Avatar", "person").Filling(4);
  Box& character = AddDisc(frame, "Character", 54, Theme::Cardboard).At(Anchor::LowerLeft, {-16, -18});
  panel.characterPortraitImage = AddImage(character, "Portrait", "Characters/Portrait/placeholder").Filling(5);
}

void AddName(PlayerUIController& panel) {
  Label& name = AddOutlinedText(panel, "Name", "", Theme::Small).Sized(236, 48).At(Anchor::UpperLeft, {16, -4});
  name.Style.horizontal = Align::Start;
  FitPlayerName(name);
  panel.playerNameText = name;
}

void AddMoney(PlayerUIController& panel) {
  AddImage(panel, "Coin", "coin").Sized(46, 46).At(Anchor::LowerLeft, {TextColumn - 4, 74});
  Label& amount = AddOutlinedText(panel, "Money", "", 38).Sized(150, 56).At(Anchor::LowerLeft, {TextColumn + 44, 69});
  amount.Style.horizontal = Align::Start;
  amount.Style.wraps = false;
  panel.money = amount.GetObject().Add<AnimatedUICounter>();
  panel.money->text = amount;
}

void AddLastBid(PlayerUIController& panel) {
  Box& tag = AddWidget<Box>(panel, "LastBid").Sized(132, 50).At(Anchor::LowerLeft, {TextColumn, 14});
  tag.Style = Theme::Surface(Theme::Cardboard, 16, 3);
  tag.GetObject().SetActive(false);
  panel.lastBidObject = tag.GetObject();
  panel.lastBidValue = AddText(tag, "Text", "", Theme::Small).Filling(3);
  panel.lastBidValue->Style.weight = FontWeight::Bold;
  panel.lastBidValue->Style.wraps = false;
}

// Returns the place for what powers show.
Widget& AddPower(PlayerUIController& panel) {
  Widget& slot = AddWidget<Widget>(panel, "PowerSlot").Sized(PowerSize, PowerSize).At(Anchor::LowerRight, {-2, 4});
  Box& disc = AddDisc(slot, "Power", PowerSize, Theme::Teal);
  disc.GetObject().SetActive(false);
  panel.powerObject = disc;
  panel.powerImage = AddImage(disc, "Icon").Filling(8);
  return slot;
}

void AddSkillBadge(PlayerUIController& panel, const std::string& type, const AnimatorController& motion,
                   Vector2 centre) {
  Image& badge = AddImage(panel, "Skill " + type, "Hud/skill_" + type).Sized(108, 108).At(Anchor::LowerLeft, centre);
  badge.Pivot = Anchor::Center;
  panel.skillAnimators.emplace_back(badge.GetObject().Add<Animator>(motion));
}

}  // namespace

PlayerUIController& AddPlayerPanel(WidgetParent parent, std::string name) {
  Box& card = AddWidget<Box>(parent, std::move(name)).Sized(HudLayout::PanelSize.x, HudLayout::PanelSize.y);
  card.Style = Theme::Surface(Theme::Dusk, Theme::CardRadius, 4, 10);
  auto& panel = card.GetObject().Add<PlayerUIController>();
  AddWidget<Box>(card, "Gold").Filling().Style = Theme::Surface(Theme::Amber, Theme::CardRadius, 5);
  AddImage(card, "Paddle", "Hud/paddle").Sized(132, 132).At(Anchor::UpperRight, {-44, -104}).Pivot = Anchor::Bottom;
  AddFace(panel);
  AddName(panel);
  AddMoney(panel);
  AddLastBid(panel);
  Widget& powerSlot = AddPower(panel);
  AddSkillBadge(panel, "xray", XRayMotion, {68, 68});
  AddSkillBadge(panel, "pimpmybid", PimpMyBidMotion, {200, 24});
  panel.powers = AddPlayerPowers(card, powerSlot);
  panel.emojiBalloonUi = AddEmojiBalloon(card, {64, 62});  // over the face, so that the figures stay in sight
  panel.animator = card.GetObject().Add<Animator>(PanelMotion);
  return panel;
}

}  // namespace Gavelon
