#include "game/core/currencies/VirtualOffersAndTransactionsAnalytics.h"

#include <gtest/gtest.h>

#include "testing/GameStage.h"

namespace Gavelon {
namespace {

using Texts = std::vector<std::string>;

class VirtualEconomyTest : public testing::Test {
 protected:
  // The reported rows without their id, which must be the same in all of them.
  Texts Rows() {
    Texts rows;
    std::string sharedId;
    for (std::string event : std::exchange(stage.Events, {})) {
      const size_t start = event.find(" transaction_id="), end = event.find(" transaction_source=");
      const std::string id = event.substr(start, end - start);
      if (rows.empty()) sharedId = id;
      EXPECT_EQ(id, sharedId);
      rows.push_back(event.erase(start, end - start));
    }
    return rows;
  }

  Testing::GameStage stage;
  VirtualOffersAndTransactionsAnalytics analytics;
};

std::string Row(const std::string& before, const std::string& delta, const std::string& credit,
                const std::string& source) {
  return "kv_virtual_transaction credit_current=" + before + " credit_delta=" + delta +
         " transaction_credit=" + credit + " transaction_source=" + source;
}

TEST_F(VirtualEconomyTest, ReportsChangedBalancesWithTheirReason) {
  const std::vector<BalanceChange> changes = {{"softCurrency", 80, -20}, {"hardCurrency", 5, 0}, {"trophies", 9, 4}};
  analytics.LogVirtualTransaction(changes);
  EXPECT_EQ(Rows(), Texts());
  analytics.SetLastTransactionSource("Store");
  analytics.LogVirtualTransaction(changes);
  EXPECT_EQ(Rows(), (Texts{Row("100", "-20", "softCurrency", "Store"), Row("5", "4", "trophies", "Store")}));
  analytics.LogVirtualTransaction(changes);
  EXPECT_EQ(Rows(), Texts()) << "The reason is used up";
  analytics.SetLastTransactionSource("Store");
  analytics.LogVirtualTransaction(std::vector<BalanceChange>{{"softCurrency", 80, 0}});
  analytics.LogVirtualTransaction(changes);
  EXPECT_EQ(Rows(), Texts()) << "A refresh without changes uses it up as well";
}

TEST_F(VirtualEconomyTest, ReportsRewards) {
  analytics.LogVirtualTransaction("0", "0", "item", "PawnShop");
  EXPECT_EQ(Rows(), Texts{Row("0", "0", "item", "PawnShop")});
  analytics.LogVirtualTransaction(Texts{"many", "7"}, Texts{"1", "2"}, Texts{"a", "b"}, "Milestones");
  EXPECT_EQ(Rows(), (Texts{Row("many", "1", "a", "Milestones"), Row("5", "2", "b", "Milestones")}));
  stage.ExpectLog("credit type amounts are different");
  analytics.LogVirtualTransaction(Texts{"1"}, Texts{}, Texts{"a"}, "GachaOpen");
  analytics.LogVirtualTransaction("3", "1", "a", "");
  EXPECT_EQ(Rows(), Texts{Row("2", "1", "a", "GachaOpen")});
}

TEST_F(VirtualEconomyTest, ReportsOffers) {
  analytics.LogVirtualOffer({"Lobby", "offer1", "bundle", {"soft", "hard"}, {5, -7}, "product", "$1.99", 0});
  EXPECT_EQ(stage.Events,
            Texts{"virtual_offer location=Lobby offer_id=offer1 offer_type=bundle currency_type=soft,hard "
                  "currency_value=5,-7 product_id=product offer_price=$1.99 ends_in="});
}

}  // namespace
}  // namespace Gavelon
