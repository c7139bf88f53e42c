#include "game/progression/gacha/GachaRules.h"

#include <gtest/gtest.h>

#include "framework/core/signals/GameServices.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

TEST(GachaRules, AnOpeningCostsGemsForEachMinuteThatHasBegun) {
  const DateTime now(2026, 6, 1, 12, 0, 0);
  const auto priceOf = [&](int seconds, double rate) {
    const GachaChestConfig chest{.openTimeSeconds = seconds};
    const GachaTimer opening{.State = GachaTimerState::OPENING, .Expiration = now + TimeSpan::FromSeconds(seconds)};
    const int price = GetOpenPriceLocked(chest, rate);
    EXPECT_EQ(GetOpenPrice({}, chest, rate, now), price);
    EXPECT_EQ(GetOpenPrice(opening, {}, rate, now), price);
    EXPECT_EQ(IsReady(opening, now), seconds <= 0);
    return price;
  };
  EXPECT_EQ(priceOf(3600, 0.1), 6);
  EXPECT_EQ(priceOf(61, 1), 2);
  EXPECT_EQ(priceOf(90, 0.5), 1);
  EXPECT_EQ(priceOf(30, 2), 2);
  EXPECT_EQ(priceOf(0, 2), 0);
  EXPECT_EQ(priceOf(-1, 2), 0) << "without a timer";
}

TEST(GachaRules, AChestTellsWhatItGivesAtLeast) {
  Testing::GameStage stage;
  stage.LoadConfiguration();
  GachaQualityRepository tables;
  const JsonDocument section(R"([
    {"id": "empty"},
    {"id": "coins", "rewards": [
      {"probability": 1, "rewardId": "softCurrency", "rewardType": "currency", "amount": 300},
      {"probability": 1, "rewardId": "stopPower", "rewardType": "currency", "amount": 4},
      {"probability": 1, "rewardId": "calculatorPower", "rewardType": "currency", "amount": 2},
      {"probability": 1, "rewardId": "softCurrency", "rewardType": "currency", "amount": 100}]},
    {"id": "common", "rewards": [
      {"probability": 1, "rewardId": "char1", "rewardType": "characterToken", "amount": 5},
      {"probability": 1, "rewardId": "char5", "rewardType": "characterToken", "amount": 3}]},
    {"id": "rare", "rewards": [{"probability": 1, "rewardId": "char5", "rewardType": "characterToken", "amount": 10}]},
    {"id": "epic", "rewards": [{"probability": 1, "rewardId": "char9", "rewardType": "characterToken", "amount": 1}]},
    {"id": "hats", "rewards": [
      {"probability": 1, "rewardId": "dear", "rewardType": "avatarItem", "amount": 2},
      {"probability": 1, "rewardId": "cheap", "rewardType": "avatarItem", "amount": 1}]}
  ])");
  tables.ReadSection(section.Root());
  const auto describe = [&](std::vector<std::string> ids) {
    const GachaChestConfig chest{.rewardQualityId = std::move(ids)};
    const auto contents = ContentsOf(chest, tables, stage.GetService<CharacterRepository>());
    std::string text = contents.GuaranteeKey;
    for (const GachaPrize& prize : contents.Prizes)
      text += "|" + prize.Reward.rewardType + " " + prize.Reward.rewardId + " " + prize.Amount;
    return text;
  };
  EXPECT_EQ(describe({"coins"}), "|currency softCurrency 100 - 300|currency calculatorPower 2");
  EXPECT_EQ(describe({"common", "rare"}), "Gacha_Popup_Tag_Rare|characterToken  13");
  EXPECT_EQ(describe({"epic", "hats"}), "epicGuaranteed|characterToken  1|avatarItem cheap 1");
  EXPECT_EQ(describe({"epic", "rare"}), "Gacha_Popup_Tag_RareAndEpic|characterToken  11");
  EXPECT_EQ(describe({"common", "empty"}), "|characterToken  3");
  stage.ExpectLog("Invalid GachaQualityConfig Id=unknown");
  EXPECT_EQ(describe({"unknown"}), "");
}

}  // namespace
}  // namespace Gavelon
