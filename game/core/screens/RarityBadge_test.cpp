#include "game/core/screens/RarityBadge.h"

#include <gtest/gtest.h>

#include "engine/drawing/Drawings.h"
#include "framework/services/localization/Localization.h"
#include "testing/Stage.h"

namespace Gavelon {
namespace {

using Texts = std::vector<std::string>;

TEST(RarityBadge, ShowsEachRarityInItsOwnColourAndInThePlayersLanguage) {
  Testing::Stage stage;
  Localization::Init();
  RarityBadge& badge = AddRarityBadge(System<Scenes>().CreateObject("Card"), "Rarity");
  EXPECT_FALSE(stage.Find("Rarity"));

  std::vector<Color> colors;
  for (const auto& [rarity, text] :
       {std::pair{"common", "Common"}, {"Rare", "Rare"}, {"EPIC", "Epic"}, {"legendary", "Legendary"}}) {
    badge.SetRarity(rarity);
    EXPECT_EQ(stage.Texts(), Texts{text});
    EXPECT_EQ(std::ranges::count(colors, badge.Style.top), 0) << rarity;
    colors.push_back(badge.Style.top);
    EXPECT_TRUE(System<Drawings>().Knows(badge.emblem->Style.picture->Key)) << rarity;
  }
  Localization::SetCurrentLanguage("ru");
  EXPECT_EQ(stage.Texts(), Texts{"Легендарный"});

  badge.SetRarity("<b>Mythic");
  Localization::SetCurrentLanguage("ja");
  EXPECT_EQ(stage.Texts(), Texts{"<b>Mythic"});
  EXPECT_EQ(badge.Style.top, colors.front());
  badge.SetRarity("Common");
  EXPECT_EQ(stage.Texts(), Texts{"コモン"});
}

}  // namespace
}  // namespace Gavelon
