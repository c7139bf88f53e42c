/*
 * Strings for reporting how a download of remote content went and for finding the texts that tell
 * the player about it.
 */
#pragma once

#include "game/Gavelon.h"

namespace Gavelon {

// Analytics names for the download of remote content.
struct AnalyticsDownloadContentConstants {
  static constexpr char DlcAccepted[] = "dlc_accepted";
  static constexpr char DlcSuccessfullyFinished[] = "dlc_successfully_finished";
  static constexpr char DlcFailed[] = "dlc_failed";
};

// Parameters of a failure.
struct AnalyticsParametersDownloadContentConstants {
  // The identifier speaks of an asset key, but the parameter is reported as "package_id".
  static constexpr char DlcFailedAssetKey[] = "package_id";
  static constexpr char DlcFailedDownloadPercent[] = "download_percent";
  static constexpr char DlcFailedDownloadTime[] = "download_time";
  static constexpr char DlcFailedMessage[] = "download_message";
};

// Keys of texts.
struct LocalizationKeyDownloadContentConstants {
  // These are the keys by which the translated texts are looked up, not texts to show.
  static constexpr char DownloadContentDescription[] = "DownloadContentDescription";
  static constexpr char DownloadContentErrorMessage[] = "DownloadContentErrorMessage";
};

}  // namespace Gavelon
