#include <algorithm>

#include "engine/data/Record.h"
#include "engine/data/Rounding.h"
#include "localservices/Balances.h"
#include "localservices/Features.h"
#include "localservices/Items.h"

namespace LocalServices {
namespace {

struct Purchase {
  std::string store;
  std::string storeItemId;
  std::string receipt;
};
BOOST_DESCRIBE_STRUCT(Purchase, (), (store, storeItemId, receipt))

void RequireReceipt(const Purchase& purchase, const Content& content) {
  if (purchase.receipt.empty() || purchase.storeItemId != content["game"]["pawnDirectSaleProductId"].Text())
    throw Refusal(Refusal::InvalidReceipt, "The receipt is not valid");
}

void RequireBatch(std::span<const Stack> batch, const Content& content) {
  int left = content["game"]["pawnDirectSaleMaxAmount"].Int();
  for (const Stack& stack : batch) {
    if (stack.quantity < 1 || stack.quantity > left) throw Refusal(42200, "The batch has a wrong size");
    left -= stack.quantity;
  }
  if (batch.empty()) throw Refusal(42200, "The batch is empty");
}

// The list prices count, whatever the condition.
int ProfitOf(std::vector<Stack> batch, const Content& content) {
  for (Stack& stack : batch) stack.state = "WORN";
  return RoundHalfToEven(ValueOf(batch, content) * content["game"]["pawnDirectSaleModifier"].Number(1));
}

// A receipt sells once. Sent again, it changes nothing, and the response is a success.
std::string Sell(Player& player, const Call& call) {
  const auto purchase = call.Require<Purchase>("purchase");
  const auto batch = call.Require<std::vector<Stack>>("items");
  RequireReceipt(purchase, call.Content);
  RankProgression earned;
  if (std::ranges::count(player.directSales, purchase.receipt) == 0) {
    RequireBatch(batch, call.Content);
    for (const Stack& stack : batch) TakeItems(player, stack, TakeFrom::StorageThenTruck);
    Credit(player, "softCurrency", ProfitOf(batch, call.Content), call);
    earned = EarnTrophiesOfSale(player, batch, call);
    player.directSales.push_back(purchase.receipt);
  }
  return JsonObject("storage", player.storage, "currencies", player.currencies, "rankProgression", earned);
}

}  // namespace

std::vector<Route> DirectSaleRoutes() {
  return {{.Method = "POST",
           .Path = "/pawn/actions/direct-sale",
           .Handler = Sell,
           .Example = {.Body = R"({"purchase":{"store":"google","storeItemId":"pawnshop-sell-items","receipt":"r"},)"
                               R"("items":[{"itemId":"item101","quantity":1,"state":"NEW"}]})"},
           .DeliversPayments = true}};
}

}  // namespace LocalServices
