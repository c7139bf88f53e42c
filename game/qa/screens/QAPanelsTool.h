#pragma once

#include "engine/core/Scenes.h"
#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The testers' panel: a tab for each tool of QATools(), over the lower half of the screen, so that the game stays in
// sight. It belongs to the screen below it, and goes with the next whole load.
//
// To add a button, add a row to its tool, in the source of that name.
class QAPanelsTool final : public Component {
 public:
  Ref<Widget> qaToolsContainer;

  void HideQAToolsContainer() { qaToolsContainer->GetObject().SetActive(false); }
  void ShowQAToolsContainer() { qaToolsContainer->GetObject().SetActive(true); }

  // Opens the small handle at the left edge of the screen. It opens the panel, and hides and shows it again. Does
  // nothing in a build without debugTools.
  static void OpenHandle();
};

void RegisterQAScenes(Scenes& scenes);

}  // namespace Gavelon
