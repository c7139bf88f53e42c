#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/Event.h"
#include "engine/data/Random.h"
#include "testing/GameStage.h"

namespace Testing {

// A player who taps whatever can be tapped, presses back, types, drags and waits, and whose phone and network are as
// bad as can be: the game loses the focus and the connection, gets slow and failing responses, and is killed.
//
//   Monkey monkey(17);
//   monkey.Play(500);
//
// Every 100 actions the trouble ends. Then some way must lead to the lobby, where the device must agree with the server
// on balances, items, characters and chests, every payment must have been delivered, once, and the player must have
// seen whatever they have earned. An error in the log fails the test, except for those that explain a trouble. An
// exception always does, unless it is that of a failed request.
//
// The seed chooses all of the monkey's actions, and who it is: a new player, a beginner, or an experienced one. A
// failure names the seed and describes the last actions. game/Monkey_test.cpp says how to replay it.
class Monkey {
 public:
  explicit Monkey(std::uint64_t itsSeed);

  void Play(int actions);

  bool IsTalkative = false;  // prints the game's log, and each action before it is taken
  const std::set<std::string>& SeenScenes() const { return seenScenes; }

 private:
  struct Habit;

  // A tester also uses the debug panel and the testers' panel, whose tools may log any error.
  bool IsTester() const { return seed % 16 == 15; }
  void BecomeExperienced();
  void Connect();
  void ChooseCircumstances();
  void OnConsoleMessage(const Engine::ConsoleMessage& message);
  void Note(std::string action);
  void Pass(double seconds);

  void Act();
  void Tap();
  void TapAnywhere();
  void Hold();
  void Drag();
  void Type();
  void PressBack();
  void Wait();
  void WaitLong();
  void LeaveForAWhile();
  void Restart();
  void Kill();
  void GetIntoTrouble();
  std::string TroubleOfARequest();
  void EndTrouble();

  Engine::Vector2 AnyPoint();
  const Engine::Widget* PickTarget();

  static bool IsHome();
  void GoHome();
  void CheckAgreement();
  std::string Known();
  std::string Stored();
  void CheckPayments();
  void CheckNothingIsUnseen();
  std::string Unseen();

  std::uint64_t seed;
  Engine::Random random;
  bool hasDebugTools = IsTester();
  GameStage stage{StartAt::FirstFrame};
  std::vector<Engine::Subscription> listening;
  std::set<std::string> seenScenes;
  std::map<std::string, int> taps;  // by the widget's description

  int action = 0;
  std::deque<std::string> history;
  double played = 0;         // seconds
  int actionsInTrouble = 0;  // that are left
  double excusedUntil = 0;   // in seconds played: the trouble explains failed requests
  bool needsNewVersion = false;

  std::map<std::string, int> levels;                       // by player, at the last check
  std::set<std::pair<std::string, int>> celebrated;        // the levels for which the popup has opened
  std::map<std::string, std::string> paid;                 // the product, by receipt
  std::map<std::string, std::set<std::string>> delivered;  // the keys of the requests that the server has confirmed
};

}  // namespace Testing
