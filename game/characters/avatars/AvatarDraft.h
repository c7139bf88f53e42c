#pragma once

#include <set>
#include <string>
#include <string_view>
#include <utility>

#include "game/characters/avatars/AvatarDocument.h"

namespace Gavelon {

// The player's avatar while it is being changed. A part that the player doesn't own can be tried on: it is shown, but
// it is neither saved nor a change worth asking about. Nothing reaches the model or the server from here.
//
//   AvatarDraft draft(saved);
//   draft.SetPart(AvatarSlotCategory::Head, "head-boater", /*isPreview=*/true);
//   figure->SetPicture(Draw(draft.Shown()));
//   draft.KeepPart(AvatarSlotCategory::Head, "head-boater");   // it has been bought
//   if (draft.HasChanges()) Save(draft.ToSave());
class AvatarDraft {
 public:
  AvatarDraft();  // of the default avatar
  explicit AvatarDraft(AvatarDocument stored) : saved(stored), shown(std::move(stored)) {}

  const AvatarDocument& Shown() const { return shown; }
  std::string GetPart(AvatarSlotCategory category) const { return shown.GetPart(category); }
  Color GetColor(AvatarSlotCategory category) const;

  void SetPart(AvatarSlotCategory category, std::string_view name, bool isPreview);
  // Empties the slot and gives it its saved colour. Returns false if the slot can't be empty.
  bool RemovePart(AvatarSlotCategory category);
  void SetColor(AvatarSlotCategory category, Color color) { shown.SetColor(category, color); }

  // Puts the saved part back on. Returns false if nothing was being tried on in this slot.
  bool EndPreview(AvatarSlotCategory category);
  // The part has been bought: if it is being tried on, it now counts as a change.
  void KeepPart(AvatarSlotCategory category, std::string_view name);

  bool HasNewPart(AvatarSlotCategory category) const { return shown.GetPart(category) != saved.GetPart(category); }
  bool HasNewColor(AvatarSlotCategory category) const { return shown.GetColor(category) != saved.GetColor(category); }
  // Of a part that is being tried on, only the colour counts.
  bool HasChanges() const;

  // The saved avatar with all changes, except in the slots with a part that is being tried on.
  AvatarDocument ToSave() const;

 private:
  AvatarDocument saved;
  AvatarDocument shown;
  std::set<AvatarSlotCategory> previews;
};

}  // namespace Gavelon
