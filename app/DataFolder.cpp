#include "app/DataFolder.h"

#include <cerrno>
#include <chrono>
#include <cstdlib>
#include <fcntl.h>
#include <pwd.h>
#include <stdexcept>
#include <sys/file.h>
#include <thread>
#include <unistd.h>

#include "engine/data/Encoding.h"

using namespace std::chrono_literals;

// Null unless it is an absolute path. An empty or a relative one would put the data into the working directory.
static const char* FolderFrom(const char* variable) {
  const char* folder = std::getenv(variable);
  return folder && *folder == '/' ? folder : nullptr;
}

static std::filesystem::path DataHome() {
  if (const char* data = FolderFrom("XDG_DATA_HOME")) return data;
  const char* home = FolderFrom("HOME");
  const passwd* player = getpwuid(getuid());
  if (!home) home = player ? player->pw_dir : "/";
  return std::filesystem::path(home) / ".local/share";
}

static std::filesystem::path MakeFolder(const std::string& server) {
  auto folder = DataHome() / "gavelon";
  create_directories(folder);
  // It holds receipts, and the keys to the player's account. A file system may know no owners.
  std::error_code ignored;
  permissions(folder, std::filesystem::perms::owner_all, ignored);
  if (!server.empty()) create_directories(folder /= Engine::PercentEncode(server));
  if (access(folder.c_str(), W_OK) != 0) throw std::runtime_error("nothing can be stored in " + folder.string());
  return folder;
}

DataFolder::DataFolder(const std::string& server)
    : Path(MakeFolder(server)), handle(open(Path.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)) {
  // A game that was killed a moment ago may not have let go of it yet.
  for (int attempt = 0; attempt < 20; ++attempt) {
    if (flock(handle, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return;
    std::this_thread::sleep_for(100ms);
  }
  close(handle);
  throw std::runtime_error("it runs already, with the data in " + Path.string() +
                           ". For a second player, set XDG_DATA_HOME to the full path of another folder");
}

DataFolder::~DataFolder() { close(handle); }
