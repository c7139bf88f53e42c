#include "game/progression/cities/CityProgressionModel.h"

#include <gtest/gtest.h>

#include "engine/core/Clock.h"
#include "engine/data/Format.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/progression/events/EventModel.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

class CitiesTest : public testing::Test {
 protected:
  template <class Repository>
  void Configure(std::string_view section) {
    const JsonDocument document(section);
    stage.GetService<Repository>().ReadSection(document.Root());
  }
  void Receive(SerializedCurrencies balances) { stage.GetService<CurrencyModel>().Put(std::move(balances)); }
  std::string Ids(Task<std::vector<CityProgression>> list) {
    std::string ids;
    for (const CityProgression& city : stage.Await(list)) ids += city.Config->Id;
    return ids;
  }

  Testing::GameStage stage;
  CityProgressionModel& cities = stage.GetService<CityProgressionModel>();
  EventModel& events = stage.GetService<EventModel>();
};

TEST_F(CitiesTest, MilestonesOrderThemAndTheServerOpensThem) {
  Configure<CityRepository>(R"([{"id": "A"}, {"id": "B"}, {"id": "C"}, {"id": "D"}])");
  Configure<MilestoneRepository>(R"([
    {"rank": 0, "rewards": [{"rewardId": "A", "rewardType": "city", "amount": 1}]},
    {"rank": 1, "rewards": [{"rewardId": "C", "rewardType": "city", "amount": 1},
                            {"rewardId": "D", "rewardType": "city", "amount": 1}]},
    {"rank": 2, "rewards": [{"rewardId": "A", "rewardType": "city", "amount": 1}]}])");
  Receive({.rank = 2});
  EXPECT_EQ(Ids(cities.GetCities()), "CABD");
  EXPECT_FALSE(stage.Await(cities.GetCurrentCity()));
  Receive({.cities = {"A", "b", "C", "Atlantis"}});
  EXPECT_EQ(Ids(cities.GetUnlockedCities()), "CA");
  EXPECT_EQ(stage.Await(cities.GetCurrentCity())->Config->Id, "A");
}

TEST_F(CitiesTest, CitiesAndEventsHaveTheSameEntryCheck) {
  const std::string terms = R"("minimumMoney": 150, "startDate": "2020-01-01", "endDate": "2020-01-02", "entry": [
    {"entryId": "softCurrency", "amount": 100}, {"entryId": "hardCurrency", "amount": "5"},
    {"entryId": "rank", "amount": 2}, {"entryId": "energy", "amount": 9}])";
  Configure<CityRepository>(R"([{"id": "city", )" + terms + "}]");
  Configure<EventsRepository>(R"([{"id": "event", )" + terms + "}]");
  const EventsConfig* event = &events.GetAllEvents().front();
  const struct {
    int coins, gems, rank;
    bool hasMoney, meetsCost;
  } cases[] = {{150, 5, 2, true, true},
               {100, 5, 2, false, true},
               {99, 5, 2, false, false},
               {150, 4, 2, true, false},
               {150, 5, 1, true, false}};
  for (const auto& [coins, gems, rank, hasMoney, meetsCost] : cases) {
    SCOPED_TRACE(Format("{0} {1} {2}", coins, gems, rank));
    Receive({.softCurrency = coins, .hardCurrency = gems, .rank = rank});
    for (const char* id : {"city", "event"}) {
      EXPECT_EQ(stage.Await(cities.HasMinimumMoneyForCity(id)), hasMoney);
      EXPECT_EQ(stage.Await(cities.HasMinimumEntryCostForCity(id)), meetsCost);
    }
    EXPECT_EQ(stage.Await(events.HasMinimumMoneyForEvent(event)), hasMoney);
    EXPECT_EQ(stage.Await(events.HasMinimumTicketsForEvent(event)), meetsCost);
  }
  stage.ExpectLog("Invalid EventsConfig Id=Atlantis");
  stage.ExpectLog("Invalid City or Event Id! Atlantis");
  EXPECT_FALSE(stage.Await(cities.HasMinimumEntryCostForCity("Atlantis")));
}

TEST_F(CitiesTest, AnEventRunsUntilItsEnd) {
  System<Clock>().Sleep(DateTime(2026, 6, 3, 10) - System<Clock>().UtcNow());
  Configure<EventsRepository>(R"([{"id": "A", "startDate": "2026-06-01", "endDate": "2026-06-03T10:00:00Z"},
                                  {"id": "B", "startDate": "2026-06-08", "endDate": "2026-06-09"},
                                  {"id": "D", "startDate": "2026-06-01", "endDate": "2026-06-04"},
                                  {"id": "C", "startDate": "2026-06-01", "endDate": "2026-06-04"}])");
  std::string ids;
  for (const EventsConfig* event : events.GetActiveEvents()) ids += event->Id;
  EXPECT_EQ(ids, "DCB");
}

}  // namespace
}  // namespace Gavelon
