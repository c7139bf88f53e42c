/*
 * Turns layer names, parents and world heights into the LiftedTo and Order of a widget. Two of the
 * components go through SetSorting, which parses the name and writes both values. The third writes
 * the order alone, from the height that it works out in each frame.
 */
#include "framework/core/ui/components/SortingComponents.h"

#include "engine/core/Console.h"
#include "engine/data/Enum.h"
#include "engine/ui/Camera.h"
#include "engine/ui/Image.h"
#include "engine/ui/WidgetTree.h"
#include "framework/core/ui/components/RequireSibling.h"

namespace Engine {
BOOST_DESCRIBE_ENUM(Layer, Screen, Panel, Popup, Guide, System, Device)
}

namespace KvKit {

namespace {

constexpr std::string_view DefaultLayer = "Default";

// Replaces an unknown name, so that it is logged only once.
void SetSorting(Widget& widget, std::string& layerName, int order) {
  // "Default" is not a Layer, so it finds no value either. It is exempt from the message and ends
  // up as Screen.
  const std::optional<Layer> layer = EnumValue<Layer>(layerName);
  if (!layer && layerName != DefaultLayer)
    LogError("There is no sorting layer \"" + std::exchange(layerName, DefaultLayer) + "\"");
  widget.LiftedTo = layer.value_or(Layer::Screen);
  widget.Order = order;
}

// The reverse of the lookup in SetSorting, so a name copied from the father leads back to the same
// layer.
std::string_view LayerNameOf(const Widget& widget) {
  return widget.LiftedTo == Layer::Screen ? DefaultLayer : EnumName(widget.LiftedTo);
}

}  // namespace

void ForceSortingLayer::Apply() { SetSorting(RequireSibling<Widget>(*this), SortingLayerName, SortingOrder); }

void ForceSpriteBehindFather::Setup() {
  spriteRenderer = RequireSibling<Widget>(*this);
  SetSorting(*spriteRenderer, SortingLayerName, SortingOrder);
  // Without a parent, or an Image on it, this is empty and Update applies the component's own
  // values.
  fatherRenderer = GetObject().Parent() ? GetObject().Parent()->Get<Image>() : nullptr;
}

void ForceSpriteBehindFather::Update() {
  if (forceBehindFather && fatherRenderer) {
    SortingLayerName = LayerNameOf(*fatherRenderer);
    SortingOrder = DepthOf(fatherRenderer->GetObject()).order - 1;
  }
  SetSorting(*spriteRenderer, SortingLayerName, SortingOrder);
}

void SortSpriteByYDistance::Started() {
  spriteRenderer = RequireSibling<Widget>(*this);
  MeasureOffset();
}

// Negated so that a lower place gets a higher order. The cast cuts towards zero: at 10 steps per
// unit, heights between -0.1 and 0.1 all share order 0.
void SortSpriteByYDistance::Update() { spriteRenderer->Order = -int(GetCorrectedYPosition() * distanceMultiplier); }

float SortSpriteByYDistance::GetCorrectedYPosition() {
  if (updateOffset) MeasureOffset();
  // The reference replaces only the position. The offset still comes from this object's widget.
  return WorldPosition(positionReference ? *positionReference : *spriteRenderer).y + yOffset;
}

void SortSpriteByYDistance::MeasureOffset() { yOffset = WorldBounds(*spriteRenderer).height / 2 * yOffsetRelative; }

}  // namespace KvKit
