// A response that gets lost costs the player nothing, whatever they have paid for.
#include <algorithm>
#include <functional>
#include <gtest/gtest.h>
#include <tuple>

#include "framework/services/shop/KvShop.h"
#include "framework/services/shop/ShopManager.h"
#include "game/characters/avatars/AvatarController.h"
#include "game/characters/powers/PowerPurchaseController.h"
#include "game/characters/roster/CharacterModel.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/items/IInventoryModel.h"
#include "game/core/router/RouterService.h"
#include "game/pawnshop/energy/EnergyModel.h"
#include "game/pawnshop/haul/HaulController.h"
#include "game/pawnshop/shop/PawnShopModel.h"
#include "game/progression/gacha/GachaController.h"
#include "game/store/StoreController.h"
#include "testing/GameStage.h"
#include "vendors/billing/ScriptedBilling.h"

namespace Gavelon {
namespace {

// What the player does, and whether they are told that it has worked.
struct PaidCall {
  const char* Name;
  const char* Path;
  bool (*Run)(Testing::GameStage& stage);
};

bool Buy(Testing::GameStage& stage, const char* offer) {
  return stage.Await(stage.GetService<StoreController>().Buy(offer), 200) == PurchaseCompleteResult::Success;
}

bool PutOnSale(Testing::GameStage& stage) {
  auto& shop = stage.GetService<PawnShopModel>();
  const auto before = stage.Await(shop.GetCurrentSellTimers()).size();
  stage.Await(shop.PawnItems({{.Id = "item101", .Quantity = 2, .SlotIndex = 2}}), 200);
  return stage.Await(shop.GetCurrentSellTimers()).size() > before;
}

std::string customer;

constexpr PaidCall Calls[] = {
    {"a pack of powers", "/purchase-power",
     [](auto& stage) {
       return stage.Await(stage.template GetService<PowerPurchaseController>().PurchasePower("calculator"), 200);
     }},
    {"energy", "/purchase-energy",
     [](auto& stage) { return stage.Await(stage.template GetService<EnergyModel>().PurchaseEnergy("energy01"), 200); }},
    {"slots of the truck", "/upgrade-slots",
     [](auto& stage) { return stage.Await(stage.template GetService<HaulController>().BuyNewSlot(6), 200); }},
    {"a hat", "/purchase-avatar-item",
     [](auto& stage) {
       return stage.Await(stage.template GetService<AvatarController>().Model.PurchaseAvatarItem("head-boater"), 200) ==
              AvatarItemPurchaseError::NoError;
     }},
    {"a bidder's level", "/level-up",
     [](auto& stage) {
       return stage.Await(stage.template GetService<CharacterModel>().RequestCharacterLevelUp("char1", 2), 200);
     }},
    {"an offer for gems", "/purchases", [](auto& stage) { return Buy(stage, "coins1"); }},
    {"an offer for coins", "/purchases", [](auto& stage) { return Buy(stage, "daily-blindbag"); }},
    {"an offer for money", "/purchases",
     [](auto& stage) {
       // The payment is kept, and the next loading sends it again.
       if (!Buy(stage, "gems1")) stage.Await(stage.template GetService<StoreController>().SendPendingDeliveries(), 200);
       return true;
     }},
    {"a chest that isn't ready", "/actions/open",
     [](auto& stage) {
       const auto opened =
           stage.Await(stage.template GetService<GachaController>().OpenGachaTimerById("chest1", true), 200);
       if (opened) EarnedClaims::Settle(opened->Claim);  // as its reveal does
       return opened.has_value();
     }},
    {"a spin of the wheel", "/renewOffer",
     [](auto& stage) {
       return stage.Await(stage.template GetService<PawnShopModel>().RenewOfferV2(customer), 200).has_value();
     }},
    {"a sale", "/claim",
     [](auto& stage) {
       return stage.Await(stage.template GetService<PawnShopModel>().ClaimSellV2(customer), 200).has_value();
     }},
    {"a place on a shelf", "/multiple-v2", PutOnSale},
};

class LostResponses : public testing::TestWithParam<PaidCall> {
 protected:
  void SetUp() override {
    stage.AllowLog("Error on request");
    stage.AllowLog("StatusCode=0");
    stage.LoadConfiguration();
    stage.PassUntil([] { return KvShop::Shop().IsInitialized(); });
    Vendors::ScriptedBilling::Current().NextOutcome = Vendors::ScriptedBilling::Outcome::Pay;
    stage.ChangePlayer([](auto& player) {
      player.currencies.rank = 10;
      player.currencies.hardCurrency = 500;
      player.currencies.softCurrency = 50000;
      player.currencies.energy = 5;
      player.characters["char1"].tokens = 500;
      player.storage = {{.itemId = "item101", .quantity = 20, .haulQuantity = 5, .state = "WORN"}};
    });
    stage.GetService<CurrencyModel>().InvalidateCache();
    stage.Await(stage.GetService<PawnShopModel>().Init());
    ASSERT_TRUE(PutOnSale(stage));
    stage.Pass(60, 0.5);
    rich = stage.StoredPlayer();
    customer = rich.pawned.at(0).id;
  }

  // The player afterwards, and whether the game has said that it worked.
  std::pair<std::string, bool> After(int lostResponses, bool tapsAgain = false) {
    stage.ChangePlayer([&](auto& player) { player = rich; });
    stage.Services.Seed(7);
    stage.GetService<CurrencyModel>().InvalidateCache();
    stage.GetService<CharacterModel>().InvalidateCachedCharacterList();
    stage.GetService<GachaController>().InvalidateCache();
    stage.Await(stage.GetService<PawnShopModel>().Init());
    if (lostResponses) stage.Services.Add({.Path = GetParam().Path, .Times = lostResponses, .Drop = true});
    bool hasWorked = GetParam().Run(stage);
    stage.Services.ClearTrouble();
    if (!hasWorked && tapsAgain) hasWorked = GetParam().Run(stage);
    stage.Pass(2);
    const auto player = stage.StoredPlayer();
    return {fmt::format("{} {} {} {} {} {} pawned {}", ToJson(player.currencies), ToJson(player.storage),
                        ToJson(player.characters), ToJson(player.chests), player.chestSlots.size(),
                        player.avatar.size(), player.pawned.size()),
            hasWorked};
  }

  Testing::GameStage stage;
  LocalServices::Player rich;
};

TEST_P(LostResponses, CostNothing) {
  const auto undisturbed = After(0);
  ASSERT_TRUE(undisturbed.second);
  EXPECT_EQ(After(1), undisturbed);
  EXPECT_EQ(After(3, true), undisturbed);
  EXPECT_EQ(After(7, true).first, undisturbed.first) << "nobody knows whether it has worked";
}

// Such a server carries a repeated request out again: a reward may come twice, but nobody pays twice.
TEST_P(LostResponses, CostNothingOnAServerThatIgnoresTheKeys) {
  const auto purse = [&] {
    const auto player = stage.StoredPlayer();
    const auto& [coins, gems, energy] =
        std::tie(player.currencies.softCurrency, player.currencies.hardCurrency, player.currencies.energy);
    return std::vector{coins, gems, energy, player.characters.at("char1").tokens};
  };
  for (const char* log : {"Request Failure!", "[GachaController]"}) stage.AllowLog(log);  // the chest is open already
  stage.Services.IgnoreKeys();
  ASSERT_TRUE(After(0).second);
  const auto expected = purse();
  for (const int lostResponses : {1, 3, 7}) {
    After(lostResponses, true);
    EXPECT_TRUE(std::ranges::equal(purse(), expected, std::greater_equal())) << lostResponses;
  }
}

INSTANTIATE_TEST_SUITE_P(OfAllPaidCalls, LostResponses, testing::ValuesIn(Calls), [](const auto& test) {
  std::string name = test.param.Name;
  std::erase_if(name, [](char c) { return !isalnum(static_cast<unsigned char>(c)); });
  return name;
});

}  // namespace
}  // namespace Gavelon
