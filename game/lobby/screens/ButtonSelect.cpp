#include "game/lobby/screens/ButtonSelect.h"

#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"

namespace Gavelon {

static const AnimatorController TabMotion{
    .States = {{.Name = "Start", .Moves = {FadeTo(0).Of("Highlight")}},
               {.Name = "Off",
                .Length = Theme::Quick,
                .Moves = {FadeTo(0).Of("Highlight"), ScaleTo(1).Of("Icon"), SlideYTo(0).Of("Icon")}},
               {.Name = "On",
                .Length = Theme::Smooth,
                .Moves = {FadeTo(1, Ease::OutQuad).Of("Highlight"), ScaleTo(1.2f, Ease::OutBack).Of("Icon"),
                          SlideYTo(10).Of("Icon")}}},
    .Transitions = {{.Parameter = "Selected", .To = "On", .When = Transition::Test::True},
                    {.Parameter = "Selected", .To = "Off", .When = Transition::Test::False}}};

void ButtonSelect::ToggleBool(bool selected) {
  if (selected && !Selected) KvApp::Audio().PlaySound("sfx_button_select");
  Selected = selected;
  myAnimator->SetBool("Selected", selected);
}

Button& AddTabButton(WidgetParent parent, std::string name, std::string_view pictureKey, const LabelText& caption) {
  using namespace Theme;
  Button& button = AddWidget<Button>(parent, std::move(name)).Filling();
  // It ends at the bar's rim, because sub-screens cover what lies above. Its lower corners lie outside the screen.
  Box& highlight = AddWidget<Box>(button, "Highlight").Filling().Sized(0, 2 * CardRadius);
  highlight.GetObject().Position.y = -CardRadius;
  highlight.Style = Surface(Teal, CardRadius, 5, 10);
  AddImage(button, "Icon", pictureKey).At(Anchor::Top, {0, -Tight}).Sized(104, 104);
  AddOutlinedText(button, "Caption", caption, Small).Across(Anchor::Bottom, 48, Tight, 8).Style.wraps = false;
  Animator& animator = button.GetObject().Add<Animator>(TabMotion);
  button.GetObject().Add<ButtonSelect>().myAnimator = animator;
  return button;
}

}  // namespace Gavelon
