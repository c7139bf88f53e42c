#pragma once

#include <string>
#include <vector>

#include "engine/ui/Widgets.h"
#include "game/core/popups/screens/BasicPopup.h"

namespace Gavelon {

// A popup that explains something page by page. Its button and the back key both turn to the next page, and close the
// popup on the last one.
//
//   void BuildSeasonIntroduction(Object& root) {
//     PagedPopup& popup = AddPagedPopup(root, Localized("SeasonTitle"));
//     Stack& page = popup.AddPage("Prizes");
//     AddImage(page, "Trophy", "trophy").Sized(280, 280);
//     AddParagraph(page, "Text", Localized("SeasonPrizes"));
//     ...
//   }
class PagedPopup final : public BasicPopup {
 public:
  Ref<Widget> pageHolder;
  Ref<Stack> dots;  // one for each page
  Ref<Button> nextButton;

  double waitToCloseSeconds = 1;  // from the start of the exit animation to the unload
  bool playsBackSound = false;    // when the last page is left

  Event<> Closed;  // raised just before the scene unloads

  // Returns the new last page, a column to fill. Call it while the scene is built.
  Stack& AddPage(std::string name);

  // Shows the page with this index, or closes the popup if there is none.
  void NextStep(int newStep);

  void Created() override;

 protected:
  Task<> DoClose() override;
  void HandleBackKey() override { NextStep(step + 1); }

 private:
  struct Page {
    Ref<Stack> content;
    Ref<Box> dot;
  };

  void ShowStep();

  std::vector<Page> pages;
  int step = 0;
};

// All pages have the same height, so the button stays under the thumb.
PagedPopup& AddPagedPopup(Object& root, const LabelText& title, float pageHeight = 760);

}  // namespace Gavelon
