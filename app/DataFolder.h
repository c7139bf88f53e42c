#pragma once

#include <filesystem>
#include <string>

// The folder in which the game stores everything, below the user's data directory. Each server has its own folder,
// and so its own player. The folder is locked, because two running games would overwrite each other's data.
class DataFolder {
 public:
  explicit DataFolder(const std::string& server);
  ~DataFolder();
  DataFolder(const DataFolder&) = delete;
  DataFolder& operator=(const DataFolder&) = delete;

  const std::filesystem::path Path;

 private:
  int handle;
};
