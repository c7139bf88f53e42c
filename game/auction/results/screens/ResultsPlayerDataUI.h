#pragma once

#include <string>

#include "engine/ui/Widgets.h"
#include "game/auction/room/IAuctionRoom.h"

namespace Gavelon {

// One row of the results screen: a player's place, figure, character, profit and trophies.
class ResultsPlayerDataUI final : public Component {
 public:
  Ref<Image> avatarImage;
  Ref<Image> characterImage;
  Ref<Label> playerName;
  Ref<Label> playerProfit;
  Ref<Label> playerTrophyCurrency;
  Ref<Object> currentPlayerGlow;
  Ref<Image> medal;
  Ref<Label> playerPosition;
  Ref<Object> playerRanking;  // the league points
  Ref<Label> playerRankingCurrency;

  // Shows the row with all that the room knows.
  void UpdateResults(const Results& results, bool isLocal, const std::string& avatarId);
  void SetTrophiesAmount(int playerTrophies);
  void SetRankingResult(int leaguePoints);

 private:
  void ShowPlace(int place);
  void ShowProfit(int profit);
  void InitCharacterImage(const PlayerData& player);
};

// The row is hidden until UpdateResults.
ResultsPlayerDataUI& AddResultsPlayerPanel(WidgetParent parent, std::string name);

}  // namespace Gavelon
