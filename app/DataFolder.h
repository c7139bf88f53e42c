#pragma once

#include <filesystem>
#include <string>

// The folder that this game stores everything in, below the player's own data. On every other server one is another
// player, with a folder apart. A second game in the same folder is refused: each would undo what the other stores.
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
