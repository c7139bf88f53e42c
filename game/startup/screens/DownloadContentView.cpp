#include "game/startup/screens/DownloadContentView.h"

#include <fmt/ranges.h>
#include <utility>

#include "engine/assets/RemoteContent.h"
#include "engine/core/Waits.h"
#include "engine/data/Format.h"
#include "engine/data/Text.h"
#include "engine/ui/Widgets.h"
#include "framework/core/analytics/KvAnalytics.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "framework/services/localization/Localize.h"
#include "game/core/constants/DownloadContentConstants.h"
#include "game/core/screens/TitleScreen.h"

namespace Gavelon {

using Events = AnalyticsDownloadContentConstants;
using Parameters = AnalyticsParametersDownloadContentConstants;
using Texts = LocalizationKeyDownloadContentConstants;

void DownloadContentView::StartConfig(double sizeInMB, std::vector<std::string> contentKeys) {
  downloadSizeInMB = sizeInMB;
  keys = std::move(contentKeys);
  ShowSize();
  ShowBar(false);
  downloadButton->Clicked.Listen(*this, [this] { OnClickOk(); });
}

void DownloadContentView::ShowSize() {
  Localize(*description, Texts::DownloadContentDescription, Format("{0:0.##}", downloadSizeInMB));
}

void DownloadContentView::ShowProgress(int percentage) {
  lastPercentage = percentage;
  downloadProgress->SetText(Format("{0}%", percentage));
  progressBar->SetValue(static_cast<float>(percentage) / 100);
}

void DownloadContentView::ShowBar(bool isDownloading) {
  downloadButton->GetObject().SetActive(!isDownloading);
  downloadProgress->GetObject().SetActive(isDownloading);
  progressBar->GetObject().SetActive(isDownloading);
}

void DownloadContentView::OnClickOk() {
  ShowBar(true);
  ShowProgress(0);
  if (std::exchange(hasError, false))
    ShowSize();
  else
    KvAnalytics::Instance().SendEvent(Events::DlcAccepted);
  Download();
}

Task<> DownloadContentView::Download() {
  const double startDownloadDateTime = System<Clock>().GameTime();
  auto download = System<RemoteContent>().Download(keys);
  while (!download->IsDone) {
    ShowProgress(static_cast<int>(download->Fraction * 100));
    co_await NextFrame();
  }
  if (!download->HasSucceeded) {
    Fail(download->Error, startDownloadDateTime);
    co_return;
  }
  download.reset();  // released first, because a listener of the exit signal may open the next scene
  ShowProgress(100);
  KvAnalytics::Instance().SendEvent(Events::DlcSuccessfullyFinished);
  Close();
}

void DownloadContentView::Fail(const std::string& message, double startTime) {
  const auto seconds = static_cast<int>(System<Clock>().GameTime() - startTime);
  KvAnalytics::Instance().SendEvent(Events::DlcFailed,
                                    {{Parameters::DlcFailedAssetKey, fmt::format("{}", fmt::join(keys, ","))},
                                     {Parameters::DlcFailedDownloadPercent, lastPercentage},
                                     {Parameters::DlcFailedDownloadTime, seconds},
                                     {Parameters::DlcFailedMessage, message}});
  Localize(*description, Texts::DownloadContentErrorMessage);
  Localize(CaptionOf(*downloadButton), "ButtonRetry");
  ShowBar(false);
  hasError = true;
}

Task<> DownloadContentView::DoClose() {
  GameServices::GetService<SignalDispatcher>().Dispatch<OnExitPopupSignal>();
  co_await Leave(1);
  RemoveScene();
}

void BuildDownloadContentPopup(Object& root) {
  auto& view = root.Add<DownloadContentView>();
  view.ShouldHandleBackKey = false;
  Stack& panel = AddPopupBelowYard(root, Localized("DownloadContentTitle"));
  view.description = AddIllustratedMessage(panel, "chest", "");
  view.progressBar = AddProgressBar(panel, "Bar");
  view.downloadProgress = AddText(panel, "Progress", "");
  view.downloadButton = AddButton(panel, "Ok", Localized("ButtonOk"));
}

}  // namespace Gavelon
