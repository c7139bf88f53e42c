#include "game/core/popups/screens/PagedPopup.h"

#include <utility>

#include "engine/motion/Animator.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/services/localization/Localize.h"

namespace Gavelon {

static constexpr float DotSize = 28;

static const AnimatorController PageMotion{
    .States = {{.Name = "Rest"},
               {.Name = "Enter", .Length = Theme::Smooth, .Next = "Rest", .Moves = {FadeFrom(0), SlideXFrom(90)}}}};

Stack& PagedPopup::AddPage(std::string name) {
  Stack& content = AddWidget<Stack>(*pageHolder, std::move(name)).Filling();
  content.Spacing = Theme::Gap;
  pages.push_back({content, AddWidget<Box>(*dots, "Dot").Sized(DotSize, DotSize)});
  return content;
}

void PagedPopup::Created() {
  nextButton->Clicked.Listen(*this, [this] { NextStep(step + 1); });
  ShowStep();
}

void PagedPopup::NextStep(int newStep) {
  if (newStep >= std::ssize(pages)) return playsBackSound ? ClosePopup() : Close();
  KvApp::Audio().PlaySound("sfx_button_select");
  step = newStep;
  ShowStep();
  pageHolder->GetObject().Get<Animator>()->SetTrigger("Enter");
}

void PagedPopup::ShowStep() {
  for (int index = 0; const Page& page : pages) {
    const bool isShown = index++ == step;
    page.content->GetObject().SetActive(isShown);
    page.dot->Style = Theme::Surface(isShown ? Theme::Brick : Theme::Kraft, DotSize / 2, 3);
  }
  Localize(CaptionOf(*nextButton), step + 1 < std::ssize(pages) ? "ButtonContinue" : "ButtonOk");
}

Task<> PagedPopup::DoClose() {
  co_await Leave(waitToCloseSeconds);
  Closed();
  RemoveScene();
}

PagedPopup& AddPagedPopup(Object& root, const LabelText& title, float pageHeight) {
  auto& popup = root.Add<PagedPopup>();
  Stack& panel = AddPopup(root, title);
  panel.Spacing = Theme::Gap;
  popup.pageHolder = AddWidget<Widget>(panel, "Pages").Across(Anchor::Top, pageHeight);
  popup.pageHolder->GetObject().Add<Animator>(PageMotion);
  popup.dots = AddRow(panel, "Dots", DotSize);
  popup.nextButton = AddButton(panel, "Next", "");
  return popup;
}

}  // namespace Gavelon
