/*
 * Holds the checks behind schemas and patches that don't depend on a record's type: names and
 * ranges of wire integers, positions in lists and the size limit. They work on single entries,
 * while the templates in the header walk the records.
 */
#include "engine/net/SharedState.h"

#include <limits>
#include <utility>

#include "engine/data/Text.h"

namespace Engine::Detail {
namespace {

// Bounds are std::int64_t for each type, which also holds the 4294967295 of uint32.
struct WireType {
  std::string_view Name;
  std::int64_t Min, Max;
};

template <class Integer>
constexpr WireType Named(std::string_view name) {
  return {name, std::numeric_limits<Integer>::min(), std::numeric_limits<Integer>::max()};
}

// In the order of the enumeration.
constexpr WireType WireTypes[] = {Named<std::int8_t>("int8"), Named<std::uint8_t>("uint8"),
                                  Named<std::int32_t>("int32"), Named<std::uint32_t>("uint32"),
                                  Named<std::int64_t>("int64")};

}  // namespace

std::string_view WireName(Wire type) { return WireTypes[std::to_underlying(type)].Name; }

std::int64_t ReadWireNumber(JsonNode node, Wire type) {
  const WireType& wire = WireTypes[std::to_underlying(type)];
  const std::int64_t number = node.RequireInt64();
  if (number < wire.Min || number > wire.Max) node.Refuse("in the range of " + std::string(wire.Name));
  return number;
}

std::size_t ReadPosition(JsonNode entry, std::size_t listSize) {
  // A name that isn't a number becomes -1 and fails like a negative one. A position equal to
  // listSize passes, as it means appending: for a list of 2, "2" is valid and "3" is not.
  const std::int64_t position = ParseInt64(entry.Name()).value_or(-1);
  if (position < 0 || std::cmp_greater(position, listSize)) {
    throw JsonError("\"" + std::string(entry.Name()) + "\" is no position in the list");
  }
  return static_cast<std::size_t>(position);
}

JsonRange<JsonMember> PatchMembers(JsonNode patch) {
  if (!patch.IsObject()) patch.Refuse("an object");
  return patch.Members();
}

// Takes the size before the new entry is added: 255 leaves room for one more, 256 doesn't.
void CheckRoomFor(JsonNode entry, std::size_t collectionSize) {
  if (collectionSize >= MaxSharedEntries)
    throw JsonError("\"" + std::string(entry.Name()) + "\" is one entry too many");
}

}  // namespace Engine::Detail
