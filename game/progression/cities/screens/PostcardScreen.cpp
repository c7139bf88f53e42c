#include "game/progression/cities/screens/PostcardScreen.h"

#include <algorithm>
#include <cmath>

#include "engine/motion/Animator.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/ui/KvBackKeyManager.h"
#include "game/core/lobby/ILobby.h"
#include "game/core/screens/HudController.h"
#include "game/progression/cities/screens/Postcard.h"

namespace Gavelon {

namespace {

constexpr float TitleHeight = 130;
constexpr float FooterHeight = 190;

const AnimatorController Arrival{.States = {{.Name = "Arrive",
                                             .Length = Theme::Smooth,
                                             .Moves = {FadeFrom(0, 1, Ease::OutCubic), SlideXFrom(400).Of("Pages")}}}};

}  // namespace

void PostcardScreen::Started() {
  KvBackKeyManager::Instance().RegisterBackKeyEvent(*this, HandleBackkey);
  backButton->Clicked.Listen(*this, [] {
    KvApp::Audio().PlaySound("sfx_button_back");
    HandleBackkey();
  });
  snap->Scrolled.Listen(*this, [this] { ArrangePages(); });
}

void PostcardScreen::HandleBackkey() {
  if (ILobby* lobby = GameServices::FindService<ILobby>()) lobby->ShowLobbyMainScreen();
}

void PostcardScreen::CoverPage(Widget& page, Widget& card) {
  spinner->GetObject().SetActive(false);
  Button& cover = AddWidget<Button>(page, "ScrollHere").Filling();
  cover.Clicked.Listen(*this, [this, index = static_cast<int>(pages.size())] {
    KvApp::Audio().PlaySound("sfx_generic_button");
    snap->GoToPage(index);
  });
  Box& dot = AddWidget<Box>(*pageDots, "Dot").Sized(30, 30);
  dot.Style = {.top = Theme::Gold, .bottom = Theme::Gold, .radius = 15, .borderColor = {}};
  pages.push_back({card, cover, dot});
  ArrangePages();
}

void PostcardScreen::GoToPage(int index) {
  snap->GoToPage(index, false);
  ArrangePages();
}

// The cards fan out: the further one is from the middle, the smaller it is and the more it leans outwards.
void PostcardScreen::ArrangePages() {
  for (int i = 0; i < std::ssize(pages); ++i) {
    const float side = std::clamp(static_cast<float>(i) - snap->PagePosition(), -1.0f, 1.0f);
    const float away = std::abs(side), cardScale = 1 - 0.1f * away, dotScale = 1 - 0.4f * away;
    pages[i].card->GetObject().Scale = {cardScale, cardScale, 1};
    pages[i].card->GetObject().Rotation = -2.5f * side;
    pages[i].cover->GetObject().SetActive(i != snap->CurrentPage());
    pages[i].dot->GetObject().Scale = {dotScale, dotScale, 1};
    pages[i].dot->Alpha = 1 - 0.65f * away;
  }
}

PostcardScreen& AddPostcardScreen(Object& root, std::string name, const LabelText& title) {
  using namespace Theme;
  auto& postcards = root.Add<PostcardScreen>();
  Widget& screen = AddWidget<Widget>(root, std::move(name)).Filling();
  AddBackground(screen);
  AddOutlinedText(screen, "Title", title, Title).Across(Anchor::Top, TitleHeight, Margin, -TopBarHeight);

  SnapList& pages = AddPages(screen, "Pages");
  pages.PageWidth = PostcardWidth;  // the neighbours are smaller, which leaves a gap
  pages.ClipsChildren = false;      // the stamps and the sparks reach beyond the cards
  pages.Size.y = -(TopBarHeight + TitleHeight + FooterHeight);
  pages.GetObject().Position.y = (FooterHeight - TopBarHeight - TitleHeight) / 2;
  postcards.snap = pages;
  postcards.spinner = AddSpinner(screen);

  postcards.pageDots = AddRow(screen, "Dots").Across(Anchor::Bottom, FooterHeight - Gap, 200);
  postcards.pageDots->Spacing = Tight;
  postcards.backButton = AddIconButton(screen, "Back", "back").At(Anchor::LowerLeft, {Gap, Gap});
  AddHud(screen);
  screen.GetObject().Add<Animator>(Arrival);
  return postcards;
}

}  // namespace Gavelon
