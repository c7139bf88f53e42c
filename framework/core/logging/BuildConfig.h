#pragma once

#include <boost/describe/class.hpp>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Enum.h"
#include "framework/KvKit.h"

namespace KvKit {

enum class AdsConfigOrigin { Remote, Local, Dummy };
BOOST_DESCRIBE_ENUM(AdsConfigOrigin, Remote, Local, Dummy)

enum class StoreName { Google, Apple, Amazon };
BOOST_DESCRIBE_ENUM(StoreName, Google, Apple, Amazon)

// What this build is: release or not, its servers, its store, its ids for outside services. It is read once, from the
// one file in assets/BuildConfig/; its Secrets come from settings instead (see SecretSetting).
//
//   if (BuildConfig::Get().isServerDevEnvironment) ...
struct BuildConfig {
  bool isRelease = false;
  std::string buildString;
  std::string buildVersion;
  int versionCode = 0;
  bool debugTools = false;
  bool dummyIap = false;
  AdsConfigOrigin adsConfigOrigin = AdsConfigOrigin::Remote;
  bool assertions = false;
  bool isServerDevEnvironment = false;
  bool debugLogs = false;
  StoreName store = StoreName::Google;
  std::string gameBuildKey;
  std::string appStoreId;
  std::string facebookAppId;
  std::optional<std::vector<std::string>> facebookPermissions;  // if set, replaces the default ones
  std::string attributionKey;
  std::string iosAppId;
  std::string gcmNumber;
  std::string senderId;
  std::string bundleId;
  std::string previousBundleId;
  std::string gitCommit;
  std::string messagingAppKey;
  std::string messagingAppId;
  std::string adsAndroidAppId;
  std::string adsIosAppId;
  std::string rewardedAdUnitId;
  std::string interstitialAdUnitId;
  bool debugStopwatch = false;
  std::string productAnalyticsKey;

  static constexpr std::string_view Secrets[] = {"gameBuildKey", "attributionKey", "messagingAppKey",
                                                 "productAnalyticsKey"};

  // Throws when there isn't exactly one. A failure isn't remembered: the next call tries again.
  static const BuildConfig& Get();
  // Turns debugTools and debugLogs on for this run. Call it before the app has started.
  static void EnableDebugging();

  bool DebugBuild() const;          // of the running program, not of this record
  std::string StoreString() const;  // "google", "apple" or "amazon"
  std::string ToString() const;     // for the debug panel, without secrets
};
BOOST_DESCRIBE_STRUCT(BuildConfig, (),
                      (isRelease, buildString, buildVersion, versionCode, debugTools, dummyIap, adsConfigOrigin,
                       assertions, isServerDevEnvironment, debugLogs, store, gameBuildKey, appStoreId, facebookAppId,
                       facebookPermissions, attributionKey, iosAppId, gcmNumber, senderId, bundleId, previousBundleId,
                       gitCommit, messagingAppKey, messagingAppId, adsAndroidAppId, adsIosAppId, rewardedAdUnitId,
                       interstitialAdUnitId, debugStopwatch, productAnalyticsKey))

}  // namespace KvKit
