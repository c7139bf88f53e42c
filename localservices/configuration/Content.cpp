#include "localservices/configuration/Content.h"

#include <algorithm>
#include <set>
#include <stdexcept>

#include "engine/assets/AssetBundle.h"
#include "engine/assets/Assets.h"
#include "engine/data/Files.h"
#include "engine/data/JsonWriter.h"
#include "engine/data/Text.h"

namespace LocalServices {
namespace {

std::string ReadOrThrow(const std::filesystem::path& file) {
  auto bytes = ReadFile(file);
  if (!bytes) throw std::runtime_error(bytes.error().Text);
  return std::move(*bytes);
}

JsonDocument Load(const std::filesystem::path& file) {
  const JsonDocument document(ReadOrThrow(file));
  if (!document.Root().IsObject()) throw std::runtime_error(file.string() + ": no JSON object. " + document.Error());
  return document;
}

void WriteWithDates(JsonWriter& writer, JsonNode node, DateTime now) {
  if (node.IsObject()) {
    writer.BeginObject();
    for (const auto [name, value] : node.Members()) {
      writer.Name(name);
      WriteWithDates(writer, value, now);
    }
    writer.EndObject();
  } else if (node.IsArray()) {
    writer.BeginArray();
    for (const JsonNode item : node.Items()) WriteWithDates(writer, item, now);
    writer.EndArray();
  } else if (node.IsText() && node.Text().starts_with('@')) {
    const std::string text = node.Text();
    if (text.contains('/'))
      writer.Bool(IsWeek(text, now));
    else
      writer.Text(RelativeDate(text, now).ToIso());
  } else {
    writer.Node(node);
  }
}

std::string AsFlatTexts(const JsonDocument& values) {
  JsonWriter writer;
  writer.BeginObject();
  for (const auto [name, value] : values.Root().Members()) {
    writer.Name(name);
    writer.Text(value.IsText() ? value.Text() : ToJson(value));
  }
  writer.EndObject();
  return writer.Take();
}

std::string PackBundle(const std::filesystem::path& folder) {
  AssetBundle::Contents assets;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
    if (entry.is_regular_file()) assets[entry.path().lexically_relative(folder).string()] = ReadOrThrow(entry.path());
  return AssetBundle(std::move(assets)).Encode();
}

std::map<std::string, std::string> PackBundles(const std::filesystem::path& folder) {
  std::map<std::string, std::string> bundles;
  std::error_code missing;
  for (const auto& entry : std::filesystem::directory_iterator(folder, missing))
    if (entry.is_directory()) bundles[entry.path().filename().string()] = PackBundle(entry.path());
  return bundles;
}

std::map<std::string, std::string> ReadPages(const std::filesystem::path& folder) {
  std::map<std::string, std::string> pages;
  std::error_code missing;
  for (const auto& entry : std::filesystem::directory_iterator(folder, missing))
    if (entry.path().extension() == ".html") pages[entry.path().stem().string()] = ReadOrThrow(entry.path());
  return pages;
}

}  // namespace

Content::Content(const std::filesystem::path& folder)
    : remoteValues(AsFlatTexts(Load(folder / "remote/values.json"))),
      bundles(PackBundles(folder / "dlc")),
      pages(ReadPages(folder / "pages")) {
  std::set<std::string> sections;
  for (const auto& entry : std::filesystem::directory_iterator(folder)) {
    if (entry.path().extension() != ".json") continue;
    files.push_back(Load(entry.path()));
    for (const auto [section, value] : files.back().Root().Members()) {
      if (sections.emplace(section).second) continue;
      throw std::runtime_error(entry.path().string() + ": another file has the section " + std::string(section));
    }
  }
}

void Content::MoveTo(DateTime now) {
  if (!document.empty() && now.Date() == day) return;
  JsonWriter writer;
  writer.BeginObject();
  for (const JsonDocument& file : files) {
    for (const auto [section, value] : file.Root().Members()) {
      writer.Name(section);
      WriteWithDates(writer, value, now);
    }
  }
  writer.EndObject();
  document = writer.Take();
  day = now.Date();
  today = days.try_emplace(day, document).first->second;
}

std::filesystem::path FindContentFolder() { return Assets::FindFolder().parent_path() / "localservices/content"; }

JsonNode Find(JsonNode list, std::string_view id) {
  const auto items = list.Items();
  const auto found = std::find_if(items.begin(), items.end(), [&](JsonNode item) { return item["id"].Text() == id; });
  return found == items.end() ? JsonNode() : *found;
}

static DateTime MondayOf(DateTime now) { return now.Date() - TimeSpan::FromDays((now.DayOfWeek() + 6) % 7); }

DateTime RelativeDate(std::string_view text, DateTime now) {
  const std::size_t plus = std::min(text.find('+'), text.size());
  const std::string_view start = text.substr(0, plus);
  std::string_view days = text.substr(plus);
  if (start != "@today" && start != "@week") throw std::invalid_argument(std::string(text));
  const DateTime midnight = start == "@week" ? MondayOf(now) : now.Date();
  if (days.empty()) return midnight;
  if (!days.ends_with('d')) throw std::invalid_argument(std::string(text));
  const auto count = ParseInt(days.substr(1, days.size() - 2));
  if (!count) throw std::invalid_argument(std::string(text));
  return midnight + TimeSpan::FromDays(*count);
}

bool IsWeek(std::string_view text, DateTime now) {
  constexpr std::string_view start = "@week ";
  const std::size_t slash = text.find('/');
  if (!text.starts_with(start) || slash == text.npos) throw std::invalid_argument(std::string(text));
  const auto week = ParseInt(text.substr(start.size(), slash - start.size())), weeks = ParseInt(text.substr(slash + 1));
  if (!week || !weeks || *week < 1 || *week > *weeks) throw std::invalid_argument(std::string(text));
  const DateTime firstMonday(2024, 1, 1, 0, 0, 0, DateTimeKind::Utc);
  return (MondayOf(now) - firstMonday).Days() / 7 % *weeks == *week - 1;
}

}  // namespace LocalServices
