#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/DateTime.h"
#include "engine/data/Json.h"

// The game's content with today's dates: as the document that players download, and as a tree for the rules.
//
//   const int price = Find(call.Content["items"], "item304")["price"].Int();

namespace LocalServices {

using namespace Engine;

class Content {
 public:
  // Reads the .json files of the folder. Throws when one is broken, or when two hold the same section.
  explicit Content(const std::filesystem::path& folder);

  // Resolves the relative dates for this day. Does nothing while the day stays the same.
  void MoveTo(DateTime now);

  const std::string& Document() const { return document; }
  // The node stays valid as long as this object, and keeps the dates of the day on which it was taken.
  JsonNode operator[](std::string_view section) const { return today[section]; }

  // The response to a request for the remote configuration: a flat object of texts. "@services" stands for the address
  // of these services.
  const std::string& RemoteValues() const { return remoteValues; }

  // The bytes of the downloadable bundles, by name. Each folder in dlc/ is one bundle.
  const std::map<std::string, std::string>& Bundles() const { return bundles; }

  // The web pages in pages/, by name.
  const std::map<std::string, std::string>& Pages() const { return pages; }

 private:
  std::vector<JsonDocument> files;
  DateTime day;
  std::string document;
  JsonDocument today;
  std::map<DateTime, JsonDocument> days;  // the tree of every day so far: callers may still hold its nodes
  std::string remoteValues;
  std::map<std::string, std::string> bundles;
  std::map<std::string, std::string> pages;
};

// The content folder of the installation, whatever the working directory is.
std::filesystem::path FindContentFolder();

// The entry of a list with this id; absent when there is none.
JsonNode Find(JsonNode list, std::string_view id);

// The midnight that a text such as "@today" or "@week+5d" stands for. Throws std::invalid_argument.
DateTime RelativeDate(std::string_view text, DateTime now);

// Whether it is the week that a text such as "@week 2/3" stands for: the second of every three. Throws
// std::invalid_argument.
bool IsWeek(std::string_view text, DateTime now);

}  // namespace LocalServices
