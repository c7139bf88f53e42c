#include "framework/core/persistence/KvPlayerPrefs.h"

#include "engine/core/Runtime.h"
#include "engine/data/Text.h"

namespace KvKit {

namespace {

// "KvKit.StoreName", "int", "vector<string>": how the table names types.
std::string DisplayName(std::string_view typeName) {
  std::string name = Replace(typeName, "std::basic_string<char>", "string");
  for (const std::string_view prefix : {"std::", "Engine::"}) name = Replace(name, prefix, "");
  return Replace(name, "::", ".");
}

class KvDBPlayerPrefs final : public IPlayerPrefs {
 public:
  bool HasKey(std::string_view id) override { return Database().HasKey<KvUserPrefs>(id); }
  void DeleteValue(std::string_view id) override { Database().DeleteValue<KvUserPrefs>(id); }
  std::vector<KvUserPrefs> GetAllUserPrefs() override { return Database().GetTable<KvUserPrefs>(); }

 protected:
  void Save(std::string_view id, std::string json, std::string_view typeName) override {
    Database().InsertData(KvUserPrefs{{std::string(id), std::move(json)}, DisplayName(typeName)});
  }
  std::optional<std::string> Load(std::string_view id) override {
    auto row = Database().LoadById<KvUserPrefs>(id);
    if (!row) return std::nullopt;
    return std::move(row->data);
  }

 private:
  static LibraryDatabase& Database() { return LibraryDatabase::Instance(); }
};

}  // namespace

IPlayerPrefs& KvPlayerPrefs::Instance() { return System<KvDBPlayerPrefs>(); }

}  // namespace KvKit
