#include "game/progression/league/screens/LeaguePopups.h"

#include "framework/services/localization/Localize.h"
#include "game/core/popups/screens/PagedPopup.h"
#include "game/progression/league/LeagueSignals.h"

namespace Gavelon {
namespace {

constexpr float PictureHeight = 340;

// Three pictures side by side; the middle one is the largest.
void AddPage(PagedPopup& popup, const std::string& name, std::array<const char*, 3> pictures) {
  Stack& page = popup.AddPage(name);
  Stack& row = AddRow(page, "Pictures", PictureHeight);
  for (const char* picture : pictures) {
    const float size = picture == pictures[1] ? PictureHeight : 200;
    AddImage(row, "Picture", picture).Sized(size, size);
  }
  AddTitle(page, "Title", Localized("LeagueIntro" + name + "Title"));
  AddParagraph(page, "Text", Localized("LeagueIntro" + name));
}

}  // namespace

void BuildLeagueOnboardingPopup(Object& root) {
  PagedPopup& popup = AddPagedPopup(root, Localized("LobbyLeague"));
  AddPage(popup, "Profit", {"softcurrency", "league", "softcurrency"});
  AddPage(popup, "Divisions", {"League/Icons/Wood", "League/Icons/Metal", "League/Icons/Brass"});
  AddPage(popup, "Prizes", {"hardcurrency", "chest", "softcurrency"});
}

void BuildPopupPlayerOffLeague(Object& root) {
  const auto signal = GameServices::GetService<SignalBoard>().Consume<LeagueInfoSignal>();
  const bool isActive = signal && signal->playerLeagueResult.IsLeagueActive();
  auto& popup = root.Add<BasicPopup>();
  Stack& panel = AddPopup(root, Localized(isActive ? "Ranking_League_Join_Title" : "Ranking_League_Off_Title"));
  AddImage(panel, "Picture", isActive ? "league" : "League/Icons/disabled").Sized(PictureHeight, PictureHeight);
  AddParagraph(panel, "Description", Localized(isActive ? "Ranking_League_Join_Description" : "Ranking_League_Off"));
  AddIconLabel(panel, "Subtitle", isActive ? "clock" : "",
               Localized(isActive ? "Ranking_League_Join_Subtitle" : "Ranking_League_Come_Back_Later"));
  popup.okButton = AddButton(panel, "Ok", Localized("ButtonOk"));
}

}  // namespace Gavelon
