#pragma once

#include <algorithm>
#include <csignal>
#include <sys/resource.h>

namespace Testing {

// A disk without free space: as long as this exists, no file of the process can grow.
class FullDisk {
 public:
  FullDisk() {
    std::signal(SIGXFSZ, SIG_IGN);  // so that a write fails, and doesn't end the process
    SetLimit(0);
  }
  ~FullDisk() { SetLimit(RLIM_INFINITY); }
  FullDisk(const FullDisk&) = delete;
  FullDisk& operator=(const FullDisk&) = delete;

 private:
  static void SetLimit(rlim_t bytes) {
    rlimit limit{};
    getrlimit(RLIMIT_FSIZE, &limit);
    limit.rlim_cur = std::min(bytes, limit.rlim_max);
    setrlimit(RLIMIT_FSIZE, &limit);
  }
};

}  // namespace Testing
