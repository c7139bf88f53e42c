#pragma once

#include <optional>
#include <string>

#include "game/ads/SdkAdapter.h"

namespace Gavelon {

// Starts the mediation SDK with the game's key and the player's privacy choices, and owns an adapter for each kind.
class SdkMediator final : public Aurvex::IMediator, public Owner {
 public:
  struct Settings {
    std::string sdkKey;  // a secret
    bool hasUserConsent = false;
    bool doNotSell = true;
    bool isAgeRestrictedUser = false;
    bool verboseLogging = false;
  };

  explicit SdkMediator(Settings itsSettings);

  void Initialize() override;

  SdkAdapter Interstitial{AdTypes::Interstitial};
  SdkAdapter Rewarded{AdTypes::Rewarded};

 private:
  void StartNetwork() const;

  Settings settings;
  std::optional<MediatorInfoState> counters;
};

}  // namespace Gavelon
