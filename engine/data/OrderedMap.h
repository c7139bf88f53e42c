#pragma once

#include <algorithm>
#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Engine {

// A small map with text keys that keeps its entries in the order in which they were added. Lookups are linear, and
// adding or removing an entry invalidates pointers to the others.
template <class Value>
class OrderedMap {
 public:
  using value_type = std::pair<std::string, Value>;

  OrderedMap() = default;
  OrderedMap(std::initializer_list<value_type> initial) : entries(initial) {}

  // Null when the key is missing.
  Value* Find(std::string_view key) { return const_cast<Value*>(std::as_const(*this).Find(key)); }
  const Value* Find(std::string_view key) const {
    const auto found = std::ranges::find(entries, key, &value_type::first);
    return found == entries.end() ? nullptr : &found->second;
  }

  // Adds a default value at the end when the key is missing.
  Value& operator[](std::string_view key) {
    Value* found = Find(key);
    return found ? *found : entries.emplace_back(key, Value{}).second;
  }

  bool contains(std::string_view key) const { return Find(key) != nullptr; }
  void erase(std::string_view key) {
    const auto found = std::ranges::find(entries, key, &value_type::first);
    if (found != entries.end()) entries.erase(found);
  }
  void clear() { entries.clear(); }

  bool empty() const { return entries.empty(); }
  std::size_t size() const { return entries.size(); }
  auto begin() { return entries.begin(); }
  auto end() { return entries.end(); }
  auto begin() const { return entries.begin(); }
  auto end() const { return entries.end(); }

  bool operator==(const OrderedMap&) const = default;

 private:
  std::vector<value_type> entries;
};

}  // namespace Engine
