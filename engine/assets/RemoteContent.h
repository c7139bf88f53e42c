#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Owner.h"
#include "engine/core/Task.h"

namespace Engine {

// The state of a download. The caller keeps it and polls it.
struct ContentDownload {
  double Fraction = 0;
  bool IsDone = false;
  bool HasSucceeded = false;
  std::string Error;
};

// Simulates content that must be downloaded before the first start. The game ships with all its content, so nothing is
// missing unless a test or the command line sets it:
//
//   remote.MissingBytes = 13'107'200;    // 12.5 MB
//   remote.FailNext(0.37, "The connection was lost");
//   remote.SizeFailure = "No connection";    // DownloadSize fails
class RemoteContent : public Owner {
 public:
  static constexpr bool IsSystem = true;

  // The number of bytes to download for the keys. The task fails when `SizeFailure` is set.
  Task<std::int64_t> DownloadSize(std::vector<std::string> keys);
  std::shared_ptr<const ContentDownload> Download(std::vector<std::string> keys);

  std::int64_t MissingBytes = 0;
  std::string SizeFailure;
  double BytesPerSecond = 4 << 20;
  // Makes the next download fail at this fraction. Call it once for each download that should fail.
  void FailNext(double fraction, std::string error) { failures.push_back({fraction, std::move(error)}); }

 private:
  struct Failure {
    double fraction;
    std::string error;
  };
  Task<> Run(std::shared_ptr<ContentDownload> download);

  std::vector<Failure> failures;
};

}  // namespace Engine
