#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/data/Sqlite.h"

namespace LocalServices {

// The files of the storage, by path: their bytes, and their metadata as JSON.
class StoredFiles {
 public:
  explicit StoredFiles(Engine::Sqlite& file);

  void Save(std::string_view path, std::string_view metadata, std::string_view bytes);
  std::optional<std::string> FindBytes(std::string_view path);
  std::optional<std::string> FindMetadata(std::string_view path);

 private:
  Engine::Sqlite& database;
};

}  // namespace LocalServices
