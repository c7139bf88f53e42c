#include "game/progression/cities/screens/CitySelectionUI.h"

#include <algorithm>
#include <cmath>

#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/ui/KvBackKeyManager.h"
#include "framework/services/localization/Localize.h"
#include "game/core/api/RequestFailure.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/screens/HudController.h"
#include "game/lobby/league/LeagueController.h"
#include "game/lobby/screens/LobbyController.h"
#include "game/progression/cities/CityProgressionModel.h"
#include "game/progression/cities/screens/CityPostcard.h"
#include "game/progression/milestones/MilestoneProgressionModel.h"

namespace Gavelon {

namespace {

constexpr int LeagueTopAvatars = 20;
constexpr float TitleHeight = 130;
constexpr float FooterHeight = 190;

const AnimatorController Arrival{.States = {{.Name = "Arrive",
                                             .Length = Theme::Smooth,
                                             .Moves = {FadeFrom(0, 1, Ease::OutCubic), SlideXFrom(400).Of("Cities")}}}};

}  // namespace

void CitySelectionUI::Started() {
  KvBackKeyManager::Instance().RegisterBackKeyEvent(*this, HandleBackkey);
  backButton->Clicked.Listen(*this, [] {
    KvApp::Audio().PlaySound("sfx_button_back");
    HandleBackkey();
  });
  snap->Scrolled.Listen(*this, [this] { ArrangePages(); });
  InitCityPanels();
}

void CitySelectionUI::HandleBackkey() {
  if (const auto lobby = LobbyController::GetInstance()) lobby->ShowLobbyMainScreen();
}

Task<> CitySelectionUI::InitCityPanels() {
  try {
    const std::vector<CityProgression> cities = co_await GameServices::GetService<CityProgressionModel>().GetCities();
    ShowCities(cities);
    if (CurrentCity(cities)) co_await ShowLeagueTags();
  } catch (const RequestFailureException&) {
    // There are no balances. The currency model has reported that, and the lobby opens the router.
  }
}

void CitySelectionUI::ShowCities(const std::vector<CityProgression>& cities) {
  constexpr auto lastShownKey = PlayerPrefsConstants::LAST_SHOWN_CITY_UNLOCK;
  int currentCity = 0;
  for (int i = 0; i < std::ssize(cities); ++i)
    if (cities[i].Unlocked) currentCity = i;
  const bool isCurrentNew = !cities.empty() && currentCity > KvPlayerPrefs::GetOrDefault(lastShownKey, 0);

  for (int i = 0; i < std::ssize(cities); ++i) {
    cityPanels.emplace_back(AddPage(cities[i].Config->Id));
    cityPanels[i]->Init(*cities[i].Config, !cities[i].Unlocked || (i == currentCity && isCurrentNew));
  }
  AddPage("ComingSoon").InitAsComingSoon();
  snap->GoToPage(currentCity, false);
  ArrangePages();

  if (!isCurrentNew) return;
  cityPanels[currentCity]->UnlockCity(true);
  KvPlayerPrefs::Set(lastShownKey, currentCity);
}

CityPanelUI& CitySelectionUI::AddPage(std::string name) {
  Widget& page = AddWidget<Widget>(*snap, std::move(name));
  CityPanelUI& panel = AddCityPostcard(page);
  Button& cover = AddWidget<Button>(page, "ScrollHere").Filling();
  cover.Clicked.Listen(*this, [this, index = static_cast<int>(pages.size())] {
    KvApp::Audio().PlaySound("sfx_generic_button");
    snap->GoToPage(index);
  });
  Box& dot = AddWidget<Box>(*pageDots, "Dot").Sized(30, 30);
  dot.Style = {.top = Theme::Gold, .bottom = Theme::Gold, .radius = 15, .borderColor = {}};
  pages.push_back({panel.GetObject().GetWidget(), cover, dot});
  return panel;
}

// The cards fan out: the further one is from the middle, the smaller it is and the more it leans outwards.
void CitySelectionUI::ArrangePages() {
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

// One request serves all cards.
Task<> CitySelectionUI::ShowLeagueTags() {
  const int rank = co_await GameServices::GetService<MilestoneProgressionModel>().GetCurrentRank();
  const auto league = co_await GameServices::GetService<LeagueController>().GetPlayerLeague(LeagueTopAvatars);
  if (!league) co_return;
  for (const auto& panel : cityPanels) panel->SetLeagueTagState(*league, rank);
}

void BuildCitySelection(Object& root) {
  using namespace Theme;
  auto& selection = root.Add<CitySelectionUI>();
  Widget& screen = AddWidget<Widget>(root, "CitySelection").Filling();
  AddBackground(screen);
  AddOutlinedText(screen, "Title", Localized("CitySelectionTitle"), Title)
      .Across(Anchor::Top, TitleHeight, Margin, -TopBarHeight);

  SnapList& cities = AddPages(screen, "Cities");
  cities.PageWidth = PostcardWidth;  // the neighbours are smaller, which leaves a gap
  cities.ClipsChildren = false;      // the stamps and the sparks reach beyond the cards
  cities.Size.y = -(TopBarHeight + TitleHeight + FooterHeight);
  cities.GetObject().Position.y = (FooterHeight - TopBarHeight - TitleHeight) / 2;
  selection.snap = cities;

  selection.pageDots = AddRow(screen, "Dots").Across(Anchor::Bottom, FooterHeight - Gap, 200);
  selection.pageDots->Spacing = Tight;
  selection.backButton = AddIconButton(screen, "Back", "back").At(Anchor::LowerLeft, {Gap, Gap});
  AddHud(screen);
  screen.GetObject().Add<Animator>(Arrival);
}

}  // namespace Gavelon
