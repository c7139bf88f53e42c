#include "game/progression/league/screens/LeagueFinishedPopup.h"

#include "engine/data/Enum.h"
#include "engine/ui/ParticleBurst.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/async/Patience.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/services/localization/Localize.h"
#include "game/core/screens/BusyFlag.h"
#include "game/progression/league/LeagueController.h"
#include "game/progression/league/screens/LeagueCharacterInfo.h"

namespace Gavelon {
namespace {

constexpr int PodiumPlaces = 3;

std::string NameOf(DivisionType division) {
  return Localization::Get(Format("Ranking_League_{0}", EnumName(division)));
}

// The panel's sign is green for those who move up.
Stack& AddResultPanel(Object& root, LeagueMove move) {
  const bool isUp = move == LeagueMove::Up, isDown = move == LeagueMove::Down;
  Stack& panel = AddPopup(root,
                          Localized(isUp     ? "Ranking_League_End_TitleUp"
                                    : isDown ? "Ranking_League_End_TitleDown"
                                             : "Ranking_League_End_Title"),
                          1000);
  panel.Spacing = Theme::Gap;
  if (isDown) return panel;
  const Theme::Shade& shade = isUp ? Theme::Leaf : Theme::Teal;
  Box& sign = *panel.GetObject().FindChild("Header")->Get<Box>();
  sign.Style.top = shade.Top;
  sign.Style.bottom = shade.Bottom;
  sign.Style.borderColor = shade.Edge;
  sign.GetObject().GetInChildren<Label>()->Style.outlineColor = shade.Edge;
  return panel;
}

// Says to which division the player moves. A player who stays reads something only in the highest division.
void AddDescription(Stack& panel, const GetPlayerLeagueResult& league) {
  const DivisionType division = league.GetPlayerDivisionType();
  const DivisionType above = GetAboveLeagueDivisionType(division), below = GetBellowLeagueDivisionType(division);
  const bool isDemoted = league.HasPlayerBeenDemoted();
  if (isDemoted && below != division)
    AddParagraph(panel, "Description", Localized("Ranking_League_End_Down", NameOf(below)));
  else if (!isDemoted && above == division)
    AddParagraph(panel, "Description", Localized("Ranking_League_End_Max"));
  else if (league.HasPlayerBeenPromoted())
    AddParagraph(panel, "Description", Localized("Ranking_League_End_Up", NameOf(above)));
}

// The winner stands in the middle, and highest. Below the podium is the place of a player who isn't on it.
void AddStandings(LeagueFinishedPopup& popup, Stack& panel, const GetPlayerLeagueResult& league) {
  Stack& podium = AddRow(panel, "Podium", 700);
  podium.Spacing = Theme::Tight;
  podium.AlignChildren = Align::End;
  const Ref<LeagueCharacterInfo> second = AddPodiumPlace(podium, "Second", 300);
  const Ref<LeagueCharacterInfo> first = AddPodiumPlace(podium, "First", 380);
  const Ref<LeagueCharacterInfo> third = AddPodiumPlace(podium, "Third", 260);
  std::vector<Ref<LeagueCharacterInfo>> rows = {first, second, third};
  std::vector<LeagueScore> scores = league.playerLeague.scores;
  scores.resize(std::min<std::size_t>(scores.size(), PodiumPlaces));
  if (league.GetPosition() > PodiumPlaces) {
    rows.emplace_back(AddLeagueRow(panel, "OwnRow"));
    scores.push_back(*league.GetScore());
  }
  FillLeagueRows(popup, std::move(rows), std::move(scores), league);
}

}  // namespace

void LeagueFinishedPopup::Started() {
  BasicPopup::Started();
  if (!league.GetDivision()) {
    KvDebug::LogError("Player is not on any league, shouldn't have opened league scene");
    return Close();
  }
  claimButton->Clicked.Listen(*this, [this] { OnClickClaimButton(); });
  PlayOpeningSFX();
  if (league.GetPosition() == 1 || league.HasPlayerBeenPromoted())
    PlayBurst(*this, "Particles/confetti", Bursts::Confetti).At(Anchor::Center, {0, 300});
}

void LeagueFinishedPopup::PlayOpeningSFX() const {
  const char* result = league.GetPosition() == 1        ? "first"
                       : league.HasPlayerBeenPromoted() ? "up"
                       : league.HasPlayerBeenDemoted()  ? "down"
                                                        : "same";
  KvApp::Audio().PlaySound(Format("sfx_sting_popup_league_finished_division_{0}", result));
}

Task<> LeagueFinishedPopup::OnClickClaimButton() {
  claimButton->Interactable = false;
  spinner->GetObject().SetActive(true);
  CaptionOf(*claimButton).GetObject().SetActive(false);
  Patience patience(BusyFlag::LongestLock);  // then the player goes on, and the rewards come later
  co_await patience.Await(GameServices::GetService<LeagueController>().GetLeagueReward(league));
  KvApp::Audio().PlaySound("sfx_button_select");
  ClosePopup();
}

void BuildLeagueFinishedPopup(Object& root) {
  const auto signal = GameServices::GetService<SignalBoard>().Consume<LeagueInfoSignal>();
  if (!signal) throw std::logic_error("PopupLeagueFinished needs a LeagueInfoSignal");
  const GetPlayerLeagueResult& league = signal->playerLeagueResult;
  auto& popup = root.Add<LeagueFinishedPopup>(league);
  Stack& panel = AddResultPanel(root, league.GetPlayerMove());
  if (!league.GetDivision()) return;  // the popup closes at once
  AddIconLabel(panel, "Position", "League/Icons/" + league.GetPlayerDivisionId(),
               Localized("Ranking_League_End_Position", league.GetPosition()), Theme::Title);
  AddStandings(popup, panel, league);
  AddDescription(panel, league);
  const bool hasPrize = !RewardsOfPosition(*league.GetDivision(), league.GetPosition()).empty();
  popup.claimButton = AddButton(panel, "Claim", Localized(hasPrize ? "Ranking_ClaimButton1" : "Ranking_ClaimButton2"));
  popup.spinner = AddSpinner(*popup.claimButton);
  popup.spinner->Dots = Theme::Teal.Bottom;
  popup.spinner->GetObject().SetActive(false);
}

}  // namespace Gavelon
