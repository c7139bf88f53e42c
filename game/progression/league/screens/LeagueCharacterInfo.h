#pragma once

#include <vector>

#include "engine/ui/Widgets.h"
#include "game/progression/league/LeagueRules.h"

namespace Gavelon {

// One player in a ranking: place, face, name, score and prizes. It is a row of a list, or a step of the podium.
class LeagueCharacterInfo final : public Component {
 public:
  Ref<Box> background;  // lit for the local player
  Ref<Image> medal;
  Ref<Label> playerPositionText;
  Ref<Image> avatarImage;
  Ref<Label> nameTxt;
  Ref<Label> playerScoreText;
  Ref<Stack> prizes;
  Ref<Image> marker;  // optional: the arrow of those who go up or down

  void Show(const LeagueScore& score, const GetPlayerLeagueResult& league);
  // Returns false if the picture has yet to be made.
  bool ShowAvatar(const LeagueScore& score);

 private:
  void SetAsPlayer();
  void SetMarker(LeagueMove move);
  void AddPrize(const RewardConfig& reward);
};

LeagueCharacterInfo& AddLeagueRow(WidgetParent parent, std::string name);
LeagueCharacterInfo& AddPodiumPlace(WidgetParent podium, std::string name, float stepHeight);

// Fills a new row for each score, and hides the rows that are left over. One request makes all pictures that are
// missing. The league must have the player's division.
Task<> FillLeagueRows(Ref<Owner> screen, std::vector<Ref<LeagueCharacterInfo>> rows, std::vector<LeagueScore> scores,
                      GetPlayerLeagueResult league);

}  // namespace Gavelon
