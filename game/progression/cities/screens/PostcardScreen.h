#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

// A screen of the lobby with a row of postcards, from which the player chooses a match. The one in the middle can be
// used; a tap on another one scrolls to it. Its back button, like the back key, returns to the lobby.
//
//   PostcardScreen& screen = AddPostcardScreen(root, "CitySelection", Localized("CitySelectionTitle"));
//   screen.AddPage("City01", AddCityPostcard).Init(city);      // a page is named for the tests: "City01/Play"
//   screen.GoToPage(0);
class PostcardScreen final : public Component {
 public:
  Ref<SnapList> snap;
  Ref<Stack> pageDots;
  Ref<Spinner> spinner;  // until there is a page
  Ref<Button> backButton;

  void Started() override;

  // `addCard` adds a Postcard to the page and returns its component.
  template <class Card>
  Card& AddPage(std::string name, Card& (*addCard)(WidgetParent page)) {
    Widget& page = AddWidget<Widget>(*snap, std::move(name));
    Card& card = addCard(page);
    CoverPage(page, *card.GetObject().GetWidget());
    return card;
  }
  void GoToPage(int index);  // at once

 private:
  struct Page {
    Ref<Widget> card;
    Ref<Button> cover;  // over a card that only peeks in: a tap scrolls to it, and can't start its match
    Ref<Widget> dot;
  };

  void CoverPage(Widget& page, Widget& card);
  void ArrangePages();
  static void HandleBackkey();

  std::vector<Page> pages;
};

PostcardScreen& AddPostcardScreen(Object& root, std::string name, const LabelText& title);

}  // namespace Gavelon
