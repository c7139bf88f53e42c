#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/OrderedMap.h"
#include "engine/data/Record.h"
#include "engine/net/Wire.h"

// A state that a server owns and its clients replicate. Each side declares it as described records (Record.h) that can
// be compared with ==. Nothing here needs a Runtime.
//
//   struct Table {
//     OrderedMap<Seat> seats;
//     int round = 0;
//     static constexpr NarrowField Narrow[] = {{"round", Wire::UInt8}};
//     bool operator==(const Table&) const = default;
//   };
//   BOOST_DESCRIBE_STRUCT(Table, (), (seats, round))
//
//   std::string schema = DescribeSchema<Table>();   // JSON; both sides must arrive at the same text
//   std::string whole = MakePatch(Table{}, table);  // the whole state is a patch for an empty one
//   std::string patch = MakePatch(sent, table);     // {"seats":{"a":{"chips":5},"b":null}}
//   ApplyPatch(replica, frame["patch"]);
//
// Rules:
// - Fields are texts, flags, integers, and std::vectors or OrderedMaps of records. They start empty, at 0 or false.
// - A patch is a JSON merge patch (RFC 7386). A list is an object with the positions as names; it grows at its end, and
//   null cuts it off at that position.
// - A patch can't reorder a map: a key that is removed and added again between two patches keeps its old place.
// - A patch is broken when it names an unknown field, has a value of another kind or outside the wire type's range,
//   leaves a gap in a list, or grows a collection beyond MaxSharedEntries.

namespace Engine {

inline constexpr std::size_t MaxSharedEntries = 256;

// {"class":"Table","fields":[{"name":"seats","type":"map","child":{"class":"Seat",...}},{"name":"round",...}]}
template <Record State>
std::string DescribeSchema();

// "{}" when nothing has changed.
template <Record State>
std::string MakePatch(const State& before, const State& after);

// Throws JsonError for a broken patch, and then leaves the state as it was.
template <Record State>
void ApplyPatch(State& state, JsonNode patch);

// ---- implementation ------------------------------------------------------------------------------------------------

namespace Detail {

std::string_view WireName(Wire type);
std::int64_t ReadWireNumber(JsonNode node, Wire type);
std::size_t ReadPosition(JsonNode entry, std::size_t listSize);
JsonRange<JsonMember> PatchMembers(JsonNode patch);
void CheckRoomFor(JsonNode entry, std::size_t collectionSize);

template <class Owner, std::integral Field>
constexpr Wire WireOf(std::string_view name) {
  if constexpr (requires { Owner::Narrow; }) {
    for (const NarrowField& field : Owner::Narrow) {
      if (field.Name == name) return field.Type;
    }
  }
  using Types = boost::mp11::mp_list<std::int8_t, std::uint8_t, std::int32_t, std::uint32_t, std::int64_t>;
  static_assert(boost::mp11::mp_contains<Types, Field>::value, "this integer has no wire type");
  return static_cast<Wire>(boost::mp11::mp_find<Types, Field>::value);
}

template <class Owner, class Field>
std::string_view TypeOnWire(std::string_view name) {
  if constexpr (std::same_as<Field, std::string>) {
    return "string";
  } else if constexpr (std::same_as<Field, bool>) {
    return "boolean";
  } else if constexpr (std::integral<Field>) {
    return WireName(WireOf<Owner, Field>(name));
  } else {
    return NamedValues<Field> ? "map" : "array";
  }
}

template <Record T>
void WriteSchema(JsonWriter& writer) {
  const T sample{};
  writer.BeginObject();
  WriteMembers(writer, "class", ShortTypeName<T>());
  writer.Name("fields");
  writer.BeginArray();
  ForEachMember(sample, [&]<class Field>(std::string_view name, const Field&) {
    writer.BeginObject();
    WriteMembers(writer, "name", name, "type", TypeOnWire<T, Field>(name));
    if constexpr (NamedValues<Field>) {
      writer.Name("child");
      WriteSchema<typename Field::value_type::second_type>(writer);
    } else if constexpr (Values<Field>) {
      writer.Name("child");
      WriteSchema<typename Field::value_type>(writer);
    }
    writer.EndObject();
  });
  writer.EndArray();
  writer.EndObject();
}

template <class T>
void WritePatch(JsonWriter& writer, const T& before, const T& after);

// One entry of a list or a map. A null pointer means that the entry doesn't exist on that side.
template <class T>
void WriteEntryPatch(JsonWriter& writer, std::string_view key, const T* before, const T* after) {
  if (before && after && *before == *after) return;
  writer.Name(key);
  after ? WritePatch(writer, before ? *before : T{}, *after) : writer.Null();
}

template <class T>
void WriteChanges(JsonWriter& writer, const std::vector<T>& before, const std::vector<T>& after) {
  for (std::size_t i = 0; i < std::max(before.size(), after.size()); ++i) {
    WriteEntryPatch(writer, std::to_string(i), i < before.size() ? &before[i] : nullptr,
                    i < after.size() ? &after[i] : nullptr);
  }
}

template <class T>
void WriteChanges(JsonWriter& writer, const OrderedMap<T>& before, const OrderedMap<T>& after) {
  for (const auto& [key, entry] : before) {
    if (!after.contains(key)) WriteEntryPatch<T>(writer, key, &entry, nullptr);
  }
  for (const auto& [key, entry] : after) WriteEntryPatch(writer, key, before.Find(key), &entry);
}

template <Record T>
void WriteChanges(JsonWriter& writer, const T& before, const T& after) {
  boost::mp11::mp_for_each<MembersOf<T>>([&](auto field) {
    WriteEntryPatch(writer, WithoutUnderscore(field.name), &(before.*field.pointer), &(after.*field.pointer));
  });
}

template <class T>
void WritePatch(JsonWriter& writer, const T& before, const T& after) {
  if constexpr (std::integral<T> || std::same_as<T, std::string>) {
    WriteValue(writer, after);
  } else {
    writer.BeginObject();
    WriteChanges(writer, before, after);
    writer.EndObject();
  }
}

template <Record T>
void Patch(T& record, JsonNode patch);

template <class T>
void Patch(std::vector<T>& list, JsonNode patch) {
  for (const auto& [name, entry] : PatchMembers(patch)) {
    if (entry.IsNull()) {
      list.resize(std::min(list.size(), ReadPosition(entry, MaxSharedEntries)));
      continue;
    }
    const std::size_t position = ReadPosition(entry, list.size());
    CheckRoomFor(entry, position);
    Patch(position < list.size() ? list[position] : list.emplace_back(), entry);
  }
}

template <class T>
void Patch(OrderedMap<T>& map, JsonNode patch) {
  for (const auto& [key, entry] : PatchMembers(patch)) {
    if (entry.IsNull()) {
      map.erase(key);
      continue;
    }
    if (!map.contains(key)) CheckRoomFor(entry, map.size());
    Patch(map[key], entry);
  }
}

template <class Owner, class Field>
void PatchField(Field& field, JsonNode value) {
  if constexpr (std::same_as<Field, std::string>) {
    if (!value.IsText()) value.Refuse("a text");
    field = value.Text();
  } else if constexpr (std::same_as<Field, bool>) {
    field = value.RequireBool();
  } else if constexpr (std::integral<Field>) {
    field = static_cast<Field>(ReadWireNumber(value, WireOf<Owner, Field>(value.Name())));
  } else {
    Patch(field, value);
  }
}

template <Record T>
void Patch(T& record, JsonNode patch) {
  for (const JsonMember change : PatchMembers(patch)) {
    bool known = false;
    ForEachMember(record, [&](std::string_view name, auto& field) {
      if (name != change.Name) return;
      PatchField<T>(field, change.Value);
      known = true;
    });
    if (!known) throw JsonError(std::string(ShortTypeName<T>()) + " has no field \"" + std::string(change.Name) + "\"");
  }
}

}  // namespace Detail

template <Record State>
std::string DescribeSchema() {
  JsonWriter writer;
  Detail::WriteSchema<State>(writer);
  return writer.Take();
}

template <Record State>
std::string MakePatch(const State& before, const State& after) {
  JsonWriter writer;
  Detail::WritePatch(writer, before, after);
  return writer.Take();
}

template <Record State>
void ApplyPatch(State& state, JsonNode patch) {
  State patched = state;
  Detail::Patch(patched, patch);
  state = std::move(patched);
}

}  // namespace Engine
