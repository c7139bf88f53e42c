#include "testing/Folders.h"

#include <cstdlib>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

namespace Testing {

namespace fs = std::filesystem;

TemporaryFolder::TemporaryFolder() {
  std::string name = (fs::temp_directory_path() / "stage-XXXXXX").string();
  if (!mkdtemp(name.data())) throw std::runtime_error("Can't create a temporary folder");
  path = name;
}

TemporaryFolder::~TemporaryFolder() {
  std::error_code ignored;
  fs::remove_all(path, ignored);
}

// The files keep their times.
static void Copy(const fs::path& from, const fs::path& to) {
  fs::copy(from, to, fs::copy_options::recursive | fs::copy_options::overwrite_existing);
  for (const fs::directory_entry& entry : fs::recursive_directory_iterator(from))
    fs::last_write_time(to / entry.path().lexically_relative(from), entry.last_write_time());
}

FolderSnapshot::FolderSnapshot(fs::path original) : folder(std::move(original)) { Copy(folder, copy.Path()); }

void FolderSnapshot::Restore() const {
  const std::vector<fs::path> entries(fs::recursive_directory_iterator(folder), {});
  for (const fs::path& entry : entries)
    if (!exists(copy.Path() / entry.lexically_relative(folder))) fs::remove_all(entry);
  Copy(copy.Path(), folder);
}

}  // namespace Testing
