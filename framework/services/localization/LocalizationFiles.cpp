#include "framework/services/localization/LocalizationFiles.h"

#include <algorithm>
#include <boost/json/basic_parser_impl.hpp>
#include <fmt/format.h>
#include <unordered_map>

#include "engine/data/Json.h"
#include "engine/data/Text.h"

namespace KvKit {
namespace {

namespace json = boost::json;

// Builds the tables from the parser's events. A parsed tree would have lost both the lines and the duplicate keys.
class TableBuilder {
 public:
  static constexpr std::size_t max_object_size = -1, max_array_size = -1, max_key_size = -1, max_string_size = -1;
  using Error = json::error_code;
  using Chars = json::string_view;

  struct Location {
    std::string_view path;
    int line = 0;
    std::string Text() const { return fmt::format("assets/{}.json:{}", path, line); }
  };

  LocalizationData data;
  Location here;

  [[noreturn]] void Fail(std::string_view message) const {
    throw JsonError(fmt::format("{}: {}", here.Text(), message));
  }

  bool on_object_begin(Error&) { return ++depth <= textDepth || Refuse(); }
  bool on_object_end(std::size_t, Error&) { return --depth, true; }
  bool on_key_part(Chars part, std::size_t, Error&) { return Append(part), true; }
  bool on_string_part(Chars part, std::size_t, Error&) { return Append(part), true; }
  bool on_key(Chars part, std::size_t, Error&) {
    depth == textDepth ? StartText(Complete(part)) : StartLanguage(Complete(part));
    return true;
  }
  bool on_string(Chars part, std::size_t, Error&) {
    if (depth != textDepth) Refuse();
    *text = Complete(part);
    return true;
  }

  bool on_array_begin(Error&) { return Refuse(); }
  bool on_array_end(std::size_t, Error&) { return Refuse(); }
  bool on_number_part(Chars, Error&) { return Refuse(); }
  bool on_int64(std::int64_t, Chars, Error&) { return Refuse(); }
  bool on_uint64(std::uint64_t, Chars, Error&) { return Refuse(); }
  bool on_double(double, Chars, Error&) { return Refuse(); }
  bool on_bool(bool, Error&) { return Refuse(); }
  bool on_null(Error&) { return Refuse(); }

  bool on_document_begin(Error&) { return true; }
  bool on_document_end(Error&) { return true; }
  bool on_comment_part(Chars, Error&) { return true; }
  bool on_comment(Chars, Error&) { return true; }

 private:
  static constexpr int textDepth = 2;

  bool Refuse() const { Fail("expected an object of languages, each an object of texts"); }
  void Append(Chars part) { pending.append(part.data(), part.size()); }
  std::string Complete(Chars lastPart) { return Append(lastPart), std::exchange(pending, {}); }

  void StartLanguage(std::string name) {
    language = std::size_t(std::ranges::find(data, name, &LocalizationData::value_type::first) - data.begin());
    if (language == data.size()) data.emplace_back(std::move(name), LocalizationTexts());
  }

  void StartText(const std::string& key) {
    auto& [name, texts] = data[language];
    const auto [first, isNew] = definitions[language].try_emplace(key, here);
    if (!isNew) Fail(fmt::format("the key \"{}\" of \"{}\" is already defined at {}", key, name, first->second.Text()));
    text = &texts[key];
  }

  int depth = 0;
  std::size_t language = 0;     // the index in `data`
  std::string* text = nullptr;  // of the last key
  std::string pending;          // the parser delivers a string in parts
  std::unordered_map<std::size_t, std::unordered_map<std::string, Location>> definitions;  // by language and key
};

// The parser is fed line by line, so that the builder knows where it is.
void ParseFile(json::basic_parser<TableBuilder>& parser, std::string_view path, std::string_view text) {
  TableBuilder& builder = parser.handler();
  parser.reset();
  builder.here = {path, 0};
  if (text.starts_with("\uFEFF")) text.remove_prefix(3);
  do {
    ++builder.here.line;
    const std::string_view line = text.substr(0, std::min(text.find('\n'), text.size() - 1) + 1);
    text.remove_prefix(line.size());
    json::error_code error;
    const std::size_t used = parser.done() ? 0 : parser.write_some(!text.empty(), line.data(), line.size(), error);
    if (error) builder.Fail(error.message());
    if (!Trim(line.substr(used)).empty()) builder.Fail("more text follows the object");
  } while (!text.empty());
}

}  // namespace

LocalizationData ReadLocalizationFiles(const Assets& assets, std::string_view path) {
  std::vector<std::string> files = assets.TextsIn(path);
  if (assets.HasText(path)) files.emplace(files.begin(), path);
  json::basic_parser<TableBuilder> parser({});
  for (const std::string& file : files) ParseFile(parser, file, assets.ReadText(file).value_or(""));
  return std::move(parser.handler().data);
}

}  // namespace KvKit
