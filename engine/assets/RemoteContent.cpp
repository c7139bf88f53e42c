/*
 * Plays out a pretend download frame by frame. Download returns the shared state at once, while
 * Run raises its fraction to 1, or to that of the oldest queued failure, and then sets the
 * outcome.
 */
#include "engine/assets/RemoteContent.h"

#include <algorithm>
#include <stdexcept>

#include "engine/core/Waits.h"

namespace Engine {

Task<std::int64_t> RemoteContent::DownloadSize(std::vector<std::string> keys) {
  co_await RealSeconds(0);
  if (!SizeFailure.empty()) throw std::runtime_error(SizeFailure);
  co_return keys.empty() ? 0 : MissingBytes;
}

std::shared_ptr<const ContentDownload> RemoteContent::Download(std::vector<std::string> keys) {
  auto download = std::make_shared<ContentDownload>();
  if (keys.empty()) download->Fraction = 1;
  Run(download);
  return download;
}

Task<> RemoteContent::Run(std::shared_ptr<ContentDownload> download) {
  Failure end{1, ""};
  if (!failures.empty()) {
    end = std::move(failures.front());
    failures.erase(failures.begin());
  }
  while (download->Fraction < end.fraction) {
    co_await NextFrame();
    const double arrived = System<Clock>().RealDelta() * BytesPerSecond;
    // At 4,194,304 bytes a second, a frame of 0.1 s adds 0.032 to a download of 13,107,200 bytes.
    // With nothing missing, one step completes it.
    const double step = MissingBytes > 0 ? arrived / static_cast<double>(MissingBytes) : 1;
    download->Fraction = std::min(end.fraction, download->Fraction + step);
  }
  co_await NextFrame();  // lets a progress bar show the last value
  download->Error = end.error;
  download->HasSucceeded = end.error.empty();
  download->IsDone = true;
  // After a success, DownloadSize returns 0.
  if (download->HasSucceeded) MissingBytes = 0;
}

}  // namespace Engine
