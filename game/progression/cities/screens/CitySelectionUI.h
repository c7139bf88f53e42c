#pragma once

#include <vector>

#include "game/progression/cities/screens/CityPanelUI.h"
#include "game/progression/cities/screens/PostcardScreen.h"

namespace Gavelon {

// Where a match is chosen: a row of postcards, one for each city, and a last one that promises more. It opens at the
// player's newest city, whose card plays its opening the first time that it is seen. A card is named by its city's id:
//
//   stage.Tap("City01/Play");
class CitySelectionUI final : public Component {
 public:
  Ref<PostcardScreen> postcards;

  void Started() override { InitCityPanels(); }

 private:
  Task<> InitCityPanels();
  void ShowCities(const std::vector<CityProgression>& cities);
  Task<> ShowLeagueTags();

  std::vector<Ref<CityPanelUI>> cityPanels;  // in the order of the cities
};

void BuildCitySelection(Object& root);

}  // namespace Gavelon
