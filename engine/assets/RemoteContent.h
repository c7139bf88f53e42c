#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Owner.h"
#include "engine/core/Task.h"

namespace Engine {

// A download under way, or ended. Whoever started it holds it as long as it looks at it.
struct ContentDownload {
  double Fraction = 0;
  bool IsDone = false;
  bool HasSucceeded = false;
  std::string Error;
};

// The game's content that doesn't ship with it and is downloaded before the first start. All of it is here, so nothing
// is missing until a test or the command line says so:
//
//   remote.MissingBytes = 13'107'200;    // 12.5 MB
//   remote.FailNext(0.37, "The connection was lost");
//   remote.SizeFailure = "No connection";    // nobody knows how much is missing
class RemoteContent : public Owner {
 public:
  static constexpr bool IsSystem = true;

  // How much must be downloaded for the keys. Fails when it can't be found out.
  Task<std::int64_t> DownloadSize(std::vector<std::string> keys);
  std::shared_ptr<const ContentDownload> Download(std::vector<std::string> keys);

  std::int64_t MissingBytes = 0;
  std::string SizeFailure;
  double BytesPerSecond = 4 << 20;
  // The next download stops there; one call for each that shall fail.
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
