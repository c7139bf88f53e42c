#include "vendors/ads/MediationDebugger.h"

#include "engine/ui/Widgets.h"
#include "vendors/PhoneSheet.h"

namespace Vendors {

using namespace Engine;

// Only testers see it, so its texts are not translated.
Task<> OpenMediationDebugger(std::string units) {
  constexpr Color Paper = Theme::Hex(0xF2F3F5), Text = Theme::Hex(0x2B2D31), Key = Theme::Hex(0xD5D8DD);
  const Ref<Object> root = co_await OpenSheetScene("MediationDebugger");
  Box& paper = AddWidget<Box>(*root, "Paper").Filling();
  paper.Style = Flat(Paper);
  paper.CatchesTaps = true;
  Stack& column = AddColumn(paper, "Column").Across(Anchor::Center, 0, Theme::Margin);
  AddText(column, "Title", "Mediation debugger", Theme::Heading, Text).Across(Anchor::Top, 90);
  AddParagraph(column, "Units", units, Text);
  Button& close = AddWidget<Button>(column, "CloseDebugger").Across(Anchor::Top, 120);
  close.Face = Flat(Key, Theme::CardRadius);
  AddText(close, "Caption", "Close", Theme::Body, Text).Filling();
  close.Clicked.Listen(close, [root] { System<Scenes>().UnloadSceneOf(*root); });
}

}  // namespace Vendors
