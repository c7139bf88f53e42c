/*
 * Sends each event of PawnShopAnalytics for a known item and compares it, name, order and types
 * included, with a line of text. LastEvent turns the newest record of the marketing sink into that
 * line, so each expectation has to follow its own call directly. The last step checks that an
 * unknown item sends nothing.
 */
#include "game/pawnshop/shop/PawnShopAnalytics.h"

#include <gtest/gtest.h>

#include "engine/core/Clock.h"
#include "engine/data/Format.h"
#include "testing/GameStage.h"
#include "vendors/analytics/AnalyticsSink.h"

namespace Gavelon {
namespace {

// With its texts in quotes, because the analytics service tells them from numbers.
std::string LastEvent() {
  // There must be a record already, as back() on an empty list is undefined.
  const Vendors::AnalyticsRecord& event = System<Vendors::AnalyticsSinks>().Marketing.Records().back();
  std::string line = event.Name;
  // A value is either a double or a text. Whole numbers and flags arrive as doubles, which is why
  // FastOffer = true is expected as 1.
  for (const auto& [key, value] : event.Values)
    line += std::holds_alternative<double>(value) ? Format(" {0}={1}", key, std::get<double>(value))
                                                  : Format(" {0}=\"{1}\"", key, std::get<std::string>(value));
  return line;
}

TEST(PawnShopAnalytics, EventsHaveTheParametersThatTheReportsExpect) {
  Testing::GameStage stage;
  stage.LoadConfiguration();  // item102 costs 20, sells in 20 seconds, and is common: 1 trophy a piece
  const DateTime now = System<Clock>().LocalNow();
  // The counts and costs all differ from one another, so that two swapped parameters make a
  // comparison fail. The expected durations are exact, and hold only while the stage's clock
  // stands still between here and the calls.
  const SellTimerStatus timer{.TimerId = "t1",
                              .ItemId = "item102",
                              .ItemState = ItemQualityState::NEW,
                              .Quantity = 3,
                              .TimerEnd = now - TimeSpan::FromSeconds(30),
                              .CustomerId = "customer02",
                              .OfferValue = 100,
                              .BestOfferCost = 7,
                              .NextOfferCount = 2,
                              .FastOffer = true,
                              .OffersRefused = 4,
                              .RenewEnergySpent = 5,
                              .RenewHCSpent = 8,
                              .PawnTime = now - TimeSpan::FromSeconds(90.5)};

  // No state is given, so the expected "WORN" is the default of ItemSellingStatus.
  PawnShopAnalytics::LogItemPlaced({.Id = "item102", .Quantity = 3, .SlotType = SlotTypes::Temporary});
  EXPECT_EQ(LastEvent(),
            "pawn_item_placed item_value=20 item_id=\"item102\" item_state=\"WORN\" time_to_sale=20 amount=3 "
            "shelf_type=\"ads\"");
  // The offer of 100 for 3 pieces gives 33 for one. Of the 3 trophies, 1 is the base and 2 are the
  // bonus, and NextOfferCount = 2 makes the sale a "Roulette" one.
  PawnShopAnalytics::LogItemSoldV2(timer, 3);
  EXPECT_EQ(LastEvent(),
            "pawn_item_sold_v2 item_value=\"20\" offer_profit=33 offers_refused=4 item_transaction_id=\"t1\" "
            "sale_type=\"Roulette\" item_id=\"item102\" time_to_collect=90.5 item_state=\"NEW\" "
            "customer_id=\"customer02\" base_xp_amount=1 bonus_xp_amount=2");
  PawnShopAnalytics::LogPawnShopNegotiation(timer, NegotiationResult::Overtax);
  EXPECT_EQ(LastEvent(),
            "customer_negotiation customer_id=\"customer02\" item_transaction_id=\"t1\" negotiation_result=\"Overtax\" "
            "item_id=\"item102\" item_value=\"20\" last_customer_offer=100 roulette_spin=2 energy_spent=5 hc_spent=8");
  // The 50 seconds are the 30 since TimerEnd plus the 20 that the item takes to sell, not the 90.5
  // since PawnTime.
  PawnShopAnalytics::LogItemSold(timer);
  EXPECT_EQ(LastEvent(),
            "pawn_item_sold item_value=\"20\" item_id=\"item102\" item_state=\"NEW\" time_to_sale=20 "
            "time_to_collect=50 amount=3 offer_profit=33 offers_refused=4 fast_offer=1 fast_offer_cost=7");
  PawnShopAnalytics::LogOfferRefused(timer);
  EXPECT_EQ(LastEvent(),
            "offer_refused item_value=\"20\" item_id=\"item102\" item_state=\"NEW\" time_to_sale=20 "
            "time_to_collect=50 amount=3 offer_profit=33 fast_offer=1 fast_offer_cost=7");

  // Nothing is sent for this item, so the newest record is still the refusal from the step before.
  // Keep this step behind it.
  PawnShopAnalytics::LogItemSoldV2({.TimerId = "t2", .ItemId = "unicorn"}, 3);
  EXPECT_TRUE(LastEvent().starts_with("offer_refused")) << LastEvent();
}

}  // namespace
}  // namespace Gavelon
