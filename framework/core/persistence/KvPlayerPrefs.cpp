#include "framework/core/persistence/KvPlayerPrefs.h"

#include "engine/data/Text.h"

namespace KvKit {

namespace {

LibraryDatabase& Database() { return LibraryDatabase::Instance(); }

// "KvKit.StoreName", "int", "vector<string>": how the table names types.
std::string DisplayName(std::string_view typeName) {
  std::string name = Replace(typeName, "std::basic_string<char>", "string");
  for (const std::string_view prefix : {"std::", "Engine::"}) name = Replace(name, prefix, "");
  return Replace(name, "::", ".");
}

}  // namespace

bool KvPlayerPrefs::HasKey(std::string_view id) { return Database().LoadPreference(id).has_value(); }
void KvPlayerPrefs::DeleteValue(std::string_view id) { Database().DeletePreference(id); }
void KvPlayerPrefs::Flush() { Database().Flush(); }
std::vector<KvUserPrefs> KvPlayerPrefs::GetAllUserPrefs() { return Database().GetTable<KvUserPrefs>(); }

void KvPlayerPrefs::Save(std::string_view id, std::string json, std::string_view typeName) {
  Database().SavePreference({{std::string(id), std::move(json)}, DisplayName(typeName)});
}

std::optional<std::string> KvPlayerPrefs::Load(std::string_view id) {
  auto row = Database().LoadPreference(id);
  if (!row) return std::nullopt;
  return std::move(row->data);
}

}  // namespace KvKit
