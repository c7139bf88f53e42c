/*
 * Builds the framework's own events and passes them to the IAnalytics it was given; install and
 * session start share one set of parameters.
 */
#include "framework/core/app/AppAnalytics.h"

#include "engine/data/Record.h"
#include "engine/data/Rounding.h"
#include "engine/data/Text.h"

namespace KvKit {

namespace {

IAnalytics::Parameters StartParameters(InternetStatus deviceStatus, bool resumedApp, TimeSpan loadingTime) {
  // The duration is sent in whole milliseconds, with halves going to the even neighbour: 1200.5
  // becomes 1200, and 1201.5 becomes 1202.
  return {{"device_status", deviceStatus == InternetStatus::Online ? "online" : "offline"},
          {"resumed_app", resumedApp},
          {"load_duration_mili", RoundHalfToEven<std::int64_t>(loadingTime.TotalMilliseconds())}};
}

}  // namespace

void AppAnalytics::LogInstall(InternetStatus deviceStatus, bool resumedApp, TimeSpan loadingTime) {
  analytics.SendEvent("kv_install", StartParameters(deviceStatus, resumedApp, loadingTime));
}

void AppAnalytics::LogSessionStart(InternetStatus deviceStatus, bool resumedApp, TimeSpan loadingTime) {
  analytics.SendEvent("kv_session_start", StartParameters(deviceStatus, resumedApp, loadingTime));
}

void AppAnalytics::LogRating(RatingValue ratingOption) {
  // The value comes from the enumerator's name, Rate as "rate", so renaming an enumerator changes
  // what is reported.
  analytics.SendEvent("kv_rating", {{"rating", ToLower(EnumName(ratingOption))}});
}

}  // namespace KvKit
