#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/DateTime.h"
#include "engine/data/Json.h"

// The game's content as it is today: the document that players download, and the same as a tree for the rules.
//
//   const int price = Find(call.Content["items"], "item304")["price"].Int();

namespace LocalServices {

using namespace Engine;

class Content {
 public:
  // Reads the .json files of the folder. Throws when one is broken, or when two hold the same section.
  explicit Content(const std::filesystem::path& folder);

  // Turns the relative dates into those of the day. Costs nothing while the day stays the same.
  void MoveTo(DateTime now);

  const std::string& Document() const { return document; }
  // The node stays valid as long as this object, and keeps the dates of the day on which it was taken.
  JsonNode operator[](std::string_view section) const { return today[section]; }

  // What remote configuration answers: a flat object of texts.
  const std::string& RemoteValues() const { return remoteValues; }

 private:
  std::vector<JsonDocument> files;
  DateTime day;
  std::string document;
  JsonDocument today;
  std::map<DateTime, JsonDocument> days;  // the tree of every day so far: callers may still hold its nodes
  std::string remoteValues;
};

// The content folder of the installation, whatever the working directory is.
std::filesystem::path FindContentFolder();

// The entry of a list with that id; absent when there is none.
JsonNode Find(JsonNode list, std::string_view id);

// "@today", "@week+5d": the midnight that it stands for. Throws std::invalid_argument.
DateTime RelativeDate(std::string_view text, DateTime now);

}  // namespace LocalServices
