#pragma once

#include "engine/ui/Spinner.h"
#include "game/core/popups/screens/BasicPopup.h"
#include "game/progression/league/LeagueSignals.h"

namespace Gavelon {

// The end of the player's season: a podium, their own place and what it brings. Only the claim of the prize closes it.
// If that fails, the popup closes all the same, and returns when the lobby opens next.
class LeagueFinishedPopup final : public BasicPopup {
 public:
  Ref<Button> claimButton;
  Ref<Spinner> spinner;

  LeagueFinishedPopup(GetPlayerLeagueResult shown) : league(std::move(shown)) { ShouldHandleBackKey = false; }

  void Started() override;

 private:
  void PlayOpeningSFX() const;
  Task<> OnClickClaimButton();

  GetPlayerLeagueResult league;
};

// Receives a LeagueInfoSignal.
void BuildLeagueFinishedPopup(Object& root);

}  // namespace Gavelon
