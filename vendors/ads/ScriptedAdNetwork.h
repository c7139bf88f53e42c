#pragma once

#include <exception>
#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "vendors/ads/AdNetwork.h"

namespace Vendors {

// How a shown ad goes, in seconds from the call of Show.
struct AdScript {
  std::optional<double> RewardAt;  // before or after the closing; never, for a video that the player closes early
  double CloseAt = 0.2;
  std::optional<int> DisplayError;  // reported in place of the reward
};

// A stand-in for the ad network. It always has an ad, and shows it as an AdSheet that the player answers with taps.
// With a script nothing is shown, and the script answers. Interstitials have a frequency cap, as publishers set it.
//
//   auto& network = ScriptedAdNetwork::Current();
//   network.Script = AdScript{.RewardAt = 0.1};  // watched to the end
//   network.Script = AdScript{};                 // closed early
//   network.LoadError = 204;                     // there are no ads
//   network.FrequencyCap = 0;                    // an interstitial may follow another ad at once
class ScriptedAdNetwork final : public IAdNetwork, public Engine::Owner {
 public:
  // The one that ProvideStandIns has given to the running game.
  static ScriptedAdNetwork& Current();

  std::optional<AdScript> Script;
  std::optional<int> LoadError;
  std::exception_ptr Exception;  // thrown by Start, Load and Show
  double FrequencyCap = 5 * 60;  // in seconds: after any ad has opened, no interstitial is ready for so long

  // The recorded calls of the app.
  std::string Key;
  std::vector<std::string> SetUpCalls;  // "key", "start", "consent true"

  void SetKey(const std::string& key) override;
  void SetVerbose(bool isVerbose) override { Record("verbose", isVerbose); }
  void Start() override;
  void SetConsent(bool hasConsented) override { Record("consent", hasConsented); }
  void ForbidSaleOfData(bool isForbidden) override { Record("no sale", isForbidden); }
  void RestrictByAge(bool isRestricted) override { Record("age restriction", isRestricted); }
  void AllowAdvertiserTracking(bool isAllowed) override { Record("tracking", isAllowed); }

  void Load(AdFormat format, const std::string& adUnit) override;
  bool IsReady(AdFormat format, const std::string& adUnit) const override;
  void Show(AdFormat format, const std::string& adUnit) override;
  void ShowMediationDebugger() override;

 private:
  using Ad = std::pair<AdFormat, std::string>;

  void Record(const std::string& setting, bool value) { SetUpCalls.push_back(setting + (value ? " true" : " false")); }
  void ThrowIfScripted() const;
  Engine::Task<> ReportStart();
  Engine::Task<> FinishLoad(AdFormat format, std::string adUnit);
  Engine::Task<> PlayScript(AdScript script, AdFormat format, std::string adUnit);
  Engine::Task<> RewardAfter(double seconds, std::string adUnit);
  Engine::Task<> PlayOnSheet(AdFormat format, std::string adUnit);

  std::string_view StateOf(const Ad& ad) const;

  std::set<Ad> requested;  // ever
  std::set<Ad> loading;
  std::set<Ad> ready;
  double nextInterstitialAt = 0;  // by Clock::SteadyTime
};

}  // namespace Vendors
