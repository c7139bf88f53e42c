/*
 * Plays ten matches in a row on one stage and hands the counts after the first and the tenth to
 * ReportGrowth. What the first match loads and keeps is thus part of the starting figure. While a
 * match runs, each wait notes the pictures, and the count is taken back in the lobby.
 */
#include "bench/Held.h"
#include "testing/MatchStage.h"

using namespace Gavelon;

namespace {

// Plays matches against the bots, from the lobby to the lobby, and counts what the game holds afterwards.
class Player {
 public:
  Player() { stage.WaitingFrame = 0.25; }

  Held PlayMatch() {
    // The same balances give the same lobby.
    stage.ChangePlayer([&](LocalServices::Player& player) { player.currencies = balances; });
    Tap("Play");
    Tap("City01/Play");
    FightForTheFirstLot();
    Wait([] { return IsOpen("CollectUI") || IsOpen("ResultsScene"); });
    if (IsOpen("CollectUI")) Tap("Skip");
    Tap("Results/Ok");
    Wait([&] { return IsReady("Haul/Collect") || IsOpen("LobbyUI"); });
    if (!IsOpen("LobbyUI"))
      for (const char* button : {"Haul/Collect", "PopupConfirmationHaul/Yes", "Haul/Sell"}) Tap(button);
    Wait([] { return IsOpen("LobbyUI"); });
    stage.Pass(10, 0.25);
    return held.Count();
  }

 private:
  static bool IsOpen(std::string_view scene) { return System<Scenes>().IsLoaded(scene); }

  void Wait(const std::function<bool()>& condition) {
    const auto notePicturesAndTest = [&] {
      held.NotePictures();
      return condition();
    };
    stage.PassUntil(notePicturesAndTest, 600);
    // PassUntil may also end at its limit of 600, so the condition is tested once more. A
    // condition with an effect, such as the one that bids, acts again here.
    if (!condition()) throw std::runtime_error("The match is stuck");
  }

  bool IsReady(std::string_view button) const { return stage.Find(button) && stage.Find(button)->IsInteractable(); }
  void Tap(std::string_view button) {
    Wait([&] { return IsReady(button); });
    stage.Pass(2, 0.25);
    stage.Tap(button);
  }

  void FightForTheFirstLot() {
    Wait([&] { return IsReady("BidButton"); });
    Wait([&] {
      stage.Room().SendBid();
      return stage.Room().GetCurrentLotIndex() > 0;
    });
  }

  Testing::MatchStage stage{Testing::StartAt::FirstFrame};
  // Reads the stage, so it has to be declared after it: members are initialised in the order of
  // their declaration.
  const LocalServices::Currencies balances = stage.StoredPlayer().currencies;
  HeldCounter held;
};

}  // namespace

void MeasureMatches(Report& report) {
  constexpr std::string_view name = "held after ten matches";
  if (!report.IsWanted(name)) return;
  Player player;
  const Held first = player.PlayMatch();
  Held tenth = first;
  for (int match = 2; match <= 10; ++match) tenth = player.PlayMatch();
  ReportGrowth(report, name, first, tenth);
}
