#pragma once

#include <boost/describe/enum.hpp>
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/Vector.h"
#include "engine/data/JsonWriter.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The slots of an avatar. Stored documents contain these numbers.
enum class AvatarSlotCategory {
  Armor = 0,
  Head = 2,
  FacialHair = 5,
  Hair = 7,
  BodySkin = 17,
  FaceAccessory = 18,
  BodyAccessory = 19,
  Face = 21,
  Tattoo = 23,
};
BOOST_DESCRIBE_ENUM(AvatarSlotCategory, Armor, Head, FacialHair, Hair, BodySkin, FaceAccessory, BodyAccessory, Face,
                    Tattoo)

// An avatar: the part and the colours in each of its slots. The server stores it as JSON, and other players read it.
//
//   {"dataVersion": 1, "skinColor": {"r": 0.9, "g": 0.7, "b": 0.6, "a": 1}, "tintColor": {...}, "slotData": [
//     {"category": 7, "partName": "hair-bun", "partPackage": "", "color1": {...}, "color2": {...}, "color3": {...}}]}
//
//   std::optional<AvatarDocument> avatar = AvatarDocument::Parse(json);
//   avatar->SetPart(AvatarSlotCategory::Head, "head-cap");
//   co_await model.SaveAvatarData(avatar->ToJson(JsonLayout::Indented));
//
// - A change keeps every other member, also those that this version doesn't know.
// - A slot is the first entry with its category. Changing a slot that has no entry adds one.
// - "skinColor" and the first colour of BodySkin are the same: setting one sets both.
// - A document is a value, and cheap to copy.
class AvatarDocument {
 public:
  // Nothing if the text is not a JSON object, or if its "slotData" is something other than a list.
  static std::optional<AvatarDocument> Parse(std::string_view json);
  std::string ToJson(JsonLayout layout = JsonLayout::Compact) const;

  std::string GetPart(AvatarSlotCategory category) const;            // empty for an empty slot
  void SetPart(AvatarSlotCategory category, std::string_view name);  // an empty name empties the slot

  // A slot has the colours 1 to 3. The player chooses the first.
  std::optional<Color> GetColor(AvatarSlotCategory category, int number = 1) const;
  void SetColor(AvatarSlotCategory category, Color color);

  std::optional<Color> GetSkinColor() const;
  void SetSkinColor(Color color) { SetColor(AvatarSlotCategory::BodySkin, color); }

 private:
  JsonDocument tree{"{}"};
};

}  // namespace Gavelon
