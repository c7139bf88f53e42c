#pragma once

#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/data/Json.h"

// Writes JSON text piece by piece. Most callers want ToJson(value) and JsonObject("name", value, ...) of Record.h,
// which are built on this.
//
// Rules:
// - Numbers keep their kind: a whole float is written 5.0, an integer 5; a float has the fewest digits that round-trip.
//   JSON has no text for numbers that aren't finite: they are written as "NaN", "Infinity" and "-Infinity".
// - Texts are written as UTF-8; only what JSON demands is escaped.
// - The writer adds commas, blanks and line breaks according to the layout.

namespace Engine {

enum class JsonLayout {
  Compact,   // {"a":1,"b":[2,3]}
  Indented,  // one member a line, two blanks a level
  Quoted,    // {"a":"1", "b":[ "2", "3" ]}: every scalar, null included, as a text; the remote configuration's own form
};

struct JsonStyle {
  JsonLayout Layout = JsonLayout::Compact;
  bool EnumNames = false;  // enumerations by name instead of by number
};

class JsonWriter {
 public:
  explicit JsonWriter(JsonStyle chosen = {}) : style(chosen) {}

  void BeginObject() { Open('{'); }
  void Name(std::string_view name);  // then its value
  void EndObject() { Close('}'); }
  void BeginArray() { Open('['); }
  void EndArray() { Close(']'); }

  void Text(std::string_view text);
  void Int(std::int64_t number);
  void Number(double number);
  void Number(float number);
  void Bool(bool value) { Scalar(value ? "true" : "false"); }
  void Null() { Scalar("null"); }
  void Node(JsonNode node);  // a whole tree, members in their order; an absent node is null

  const JsonStyle& Style() const { return style; }
  std::string Take() { return std::move(out); }

 private:
  void Open(char bracket);
  void Close(char bracket);
  void BeforeValue();
  void Separate();
  void Float(std::string text);
  void NewLine();
  void Scalar(std::string_view token);
  void Quote(std::string_view text);

  JsonStyle style;
  std::string out;
  int depth = 0;
  bool first = true;   // the innermost object or array is still empty
  bool named = false;  // a name was written and waits for its value
};

// The tree as text.
std::string ToJson(JsonNode node, JsonStyle style = {});

}  // namespace Engine
