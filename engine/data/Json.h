#pragma once

#include <cstddef>
#include <cstdint>
#include <iterator>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>

// Reads JSON, also from untrusted sources.
//
//   JsonDocument document(response.Body);
//   for (JsonNode item : document["items"].Items())
//     Add(item["id"].Text(), item["width"].Int(), item["count"].RequireInt());
//   for (auto [name, node] : document["groups"].Members()) ...   // in the document's order
//
// Rules:
// - Nothing that is missing, null or of the wrong kind ever fails: it reads as absent, and an absent node gives absent
//   members, no items, "", 0 and false. A text that isn't JSON gives a document without members; Error() says why.
// - Scalars read as the requested type, whatever their JSON type: 5, "5" and 5.0 are all Int() 5; "true" and "True" are
//   Bool() true; Text() of 5 is "5". What doesn't fit (a word, 5.5 or 3 billion as Int()) gives the fallback.
// - The Require... readers are for values that must be there: they throw a JsonError that names the member.
// - A JsonNode is a view, three words long: pass it by value, and keep the document alive as long as its nodes. A
//   JsonDocument is a shared, read-only tree: copies are reference-counted, so parse once and pass the document on.
// - To read whole records by their member names, or to write JSON, see Record.h. To build or patch a tree, use
//   boost::json::value; a JsonNode can view any such value.

namespace boost::json {
class value;
}

namespace Engine {

struct JsonError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

struct JsonMember;
template <class Entry>
class JsonRange;

class JsonNode {
 public:
  JsonNode() = default;  // absent
  JsonNode(const boost::json::value& value [[clang::lifetimebound]]) : value(&value) {}

  // True when the value is present and not null. IsNull() distinguishes null from absent.
  explicit operator bool() const { return value != nullptr && !IsNull(); }
  bool IsNull() const;
  bool IsObject() const;
  bool IsArray() const;
  bool IsText() const;  // a quoted text, not just anything that Text() can show

  JsonNode operator[](std::string_view name [[clang::lifetimebound]]) const;
  JsonNode operator[](std::size_t index) const;
  std::size_t Size() const;  // of items or members
  JsonRange<JsonNode> Items() const;
  JsonRange<JsonMember> Members() const;

  std::string Text(std::string_view fallback = {}) const;
  int Int(int fallback = 0) const;
  double Number(double fallback = 0) const;  // always finite
  bool Bool(bool fallback = false) const;

  std::string RequireText() const;
  int RequireInt() const;
  std::int64_t RequireInt64() const;
  double RequireNumber() const;
  bool RequireBool() const;

  // Throws the JsonError of this node: its name, what was expected, and the kind of what is there, never the value.
  [[noreturn]] void Refuse(std::string_view expected) const;

  // The member's name, for an item that of its array; empty at the top.
  std::string_view Name() const { return name; }
  const boost::json::value* Value() const { return value; }

 private:
  friend JsonRange<JsonNode>;
  friend JsonRange<JsonMember>;
  JsonNode(const boost::json::value* present, std::string_view called) : value(present), name(called) {}
  JsonMember MemberAt(std::size_t index) const;

  const boost::json::value* value = nullptr;
  std::string_view name;
};

struct JsonMember {
  std::string_view Name;
  JsonNode Value;
};

// Limits for untrusted input. A deeper or longer text counts as malformed.
struct JsonLimits {
  std::size_t Bytes = 64 << 20;
  std::size_t Depth = 64;
};

class JsonDocument {
 public:
  JsonDocument() = default;
  explicit JsonDocument(std::string_view text, JsonLimits limits = {});
  // Parses the one object or array at the start of a buffer and leaves what follows it unread; Length() says where that
  // begins.
  static JsonDocument AtStartOf(std::string_view buffer, JsonLimits limits = {});

  // True when the root is an object or an array. A text with a bare scalar has a Root() but counts as no document.
  explicit operator bool() const { return Root().IsObject() || Root().IsArray(); }
  // Store a document in a variable before reading it: the nodes of a temporary would dangle.
  JsonNode Root() const& [[clang::lifetimebound]];
  JsonNode Root() const&& = delete;
  JsonNode operator[](std::string_view name [[clang::lifetimebound]]) const& [[clang::lifetimebound]] {
    return Root()[name];
  }
  JsonNode operator[](std::string_view name) const&& = delete;
  // Why there is no tree, for the log; empty when there is one.
  std::string Error() const;
  std::size_t Length() const;

 private:
  struct Tree;
  std::shared_ptr<const Tree> tree;
};

// The range behind Items() and Members().
template <class Entry>
class JsonRange {
 public:
  class Iterator {
   public:
    using value_type = Entry;
    using difference_type = std::ptrdiff_t;
    Iterator() = default;
    Iterator(JsonNode container, std::size_t position) : node(container), index(position) {}
    Entry operator*() const {
      if constexpr (std::is_same_v<Entry, JsonMember>) {
        return node.MemberAt(index);
      } else {
        return node[index];
      }
    }
    Iterator& operator++() { return ++index, *this; }
    Iterator operator++(int) { return Iterator(node, index++); }
    bool operator==(const Iterator& other) const { return index == other.index; }

   private:
    JsonNode node;
    std::size_t index = 0;
  };

  JsonRange(JsonNode container, std::size_t count) : node(container), size(count) {}
  Iterator begin() const { return {node, 0}; }
  Iterator end() const { return {node, size}; }

 private:
  JsonNode node;
  std::size_t size;
};

inline JsonRange<JsonNode> JsonNode::Items() const { return {*this, IsArray() ? Size() : 0}; }
inline JsonRange<JsonMember> JsonNode::Members() const { return {*this, IsObject() ? Size() : 0}; }

}  // namespace Engine
