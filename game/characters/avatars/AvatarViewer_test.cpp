#include "game/characters/avatars/AvatarViewer.h"

#include <gtest/gtest.h>
#include <set>

#include "engine/assets/Assets.h"
#include "game/characters/avatars/AvatarController.h"
#include "game/characters/avatars/AvatarPartCatalog.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

using enum AvatarSlotCategory;

AvatarDocument Parse(std::string_view json) { return AvatarDocument::Parse(json).value(); }

TEST(AvatarDocument, KeepsUnknownMembersWhenItChanges) {
  const AvatarDocument original = Parse(R"({"mood":[1],"slotData":[7,{"category":99,"x":1},)"
                                        R"({"category":7,"partName":"a","glow":true},{"category":7,"partName":"b"}]})");
  AvatarDocument avatar = original;
  avatar.SetPart(Hair, "hair-bun");
  avatar.SetColor(Armor, {0.1f, 0, 1, 1});
  EXPECT_EQ(avatar.ToJson(),
            R"({"mood":[1],"slotData":[7,{"category":99,"x":1},)"
            R"({"category":7,"partName":"hair-bun","glow":true},{"category":7,"partName":"b"},)"
            R"({"category":0,"partName":"","partPackage":"","color1":{"r":0.1,"g":0.0,"b":1.0,"a":1.0}}]})");
  EXPECT_EQ(original.GetPart(Hair), "a");
  for (const char* text : {"", "[]", "3", "{", R"({"slotData":{}})"}) EXPECT_FALSE(AvatarDocument::Parse(text)) << text;
}

TEST(AvatarDocument, HasOneSkinColorInTwoPlaces) {
  const Color tan{0.8f, 0.6f, 0.4f, 1}, pale{1, 0.9f, 0.8f, 1};
  AvatarDocument avatar = Parse(R"({"skinColor":{"r":0},"slotData":null})");
  avatar.SetSkinColor(tan);
  EXPECT_EQ(avatar.GetColor(BodySkin), tan);
  avatar.SetColor(BodySkin, pale);
  avatar.SetColor(Hair, tan);
  EXPECT_EQ(avatar.GetSkinColor(), pale);
}

struct AvatarViewerTest : testing::Test {
  // At a quarter of the size, which is faster.
  static Picture Draw(const AvatarDocument& avatar, AvatarImageSize size = AvatarImageSize::FULL) {
    const AvatarCamera camera = ReferenceCamera(size);
    return DrawAvatar(avatar, {camera.View, camera.Width / 4, camera.Height / 4});
  }
  static AvatarDocument Wearing(AvatarSlotCategory slot, std::string_view part) {
    AvatarDocument avatar = System<AvatarPartCatalog>().DefaultAvatar();
    avatar.SetPart(slot, part);
    return avatar;
  }

  Testing::GameStage stage;
};

TEST_F(AvatarViewerTest, DrawsEveryItemInItsSlotsColor) {
  stage.LoadConfiguration();
  std::set<std::vector<std::uint8_t>> pictures;
  for (const AvatarItemConfig& item : stage.GetService<AvatarRepository>().GetAllConfigs()) {
    SCOPED_TRACE(item.Id);
    const AvatarSlotCategory slot = EnumValue<AvatarSlotCategory>(item.Category).value();
    const AvatarPartPack& pack = System<AvatarPartCatalog>().Pack(slot);
    ASSERT_TRUE(pack.Has(item.Asset));
    AvatarDocument avatar = Wearing(slot, item.Asset);
    const Picture before = Draw(avatar);
    avatar.SetColor(slot, pack.palette.back());
    const Picture colored = Draw(avatar);
    EXPECT_TRUE(colored.Rgba != before.Rgba);
    EXPECT_TRUE(pictures.insert(colored.Rgba).second) << "it looks like another item";
  }
}

TEST_F(AvatarViewerTest, HidesTallHairOnlyUnderAHat) {
  const auto isAboveTheCap = [](const AvatarDocument& avatar) {
    const Picture top = DrawAvatar(avatar, {{.Center = {50, -16}, .Height = 16}, 160, 16});
    return std::ranges::any_of(top.Rgba, [](std::uint8_t value) { return value > 0; });
  };
  for (const char* hair : {"hair-bun", "hair-pompadour", "hair-explosion", "hair-swan"}) {
    AvatarDocument avatar = Wearing(Hair, hair);
    avatar.SetPart(Head, "hat-of-a-later-version");
    EXPECT_TRUE(isAboveTheCap(avatar)) << hair;
    avatar.SetPart(Head, "head-cap");
    EXPECT_FALSE(isAboveTheCap(avatar)) << hair;
  }
}

TEST_F(AvatarViewerTest, LeavesOutUnknownPartsButNeverTheBody) {
  const Picture bald = Draw(Wearing(Hair, ""));
  for (const char* part : {"wig", "head-cap", "shoes", "../gavel"})
    EXPECT_TRUE(Draw(Wearing(Hair, part)).Rgba == bald.Rgba) << part;
  EXPECT_TRUE(Draw(Parse(R"({"skinColor":"red","slotData":[{"category":0,"partName":"cape"}]})")).Rgba == bald.Rgba);
}

TEST_F(AvatarViewerTest, ReadyMadeAvatarsDifferAndWearOnlyWhatIsFreeAtRankZero) {
  stage.LoadConfiguration();
  std::set<std::string> free = {""};
  for (const AvatarItemConfig& item : stage.GetService<AvatarRepository>().GetAllConfigs())
    if (AvatarItem(item, {}).Owned) free.insert(item.Asset);
  std::set<std::vector<std::uint8_t>> faces;
  for (int index = 1; index <= 30; ++index) {
    SCOPED_TRACE(index);
    const auto avatar = Parse(System<Assets>().ReadText(AvatarController::GetEnemyJsonAssetPath(index)).value());
    for (const auto& [slot, pack] : System<AvatarPartCatalog>().Packs()) {
      EXPECT_TRUE(free.contains(avatar.GetPart(slot))) << avatar.GetPart(slot);
      EXPECT_EQ(std::ranges::count(pack.palette, avatar.GetColor(slot)), 1) << EnumName(slot);
    }
    EXPECT_TRUE(faces.insert(Draw(avatar, AvatarImageSize::ZOOM).Rgba).second);
  }
}

}  // namespace
}  // namespace Gavelon
