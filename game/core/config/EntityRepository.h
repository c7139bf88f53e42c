#pragma once

#include <concepts>
#include <deque>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/data/Json.h"
#include "engine/data/TypeName.h"
#include "game/Gavelon.h"

// Repositories of the server's configuration: records by id.
//
//   struct EmojiConfig {
//     std::string id, asset;
//     void Init(JsonNode node) {
//       id = node["id"].RequireText();          // a record without it is logged and left out
//       asset = node["asset"].Text();           // may be missing
//     }
//   };
//   class EmojiRepository : public EntityRepository<EmojiConfig> {};      // and a row in game/config.cpp
//
//   const EmojiConfig* emoji = GameServices::GetService<EmojiRepository>().GetConfig("emoji_cry");
//
// Rules:
// - A record's address is stable for as long as the game runs, so pointers to it may be kept. A later configuration
//   changes the record in place; one that the configuration no longer has stays as it was.
// - Records are in the order in which their ids first appeared.

namespace Gavelon {

// A record that reads itself from its part of the configuration. It throws a JsonError when it can't be used.
template <class Record>
concept EntityConfig =
    std::default_initializable<Record> && requires(Record record, JsonNode node) { record.Init(node); };

// The id under which a record is kept. A record that has none declares its own overload.
template <class Record>
const std::string& KeyOf(const Record& record) {
  if constexpr (requires { record.Id; })
    return record.Id;
  else
    return record.id;
}

void LogInvalidId(std::string_view repository, std::string_view record, std::string_view id);
void LogMalformed(std::string_view record, std::string_view id, const JsonError& error);

template <EntityConfig Record>
class EntityRepository {
 public:
  using Config = Record;

  EntityRepository() = default;
  EntityRepository(const EntityRepository&) = delete;
  EntityRepository& operator=(const EntityRepository&) = delete;

  // The record with the id. Logs an error and returns null when there is none.
  template <class Self>
  const Record* GetConfig(this const Self& self, std::string_view id) {
    const Record* found = self.FindConfig(id);
    if (!found) LogInvalidId(ShortTypeName<Self>(), ShortTypeName<Record>(), id);
    return found;
  }

  // The same without the error, for an id that may be missing.
  const Record* FindConfig(std::string_view id) const {
    const auto found = byId.find(id);
    return found == byId.end() ? nullptr : found->second;
  }

  const std::deque<Record>& GetAllConfigs() const { return records; }

  void AddConfig(Record record) {
    const auto [place, isNew] = byId.try_emplace(KeyOf(record));
    if (isNew)
      place->second = &records.emplace_back(std::move(record));
    else
      *place->second = std::move(record);
  }

  void ReadSection(JsonNode section) {
    for (JsonNode node : section.Items()) {
      try {
        Record record;
        record.Init(node);
        if (KeyOf(record).empty()) node["id"].Refuse("an id");
        AddConfig(std::move(record));
      } catch (const JsonError& error) {
        LogMalformed(ShortTypeName<Record>(), node["id"].Text(), error);
      }
    }
  }

  bool IsEmpty() const { return records.empty(); }

 private:
  std::deque<Record> records;
  std::map<std::string, Record*, std::less<>> byId;
};

// The record of a section that is one object. Until the first configuration has been read, it has its defaults.
template <EntityConfig Record>
class SingleConfigRepository {
 public:
  using Config = Record;

  const Record& GetConfig() const { return config; }
  void AddConfig(Record record) { config = std::move(record); }

  void ReadSection(JsonNode section) {
    Record record;
    if (section) record.Init(section);
    AddConfig(std::move(record));
  }

  bool IsEmpty() const { return false; }

 private:
  Record config;
};

// For Init(). A member that isn't a number is logged, and the value stays as it was.
void ReadNumber(JsonNode node, double& value);

std::vector<std::string> TextsOf(JsonNode list);

template <EntityConfig Record>
std::vector<Record> RecordsOf(JsonNode list) {
  std::vector<Record> records(list.Size());
  for (std::size_t i = 0; i < records.size(); ++i) records[i].Init(list[i]);
  return records;
}

}  // namespace Gavelon
