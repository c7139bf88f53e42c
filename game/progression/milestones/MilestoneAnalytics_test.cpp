#include "game/progression/milestones/MilestoneAnalytics.h"

#include <gtest/gtest.h>
#include <regex>

#include "game/core/currencies/CurrencyModel.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

TEST(MilestoneAnalytics, ListsAllRewardsAndReportsTheCountedOnesAsTransactions) {
  Testing::GameStage stage;
  stage.LoadConfiguration();
  stage.ChangePlayer([](auto& player) {
    player.currencies.softCurrency = 1000;
    player.currencies.hardCurrency = 30;
    player.characters["char4"].tokens = 20;
    player.chests["leveluprare"] = 3;
  });
  stage.Events.clear();
  DispatchMilestoneUnlockedEvent({.rank = 2,
                                  .rewards = {{"City02", "city", 1},
                                              {"char4", "characterToken", 15},
                                              {"newcomer", "characterToken", 4},
                                              {"levelup", "gacha", 1},
                                              {"softCurrency", "currency", 430},
                                              {"stopPower", "currency", 3},
                                              {"hardCurrency", "currency", 8}}});
  stage.Pass(1);

  std::vector<std::string> events;
  for (const std::string& event : stage.Events)
    if (event.starts_with("milestone_") || event.starts_with("kv_virtual"))
      events.push_back(std::regex_replace(event, std::regex(" transaction_id=.* "), " "));
  const auto row = [](const std::string& values) {
    return "kv_virtual_transaction " + values + " transaction_source=Milestones";
  };
  EXPECT_EQ(events, (std::vector<std::string>{
                        "milestone_unlocked level_unlocked=3 "
                        "rewarded_type=city,characterToken,characterToken,gacha,softCurrency,stopPower,hardCurrency "
                        "rewarded_id=City02,char4,newcomer,levelup,softCurrency,stopPower,hardCurrency "
                        "rewarded_amount=1,15,4,1,430,3,8",
                        row("credit_current=5 credit_delta=15 transaction_credit=characterToken"),
                        row("credit_current=0 credit_delta=4 transaction_credit=characterToken"),
                        row("credit_current=2 credit_delta=1 transaction_credit=gacha"),
                        row("credit_current=570 credit_delta=430 transaction_credit=softCurrency"),
                        row("credit_current=22 credit_delta=8 transaction_credit=hardCurrency")}));
}

}  // namespace
}  // namespace Gavelon
