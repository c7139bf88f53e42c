#include "game/characters/avatars/AvatarDraft.h"

#include <algorithm>

#include "engine/core/Runtime.h"
#include "game/characters/avatars/AvatarPartCatalog.h"

namespace Gavelon {

static const AvatarPartCatalog& Catalog() { return System<AvatarPartCatalog>(); }

AvatarDraft::AvatarDraft() : AvatarDraft(Catalog().DefaultAvatar()) {}

Color AvatarDraft::GetColor(AvatarSlotCategory category) const {
  return shown.GetColor(category).or_else([&] { return Catalog().DefaultAvatar().GetColor(category); }).value();
}

void AvatarDraft::SetPart(AvatarSlotCategory category, std::string_view name, bool isPreview) {
  shown.SetPart(category, name);
  previews.erase(category);
  if (isPreview) previews.insert(category);
}

bool AvatarDraft::RemovePart(AvatarSlotCategory category) {
  if (!Catalog().Pack(category).canBeEmpty) return false;
  SetPart(category, "", false);
  if (const auto color = saved.GetColor(category)) shown.SetColor(category, *color);
  return true;
}

bool AvatarDraft::EndPreview(AvatarSlotCategory category) {
  if (previews.erase(category) == 0) return false;
  shown.SetPart(category, saved.GetPart(category));
  return true;
}

void AvatarDraft::KeepPart(AvatarSlotCategory category, std::string_view name) {
  if (GetPart(category) == name) previews.erase(category);
}

bool AvatarDraft::HasChanges() const {
  return std::ranges::any_of(Catalog().Packs(), [this](const auto& pack) {
    return HasNewColor(pack.first) || (HasNewPart(pack.first) && !previews.contains(pack.first));
  });
}

AvatarDocument AvatarDraft::ToSave() const {
  AvatarDocument result = saved;
  for (const auto& [category, pack] : Catalog().Packs()) {
    if (previews.contains(category)) continue;
    if (HasNewPart(category)) result.SetPart(category, shown.GetPart(category));
    if (HasNewColor(category)) result.SetColor(category, shown.GetColor(category).value());
  }
  return result;
}

}  // namespace Gavelon
