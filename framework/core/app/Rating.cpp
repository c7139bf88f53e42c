#include "framework/core/app/Rating.h"

#include "engine/core/PlatformInfo.h"
#include "engine/core/Runtime.h"
#include "engine/core/Scenes.h"
#include "engine/data/Encoding.h"
#include "framework/core/logging/BuildConfig.h"
#include "framework/core/persistence/KvPlayerPrefs.h"

namespace KvKit {

void Rating::ShowRatingPopUp(const std::string& screen) {
  if (KvPlayerPrefs::GetOrDefault(DISABLE_RATING_KEY, false))
    KvDebug::Log("User already rated the app or doesn't want to review the app.", "Rating");
  else
    System<Scenes>().LoadAdditive(screen);
}

void Rating::RateButton() {
  appAnalytics.LogRating(RatingValue::Rate);
  KvPlayerPrefs::Set(DISABLE_RATING_KEY, true);
  System<PlatformInfo>().OpenAddress(storeUrl);
}

void Rating::LaterButton() { appAnalytics.LogRating(RatingValue::Later); }

void Rating::NeverButton() {
  appAnalytics.LogRating(RatingValue::Never);
  KvPlayerPrefs::Set(DISABLE_RATING_KEY, true);
}

void Rating::ClearUserRatingHistory() { KvPlayerPrefs::Set(DISABLE_RATING_KEY, false); }

std::string Rating::StoreAddress() {
  const auto& platform = System<PlatformInfo>();
  switch (platform.Kind) {
    case Platform::Android:
      return "https://play.google.com/store/apps/details?id=" + PercentEncode(platform.BundleId);
    case Platform::Ios:
      return "itms-apps://itunes.apple.com/app/id" + PercentEncode(BuildConfig::Get().iosAppId);
    case Platform::Other:
      break;
  }
  return "https://www.corvane.example";
}

}  // namespace KvKit
