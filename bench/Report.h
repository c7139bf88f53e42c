#pragma once

#include <algorithm>
#include <chrono>
#include <cstddef>
#include <limits>
#include <string>
#include <string_view>
#include <vector>

// Runs benchmarks and prints their results. A comparison times our code against a bare baseline for the same work, in
// the same run, because absolute times say more about the machine than about the code.
//
//   report.Compare("1 MB of JSON into 8,000 records", 2.0, [&] { ours(); }, [&] { bare(); });
//
// prints one line: the name, both times, their ratio and the promised one. Add a function for your area to main.cpp.

class Report {
 public:
  static constexpr double NoPromise = std::numeric_limits<double>::infinity();

  explicit Report(std::string onlyWith) : filter(std::move(onlyWith)) {}

  // Runs the two alternately and compares their best times: other load on the machine can only make a run slower.
  template <class Ours, class Bare>
  void Compare(std::string_view name, double promisedRatio, Ours ours, Bare bare) {
    if (!IsWanted(name)) return;
    const int oursPerBatch = TimesPerBatch(ours), barePerBatch = TimesPerBatch(bare);
    double bestOurs = NoPromise, bestBare = NoPromise;
    for (const double start = Now(); Now() < start + 500'000;) {
      bestOurs = std::min(bestOurs, TimeOf(ours, oursPerBatch));
      bestBare = std::min(bestBare, TimeOf(bare, barePerBatch));
    }
    PrintComparison(name, promisedRatio, bestOurs, bestBare);
  }

  // For work that has no baseline. A missed target is printed, but doesn't fail the run.
  template <class Ours>
  void Time(std::string_view name, double targetMicroseconds, Ours ours) {
    if (!IsWanted(name)) return;
    const int perBatch = TimesPerBatch(ours);
    double best = NoPromise;
    for (const double start = Now(); Now() < start + 250'000;) best = std::min(best, TimeOf(ours, perBatch));
    PrintTime(name, targetMicroseconds, best);
  }

  // Reports intended waits, on the game's clock: animations, pauses, the minimum time that a screen is shown.
  void Wait(std::string_view name, double targetSeconds, double seconds);

  struct Frame {
    double Milliseconds = 0;
    std::string Scene;
  };
  // Prints how long 99 of 100 frames take at most, and the slowest ones of different scenes.
  void Frames(std::string_view name, double targetOf99, double targetOfAll, std::vector<Frame> frames);

  template <class Ours>
  void AllocatesNothing(std::string_view name, Ours ours) {
    if (!IsWanted(name)) return;
    ours();
    AllocatesNothing(name, AllocationsOf([&] {
                       for (int i = 0; i < 100; ++i) ours();
                     }));
  }
  // For allocations that the caller has counted, if they are wanted.
  void AllocatesNothing(std::string_view name, std::size_t allocations);

  static std::size_t AllocationsOf(auto&& work) {
    const std::size_t before = Allocations();
    work();
    return Allocations() - before;
  }

  // The peak of the memory that the work allocates, on top of what was in use before.
  template <class Ours>
  void PeakMemory(std::string_view name, double targetKilobytes, Ours ours) {
    if (!IsWanted(name)) return;
    const std::size_t before = StartPeak();
    ours();
    PrintMemory(name, targetKilobytes, (Peak() - before) / 1024.0);
  }

  // For a number that a repetition must not raise. The caller does the work, if it is wanted.
  void DoesNotGrow(std::string_view name, std::string_view unit, std::size_t atFirst, std::size_t atLast);
  // For a number that has a limit. The caller does the work, if it is wanted.
  void IsAtMost(std::string_view name, std::string_view unit, std::size_t promised, std::size_t count);

  // For memory that the caller has measured, if it is wanted.
  void PrintMemory(std::string_view name, double targetKilobytes, double ours);

  bool IsWanted(std::string_view name) {
    const bool isWanted = name.contains(filter);
    wasAnyWanted = wasAnyWanted || isWanted;
    return isWanted;
  }
  bool WasAnyWanted() const { return wasAnyWanted; }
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

  // How many repetitions take long enough for the clock to measure them.
  template <class Work>
  static int TimesPerBatch(Work& work) {
    int times = 1;
    while (times < 1 << 20 && TimeOf(work, times) * times < 500) times *= 2;
    return times;
  }

  static std::size_t Allocations();
  static std::size_t StartPeak();  // resets the peak, and returns the bytes in use
  static std::size_t Peak();
  void PrintComparison(std::string_view name, double promisedRatio, double ours, double bare);
  void PrintTime(std::string_view name, double target, double ours);

  std::string filter;
  bool wasAnyWanted = false;
  bool kept = true;
};
