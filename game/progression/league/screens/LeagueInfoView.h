#pragma once

#include <vector>

#include "game/core/screens/CountdownLabel.h"
#include "game/progression/league/LeagueSignals.h"
#include "game/progression/league/screens/LeagueCharacterInfo.h"

namespace Gavelon {

// The ranking of the player's group. It closes by itself when the season ends: the lobby then presents the result.
class LeagueInfoView final : public Component {
 public:
  Ref<Label> timerText;
  Ref<ScrollView> cellContent;

  void Started() override;

  void Init(GetPlayerLeagueResult shown) { league = std::move(shown); }
  void OnBackButtonClick();
  void CallProgressionScene();

 private:
  void Populate();

  GetPlayerLeagueResult league;
  bool isClosing = false;
};

// A sub-screen of the lobby that receives a LeagueInfoSignal.
void BuildLeagueInfo(Object& root);

}  // namespace Gavelon
