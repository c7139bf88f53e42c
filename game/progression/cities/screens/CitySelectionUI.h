#pragma once

#include <vector>

#include "engine/ui/Widgets.h"
#include "game/progression/cities/screens/CityPanelUI.h"

namespace Gavelon {

// Where a match is chosen: a row of postcards, one for each city, and a last one that promises more. It opens at the
// player's newest city, whose card plays its opening the first time that it is seen. A card is named by its city's id:
//
//   stage.Tap("City01/Play");
class CitySelectionUI final : public Component {
 public:
  Ref<SnapList> snap;
  Ref<Stack> pageDots;
  Ref<Button> backButton;

  void Started() override;

 private:
  struct Page {
    Ref<Widget> card;
    Ref<Button> cover;  // over a card that only peeks in: a tap scrolls to it, and can't start its match
    Ref<Widget> dot;
  };

  Task<> InitCityPanels();
  void ShowCities(const std::vector<CityProgression>& cities);
  CityPanelUI& AddPage(std::string name);
  void ArrangePages();
  Task<> ShowLeagueTags();
  static void HandleBackkey();

  std::vector<Page> pages;
  std::vector<Ref<CityPanelUI>> cityPanels;  // in the order of the cities
};

void BuildCitySelection(Object& root);

}  // namespace Gavelon
