#pragma once

#include <expected>
#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <variant>

#include "engine/data/Files.h"

// The engine's own small preference store: texts and whole numbers by key, in one file. Login, push tokens and user
// properties live here. The game's preferences are rows of its database, not entries of this store.
//
// Rules:
// - A value that is missing, or of the other type, reads as the fallback.
// - Changes are in memory until Flush(), which the engine calls when the game pauses or ends; so does the destructor.
// - Nothing written before is lost when writing fails. A file that can't be read gives an empty store: log Problem().

namespace Engine {

class EngineStore {
 public:
  static constexpr bool IsSystem = true;

  explicit EngineStore(std::filesystem::path file);
  ~EngineStore();
  EngineStore(const EngineStore&) = delete;
  EngineStore& operator=(const EngineStore&) = delete;

  // Why the file couldn't be read; empty when it could, or when there was none yet.
  const std::string& Problem() const { return problem; }

  std::string Text(std::string_view key, std::string_view fallback = {}) const;
  int Int(std::string_view key, int fallback = 0) const;
  bool Has(std::string_view key) const { return values.contains(key); }

  void SetText(std::string_view key, std::string_view value);
  void SetInt(std::string_view key, int value);
  void Delete(std::string_view key);
  std::expected<void, FileError> Flush();  // writes only when something changed

 private:
  using Value = std::variant<std::string, int>;
  void Set(std::string_view key, Value value);

  std::filesystem::path file;
  std::map<std::string, Value, std::less<>> values;
  std::string problem;
  bool changed = false;
};

}  // namespace Engine
