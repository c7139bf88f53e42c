#include "localservices/avatars/RandomAvatar.h"

#include <cstdint>
#include <span>
#include <vector>

#include "engine/data/Encoding.h"
#include "engine/data/Record.h"

namespace LocalServices {
namespace {

struct Tint {
  float r = 1, g = 1, b = 1, a = 1;
};
BOOST_DESCRIBE_STRUCT(Tint, (), (r, g, b, a))

struct Part {
  int category = 0;
  std::string partName;
  Tint color1;
};
BOOST_DESCRIBE_STRUCT(Part, (), (category, partName, color1))

constexpr std::uint32_t Skins[] = {0xffdfc4, 0xf5c7a0, 0xe8b184, 0xd69a68, 0xbd7f50, 0x8f5a3a, 0x774a33};
constexpr std::uint32_t Hairs[] = {0x3a3038, 0x5c3d2e, 0x8f5a36, 0xd9702f, 0xefc45c, 0xa5a1a8, 0xf1ece2, 0xb5382f};
constexpr std::uint32_t Clothes[] = {0xdc5342, 0xf28b3b, 0xf7c948, 0x67b052, 0x35a596, 0x6fbbe6, 0x3f78c0, 0x955cc4};

struct Slot {
  int Category;      // its number in the documents
  const char* Name;  // its name in the content
  float Chance;      // that it isn't empty
  std::span<const std::uint32_t> Colors;
};
constexpr Slot Slots[] = {
    {17, "BodySkin", 1, Skins},
    {0, "Armor", 1, Clothes},
    {21, "Face", 1, Hairs},
    {7, "Hair", 0.95f, Hairs},
    {5, "FacialHair", 0.2f, Hairs},
    {2, "Head", 0.35f, Clothes},
    {18, "FaceAccessory", 0.3f, Clothes},
    {19, "BodyAccessory", 0.3f, Clothes},
};

Tint TintOf(std::uint32_t rgb) {
  const auto channel = [rgb](int shift) { return static_cast<float>(rgb >> shift & 255) / 255; };
  return {channel(16), channel(8), channel(0)};
}

std::vector<std::string> PartsFor(const Slot& slot, const Content& content) {
  std::vector<std::string> parts;
  for (const JsonNode item : content["avatarItems"].Items())
    if (item["category"].Text() == slot.Name && item["priceType"].Text() != "won")
      parts.push_back(item["asset"].Text());
  return parts;
}

}  // namespace

std::string RandomAvatar(Random& random, const Content& content) {
  std::vector<Part> parts;
  const std::uint32_t hair = random.Pick(Hairs);
  for (const Slot& slot : Slots) {
    if (!random.Chance(slot.Chance)) continue;
    const std::vector<std::string> choice = PartsFor(slot, content);
    const std::uint32_t color = slot.Colors.data() == Hairs ? hair : random.Pick(slot.Colors);
    parts.push_back({slot.Category, random.Pick(choice), TintOf(color)});
  }
  return ToBase64(JsonObject("dataVersion", 1, "skinColor", parts[0].color1, "slotData", parts));
}

}  // namespace LocalServices
