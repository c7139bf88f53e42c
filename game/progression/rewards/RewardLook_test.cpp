/*
 * Checks LookOf() against the loaded configuration, and against records added to it that the game
 * has no pictures or texts for. The expected names are final texts, so the tests cover the way
 * from the record through its name key to the localization. Each test sets up its own stage before
 * it asks for a look.
 */
#include "game/progression/rewards/RewardLook.h"

#include <gtest/gtest.h>

#include "engine/assets/Assets.h"
#include "framework/services/localization/Localization.h"
#include "game/core/items/ItemConfig.h"
#include "game/progression/gacha/GachaConfig.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

TEST(RewardLook, EveryKindHasAPictureAndItsText) {
  Testing::GameStage stage;
  stage.LoadConfiguration();
  // Cases without a name expect an empty key: the balances, and the unknown chest and token, which
  // fall back to a general picture.
  const struct {
    RewardConfig reward;
    std::string amount, name = {};
  } cases[] = {
      {{"softCurrency", "currency", 500}, "$500"},
      {{"hardCurrency", "currency", 8}, "8"},
      {{"calculatorPower", "currency", 3}, "3"},
      {{"stopPower", "currency", 3}, "3"},
      {{"energy", "currency", 5}, "5"},
      {{"trophies", "currency", 20}, "20"},
      {{"levelup", "gacha", 2}, "2x", "Promotion Parcel"},
      {{"pawnbag", "pawnGacha", 2}, "2x", "Pawnbroker's Bag"},
      {{"char4", "characterToken", 15}, "15", "Dusty Marlow"},
      {{"char4", "character", 1}, "", "Dusty Marlow"},
      {{"City02", "city", 1}, "", "Mildew Beach"},
      {{"item501", "item", 2}, "2x", "Odd Sock Collection"},
      {{"body-tie", "avatarItem", 1}, "", "Emergency Tie"},
      {{"crown-brass", "avatarItem", 1}, "", "Brass Crown"},
      {{"unknown", "gacha", 2}, "2x"},
      {{"unknown", "characterToken", 4}, "4"},
  };
  for (const auto& [reward, amount, name] : cases) {
    SCOPED_TRACE(reward.rewardType + " " + reward.rewardId);
    const RewardLook look = LookOf(reward);
    // Asks the assets themselves, so a key that is filled but leads to no picture fails too.
    EXPECT_TRUE(System<Assets>().HasPicture(look.Picture));
    EXPECT_EQ(look.Amount, amount);
    EXPECT_EQ(look.NameKey.empty() ? "" : Localization::Get(look.NameKey), name);
  }
  // These types have no general picture to fall back on, unlike chests and tokens.
  for (const char* type : {"city", "character", "item", "currency"})
    EXPECT_FALSE(LookOf({"unknown", type, 1}).IsShown()) << type;
}

TEST(RewardLook, AChestNewerThanTheGameIsLikeTheBasicOneAndAnItemHasItsOwnName) {
  Testing::GameStage stage;
  stage.LoadConfiguration();
  const JsonDocument chests(R"([{"id": "gilded", "asset": "gilded", "nameKey": "Chest_gilded"}])");
  const JsonDocument items(R"([{"id": "item999", "name": "Gilded Duck", "archive": "duck", "price": "5"}])");
  // The records must be read before LookOf() is called, because it searches the repositories at
  // that moment.
  stage.GetService<GachaRepository>().ReadSection(chests.Root());
  stage.GetService<ItemRepository>().ReadSection(items.Root());
  // The missing icon of the new chest is logged, and the test has to announce that. The look then
  // uses the basic chest for both picture and name.
  stage.ExpectLog("Gacha/UI/gilded_icon");
  const RewardLook chest = LookOf({"gilded", "gacha", 1});
  EXPECT_EQ(chest.Picture, "Gacha/UI/basic_icon");
  EXPECT_EQ(chest.NameKey, "Chest_basic");
  // The name comes from the configuration, not from the translations, so it has to be found under
  // the item's id in each language.
  for (const std::string& language : Localization::Languages()) {
    Localization::SetCurrentLanguage(language);
    EXPECT_EQ(Localization::Get(LookOf({"item999", "item", 1}).NameKey), "Gilded Duck");
  }
}

}  // namespace
}  // namespace Gavelon
