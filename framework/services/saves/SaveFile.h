#pragma once

#include <boost/describe/class.hpp>
#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/data/DateTime.h"
#include "framework/KvKit.h"

namespace KvKit {

// Describes a save. An archive stores these members under their names, in this order.
struct SaveFileHeader {
  std::string GameEngine;
  std::vector<std::string> FilesOrder;                 // the paths, in the order of the files' bytes in the archive
  std::vector<std::pair<std::string, int>> FileSizes;  // by path
  int ArchiveFixtureVersion = 0;                       // of the archive's layout
  int GameFixtureVersion = 0;                          // of the game's data: see FixtureManager
  int LibraryFixtureVersion = 0;                       // of the framework's data
  std::optional<std::string> GameInformationText;      // the game's own description
  std::string CloudSaveID;                             // identifies the installation
  DateTime UtcTimestamp;
};
BOOST_DESCRIBE_STRUCT(SaveFileHeader, (),
                      (GameEngine, FilesOrder, FileSizes, ArchiveFixtureVersion, GameFixtureVersion,
                       LibraryFixtureVersion, GameInformationText, CloudSaveID, UtcTimestamp))

// A saved game in memory: copies of some of the app's files. The paths are absolute until the save is encoded.
struct SaveFile {
  SaveFileHeader Header;
  std::map<std::string, std::string> FilesInSave;  // the bytes of each path
};

class SaveFileBuilder {
 public:
  // Reads the files. Throws std::invalid_argument for an empty list or a repeated path, and std::runtime_error for a
  // file that can't be read.
  static SaveFile CreateSaveFile(const std::vector<std::filesystem::path>& filesPaths, int gameFixture,
                                 int libraryFixture, std::string gameInformation, std::string saveId);
};

}  // namespace KvKit
