#include "testing/DiskFlushes.h"

#include <chrono>
#include <sys/syscall.h>
#include <unistd.h>

namespace Testing {

static thread_local FlushRecord record;

const FlushRecord& DiskFlushes() { return record; }

static int Count(long call, int file) {
  const auto start = std::chrono::steady_clock::now();
  const auto result = static_cast<int>(::syscall(call, file));
  record.Milliseconds += std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
  ++record.Count;
  return result;
}

}  // namespace Testing

// These take the place of the C library's functions in the whole process.
int fsync(int file) { return Testing::Count(SYS_fsync, file); }
int fdatasync(int file) { return Testing::Count(SYS_fdatasync, file); }
