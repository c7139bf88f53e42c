#pragma once

#include <algorithm>
#include <chrono>
#include <cstddef>
#include <limits>
#include <string>
#include <string_view>

// What we promise about speed. A measure sets our work beside the bare cost of the same work, in the same run, because
// times alone say more about the machine than about the code.
//
//   report.Compare("1 MB of JSON into 8,000 records", 2.0, [&] { ours(); }, [&] { bare(); });
//
// prints one line: the name, both times, their ratio and the promised one. Add a function for your area to main.cpp.

class Report {
 public:
  static constexpr double NoPromise = std::numeric_limits<double>::infinity();

  explicit Report(std::string onlyWith) : filter(std::move(onlyWith)) {}

  // Both take turns, and the best time of each counts: whatever else the machine does only ever adds.
  template <class Ours, class Bare>
  void Compare(std::string_view name, double promisedRatio, Ours ours, Bare bare) {
    if (!IsWanted(name)) return;
    const int oursPerTurn = TimesPerTurn(ours), barePerTurn = TimesPerTurn(bare);
    double bestOurs = NoPromise, bestBare = NoPromise;
    for (const double start = Now(); Now() < start + 500'000;) {
      bestOurs = std::min(bestOurs, TimeOf(ours, oursPerTurn));
      bestBare = std::min(bestBare, TimeOf(bare, barePerTurn));
    }
    PrintComparison(name, promisedRatio, bestOurs, bestBare);
  }

  // Work that has no bare form: the time that we wish for doesn't end the run with an error.
  template <class Ours>
  void Time(std::string_view name, double wishedMicroseconds, Ours ours) {
    if (!IsWanted(name)) return;
    const int perTurn = TimesPerTurn(ours);
    double best = NoPromise;
    for (const double start = Now(); Now() < start + 250'000;) best = std::min(best, TimeOf(ours, perTurn));
    PrintTime(name, wishedMicroseconds, best);
  }

  // What the player waits for on purpose, on the game's own clock: animations, pauses, the shortest time of a screen.
  void Wait(std::string_view name, double wishedSeconds, double seconds);

  template <class Ours>
  void AllocatesNothing(std::string_view name, Ours ours) {
    if (!IsWanted(name)) return;
    ours();
    const std::size_t before = Allocations();
    for (int i = 0; i < 100; ++i) ours();
    PrintAllocations(name, Allocations() - before);
  }

  // The most memory that the work holds at any one time, beside what is held before.
  template <class Ours>
  void PeakMemory(std::string_view name, double wishedKilobytes, Ours ours) {
    if (!IsWanted(name)) return;
    const std::size_t before = StartPeak();
    ours();
    PrintMemory(name, wishedKilobytes, (Peak() - before) / 1024.0);
  }

  bool KeepsAllPromises() const { return kept; }

 private:
  // In microseconds.
  static double Now() {
    const std::chrono::duration<double, std::micro> now = std::chrono::steady_clock::now().time_since_epoch();
    return now.count();
  }

  template <class Work>
  static double TimeOf(Work& work, int times) {
    const double start = Now();
    for (int i = 0; i < times; ++i) work();
    return (Now() - start) / times;
  }

  // So many that the clock can tell.
  template <class Work>
  static int TimesPerTurn(Work& work) {
    int times = 1;
    while (times < 1 << 20 && TimeOf(work, times) * times < 500) times *= 2;
    return times;
  }

  static std::size_t Allocations();
  static std::size_t StartPeak();  // what is held now, in bytes
  static std::size_t Peak();
  bool IsWanted(std::string_view name) const { return name.find(filter) != std::string_view::npos; }
  void PrintComparison(std::string_view name, double promisedRatio, double ours, double bare);
  void PrintTime(std::string_view name, double wished, double ours);
  void PrintAllocations(std::string_view name, std::size_t count);
  void PrintMemory(std::string_view name, double wished, double ours);

  std::string filter;
  bool kept = true;
};
