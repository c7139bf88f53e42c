#pragma once

#include <filesystem>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "framework/KvKit.h"

namespace KvKit {

// An archive on the device. Two are equal when their paths are.
class SaveFileInfo {
 public:
  SaveFileInfo(std::string information, std::filesystem::path path)
      : gameInformation(std::move(information)), archivePath(std::move(path)) {
    if (archivePath.empty()) throw std::invalid_argument("String null or empty: path");
  }

  const std::string& GameInformation() const { return gameInformation; }
  const std::filesystem::path& ArchivePath() const { return archivePath; }
  bool operator==(const SaveFileInfo& other) const { return archivePath == other.archivePath; }

 private:
  std::string gameInformation;
  std::filesystem::path archivePath;
};

// Saved games on the device, in the folder "LocalSaves" of the app's data.
//
//   const SaveFileInfo saved = KvApp::LocalSave().Save();
//   KvApp::LocalSave().Load(saved);  // the app launches again, with the saved files
//
// An installation has one archive, which each Save replaces. Archives that were copied into the folder are listed too,
// from the next start on. Save and Load throw when they fail, and then change no file.
class IKvLocalSave {
 public:
  virtual ~IKvLocalSave() = default;

  virtual const std::vector<SaveFileInfo>& GetSaveFiles() const = 0;
  virtual SaveFileInfo Save() = 0;
  virtual void Load(const SaveFileInfo& fileInfo) = 0;  // one of the list
};

}  // namespace KvKit
