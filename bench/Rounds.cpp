#include <malloc.h>

#include "bench/Held.h"
#include "testing/MatchStage.h"

using namespace Gavelon;

namespace {

// Plays rounds from the lobby to the lobby: a match against the bots, the haul, a sale in the pawn shop, and a purchase
// in the store. Counts what the game holds afterwards.
class Player {
 public:
  Player() {
    stage.WaitingFrame = 0.25;
    stage.Credit("trophies", 100);
    stage.ChangePlayer([](LocalServices::Player& player) { player.chests.clear(); });
    stage.Restart();
    stage.PlayToLobby();
    start = stage.StoredPlayer();
  }

  Held PlayRound() {
    ++round;
    // The same account gives the same lobby.
    stage.ChangePlayer([&](LocalServices::Player& player) {
      player = start;
      const std::string id = std::to_string(round);
      player.pawned = {{id, "item102", 2, "WORN", "permanent", System<Clock>().UtcNow(), "customer01", 125}};
    });
    PlayMatch();
    SellToACustomer();
    BuyCoins();
    stage.Pass(10, 0.25);
    stage.Http.Requests.clear();
    stage.Events.clear();
    return held.Count();
  }

  // The heap in use, without the log that the stage keeps for its tests. Its check of all texts still adds some
  // kilobytes a round.
  double Kilobytes() const {
    malloc_trim(0);
    const auto heap = mallinfo2();
    std::size_t log = stage.Log().capacity() * sizeof(std::string);
    for (const std::string& line : stage.Log())
      if (line.capacity() > std::string().capacity()) log += malloc_usable_size(const_cast<char*>(line.data())) + 8;
    return (static_cast<double>(heap.uordblks + heap.hblkhd) - static_cast<double>(log)) / 1024;
  }

 private:
  static bool IsOpen(std::string_view scene) { return System<Scenes>().IsLoaded(scene); }

  void Wait(const std::function<bool()>& condition) {
    const auto notePicturesAndTest = [&] {
      held.NotePictures();
      if (stage.CanTap("CloseAd")) stage.Tap("CloseAd");  // between two matches
      return condition();
    };
    stage.PassUntil(notePicturesAndTest, 600);
    if (!condition()) throw std::runtime_error("The round is stuck");
  }

  void Tap(std::string_view button) {
    Wait([&] { return stage.CanTap(button); });
    stage.Pass(2, 0.25);
    stage.Tap(button);
  }

  void PlayMatch() {
    Tap("Play");
    Tap("City01/Play");
    FightForTheFirstLot();
    Wait([] { return IsOpen("CollectUI") || IsOpen("ResultsScene"); });
    if (IsOpen("CollectUI")) Tap("Skip");
    Tap("Results/Ok");
    Wait([&] { return stage.CanTap("Haul/Collect") || IsOpen("LobbyUI"); });
    if (!IsOpen("LobbyUI"))
      for (const char* button : {"Haul/Collect", "PopupConfirmationHaul/Yes", "Haul/Sell"}) Tap(button);
    Wait([] { return IsOpen("LobbyUI"); });
  }

  void FightForTheFirstLot() {
    Wait([&] { return stage.CanTap("BidButton"); });
    Wait([&] {
      stage.Room().SendBid();
      return stage.Room().GetCurrentLotIndex() > 0;
    });
  }

  void SellToACustomer() {
    for (const char* button : {"Tabs/PawnShop", "Customer", "Accept", "Tabs/Home"}) Tap(button);
  }

  void BuyCoins() {
    for (const char* button : {"Tabs/Store", "coins1/Buy", "PopupStoreSuccess/Ok", "Tabs/Home"}) Tap(button);
  }

  Testing::MatchStage stage{Testing::StartAt::FirstFrame};
  LocalServices::Player start;
  int round = 0;
  HeldCounter held;
};

}  // namespace

void MeasureRounds(Report& report) {
  constexpr std::string_view name = "held after 100 rounds";
  if (!report.IsWanted(name)) return;
  Player player;
  const Held first = player.PlayRound();
  Held last = first;
  double kilobytes = 0;
  for (int round = 2; round <= 100; ++round) {
    last = player.PlayRound();
    if (round == 50) kilobytes = player.Kilobytes();
  }
  ReportGrowth(report, name, first, last);
  report.PrintMemory("memory that the last 50 of 100 rounds have added", 512, player.Kilobytes() - kilobytes);
}
