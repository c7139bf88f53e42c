#pragma once

#include <boost/describe/enum.hpp>
#include <boost/describe/enumerators.hpp>
#include <boost/mp11/algorithm.hpp>
#include <optional>
#include <string_view>

// The names of an enumeration's values, for logs, analytics and JSON.
//
//   enum class Shape { Circle, Square };
//   BOOST_DESCRIBE_ENUM(Shape, Circle, Square)

namespace Engine {

namespace Detail {

// A trailing underscore lets a name be a C++ keyword: `default_` is "default".
constexpr std::string_view WithoutUnderscore(std::string_view name) {
  return name.ends_with('_') ? name.substr(0, name.size() - 1) : name;
}

}  // namespace Detail

// The name of a value; empty when it has none.
template <class Enum>
std::string_view EnumName(Enum value) {
  std::string_view name;
  boost::mp11::mp_for_each<boost::describe::describe_enumerators<Enum>>([&](auto entry) {
    if (entry.value == value && name.empty()) name = Detail::WithoutUnderscore(entry.name);
  });
  return name;
}

// The value with exactly this name.
template <class Enum>
std::optional<Enum> EnumValue(std::string_view name) {
  std::optional<Enum> value;
  boost::mp11::mp_for_each<boost::describe::describe_enumerators<Enum>>([&](auto entry) {
    if (Detail::WithoutUnderscore(entry.name) == name) value = entry.value;
  });
  return value;
}

}  // namespace Engine
