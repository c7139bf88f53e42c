#include "game/pawnshop/counter/screens/ShopAssistant.h"

#include "framework/services/localization/Localize.h"
#include "game/core/screens/SpeechBubble.h"

namespace Gavelon {
namespace {

constexpr float Outside = -1100;

const AnimatorController FlyingMotion{
    .States = {{.Name = "Away", .Moves = {SlideXFrom(Outside, Outside)}},
               {.Name = "Arrive", .Length = 0.5, .Next = "Here", .Moves = {SlideXFrom(Outside), SlideYFrom(160)}},
               {.Name = "Here"},
               {.Name = "Leave", .Length = 0.3, .Next = "Away", .Moves = {SlideXTo(Outside, Ease::InCubic)}}},
    .Transitions = {{"Show", "Arrive", "Away"}}};

const AnimatorController ArrowMotion{.States = {{.Name = "Point",
                                                 .Length = 0.5,
                                                 .Moves = {SlideYFrom(0, -26, Ease::InOutSine)},
                                                 .Loop = MoveLoop::BackAndForth}}};

}  // namespace

void ShopAssistant::Show(std::string_view textKey) {
  Localize(*textFeedback, textKey);
  animator->SetTrigger("Show");
}

void ShopAssistant::Hide() {
  animator->ResetTrigger("Show");  // he may have been called again while he was here
  animator->SetTrigger("Leave");
}

ShopAssistant& AddShopAssistant(WidgetParent counter) {
  Widget& place = AddWidget<Widget>(counter, "Vesk").Filling();
  place.BlocksTaps = false;
  auto& assistant = place.GetObject().Add<ShopAssistant>();
  AddImage(place, "Parrot", "Pawnshop/vesk").At(Anchor::Center, {-360, -340}).Sized(280, 280);
  Box& bubble = AddSpeechBubble(place, "Bubble").At(Anchor::Center, {110, -295}).Sized(600, 190);
  assistant.textFeedback = AddText(bubble, "Hint", "").Filling(Theme::Gap);
  Image& arrow = AddImage(place, "Arrow", "Pawnshop/arrow").At(Anchor::Bottom, {344, 246}).Sized(130, 130);
  arrow.GetObject().Add<Animator>(ArrowMotion);
  assistant.animator = place.GetObject().Add<Animator>(FlyingMotion);
  return assistant;
}

}  // namespace Gavelon
