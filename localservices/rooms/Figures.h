#pragma once

#include <array>
#include <chrono>
#include <string_view>

// The figures of a match that are not in the content. Match_test.cpp shows whether a change keeps it worth playing.

namespace LocalServices {

// A moment of the services' steady time, or a duration.
using Time = std::chrono::milliseconds;
inline constexpr Time Never = Time::max();

struct Odds {
  std::string_view Name;
  int Weight;
};

namespace Figures {

using namespace std::chrono_literals;

// Seats
inline constexpr int Seats = 4;
inline constexpr Time BotInterval = 2s;
// How long a match admits players after the first join: as long as bots need for the free seats. A seat that is
// reserved again and again, and never taken, would otherwise hold up the others for ever.
inline constexpr Time TakesNewcomers = 6s;
inline constexpr Time ReservationLife = 15s;
inline constexpr Time RoomLingers = 5min;  // after the match, for those who rejoin

// Connections
inline constexpr Time JoinTimeout = 15s;
inline constexpr int MaxFramesPerSecond = 200;
inline constexpr std::size_t MaxUnreadFrames = 50;
inline constexpr Time ReadTimeout = 10s;  // to read a backlog, such as a leap of the time leaves

// Lots
inline constexpr int Lots = 5;
inline constexpr int FewestThings = 6;
inline constexpr int MostThings = 9;
inline constexpr int FewestBoxes = 2;
inline constexpr int MostBoxes = 3;
inline constexpr float EmptyBoxChance = 1.f / 6;
inline constexpr std::array<Odds, 4> Rarities = {{{"Common", 70}, {"Rare", 23}, {"Epic", 6}, {"Legendary", 1}}};
inline constexpr std::array<Odds, 3> Conditions = {{{"OLD", 30}, {"WORN", 50}, {"NEW", 20}}};

// Pace
inline constexpr Time ReadyTimeout = 15s;
inline constexpr Time CountdownStage = 2s;  // until "going once", "going twice" and "sold"
inline constexpr int PaceOfBots = 3;        // times as fast, while no person can pay the next bid
inline constexpr Time GlanceOfBots = 5s;    // replaces the inspection then, and ends before the game shows its clock

// Money; each figure is a divisor.
inline constexpr int OpeningPrice = 20;   // of the venue's minimum money
inline constexpr int Raise = 10;          // of the price
inline constexpr int SmallestRaise = 60;  // of the venue's minimum money
inline constexpr int SkillBonus = 4;      // of the player's money

// Powers
inline constexpr Time CooldownGrace = 1s;  // the client's clock counts whole seconds

// Bots
inline constexpr float LowestGuess = 0.5f;  // times the fair guess
inline constexpr float HighestGuess = 1.5f;
inline constexpr Time QuickestBid = 800ms;
inline constexpr Time SlowestBid = 2s;
inline constexpr float HesitatesAbove = 0.75f;  // times its limit
inline constexpr Time SlowestHesitantBid = 5500ms;
inline constexpr float EmojiChance = 0.06f;  // at each bid
inline constexpr float PowerChance = 0.5f;   // for each match
inline constexpr int TrophySpread = 5;       // a divisor of the player's trophies
inline constexpr int SmallestTrophySpread = 15;

}  // namespace Figures
}  // namespace LocalServices
