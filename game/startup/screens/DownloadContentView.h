#pragma once

#include <string>
#include <vector>

#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"
#include "game/core/popups/screens/BasicPopup.h"

namespace Gavelon {

// All content that was missing is there now.
struct OnExitPopupSignal {};

// Tells the player how much has yet to be downloaded, and downloads it. There is no way past it: after a failure the
// player tries again.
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
