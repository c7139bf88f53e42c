#pragma once

#include <optional>

#include "engine/ui/Widgets.h"
#include "game/core/screens/CountdownLabel.h"
#include "game/progression/league/LeagueRules.h"

namespace Gavelon {

// The lobby's way to the league: the badge of the player's division, and the time until the season ends. It is there
// only from the league's level on. When the season ends in the open lobby, the lobby presents the result, and the
// button waits for the next season.
class LeagueLobbyButton final : public Component {
 public:
  Ref<Button> button;
  Ref<Image> icon;
  Ref<CountdownLabel> countdown;

  Event<> SeasonEnded;  // only if the player took part

  void Started() override;

 private:
  Task<> SetUp();
  Task<bool> FetchLeague();
  Task<> ShowNextSeason();
  void LoadLeagueImage();
  void SetTimerInfo();
  Task<> OnClickButton();
  void OnFinishTimer();
  Task<> OpenEndLeaguePopup();

  std::optional<GetPlayerLeagueResult> playerLeagueResult;  // empty after a failed request
};

LeagueLobbyButton& AddLeagueLobbyButton(WidgetParent column);

}  // namespace Gavelon
