#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "testing/GameStage.h"

namespace Testing {

// Plays a new player's first week by taps: from an empty device through the tutorial, the matches and every corner of
// the lobby to the end of a league's season. At each return to the lobby, the top bar must show the server's balances.
//
//   GameStage stage(StartAt::FirstFrame);
//   FirstWeek(stage).Play();
//
// It throws where the player is stuck, with what they wanted and what they saw.
class FirstWeek {
 public:
  explicit FirstWeek(GameStage& itsStage) : stage(itsStage) {}
  void Play();

  // Until this has happened, taps whatever leads on: what the tutorial points at, or the button that accepts what the
  // game presents. The goal completes the sentence "The player wants to ...".
  void GoOnUntil(std::string_view goal, const std::function<bool()>& condition, double limit = 600);

 private:
  // ---- the story, in its order ----
  void ArriveAsGuest();
  void FollowTheTutorial();
  void PlayMatch(const std::string& city);
  void ReachRank(int rank);
  void UseAPower();
  void OpenAChest();
  void SellInThePawnShop();
  void PayForGems();
  void WatchAVideo();
  void LevelUpACharacter();
  void PlayAnEvent();
  void BuyAHat();
  void SeeTheLeaguesEnd();
  void ChangeTheLanguage();

  // ---- what a player does ----
  void GoOn();
  bool Bid();
  void Tap(std::string_view button);
  void Wait(double seconds);
  void ReturnToLobby();
  void ExpectServersBalances();

  GameStage& stage;
};

// Whether the player waits for the game to load, at its start or on the way to the lobby.
bool IsLoading();

}  // namespace Testing
