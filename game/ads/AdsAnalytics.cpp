#include "game/ads/AdsAnalytics.h"

#include <algorithm>
#include <array>
#include <string_view>

#include "engine/data/Text.h"
#include "framework/core/analytics/KvAnalytics.h"

namespace Gavelon {

namespace {

struct AdEvent {
  const char* name;
  std::array<std::string_view, 9> keys;  // in the order in which they are sent; one without a value is left out
};

// In the order of AdsAnalytics::EventKind.
constexpr AdEvent Events[] = {
    {"kv_ads_cache_started", {"tcache_request_id", "tadtype", "tadlocation"}},
    {"kv_ads_request", {"tcache_request_id", "tadnetwork", "tadtype", "tadlocation", "tadnetwork_order"}},
    {"kv_ads_cache_completed",
     {"tadlocation", "tadnetwork", "tadtype", "tcache_completed", "tcache_request_id", "aborted", "tadnetwork_order",
      "tcache_load_time"}},
    {"kv_ads_cache_denied", {"tadlocation", "tadtype", "ad_available", "tcache_request_id"}},
    {"kv_ads_impression_requested", {"tadlocation", "tadtype", "timpression_id", "game_location"}},
    {"kv_ads_impression_available",
     {"game_location", "tadlocation", "tadnetwork", "tadsession_order", "tadsession_loc_order", "taduser_order",
      "tadtype", "timpression_id", "tadnetwork_order"}},
    {"kv_ads_impression",
     {"tadlocation", "game_location", "tadnetwork", "tadsession_loc_order", "tadsession_order", "tadtype",
      "taduser_order", "timpression_id", "tadnetwork_order"}},
    {"kv_ads_lost_impression", {"game_location", "tadlocation", "tadtype", "timpression_id"}},
    {"kv_ads_impression_clicked",
     {"game_location", "tadlocation", "tadtype", "tadnetwork", "timpression_id", "tadnetwork_order"}},
    {"kv_ads_network_error",
     {"game_location", "tadlocation", "tadtype", "tadnetwork", "timpression_id", "tadnetwork_order",
      "network_error_code"}},
};

std::string ErrorCodeOf(const std::exception_ptr& failure) {
  constexpr char unknown[] = "-666";
  try {
    std::rethrow_exception(failure);
  } catch (const AdNetworkException& error) {
    return error.ErrorCode.empty() ? unknown : error.ErrorCode;
  } catch (...) {
    return unknown;
  }
}

IAnalytics::Parameters AllParameters(const AdsAnalytics::Values& values) {
  IAnalytics::Parameters all = {
      {"tadtype", ToLower(EnumName(values.adType))},
      {"tadlocation", values.actualLocation},
      {"game_location", values.gameLocation},
      {"tadnetwork", "Mediation"},
      {"tadnetwork_order", 1},
      {"tcache_request_id", values.id},
      {"timpression_id", values.id},
      {"tcache_completed", values.adAvailable},
      {"ad_available", values.adAvailable},
      {"aborted", values.aborted},
      {"tadsession_order", values.sessionOrder},
      {"tadsession_loc_order", values.sessionLocationOrder},
      {"taduser_order", values.userOrder},
  };
  if (values.loadTime) all.emplace_back("tcache_load_time", *values.loadTime);
  if (values.networkException) all.emplace_back("network_error_code", ErrorCodeOf(values.networkException));
  return all;
}

}  // namespace

void AdsAnalytics::Log(EventKind kind, const Values& values) {
  const IAnalytics::Parameters all = AllParameters(values);
  IAnalytics::Parameters sent;
  for (const std::string_view key : Events[kind].keys) {
    const auto found = std::ranges::find(all, key, &AnalyticsParameter::parameterKey);
    if (found != all.end()) sent.push_back(*found);
  }
  KvAnalytics::Instance().SendEvent(Events[kind].name, sent);
}

std::string AdsAnalytics::NewId() { return KvAnalytics::GenerateUniqueString(); }

}  // namespace Gavelon
