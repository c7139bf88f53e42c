#pragma once

#include <cstddef>
#include <string_view>

namespace Engine {

// The name of a type with its namespaces: "Game::Item".
template <class T>
constexpr std::string_view TypeName() {
  const std::string_view text = __PRETTY_FUNCTION__;  // "... TypeName() [T = Game::Item]"
  const std::size_t start = text.find("T = ") + 4;
  return text.substr(start, text.size() - start - 1);
}

// Without its namespaces: "Item".
template <class T>
constexpr std::string_view ShortTypeName() {
  const std::string_view name = TypeName<T>();
  const std::size_t colon = name.rfind(':', name.find('<'));
  return colon == std::string_view::npos ? name : name.substr(colon + 1);
}

}  // namespace Engine
