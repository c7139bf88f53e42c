#include "game/characters/avatars/screens/AvatarCustomizationUI.h"

#include <gtest/gtest.h>

#include "engine/data/Encoding.h"
#include "engine/ui/Image.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "game/characters/avatars/AvatarController.h"
#include "game/characters/avatars/AvatarPartCatalog.h"
#include "game/characters/avatars/AvatarViewer.h"
#include "game/core/constants/ContentConstants.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/progression/milestones/MilestoneProgressionModel.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

using enum AvatarSlotCategory;

constexpr char Path[] = "/avatar/customization";
constexpr char PurchasePath[] = "/avatar/purchase-avatar-item";

bool IsOpen(std::string_view scene) { return System<Scenes>().IsLoaded(scene); }
bool IsDressing() { return IsOpen(SceneNameConstants::AvatarCustomizationScene); }

AvatarDocument Parse(std::string_view json) { return AvatarDocument::Parse(json).value(); }

// A player of level 6 with 2000 coins and 30 gems, who wears a red T-shirt and no hat.
struct AvatarCustomization : testing::Test {
  AvatarCustomization() {
    stage.ChangePlayer([](auto& player) {
      AvatarDocument avatar = System<AvatarPartCatalog>().DefaultAvatar();
      avatar.SetPart(Head, "");
      avatar.SetPart(Armor, "armor-tshirt");
      player.avatar = ToBase64(avatar.ToJson());
      player.currencies.rank = 5;
      player.chests.clear();  // the lobby would open them first
    });
    KvPlayerPrefs::Set(PlayerPrefsConstants::HAS_SHOWN_AVATAR_ONBOARDING, true);
    stage.GetService<MilestoneProgressionModel>().SetHasShownUnlock(UnlockId::Avatar);
    OpenLobby();
    before = Stored();
  }
  void OpenLobby() {
    stage.LoadConfiguration();
    stage.Open(SceneNameConstants::Lobby);
    stage.Pass(1);
  }

  void Enter() {
    stage.Tap("EditAvatar");
    stage.PassUntil([&] { return stage.Find("head-cap") != nullptr; });
    stage.Pass(0.5);
  }
  void ShowSlot(const char* category) {
    stage.Tap(std::string("Categories/") + category + "/Show");
    stage.Pass(0.8);
  }
  void PassUntilInLobby() {
    stage.PassUntil([] { return !IsDressing() && IsOpen(SceneNameConstants::Lobby); });
    stage.Pass(1);
  }
  void SaveAndLeave() {
    stage.Tap("Save");
    PassUntilInLobby();
  }

  AvatarDocument Stored() { return Parse(FromBase64(stage.StoredPlayer().avatar).value()); }
  int Saves() const { return stage.Http.Count("PUT", Path); }
  int Coins() { return stage.StoredPlayer().currencies.softCurrency; }
  // Whether an image of the screen shows the whole figure of this avatar.
  bool Shows(const char* image, const AvatarDocument& avatar) {
    const PicturePtr picture = stage.Get<Image>(image).Style.picture;
    return picture && picture->Rgba == DrawAvatar(avatar, ReferenceCamera(AvatarImageSize::FULL)).Rgba;
  }
  static AvatarDocument Wearing(AvatarDocument avatar, AvatarSlotCategory category, std::string_view part) {
    avatar.SetPart(category, part);
    return avatar;
  }

  Testing::GameStage stage;
  AvatarDocument before;
};

TEST_F(AvatarCustomization, AHatIsTriedOnBoughtColoredAndSaved) {
  Enter();
  EXPECT_TRUE(Shows("Figure", before));
  stage.Tap("head-boater");
  EXPECT_TRUE(Shows("Figure", Wearing(before, Head, "head-boater")));
  EXPECT_EQ(stage.TextOf("head-boater/Buy"), "700");
  stage.Pass(1);
  stage.Tap("head-boater/Buy");
  stage.PassUntil([&] { return Coins() == 1300; });
  stage.Pass(2);
  EXPECT_EQ(stage.TextOf("AvatarCustomization/SoftCurrency"), "1300");
  EXPECT_FALSE(stage.Has("700"));
  stage.Tap("Colors/Color");

  SaveAndLeave();
  const AvatarDocument saved = Stored();
  EXPECT_EQ(saved.GetPart(Head), "head-boater");
  EXPECT_NE(saved.GetColor(Head), before.GetColor(Head));
  EXPECT_EQ(saved.GetPart(Armor), "armor-tshirt");
  EXPECT_TRUE(Shows("Avatar", saved));
  const PicturePtr face = stage.GetService<AvatarController>().GetMyselfTexture(AvatarImageSize::ZOOM);
  EXPECT_TRUE(face->Rgba == DrawAvatar(saved, ReferenceCamera(AvatarImageSize::ZOOM)).Rgba) << "in the next match";
}

TEST_F(AvatarCustomization, WhatIsOnlyTriedOnIsNeitherSavedNorAskedAbout) {
  Enter();
  stage.Tap("head-boater");
  stage.Tap("Back");
  PassUntilInLobby();
  EXPECT_EQ(Saves(), 0);

  Enter();
  stage.Tap("head-lampshade");  // locked, too
  ShowSlot("Armor");
  EXPECT_TRUE(Shows("Figure", before));
  stage.Tap("armor-overalls");
  ShowSlot("Head");
  stage.Tap("head-boater");
  SaveAndLeave();
  EXPECT_EQ(Stored().ToJson(), Wearing(before, Armor, "armor-overalls").ToJson());
}

TEST_F(AvatarCustomization, AnEmptiedSlotIsSavedAlsoAfterAPreview) {
  Enter();
  stage.Tap("head-cap");
  SaveAndLeave();
  EXPECT_EQ(Stored().GetPart(Head), "head-cap");

  Enter();
  stage.Tap("head-boater");
  stage.Tap("head-boater");
  ShowSlot("Armor");
  stage.Tap("armor-tshirt");  // nobody leaves without clothes
  SaveAndLeave();
  EXPECT_EQ(Stored().GetPart(Head), "");
  EXPECT_EQ(Stored().GetPart(Armor), "armor-tshirt");
}

TEST_F(AvatarCustomization, AsksBeforeChangesAreLost) {
  Enter();
  stage.Tap("head-cap");
  ShowSlot("Armor");
  stage.PressBack();
  stage.PassUntilShown("Save your new look before you leave?");
  stage.Pass(0.5);
  stage.Tap("Close");
  stage.Pass(1);
  EXPECT_TRUE(IsDressing());
  EXPECT_TRUE(Shows("Figure", Wearing(before, Head, "head-cap")));

  stage.Tap("Back");
  stage.Pass(0.5);
  stage.Tap("No");
  PassUntilInLobby();
  EXPECT_EQ(Saves(), 0);
  Enter();
  EXPECT_TRUE(Shows("Figure", before));

  stage.Tap("Colors/Color");
  stage.Tap("Back");
  stage.Pass(0.5);
  stage.Tap("Yes");
  PassUntilInLobby();
  EXPECT_EQ(Saves(), 1);
}

TEST_F(AvatarCustomization, AHatIsOwnedThoughTheGameIsKilledAfterThePurchase) {
  Enter();
  stage.Tap("head-boater");
  stage.Pass(1);
  stage.Tap("head-boater/Buy");
  stage.PassUntil([&] { return Coins() == 1300; });
  stage.Kill();
  OpenLobby();
  Enter();
  EXPECT_FALSE(stage.Has("700"));
  EXPECT_TRUE(Shows("Figure", before));
  stage.Tap("head-boater");
  SaveAndLeave();
  EXPECT_EQ(Stored().GetPart(Head), "head-boater");
}

TEST_F(AvatarCustomization, APurchaseKeepsOnlyWhatWasBought) {
  Enter();
  stage.Services.Add({.Path = PurchasePath, .Delay = 2});
  stage.Tap("head-boater");
  stage.Pass(1);
  stage.Tap("head-boater/Buy");
  stage.Pass(0.1);
  stage.Tap("head-cardboard");
  stage.Pass(1);
  stage.Tap("head-cardboard/Buy");  // one purchase at a time
  stage.PassUntil([&] { return Coins() == 1300; });
  stage.Pass(3);
  SaveAndLeave();
  EXPECT_EQ(stage.Http.Count("POST", PurchasePath), 1);
  EXPECT_EQ(Stored().GetPart(Head), "");
}

TEST_F(AvatarCustomization, AfterARefusedPurchaseThePlayerCanTryAgain) {
  Enter();
  const auto buyCone = [&](const char* answer) {
    stage.Pass(1);
    stage.Tap("head-traffic-cone/Buy");
    stage.PassUntilShown(answer);
    stage.Pass(0.5);
    stage.PressBack();
    stage.Pass(1);
  };
  stage.Tap("head-traffic-cone");  // costs 40 gems
  buyCone("Empty pockets");
  EXPECT_EQ(stage.Http.Count("POST", PurchasePath), 0);
  stage.Credit("hardCurrency", 10);
  stage.GetService<CurrencyModel>().InvalidateCache();
  stage.Services.Add({.Path = PurchasePath, .Times = 1, .Status = 400});
  buyCone("Connection lost");
  stage.Pass(1);
  stage.Tap("head-traffic-cone/Buy");
  stage.PassUntil([&] { return stage.StoredPlayer().currencies.hardCurrency == 0; });
}

TEST_F(AvatarCustomization, AFailedSaveStillShowsTheNewAvatarInTheLobby) {
  Enter();
  stage.Tap("head-cap");
  stage.Services.Add({.Path = Path, .Times = LocalServices::Trouble::Always, .Status = 500});
  for (int retry = 0; retry < 2; ++retry) stage.ExpectLog("Error on request");
  stage.ExpectLog("[AvatarModel]");
  stage.ExpectLog("Could not save avatar data to server.");
  SaveAndLeave();
  EXPECT_TRUE(Shows("Avatar", Wearing(before, Head, "head-cap")));
  EXPECT_EQ(Stored().GetPart(Head), "");
}

TEST_F(AvatarCustomization, IgnoresTheBackKeyWhileItSaves) {
  Enter();
  stage.Tap("head-cap");
  stage.Services.Add({.Path = Path, .Delay = 2});
  stage.Tap("Save");
  stage.Pass(0.5);
  stage.PressBack();
  stage.Pass(0.5);
  EXPECT_FALSE(IsOpen(SceneNameConstants::PopupAvatarQuitConfirmation));
  EXPECT_TRUE(IsDressing());
  PassUntilInLobby();
  EXPECT_EQ(Saves(), 1);
}

TEST_F(AvatarCustomization, AnAvatarThatCantBeLoadedIsNotReplaced) {
  stage.Kill();  // the lobby has shown its pictures, and needs no document
  OpenLobby();
  stage.Services.Add({.Path = Path, .Times = LocalServices::Trouble::Always, .Status = 500});
  for (int retry = 0; retry < 2; ++retry) stage.ExpectLog("Error on request");
  stage.Tap("EditAvatar");
  stage.PassUntil([] { return !IsDressing() && !IsOpen(SceneNameConstants::Lobby); }, 30);
  EXPECT_EQ(Saves(), 0);
}

TEST_F(AvatarCustomization, ReportsWhatWasSaved) {
  Enter();
  ShowSlot("Hair");
  stage.Tap("Colors/Color");
  SaveAndLeave();
  const auto event = std::ranges::find_if(
      stage.Events, [](const std::string& line) { return line.starts_with("avatar_customization "); });
  ASSERT_NE(event, stage.Events.end());
  for (const char* slot :
       {" hair_selected=[hair_accessory_short_straight,softCurrency,0,79,179,145,1]",
        " armor_selected=[armor-tshirt,softCurrency,0,53,165,150,0]", " head_selected=[,,0,220,83,66,0]"})
    EXPECT_TRUE(event->contains(slot)) << slot << " is not in " << *event;
}

TEST_F(AvatarCustomization, ListsFreeItemsFirstAndSaysWhatOpensTheOthers) {
  Enter();
  std::vector<std::string> items;
  for (const auto& card : stage.Find("Items")->GetObject().Children()) items.push_back(card->Name);
  EXPECT_EQ(items,
            (std::vector<std::string>{"head-cap", "crown-wood", "crown-brass", "crown-metal", "head-traffic-cone",
                                      "head-top", "head-boater", "head-cardboard", "head-lampshade"}));
  EXPECT_EQ(stage.TextOf("crown-wood/Unlock"), "Win it in the league");
  EXPECT_EQ(stage.TextOf("head-top/Unlock"), "Opens at level 16");
}

TEST_F(AvatarCustomization, IntroducesItselfOnce) {
  KvPlayerPrefs::DeleteValue(PlayerPrefsConstants::HAS_SHOWN_AVATAR_ONBOARDING);
  stage.Tap("EditAvatar");
  stage.PassUntilShown("Try on anything");
  for (int page = 0; page < 2; ++page) {
    stage.Pass(0.5);
    stage.Tap("Next");
  }
  stage.Pass(2);
  stage.Tap("EditName");
  stage.PassUntil([] { return IsOpen(SceneNameConstants::EditPlayerNameUI); });
  stage.Pass(0.5);
  stage.Type("NameField", "Vera");
  stage.Tap("Confirm");
  stage.Pass(1);
  EXPECT_EQ(stage.TextOf("PlayerName"), "Vera");
  stage.Tap("Back");
  PassUntilInLobby();
  Enter();
  EXPECT_FALSE(IsOpen(SceneNameConstants::AvatarOnboardingScene));
}

TEST_F(AvatarCustomization, TheLobbysButtonShowsABadgeForNewItems) {
  EXPECT_FALSE(stage.Find("EditAvatar/NewItem"));
  KvPlayerPrefs::Set(PlayerPrefsConstants::HAS_NEW_AVATAR_ITEM, true);
  stage.Open(SceneNameConstants::Lobby);
  stage.Pass(1);
  EXPECT_TRUE(stage.Find("EditAvatar/NewItem"));
  Enter();
  stage.Tap("Back");
  PassUntilInLobby();
  EXPECT_FALSE(stage.Find("EditAvatar/NewItem"));
}

}  // namespace
}  // namespace Gavelon
