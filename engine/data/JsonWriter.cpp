/*
 * Appends JSON text to one string, call by call, and can write a whole tree through the same
 * calls. Names and values first pass through Separate() or BeforeValue(), which place commas and
 * line breaks from the shared depth, first and named. Nothing checks the order of calls: the
 * caller has to match each begin with its end and give a name before each value in an object.
 */
#include "engine/data/JsonWriter.h"

#include <boost/json/value.hpp>
#include <fmt/format.h>

#include "engine/data/Text.h"

namespace Engine {
namespace {

std::string_view View(boost::json::string_view text) { return {text.data(), text.size()}; }

// The letter after the backslash for the characters that have a short escape.
char ShortEscape(char c) {
  switch (c) {
    case '"':
    case '\\':
      return c;
    case '\b':
      return 'b';
    case '\f':
      return 'f';
    case '\n':
      return 'n';
    case '\r':
      return 'r';
    case '\t':
      return 't';
    default:
      return 0;
  }
}

}  // namespace

void JsonWriter::Name(std::string_view name) {
  Separate();
  Quote(name);
  out += style.Layout == JsonLayout::Indented ? ": " : ":";
  // The comma is already written before the name, so BeforeValue() must not add another between
  // name and value.
  named = true;
}

void JsonWriter::Text(std::string_view text) {
  BeforeValue();
  Quote(text);
}

void JsonWriter::Int(std::int64_t number) { Scalar(fmt::format_int(number).c_str()); }
void JsonWriter::Number(double number) { Float(NumberText(number)); }
void JsonWriter::Number(float number) { Float(NumberText(number)); }

void JsonWriter::Float(std::string text) {
  // Has to come before the next step, which would turn Infinity into Infinity.0.
  if (text.ends_with('N') || text.ends_with('y')) return Text(text);  // NaN, Infinity
  // Keeps a whole float a float when it is read again: 5 becomes 5.0, while a text with an
  // exponent stays as it is.
  if (text.find_first_of(".e") == std::string::npos) text += ".0";
  Scalar(text);
}

void JsonWriter::Node(JsonNode node) {
  // Also covers an absent node, whose pointer must not be followed below.
  if (!node) return Null();
  const boost::json::value& value = *node.Value();
  switch (value.kind()) {
    case boost::json::kind::null:
      return Null();
    case boost::json::kind::bool_:
      return Bool(value.get_bool());
    case boost::json::kind::int64:
      return Int(value.get_int64());
    case boost::json::kind::uint64:
      // Int() takes a signed number and would write 18446744073709551615 as -1.
      return Scalar(fmt::format_int(value.get_uint64()).c_str());
    case boost::json::kind::double_:
      return Number(value.get_double());
    case boost::json::kind::string:
      return Text(View(value.get_string()));
    case boost::json::kind::array:
      BeginArray();
      for (const auto& item : value.get_array()) Node(item);
      return EndArray();
    case boost::json::kind::object:
      BeginObject();
      for (const auto& member : value.get_object()) {
        Name(View(member.key()));
        Node(member.value());
      }
      return EndObject();
  }
}

// The bracket itself is a value of the outer container, so its comma and indent come before depth
// and first change.
void JsonWriter::Open(char bracket) {
  BeforeValue();
  out += bracket;
  if (bracket == '[' && style.Layout == JsonLayout::Quoted) out += ' ';
  ++depth;
  first = true;
}

void JsonWriter::Close(char bracket) {
  // Lowered before the line break, so that the bracket aligns with the line that opened it. An
  // empty container gets no break and stays {}.
  --depth;
  if (!first && style.Layout == JsonLayout::Indented) NewLine();
  if (bracket == ']' && style.Layout == JsonLayout::Quoted) out += ' ';
  out += bracket;
  // The closed container was itself an entry of the outer one, which therefore isn't empty. This
  // is why one flag serves all levels.
  first = false;
}

void JsonWriter::BeforeValue() {
  if (!named) Separate();
  named = false;
}

void JsonWriter::Separate() {
  if (!first) out += style.Layout == JsonLayout::Quoted ? ", " : ",";
  // No break at depth 0, or the text would begin with an empty line.
  if (depth > 0 && style.Layout == JsonLayout::Indented) NewLine();
  first = false;
}

void JsonWriter::NewLine() { out.append("\n").append(static_cast<std::size_t>(depth) * 2, ' '); }

void JsonWriter::Scalar(std::string_view token) {
  // Text() calls BeforeValue() itself, so this must return before the call below.
  if (style.Layout == JsonLayout::Quoted) return Text(token);
  BeforeValue();
  out += token;
}

// Copies runs of plain bytes at once; written marks the first byte not yet copied. For a"b, the
// quote at 1 flushes a, adds the escape and sets written to 2, and the last append adds b.
void JsonWriter::Quote(std::string_view text) {
  out += '"';
  std::size_t written = 0;
  for (std::size_t at = 0; at < text.size(); ++at) {
    const char c = text[at];
    // Without the cast, bytes of UTF-8 above 0x7F would be negative where char is signed, and be
    // escaped as control characters.
    if (static_cast<unsigned char>(c) >= 0x20 && c != '"' && c != '\\') continue;
    out.append(text, written, at - written);
    written = at + 1;
    if (const char letter = ShortEscape(c)) {
      out.append({'\\', letter});
    } else {
      fmt::format_to(std::back_inserter(out), "\\u{:04x}", static_cast<unsigned char>(c));
    }
  }
  out.append(text, written);
  out += '"';
}

std::string ToJson(JsonNode node, JsonStyle style) {
  JsonWriter writer(style);
  writer.Node(node);
  return writer.Take();
}

}  // namespace Engine
