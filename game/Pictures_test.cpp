// Every picture key that the game builds from its content and its constants has a picture of its own.

#include "engine/drawing/Pictures.h"

#include <fmt/format.h>
#include <gtest/gtest.h>
#include <map>

#include "engine/assets/Assets.h"
#include "game/auction/hud/EmojiConfig.h"
#include "game/auction/lots/BoxConfig.h"
#include "game/characters/avatars/AvatarItemConfig.h"
#include "game/characters/powers/PowerConfig.h"
#include "game/characters/roster/CharacterConfig.h"
#include "game/characters/roster/SkillConfig.h"
#include "game/core/constants/AssetConstants.h"
#include "game/core/constants/ContentConstants.h"
#include "game/core/items/ItemConfig.h"
#include "game/pawnshop/catalog/CategoryConfig.h"
#include "game/pawnshop/shop/PawnShopConfig.h"
#include "game/progression/cities/CityConfig.h"
#include "game/progression/events/EventsConfig.h"
#include "game/progression/gacha/GachaConfig.h"
#include "game/progression/league/LeagueConfig.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

using Keys = std::vector<std::string>;

void BlendOver(Pixels& below, const Pixels& above) {
  for (int y = 0; y < above.height; ++y)
    for (int x = 0; x < above.width; ++x) {
      const auto channel = [&](int index) { return float(above.At(x, y)[index]) / 255; };
      if (channel(3) > 0) below.Blend(x, y, {channel(0), channel(1), channel(2), channel(3)}, 1);
    }
}

// Of any channel, 0 to 255. A colour counts as much as it is opaque.
int LargestDifference(const Pixels& first, const Pixels& second) {
  const auto visible = [](const Pixels& pixels, size_t i) { return pixels.rgba[i] * pixels.rgba[i | 3] / 255; };
  int largest = 0;
  for (size_t i = 0; i < first.rgba.size(); ++i)
    largest = std::max(largest, std::abs(visible(first, i) - visible(second, i)));
  return largest;
}

// Of the pixels that either picture covers, the part that only one of them covers: 0 for the same outline.
float OutlineDifference(const Pixels& first, const Pixels& second) {
  int either = 0, onlyOne = 0;
  for (size_t alpha = 3; alpha < first.rgba.size(); alpha += 4) {
    const bool inFirst = first.rgba[alpha] >= 128, inSecond = second.rgba[alpha] >= 128;
    either += inFirst || inSecond;
    onlyOne += inFirst != inSecond;
  }
  return float(onlyOne) / float(either);
}

struct ContentPicturesTest : testing::Test {
  ContentPicturesTest() { stage.LoadConfiguration(); }

  // One key for each record: `member` in place of the "{}" of `format`.
  template <class Repository>
  Keys KeysOf(auto member, std::string_view format = "{}", Keys more = {}) {
    for (const auto& record : stage.GetService<Repository>().GetAllConfigs())
      more.push_back(fmt::format(fmt::runtime(format), std::invoke(member, record)));
    return more;
  }

  // Each key has a picture that no other one of them has.
  static void ExpectOwnPictures(const Keys& keys) {
    EXPECT_FALSE(keys.empty());
    Assets& assets = System<Assets>();
    std::map<std::vector<std::uint8_t>, std::string> keysByPixels;
    for (const std::string& key : keys) {
      EXPECT_TRUE(assets.HasPicture(key)) << key << " has no drawing";
      const auto first = keysByPixels.emplace(Rasterize(*assets.ReadPicture(key), 32, 32).rgba, key).first;
      EXPECT_EQ(first->second, key) << "Both have the same picture";
    }
  }

  Testing::GameStage stage;
};

TEST_F(ContentPicturesTest, People) {
  const Keys morton = {HardcodedContent::MortonPortraitAddressable, HardcodedContent::MortonFullAddressable};
  const Keys portraits = KeysOf<CharacterRepository>(&CharacterConfig::PortraitPhoto, "{}", morton);
  ExpectOwnPictures(KeysOf<CharacterRepository>(&CharacterConfig::FullPhoto, "{}", portraits));
  ExpectOwnPictures(KeysOf<CharacterRepository>(&CharacterConfig::TokenPhoto));
  ExpectOwnPictures(KeysOf<SkillRepository>(&SkillConfig::Type, "Hud/skill_{}"));
  ExpectOwnPictures(KeysOf<PawnShopCustomersRepository>(&PawnShopCustomersConfig::customerPhotoPath));
  Keys figures = KeysOf<PawnShopCustomersRepository>(&PawnShopCustomersConfig::customerTemplate);
  for (const char* face : {"Customers/Happy/{}", "Customers/Angry/{}", "Customers/Suspicious/{}"})
    figures = KeysOf<PawnShopCustomersRepository>(&PawnShopCustomersConfig::asset, face, std::move(figures));
  ExpectOwnPictures(figures);
}

TEST_F(ContentPicturesTest, Places) {
  const auto ofCitiesAndEvents = [&](auto member, std::string_view format = "{}") {
    return KeysOf<CityRepository>(member, format, KeysOf<EventsRepository>(member, format));
  };
  ExpectOwnPictures(ofCitiesAndEvents(&CityConfig::CityPhoto));
  ExpectOwnPictures(ofCitiesAndEvents(&CityConfig::CityBadge));
  ExpectOwnPictures(KeysOf<EventsRepository>(&CityConfig::Asset, "LobbyButton/{}", {DefaultAssets::LobbyButton}));

  Keys skies = ofCitiesAndEvents(&CityConfig::StorageSkybox);
  skies.push_back(DefaultAssets::Skybox);
  ExpectOwnPictures(skies);
  for (const std::string& sky : skies)
    EXPECT_TRUE(Rasterize(*System<Assets>().ReadPicture(sky), 18, 42).IsOpaque()) << sky << " doesn't fill the screen";
}

TEST_F(ContentPicturesTest, StorageRooms) {
  const Keys rooms =
      KeysOf<CityRepository>(&CityConfig::StoragePrefab, "{}", KeysOf<EventsRepository>(&CityConfig::StoragePrefab));
  for (const std::string part : {"/front", "/door", "/yard", "/floor", "/wall", "/back"}) {
    Keys keys;
    for (const std::string& room : rooms) keys.push_back(room + part);
    ExpectOwnPictures(keys);
    ExpectOwnPictures({DefaultAssets::Storage + part});
  }
}

TEST_F(ContentPicturesTest, Items) {
  ExpectOwnPictures(KeysOf<ItemRepository>(&ItemConfig::Thumbnail, "{}", {"Items/Textures/placeholder"}));
  ExpectOwnPictures(KeysOf<ItemRepository>(&ItemConfig::Archive, "Items/Prefabs/{}", {"Items/Prefabs/placeholder"}));
}

// Another colour or a few sparkles don't make another item: players tell items apart by their shape.
TEST_F(ContentPicturesTest, NoTwoItemsOfACategoryShareAnOutline) {
  std::map<std::string, std::map<std::string, Pixels>> picturesByCategory;
  for (const ItemConfig& item : stage.GetService<ItemRepository>().GetAllConfigs()) {
    Pixels picture = Rasterize(*System<Assets>().ReadPicture(item.Thumbnail), 64, 64);
    for (const auto& [name, other] : picturesByCategory[item.Category])
      EXPECT_GE(OutlineDifference(picture, other), 0.1f) << item.Archive << " has the outline of " << name;
    picturesByCategory[item.Category].emplace(item.Archive, std::move(picture));
  }
}

TEST_F(ContentPicturesTest, ChestsAndBoxes) {
  ExpectOwnPictures(KeysOf<GachaRepository>(&GachaChestConfig::asset, "Gacha/UI/{}_icon"));
  ExpectOwnPictures(KeysOf<GachaRepository>(&GachaChestConfig::assetPopup, "Popups/img_popup_{}"));
  ExpectOwnPictures(
      KeysOf<BoxConfigRepository>(&BoxConfig::Archive, "Items/BoxPrefabs/{}", {"Items/BoxPrefabs/placeholder"}));
}

// A part that reaches beyond its square is scaled down on its own, and no longer fits the others.
TEST_F(ContentPicturesTest, ThePartsOfAChestStackToTheWholeChest) {
  constexpr int size = 64;
  const auto draw = [](const std::string& key) { return Rasterize(*System<Assets>().ReadPicture(key), size, size); };
  for (const std::string& chest : KeysOf<GachaRepository>(&GachaChestConfig::asset)) {
    Pixels stack(size, size);
    for (const char* part : {"_back", "_front", "_top", "_locker"})
      BlendOver(stack, draw("Gacha/LootBoxes/" + chest + part));
    EXPECT_LE(LargestDifference(stack, draw("Gacha/UI/" + chest + "_full")), 8) << chest;
  }
}

TEST_F(ContentPicturesTest, AvatarThumbnails) {
  ExpectOwnPictures(KeysOf<AvatarRepository>(&AvatarItemConfig::Asset, "AvatarThumbnails/{}"));
}

TEST_F(ContentPicturesTest, Icons) {
  ExpectOwnPictures({"PlayerPhotos/img_guest", "GachaUI/Token", "img_hc", "img_money", "avatar_item_icon"});
  ExpectOwnPictures(KeysOf<CategoryConfigRepository>(&CategoryConfig::Asset));
  ExpectOwnPictures(KeysOf<EmojiRepository>(&EmojiConfig::asset, "Emojis/{}"));
  ExpectOwnPictures(KeysOf<PowerRepository>(&PowerConfig::id, "Powers/icon_{}"));

  Keys divisions = {"League/Icons/disabled"};
  for (const LeagueDivision& division : stage.GetService<LeagueRepository>().GetConfig().Divisions)
    divisions.push_back("League/Icons/" + division.Id);
  ExpectOwnPictures(divisions);
  ExpectOwnPictures({"League/Icons/Wood", "League/Icons/Brass", "League/Icons/Metal", "League/Icons/Gold"});
}

}  // namespace
}  // namespace Gavelon
