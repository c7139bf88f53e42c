#include <memory>
#include <set>

#include "bench/Report.h"
#include "engine/core/Loop.h"
#include "engine/ui/Image.h"
#include "testing/MatchStage.h"

using namespace Gavelon;

namespace {

// Plays matches against the bots, from the lobby to the lobby, and counts what the game holds afterwards.
class Player {
 public:
  struct Held {
    std::size_t Objects, Tasks, Pictures;
  };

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
    Wait([] { return IsOpen("LobbyUI"); });
    stage.Pass(10, 0.25);
    std::erase_if(pictures, [](const auto& picture) { return picture.expired(); });
    return {CountObjects(), System<Loop>().RunningTasks().size(), pictures.size()};
  }

 private:
  static bool IsOpen(std::string_view scene) { return System<Scenes>().IsLoaded(scene); }

  // The pool of sound players is left out: it is as large as the most sounds that have played at once.
  static std::size_t CountObjects(const Object& object) {
    if (object.Name == "KvAudioPlayer") return 0;
    std::size_t count = 1;
    for (const auto& child : object.Children()) count += CountObjects(*child);
    return count;
  }
  static std::size_t CountObjects() {
    std::size_t count = 0;
    for (const auto& root : System<Scenes>().Roots()) count += CountObjects(*root);
    return count;
  }

  void Wait(const std::function<bool()>& condition) {
    const auto notePicturesAndTest = [&] {
      for (const Image* image : System<Scenes>().FindAll<Image>()) pictures.insert(image->Style.picture);
      return condition();
    };
    stage.PassUntil(notePicturesAndTest, 600);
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
  const LocalServices::Currencies balances = stage.StoredPlayer().currencies;
  std::set<std::weak_ptr<const Picture>, std::owner_less<>> pictures;  // all that an Image has shown
};

}  // namespace

void MeasureMatches(Report& report) {
  constexpr std::string_view name = "held after ten matches";
  if (!report.IsWanted(name)) return;
  Player player;
  const Player::Held first = player.PlayMatch();
  Player::Held tenth = first;
  for (int match = 2; match <= 10; ++match) tenth = player.PlayMatch();
  report.DoesNotGrow(name, "objects", first.Objects, tenth.Objects);
  report.DoesNotGrow(name, "tasks", first.Tasks, tenth.Tasks);
  report.DoesNotGrow(name, "pictures", first.Pictures, tenth.Pictures);
}
