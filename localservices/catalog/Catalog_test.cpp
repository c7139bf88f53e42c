#include <gtest/gtest.h>

#include "localservices/Balances.h"
#include "localservices/TestPlayer.h"

namespace LocalServices {
namespace {

TEST(CatalogService, ListsWhatWasEverReceivedInItsBestConditionAndOnlyToItsOwner) {
  Services services({});
  TestPlayer ann(services), bob(services);
  services.Transact("a match", [&](const Transaction& all) {
    for (const char* state : {"OLD", "NEW", "WORN"}) AddToStorage(all.Players.Get(ann.Id), "item102", state, 1);
    Grant(all.Players.Get(ann.Id), {"item101", "item", 2}, all);
    all.Players.Get(ann.Id).storage.clear();
  });
  EXPECT_EQ(ToJson(ann.Get("/catalog/" + ann.Id).Root()),
            R"([{"itemId":"item101","state":"NEW"},{"itemId":"item102","state":"NEW"}])");
  bob.Get("/catalog/" + ann.Id);
  EXPECT_EQ(bob.Status, 403);
}

}  // namespace
}  // namespace LocalServices
