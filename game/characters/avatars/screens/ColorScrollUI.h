#pragma once

#include <vector>

#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The colours that a slot of the avatar can have, as a row of swatches.
class ColorScrollUI final : public Component {
 public:
  Ref<ScrollView> content;

  Event<Color> ColorSelected;  // by the player

  // Marks the swatch of the current colour, or the first one if no swatch has it. An empty palette hides the row.
  void Setup(const std::vector<Color>& palette, Color current);

 private:
  void OnClicked(Button& swatch, Color color);
  void SelectColor(Button& swatch);

  Ref<Button> selected;
};

ColorScrollUI& AddColorScroll(WidgetParent parent, float height);

}  // namespace Gavelon
