/*
 * Runs the benchmarks in a fixed order with one shared Report, which takes an optional part of a
 * name to choose among them. The exit code is 0 only if something was wanted, the report's
 * promises are kept and no GoogleTest assertion has failed.
 */
#include <gtest/gtest.h>
#include <iostream>

#include "bench/Report.h"

// A new benchmark needs a line here and a call in main; without the call it would silently not
// run.
void MeasureAvatars(Report& report);
void MeasureBidding(Report& report);
void MeasureChests(Report& report);
void MeasureConfiguration(Report& report);
void MeasureData(Report& report);
void MeasureEconomy(Report& report);
void MeasureFirstWeek(Report& report);
void MeasureFrame(Report& report);
void MeasureLeague(Report& report);
void MeasureLots(Report& report);
void MeasurePawnShop(Report& report);
void MeasurePlayerData(Report& report);
void MeasureResting(Report& report);
void MeasureRoom(Report& report);
void MeasureRounds(Report& report);
void MeasureSaves(Report& report);
void MeasureScreen(Report& report);
void MeasureSignals(Report& report);
void MeasureStart(Report& report);
void MeasureStorage(Report& report);
void MeasureStore(Report& report);
void MeasureTexts(Report& report);
void MeasureWidgets(Report& report);

int main(int count, char** arguments) {
  Report report(count > 1 ? arguments[1] : "");
  MeasureAvatars(report);
  MeasureBidding(report);
  MeasureChests(report);
  MeasureConfiguration(report);
  MeasureData(report);
  MeasureEconomy(report);
  MeasureFirstWeek(report);
  MeasureFrame(report);
  MeasureLeague(report);
  MeasureLots(report);
  MeasurePawnShop(report);
  MeasurePlayerData(report);
  MeasureResting(report);
  MeasureRoom(report);
  MeasureRounds(report);
  MeasureSaves(report);
  MeasureScreen(report);
  MeasureSignals(report);
  MeasureStart(report);
  MeasureStorage(report);
  MeasureStore(report);
  MeasureTexts(report);
  MeasureWidgets(report);
  // Without this check a misspelt name would look like a success, as nothing would be measured and
  // no promise broken.
  if (!report.WasAnyWanted()) {
    std::cerr << "No benchmark has \"" << arguments[1] << "\" in its name\n";
    return 1;
  }
  // GoogleTest also records assertions that fail outside a test, so this works although main runs
  // no tests.
  const bool hasOpenedAllScreens = !testing::Test::HasFailure();
  return report.KeepsAllPromises() && hasOpenedAllScreens ? 0 : 1;
}
