#include <gtest/gtest.h>

#include "game/core/api/GameApiClient.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/items/IInventoryModel.h"
#include "game/core/items/ItemConfig.h"
#include "game/core/items/ItemPriceCalculator.h"
#include "game/core/profile/PlayerProfile.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

constexpr GameCall<> ClaimVideo = {.Method = "POST", .Path = "/ads/rewarded"};

class NewPlayerTest : public testing::Test {
 protected:
  std::string Introduction() {
    const ProfileInfo profile = stage.Await(stage.GetService<PlayerProfile>().GetProfile());
    return Format("{0} plays {1}\n", profile.alias, profile.selectedCharacter);
  }
  std::string Possessions() {
    const auto balances = stage.Await(stage.GetService<CurrencyModel>().Get());
    std::string text;
    for (const BalanceChange& balance : balances->GetDelta({}))
      if (balance.current != 0) text += Format("{0} {1}\n", balance.current, balance.key);
    for (const std::string& city : balances->Cities) text += "may enter " + city + "\n";
    return text;
  }
  std::string Items() {
    std::string text;
    for (const auto& [id, amount, haulAmount, state] :
         stage.Await(stage.GetService<IInventoryModel>().GetInventoryItems()))
      text +=
          Format("{0} {1}, {2}, worth {3}\n", amount, GameServices::GetService<ItemRepository>().GetConfig(id)->Name,
                 EnumName(state), ItemPriceCalculator().CalculateItemPrice(id, state));
    return text;
  }

  Testing::GameStage stage;
};

// From the first login to the first things won.
TEST_F(NewPlayerTest, LoadsTheConfigurationAndThePlayersData) {
  stage.LoadConfiguration();
  stage.Await(stage.GetService<PlayerProfile>().SetPlayerName("Zoë"));
  EXPECT_EQ(Introduction() + Possessions() + Items(),
            "Zoë plays char1\n2000 softCurrency\n30 hardCurrency\n20 trophies\n1 rank\n6 storageSlots\n3 "
            "calculatorPower\n3 stopPower\n"
            "10 energy\nmay enter City01\n");
  EXPECT_EQ(stage.Http.Count("GET", "/me"), 2) << "Once before and once after the change of the name";

  stage.Services.Add({.Path = "/ads/rewarded", .Status = 200, .Body = R"({
    "currencies": {"softCurrency": 530},
    "storage": [{"itemId": "item101", "quantity": 2, "state": "OLD"},
                {"itemId": "item101", "quantity": 1, "state": "NEW"}]})"});
  stage.Await(stage.GetService<GameApiClient>().Transact("Video", ClaimVideo));
  EXPECT_EQ(Possessions() + Items(),
            "530 softCurrency\n2 Dented Toaster, OLD, worth 6\n1 Dented Toaster, NEW, worth 16\n");
  EXPECT_EQ(stage.Http.Count("GET", "/me"), 2) << "The response has filled all caches";
}

}  // namespace
}  // namespace Gavelon
