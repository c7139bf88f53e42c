#pragma once

#include <string>
#include <vector>

#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"
#include "game/core/popups/screens/BasicPopup.h"

namespace Gavelon {

// Dispatched when all missing content has been downloaded.
struct OnExitPopupSignal {};

// The popup that shows how much content is missing and downloads it. The player can't skip it: after a failure its
// button retries.
class DownloadContentView final : public BasicPopup {
 public:
  Ref<Label> description;
  Ref<Button> downloadButton;
  Ref<Label> downloadProgress;
  Ref<Slider> progressBar;

  void StartConfig(double sizeInMB, std::vector<std::string> contentKeys);

 protected:
  Task<> DoClose() override;

 private:
  void ShowSize();
  void ShowProgress(int percentage);
  void ShowBar(bool isDownloading);
  void OnClickOk();
  Task<> Download();
  void Fail(const std::string& message, double startTime);

  double downloadSizeInMB = 0;
  std::vector<std::string> keys;
  int lastPercentage = 0;
  bool hasError = false;
};

void BuildDownloadContentPopup(Object& root);

}  // namespace Gavelon
