#include "game/characters/avatars/AvatarViewer.h"

#include <utility>
#include <vector>

#include "engine/core/Runtime.h"
#include "engine/data/Format.h"
#include "game/characters/avatars/AvatarPartCatalog.h"

namespace Gavelon {

namespace {

using enum AvatarSlotCategory;

// The drawing "avatars/<part><suffix>" of the part in a slot. A part needn't have all the layers of its slot.
struct FigureLayer {
  AvatarSlotCategory slot;
  std::string_view suffix = "";
  bool isHiddenByHat = false;
};

// From back to front.
constexpr FigureLayer FigureLayers[] = {
    {Hair, ".top-back", true},
    {Hair, ".back"},
    {BodySkin, ".body"},
    {Armor},
    {BodySkin, ".hands"},
    {BodyAccessory},
    {BodySkin},
    {Tattoo},
    {FacialHair},
    {Face},
    {FacialHair, ".front"},
    {FaceAccessory},
    {Hair},
    {Hair, ".top", true},
    {Head},
};

const AvatarPartCatalog& Catalog() { return System<AvatarPartCatalog>(); }

std::string ShownPart(const AvatarDocument& avatar, AvatarSlotCategory slot) {
  const AvatarPartPack& pack = Catalog().Pack(slot);
  if (std::string part = avatar.GetPart(slot); pack.Has(part)) return part;
  return pack.canBeEmpty ? "" : Catalog().DefaultAvatar().GetPart(slot);
}

NamedColors ShownColors(const AvatarDocument& avatar, AvatarSlotCategory slot) {
  const AvatarDocument& fallback = Catalog().DefaultAvatar();
  const auto color = [&](int number) {
    return avatar.GetColor(slot, number).value_or(fallback.GetColor(slot, number).value());
  };
  const Color skin = avatar.GetSkinColor().value_or(fallback.GetSkinColor().value());
  return {{"A", color(1)}, {"B", color(2)}, {"avatar-trim", color(3)}, {"skin", skin}};
}

}  // namespace

AvatarCamera ReferenceCamera(AvatarImageSize size) {
  switch (size) {
    case AvatarImageSize::FULL:
      return {{.Center = {50, 112}, .Height = 272}, 440, 720};
    case AvatarImageSize::MEDIUM:
      return {{.Center = {50, 61}, .Height = 168}, 384, 384};
    case AvatarImageSize::ZOOM:
      return {{.Center = {50, 42}, .Height = 128}, 320, 320};
  }
  std::unreachable();
}

Picture DrawAvatar(const AvatarDocument& avatar, const AvatarCamera& camera) {
  const bool wearsHat = !ShownPart(avatar, Head).empty();
  std::vector<DrawingLayer> layers;
  for (const FigureLayer& layer : FigureLayers) {
    const std::string part = ShownPart(avatar, layer.slot);
    if (part.empty() || (layer.isHiddenByHat && wearsHat)) continue;
    layers.push_back({Format("avatars/{0}{1}", part, layer.suffix), ShownColors(avatar, layer.slot)});
  }
  return System<Drawings>().DrawLayers(layers, camera.View, camera.Width, camera.Height);
}

}  // namespace Gavelon
