#pragma once

#include <algorithm>
#include <boost/describe/class.hpp>
#include <boost/describe/members.hpp>
#include <boost/mp11/algorithm.hpp>
#include <cmath>
#include <concepts>
#include <optional>
#include <ranges>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/data/DateTime.h"
#include "engine/data/Enum.h"
#include "engine/data/Json.h"
#include "engine/data/JsonWriter.h"
#include "engine/data/TypeName.h"

// Records: plain structs whose members are listed once, and are then read from JSON, written to it, stored as table
// rows (Sqlite.h) and shown in logs.
//
//   enum class Shape { Circle, Square };
//   BOOST_DESCRIBE_ENUM(Shape, Circle, Square)
//   struct Item { std::string id; int amount = 1; Shape shape = Shape::Circle; std::vector<std::string> tags; };
//   BOOST_DESCRIBE_STRUCT(Item, (), (id, amount, shape, tags))
//
//   Item item = FromJson<Item>(response.Body);                      // or a JsonNode of a document
//   std::string stored = ToJson(item);                              // {"id":"x","amount":1,"shape":0,"tags":[]}
//   std::string body = ToJson(item, {.EnumNames = true});           // ..."shape":"Circle"...
//   std::string small = JsonObject("user_id", id, "amount", 5);     // {"user_id":"...","amount":5}; JsonObject() is {}
//
// Rules:
// - Members keep their C++ names and their order, those of a base first. A last underscore is left out, for names that
//   C++ reserves: `default_` is "default".
// - Values: bool, numbers, enumerations, std::string, DateTime, TimeSpan, records, std::vector, std::optional, maps
//   with text keys, and vectors of (text, value) pairs, which are objects that keep their order.
// - Reading ignores members that the record lacks and leaves those that the text lacks at their defaults. Null empties
//   texts, lists, maps, records and optionals; for any other value it is an error, like everything that doesn't fit: a
//   JsonError names the member. Quoted numbers and booleans fit. Enumerations are read by exact name or by number.
// - A number that isn't finite leaves its member at its default.
// - Members named in `static constexpr std::string_view Secrets[]` of the record never show in LogText().

namespace Engine {

template <class T>
concept Record = std::is_class_v<T> && boost::describe::has_describe_members<T>::value;

// Reads a value, a record or anything that a record may hold. Throws JsonError.
template <class T>
T FromJson(JsonNode node);
template <class T>
T FromJson(std::string_view text);

template <class T>
std::string ToJson(const T& value, JsonStyle style = {});
template <class... NamesAndValues>
std::string JsonObject(const NamesAndValues&... namesAndValues);

// "Item { id = x, amount = 1, ... }", for log lines.
template <Record T>
std::string LogText(const T& record);

// Calls visitor(name, member) for each member of the record, in order.
template <class T, class Visitor>
  requires Record<std::remove_const_t<T>>
void ForEachMember(T& record, Visitor&& visitor);

// ---- implementation ------------------------------------------------------------------------------------------------

namespace Detail {

template <class T>
using MembersOf = boost::describe::describe_members<T, boost::describe::mod_public | boost::describe::mod_inherited>;

template <class T>
concept Described = boost::describe::has_describe_enumerators<T>::value;
template <class T>
concept Optional = requires { typename T::value_type; } && std::same_as<T, std::optional<typename T::value_type>>;
template <class T>
concept NamedValues = std::ranges::range<T> && requires(std::ranges::range_value_t<T> entry) {
  requires std::same_as<std::remove_const_t<decltype(entry.first)>, std::string>;
  entry.second;
};
template <class T>
concept Values = std::ranges::range<T> && !NamedValues<T> && requires(T list) { list.emplace_back(); };

// Outside the templates, so that they compile once.
void ReadValue(JsonNode node, std::string& value);
void ReadValue(JsonNode node, DateTime& value);
void ReadValue(JsonNode node, TimeSpan& value);
void ReadFloat(JsonNode node, double& value);  // leaves the value alone for "NaN" and the infinities
void WriteValue(JsonWriter& writer, const DateTime& value);
void WriteValue(JsonWriter& writer, const TimeSpan& value);
JsonDocument ParseOrThrow(std::string_view text);

template <class Enum>
void ReadEnum(JsonNode node, Enum& value) {
  if constexpr (Described<Enum>) {
    if (const auto named = node.IsText() ? EnumValue<Enum>(node.Text()) : std::nullopt) {
      value = *named;
      return;
    }
  }
  const std::int64_t number = node.RequireInt64();
  if (!std::in_range<std::underlying_type_t<Enum>>(number)) node.Refuse("a value of the enumeration");
  if constexpr (Described<Enum>) {
    if (EnumName(static_cast<Enum>(number)).empty()) node.Refuse("a value of the enumeration");
  }
  value = static_cast<Enum>(number);
}

template <class T>
void ReadValue(JsonNode node, T& value) {
  if constexpr (std::same_as<T, bool>) {
    value = node.RequireBool();
  } else if constexpr (std::integral<T>) {
    const std::int64_t number = node.RequireInt64();
    if (!std::in_range<T>(number)) node.Refuse("a smaller number");
    value = static_cast<T>(number);
  } else if constexpr (std::floating_point<T>) {
    double number = value;
    ReadFloat(node, number);
    if (std::isfinite(static_cast<T>(number))) value = static_cast<T>(number);
  } else if constexpr (std::is_enum_v<T>) {
    ReadEnum(node, value);
  } else if constexpr (Optional<T>) {
    value.reset();
    if (node) ReadValue(node, value.emplace());
  } else if constexpr (NamedValues<T>) {
    value.clear();
    if (node && !node.IsObject()) node.Refuse("an object");
    for (const auto& [name, member] : node.Members()) {
      std::remove_cvref_t<decltype(value.begin()->second)> entry{};
      ReadValue(member, entry);
      value.insert(value.end(), {std::string(name), std::move(entry)});
    }
  } else if constexpr (Values<T>) {
    value.clear();
    if (node && !node.IsArray()) node.Refuse("a list");
    if constexpr (requires { value.reserve(1); }) value.reserve(node.Size());
    for (JsonNode item : node.Items()) {
      typename T::value_type entry{};
      ReadValue(item, entry);
      value.push_back(std::move(entry));
    }
  } else {
    static_assert(Record<T>, "describe the type with BOOST_DESCRIBE_STRUCT");
    if (!node) {
      value = T{};
      return;
    }
    if (!node.IsObject()) node.Refuse("an object");
    ForEachMember(value, [&](std::string_view name, auto& member) {
      if (const JsonNode found = node[name]; found || found.IsNull()) ReadValue(found, member);
    });
  }
}

template <class T>
void WriteValue(JsonWriter& writer, const T& value) {
  if constexpr (std::same_as<T, bool>) {
    writer.Bool(value);
  } else if constexpr (std::integral<T>) {
    writer.Int(static_cast<std::int64_t>(value));
  } else if constexpr (std::floating_point<T>) {
    writer.Number(value);
  } else if constexpr (std::is_enum_v<T>) {
    if constexpr (Described<T>) {
      if (writer.Style().EnumNames && !EnumName(value).empty()) return writer.Text(EnumName(value));
    }
    writer.Int(static_cast<std::int64_t>(value));
  } else if constexpr (std::same_as<T, JsonNode>) {
    writer.Node(value);
  } else if constexpr (std::convertible_to<const T&, std::string_view>) {
    writer.Text(value);
  } else if constexpr (Optional<T>) {
    value ? WriteValue(writer, *value) : writer.Null();
  } else if constexpr (NamedValues<T>) {
    writer.BeginObject();
    for (const auto& [name, entry] : value) {
      writer.Name(name);
      WriteValue(writer, entry);
    }
    writer.EndObject();
  } else if constexpr (std::ranges::range<T>) {
    writer.BeginArray();
    for (const auto& entry : value) WriteValue(writer, static_cast<const std::ranges::range_value_t<T>&>(entry));
    writer.EndArray();
  } else {
    static_assert(Record<T>, "describe the type with BOOST_DESCRIBE_STRUCT");
    writer.BeginObject();
    ForEachMember(value, [&](std::string_view name, const auto& member) {
      writer.Name(name);
      WriteValue(writer, member);
    });
    writer.EndObject();
  }
}

inline void WriteMembers(JsonWriter&) {}
template <class Value, class... Rest>
void WriteMembers(JsonWriter& writer, std::string_view name, const Value& value, const Rest&... rest) {
  writer.Name(name);
  WriteValue(writer, value);
  WriteMembers(writer, rest...);
}

template <class T>
constexpr bool IsSecret(std::string_view name) {
  if constexpr (requires { T::Secrets; }) return std::ranges::find(T::Secrets, name) != std::end(T::Secrets);
  return false;
}

}  // namespace Detail

template <class T, class Visitor>
  requires Record<std::remove_const_t<T>>
void ForEachMember(T& record, Visitor&& visitor) {
  boost::mp11::mp_for_each<Detail::MembersOf<std::remove_const_t<T>>>([&](auto member) {
    static constexpr std::string_view name = Detail::WithoutUnderscore(decltype(member)::name);
    visitor(name, record.*decltype(member)::pointer);
  });
}

template <class T>
T FromJson(JsonNode node) {
  T value{};
  Detail::ReadValue(node, value);
  return value;
}

template <class T>
T FromJson(std::string_view text) {
  const JsonDocument document = Detail::ParseOrThrow(text);
  return FromJson<T>(document.Root());
}

template <class T>
std::string ToJson(const T& value, JsonStyle style) {
  JsonWriter writer(style);
  Detail::WriteValue(writer, value);
  return writer.Take();
}

template <class... NamesAndValues>
std::string JsonObject(const NamesAndValues&... namesAndValues) {
  JsonWriter writer;
  writer.BeginObject();
  Detail::WriteMembers(writer, namesAndValues...);
  writer.EndObject();
  return writer.Take();
}

template <Record T>
std::string LogText(const T& record) {
  std::string text(ShortTypeName<T>());
  const char* before = " { ";
  ForEachMember(record, [&](std::string_view name, const auto& member) {
    text.append(before).append(name).append(" = ");
    text += Detail::IsSecret<T>(name) ? "***" : ToJson(member, {.EnumNames = true});
    before = ", ";
  });
  return text + " }";
}

}  // namespace Engine
