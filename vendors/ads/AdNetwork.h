#pragma once

#include <string>

#include "engine/core/Event.h"

namespace Vendors {

enum class AdFormat { Interstitial, Rewarded };

// What the network reports about the ads of one format. The text is the id of the ad unit, and the number is the
// network's own error code. Only a rewarded video is clicked or rewarded; its reward may come after it has closed.
struct AdReports {
  Engine::Event<const std::string&> Loaded;
  Engine::Event<const std::string&, int> LoadFailed;
  Engine::Event<const std::string&, int> DisplayFailed;
  Engine::Event<const std::string&> Clicked;
  Engine::Event<const std::string&> Rewarded;
  Engine::Event<const std::string&> Hidden;
};

// The ad mediation's SDK, as far as the game uses it. Results arrive as events on the main thread, never inside the
// call that causes them. Each loaded ad can be shown once.
class IAdNetwork {
 public:
  static constexpr bool IsSystem = true;

  virtual ~IAdNetwork() = default;

  virtual void SetKey(const std::string& key) = 0;
  virtual void SetVerbose(bool isVerbose) = 0;
  virtual void Start() = 0;
  Engine::Event<> Started;

  // The player's privacy choices.
  virtual void SetConsent(bool hasConsented) = 0;
  virtual void ForbidSaleOfData(bool isForbidden) = 0;
  virtual void RestrictByAge(bool isRestricted) = 0;
  virtual void AllowAdvertiserTracking(bool isAllowed) = 0;

  virtual void Load(AdFormat format, const std::string& adUnit) = 0;
  virtual bool IsReady(AdFormat format, const std::string& adUnit) const = 0;
  virtual void Show(AdFormat format, const std::string& adUnit) = 0;
  // A sheet over the app, for testers: the state of its ad units.
  virtual void ShowMediationDebugger() = 0;
  AdReports& ReportsOf(AdFormat format) { return format == AdFormat::Rewarded ? rewarded : interstitial; }

 private:
  AdReports rewarded;
  AdReports interstitial;
};

}  // namespace Vendors
