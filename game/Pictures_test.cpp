// Every picture key that the game builds from its content and its constants has a picture of its own.

#include "engine/drawing/Pictures.h"

#include <fmt/format.h>
#include <gtest/gtest.h>
#include <map>

#include "engine/assets/Assets.h"
#include "game/auction/EmojiConfig.h"
#include "game/characters/powers/PowerConfig.h"
#include "game/characters/roster/CharacterConfig.h"
#include "game/core/constants/AssetConstants.h"
#include "game/lobby/league/LeagueConfig.h"
#include "game/pawnshop/PawnShopConfig.h"
#include "game/progression/cities/CityConfig.h"
#include "game/progression/events/EventsConfig.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

using Keys = std::vector<std::string>;

struct ContentPicturesTest : testing::Test {
  ContentPicturesTest() { stage.LoadConfiguration(); }

  // One key for each record: `member` in place of the "{}" of `format`.
  template <class Repository>
  Keys KeysOf(auto member, std::string_view format = "{}", Keys more = {}) {
    for (const auto& record : stage.GetService<Repository>().GetAllConfigs())
      more.push_back(fmt::format(fmt::runtime(format), std::invoke(member, record)));
    return more;
  }

  // Each key has a picture that no other one of them has, and a key that merely resembles it has none.
  static void ExpectOwnPictures(const Keys& keys) {
    EXPECT_FALSE(keys.empty());
    Assets& assets = System<Assets>();
    std::map<std::vector<std::uint8_t>, std::string> keysByPixels;
    for (const std::string& key : keys) {
      EXPECT_TRUE(assets.HasPicture(key)) << key << " has no drawing";
      EXPECT_FALSE(assets.HasPicture(key + "-unknown")) << key << " isn't found by its whole name";
      const auto first = keysByPixels.emplace(Rasterize(*assets.ReadPicture(key), 32, 32).rgba, key).first;
      EXPECT_EQ(first->second, key) << "Both have the same picture";
    }
  }

  Testing::GameStage stage;
};

TEST_F(ContentPicturesTest, People) {
  ExpectOwnPictures(KeysOf<CharacterRepository>(&CharacterConfig::PortraitPhoto));
  ExpectOwnPictures(KeysOf<CharacterRepository>(&CharacterConfig::FullPhoto));
  ExpectOwnPictures(KeysOf<CharacterRepository>(&CharacterConfig::TokenPhoto));
  ExpectOwnPictures(KeysOf<PawnShopCustomersRepository>(&PawnShopCustomersConfig::customerPhotoPath));
  ExpectOwnPictures(KeysOf<PawnShopCustomersRepository>(&PawnShopCustomersConfig::customerTemplate));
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

TEST_F(ContentPicturesTest, Icons) {
  ExpectOwnPictures(KeysOf<EmojiRepository>(&EmojiConfig::asset, "Emojis/{}"));
  ExpectOwnPictures(KeysOf<PowerRepository>(&PowerConfig::id, "Powers/icon_{}"));

  Keys divisions = {"League/Icons/disabled"};
  for (const LeagueDivision& division : stage.GetService<LeagueRepository>().GetConfig().Divisions)
    divisions.push_back("League/Icons/" + division.Id);
  ExpectOwnPictures(divisions);
}

}  // namespace
}  // namespace Gavelon
