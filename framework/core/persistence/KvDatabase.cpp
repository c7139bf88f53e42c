#include "framework/core/persistence/KvDatabase.h"

#include "engine/core/Console.h"
#include "engine/core/PlatformInfo.h"
#include "engine/core/Runtime.h"

namespace KvKit {

namespace {

const std::filesystem::path& WithFolder(const std::filesystem::path& file) {
  std::filesystem::create_directories(file.parent_path());
  return file;
}

}  // namespace

KvDatabase::KvDatabase(std::string databaseName)
    : KvDatabase(databaseName, System<PlatformInfo>().DataFolder / (databaseName + ".db")) {}

KvDatabase::KvDatabase(std::string databaseName, const std::filesystem::path& file)
    : connection(WithFolder(file)), name(std::move(databaseName)) {
  if (connection.ReplacesDamagedFile())
    KvDebug::LogError(Format("DB {0} was damaged, and keeps what can be read of it", name), "KvDatabase");
}

void KvDatabase::Flush() {
  Attempt("KvDatabase", [this] { connection.Flush(); });
}

}  // namespace KvKit
