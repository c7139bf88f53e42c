#pragma once

#include <string>

#include "engine/core/Event.h"
#include "framework/services/saves/SaveFile.h"

namespace KvKit {

// Copies the game's and the framework's files into a save, and writes a save back over them. IKvLocalSave keeps saves
// on the device, and ICloudSaveServices in the cloud.
class ISaveArchive {
 public:
  virtual ~ISaveArchive() = default;

  // KvArguments can replace the default handler of each event.
  Event<> ArchiveStarting;  // before the files are read; by default all modules store their state
  Event<> SaveRestoring;    // before the files are replaced; by default the app shuts down
  Event<> SaveRestored;     // afterwards, even if that has failed; by default the app launches again

  // Identifies this installation's saves. It is generated on first use, and no restore changes it.
  virtual std::string GetCurrentSaveId() = 0;
  // False if the save's data is of a newer version than this app's.
  virtual bool CheckCompatibility(const SaveFileHeader& saveFileHeader) const = 0;
  // Replaces all of the save's files, or throws and replaces none. An incompatible save raises no event.
  virtual void RestoreSave(const SaveFile& saveFile) = 0;
  // Throws if a file can't be read.
  virtual SaveFile CreateSave() = 0;
};

}  // namespace KvKit
