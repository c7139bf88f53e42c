/*
 * Turns JSON text into a read-only Boost tree and reads its values as whatever type the caller
 * asks for. The parser's events reach a handler that stacks up finished values in an arena; the
 * arena, the root, the error and the length share one heap object, held by a shared pointer in
 * each document. Nodes only point into that tree. Four helpers turn a value into an optional
 * result: the lenient readers replace an empty one with the fallback, the Require readers throw
 * through Refuse().
 */
#include "engine/data/Json.h"

#include <boost/json/basic_parser_impl.hpp>
#include <boost/json/monotonic_resource.hpp>
#include <boost/json/value.hpp>
#include <boost/json/value_stack.hpp>
#include <charconv>
#include <cmath>
#include <optional>
#include <utility>

#include "engine/data/JsonWriter.h"
#include "engine/data/Rounding.h"
#include "engine/data/Text.h"

namespace Engine {
namespace {

namespace json = boost::json;

// Builds the tree as the library's own parser does, except that a float is read to its last bit: the library's is often
// one off, and a stored number would drift each time that it is loaded and saved.
struct TreeBuilder {
  // The Boost parser demands these four limits of its handler and fails when a text exceeds one.
  static constexpr std::size_t max_object_size = json::object::max_size();
  static constexpr std::size_t max_array_size = json::array::max_size();
  static constexpr std::size_t max_key_size = json::string::max_size();
  static constexpr std::size_t max_string_size = json::string::max_size();
  using Error = json::error_code;
  using Chars = json::string_view;

  // Finished values wait here until the end of their container collects them.
  json::value_stack Stack;

  bool on_document_begin(Error&) { return true; }
  bool on_document_end(Error&) { return true; }
  bool on_object_begin(Error&) { return true; }
  // Takes the last count keys and values off the stack and puts one object in their place, so the
  // begin events have nothing to do. For {"a":1,"b":2} the count is 2.
  bool on_object_end(std::size_t count, Error&) { return Stack.push_object(count), true; }
  bool on_array_begin(Error&) { return true; }
  bool on_array_end(std::size_t count, Error&) { return Stack.push_array(count), true; }
  // Pieces gather on the stack until on_key() or on_string() brings the last one and completes the
  // text.
  bool on_key_part(Chars part, std::size_t, Error&) { return Stack.push_chars(part), true; }
  bool on_key(Chars part, std::size_t, Error&) { return Stack.push_key(part), true; }
  bool on_string_part(Chars part, std::size_t, Error&) { return Stack.push_chars(part), true; }
  bool on_string(Chars part, std::size_t, Error&) { return Stack.push_string(part), true; }
  bool on_number_part(Chars, Error&) { return true; }
  bool on_int64(std::int64_t number, Chars, Error&) { return Stack.push_int64(number), true; }
  bool on_uint64(std::uint64_t number, Chars, Error&) { return Stack.push_uint64(number), true; }
  bool on_double(double number, Chars text, Error&) {
    // For a number out of range, from_chars leaves its argument as it was, so 1e999 keeps the
    // infinity that the parser passed in.
    std::from_chars(text.data(), text.data() + text.size(), number);
    return Stack.push_double(number), true;
  }
  bool on_bool(bool flag, Error&) { return Stack.push_bool(flag), true; }
  bool on_null(Error&) { return Stack.push_null(), true; }
  bool on_comment_part(Chars, Error&) { return true; }
  bool on_comment(Chars, Error&) { return true; }
};

std::string_view View(const json::string& text) { return {text.data(), text.size()}; }

// Completes the sentence that Refuse() starts, as in "should be a number, but it is a list". It
// tells only the kind, so no content gets into a message.
const char* KindOf(const json::value* value) {
  if (!value) return "it is missing";
  switch (value->kind()) {
    case json::kind::null:
      return "it is null";
    case json::kind::bool_:
      return "it is a boolean";
    case json::kind::string:
      return "its text isn't one";
    case json::kind::array:
      return "it is a list";
    case json::kind::object:
      return "it is an object";
    default:
      return "it is another number";
  }
}

std::optional<std::int64_t> WholeNumber(const json::value* value) {
  if (!value) return std::nullopt;
  if (const auto* number = value->if_int64()) return *number;
  if (const auto* text = value->if_string()) return ParseInt64(View(*text));
  const auto* number = value->if_double();
  // NaN fails the first comparison, since it differs from itself. Infinity passes that one and is
  // caught by the bound of 2^63, the first double above the range of int64.
  if (!number || std::trunc(*number) != *number || std::abs(*number) >= 0x1p63) return std::nullopt;
  return Truncate<std::int64_t>(*number);
}

std::optional<double> FiniteNumber(const json::value* value) {
  if (!value) return std::nullopt;
  if (const auto* text = value->if_string()) return ParseNumber(View(*text));
  // to_number() throws for anything but a number, so other kinds have to leave here.
  if (!value->is_number()) return std::nullopt;
  const auto number = value->to_number<double>();
  // Drops the infinity that a text like 1e999 leaves in the tree.
  return std::isfinite(number) ? std::optional(number) : std::nullopt;
}

// Numbers are not flags: 1 and "1" both give nothing, and so the fallback.
std::optional<bool> Flag(const json::value* value) {
  if (!value) return std::nullopt;
  if (const auto* flag = value->if_bool()) return *flag;
  const auto* text = value->if_string();
  if (text && EqualsIgnoreCase(Trim(View(*text)), "true")) return true;
  if (text && EqualsIgnoreCase(Trim(View(*text)), "false")) return false;
  return std::nullopt;
}

std::optional<std::string> ScalarText(const json::value* value) {
  if (!value || value->is_null() || value->is_structured()) return std::nullopt;
  if (const auto* text = value->if_string()) return std::string(View(*text));
  const auto* number = value->if_double();
  // ToJson() would put quotes around Infinity, as JSON has no such number, so these go to
  // NumberText() directly.
  return number && !std::isfinite(*number) ? NumberText(*number) : ToJson(*value);
}

}  // namespace

bool JsonNode::IsNull() const { return value && value->is_null(); }
bool JsonNode::IsObject() const { return value && value->is_object(); }
bool JsonNode::IsArray() const { return value && value->is_array(); }
bool JsonNode::IsText() const { return value && value->is_string(); }

JsonNode JsonNode::operator[](std::string_view member) const {
  // The absent node keeps the name that was asked for, so that a later Refuse() can say what is
  // missing.
  if (!IsObject()) return {nullptr, member};
  const json::object& members = value->get_object();
  const auto found = members.find({member.data(), member.size()});
  if (found == members.end()) return {nullptr, member};
  // The name now views the key in the tree, not the caller's text, which may be gone sooner.
  return {&found->value(), {found->key().data(), found->key().size()}};
}

// An item carries the name of its array. An index past the end gives an absent node.
JsonNode JsonNode::operator[](std::size_t index) const {
  return {IsArray() ? value->get_array().if_contains(index) : nullptr, name};
}

// Checks neither the kind nor the index: the node must be an object and the index below Size().
// Members() ensures both by giving other kinds an empty range.
JsonMember JsonNode::MemberAt(std::size_t index) const {
  const json::key_value_pair& member = value->get_object().begin()[index];
  const std::string_view key(member.key().data(), member.key().size());
  return {key, JsonNode(&member.value(), key)};
}

std::size_t JsonNode::Size() const {
  if (IsArray()) return value->get_array().size();
  return IsObject() ? value->get_object().size() : 0;
}

std::string JsonNode::Text(std::string_view fallback) const {
  return ScalarText(value).value_or(std::string(fallback));
}
int JsonNode::Int(int fallback) const {
  const auto number = WholeNumber(value);
  // 3000000000 fits an int64 but no int, and gives the fallback instead of wrapping around.
  return number && std::in_range<int>(*number) ? static_cast<int>(*number) : fallback;
}
double JsonNode::Number(double fallback) const { return FiniteNumber(value).value_or(fallback); }
bool JsonNode::Bool(bool fallback) const { return Flag(value).value_or(fallback); }

std::string JsonNode::RequireText() const {
  auto text = ScalarText(value);
  // Refuse() throws, so the empty string after the comma is never returned; it only gives both
  // branches one type.
  return text ? *std::move(text) : (Refuse("a text"), std::string());
}
int JsonNode::RequireInt() const {
  const std::int64_t number = RequireInt64();
  // Separate from the check for a whole number, so that 3000000000 gets a message about its size.
  if (!std::in_range<int>(number)) Refuse("a smaller number");
  return static_cast<int>(number);
}
std::int64_t JsonNode::RequireInt64() const {
  const auto number = WholeNumber(value);
  return number ? *number : (Refuse("a whole number"), 0);
}
double JsonNode::RequireNumber() const {
  const auto number = FiniteNumber(value);
  return number ? *number : (Refuse("a number"), 0);
}
bool JsonNode::RequireBool() const {
  const auto flag = Flag(value);
  return flag ? *flag : (Refuse("true or false"), false);
}

void JsonNode::Refuse(std::string_view expected) const {
  const std::string subject = name.empty() ? "The JSON text" : "\"" + std::string(name) + "\"";
  throw JsonError(subject + " should be " + std::string(expected) + ", but " + KindOf(value));
}

// The whole tree lies in one arena, which is also why parsing is fast.
struct JsonDocument::Tree {
  explicit Tree(std::size_t expectedSize) : Memory(expectedSize) {}

  // Declared before Root, hence destroyed after it: the values of the tree lie in this memory.
  json::monotonic_resource Memory;
  std::optional<json::value> Root;
  std::string Error;
  // How many bytes the parser took.
  std::size_t Length = 0;

  void Parse(std::string_view text, const JsonLimits& limits) {
    if (text.size() > limits.Bytes) {
      Error = "the text is too long";
      return;
    }
    json::parse_options options;
    options.max_depth = limits.Depth;
    json::basic_parser<TreeBuilder> parser(options);
    // Has to precede parsing, or the values would not be allocated in the arena.
    parser.handler().Stack.reset(&Memory);
    json::error_code error;
    // The false says that no more input will come, so an unfinished "{" is an error and not a
    // pause. write_some() stops after the first value and leaves it to the caller to judge the
    // rest.
    Length = parser.write_some(false, text.data(), text.size(), error);
    if (error) {
      Error = error.message() + " at byte " + std::to_string(Length);
    } else {
      Root.emplace(parser.handler().Stack.release());
    }
  }

  // Discards a tree that parsed but isn't acceptable, so that Root and Error are never both set.
  void Refuse(std::string reason) {
    Root.reset();
    Error = std::move(reason);
  }
};

JsonDocument::JsonDocument(std::string_view text, JsonLimits limits) {
  // The parser would reject a byte order mark. Positions in error messages count from behind it.
  if (text.starts_with("\uFEFF")) text.remove_prefix(3);
  auto parsed = std::make_shared<Tree>(text.size());
  parsed->Parse(text, limits);
  if (parsed->Root && parsed->Length < text.size()) {
    parsed->Refuse("more text follows at byte " + std::to_string(parsed->Length));
  }
  // Checked only after a failure, so a text that parses costs no extra pass, and one over the byte
  // limit isn't scanned at all.
  if (!parsed->Root && text.size() <= limits.Bytes &&
      !IsUtf8(text)) {  // one broken name must not cost the whole response
    *this = JsonDocument(ToValidUtf8(text), limits);
    // Going on would replace the repaired tree with the failed one.
    return;
  }
  tree = std::move(parsed);
}

// Unlike the constructor, this neither repairs UTF-8 nor minds what follows the value. The byte
// limit still applies to the whole buffer. The arena starts small because the buffer's size says
// little about the size of its first value.
JsonDocument JsonDocument::AtStartOf(std::string_view buffer, JsonLimits limits) {
  auto parsed = std::make_shared<Tree>(1024);
  parsed->Parse(buffer, limits);
  if (parsed->Root && !parsed->Root->is_structured()) parsed->Refuse("there is no object or list at the start");
  // The parser also takes the blanks after the last bracket, which belong to what follows.
  if (parsed->Root) parsed->Length = buffer.substr(0, parsed->Length).find_last_of("}]") + 1;
  JsonDocument document;
  document.tree = std::move(parsed);
  return document;
}

// Absent both for a default document, which has no tree at all, and for a text that failed to
// parse.
JsonNode JsonDocument::Root() const& { return tree && tree->Root ? JsonNode(*tree->Root) : JsonNode(); }
std::string JsonDocument::Error() const { return tree ? tree->Error : std::string(); }
std::size_t JsonDocument::Length() const { return tree ? tree->Length : 0; }

}  // namespace Engine
