#include "game/progression/cities/screens/CitySelectionUI.h"

#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/core/signals/GameServices.h"
#include "framework/services/localization/Localize.h"
#include "game/core/api/RequestFailure.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/progression/cities/CityProgressionModel.h"
#include "game/progression/cities/screens/CityPostcard.h"
#include "game/progression/league/LeagueController.h"
#include "game/progression/milestones/MilestoneProgressionModel.h"

namespace Gavelon {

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
    cityPanels.emplace_back(postcards->AddPage(cities[i].Config->Id, AddCityPostcard));
    cityPanels[i]->Init(*cities[i].Config, !cities[i].Unlocked || (i == currentCity && isCurrentNew));
  }
  postcards->AddPage("ComingSoon", AddCityPostcard).InitAsComingSoon();
  postcards->GoToPage(currentCity);

  if (!isCurrentNew) return;
  cityPanels[currentCity]->UnlockCity(true);
  KvPlayerPrefs::Set(lastShownKey, currentCity);
}

// One request serves all cards.
Task<> CitySelectionUI::ShowLeagueTags() {
  const int rank = co_await GameServices::GetService<MilestoneProgressionModel>().GetCurrentRank();
  const auto league = co_await GameServices::GetService<LeagueController>().GetPlayerLeague();
  if (!league) co_return;
  for (const auto& panel : cityPanels) panel->SetLeagueTagState(*league, rank);
}

void BuildCitySelection(Object& root) {
  auto& selection = root.Add<CitySelectionUI>();
  selection.postcards = AddPostcardScreen(root, "CitySelection", Localized("CitySelectionTitle"));
}

}  // namespace Gavelon
