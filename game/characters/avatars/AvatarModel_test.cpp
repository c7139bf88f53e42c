/*
 * Checks how AvatarModel loads, saves, lists, sells and tracks avatars, with a GameStage in the
 * place of the server. `stage.Services.Add` prepares answers for a path; other requests work on
 * the player that ChangePlayer edits and StoredPlayer reads. `stage.Http` collects the requests of
 * a test, so its counts include earlier ones unless the list is cleared. Errors that a step will
 * log are announced with ExpectLog before it.
 */
#include <gtest/gtest.h>

#include "framework/core/app/KvApp.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "framework/services/identity/IAuthProvider.h"
#include "game/characters/avatars/AvatarController.h"
#include "game/core/api/GameApiClient.h"
#include "game/core/api/RequestSignals.h"
#include "game/core/currencies/CurrencyModel.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

using enum AvatarSlotCategory;
using Texts = std::vector<std::string>;

constexpr char Path[] = "/avatar/customization";
constexpr char Bun[] = R"({"slotData":[{"category":7,"partName":"hair-bun","color1":{"r":1,"g":0,"b":0,"a":1}}]})";
constexpr char Mop[] = R"({"slotData":[{"category":7,"partName":"hair-mop"}]})";

struct AvatarModelTest : testing::Test {
  AvatarModel& Model() { return stage.GetService<AvatarController>().Model; }
  // The result has three meanings: the text of the avatar, "" when the player has none, and
  // nullopt when that could not be found out.
  std::optional<std::string> Load() { return stage.Await(Model().LoadAvatarData()); }
  void StoreOnServer(std::string_view json) {
    stage.ChangePlayer([&](auto& player) { player.avatar = ToBase64(json); });
  }
  void ExpectRetries(int count) {
    while (count--) stage.ExpectLog("Error on request");
  }
  void LogInAsAnotherPlayer() {
    KvApp::Auth().LogoutGameUser();
    stage.Await(KvApp::Auth().LoginWithInstallation());
    stage.Await(stage.GetService<GameApiClient>().PostProfileInfo("Other", "default"));
  }

  Testing::GameStage stage;
};

TEST_F(AvatarModelTest, LoadsTheDocumentUntilThereIsOne) {
  EXPECT_EQ(Load(), "");
  EXPECT_EQ(Model().GetCurrentColor(Hair), (Color{0, 0, 0, 1}));
  StoreOnServer(Bun);
  EXPECT_EQ(Load(), Bun);
  EXPECT_EQ(Load(), Bun);
  // Three loads make two requests. The answer that there is no avatar isn't kept, so the second
  // load asks again, while the third gets the document from memory.
  EXPECT_EQ(stage.Http.Count("GET", Path), 2);
  EXPECT_EQ(Model().GetEquippedItems(), (Texts{"", "", "", "hair-bun", "", "", "", ""}));
  EXPECT_EQ(Model().GetCurrentColor(Hair), (Color{1, 0, 0, 1}));
}

TEST_F(AvatarModelTest, OnlyTheServersOwn404CountsAsHavingNoAvatar) {
  // A 404 means "no avatar" only with a JSON body. 429, 500 and a 200 that isn't JSON are tried
  // three times, the other rows once. The last three rows are JSON without a readable avatar: no
  // data, data that isn't Base64, and the Base64 of a broken document.
  const struct {
    int status;
    std::string body;
    int requests;
    std::optional<std::string> result;
  } cases[] = {
      {404, "{}", 1, ""},
      {404, "<html>", 1, {}},
      {403, "{}", 1, {}},
      {401, "{}", 1, {}},
      {429, "{}", 3, {}},
      {500, "{}", 3, {}},
      {200, "<html>", 3, {}},
      {200, "{}", 1, {}},
      {200, R"({"data":"?"})", 1, {}},
      {200, JsonObject("data", ToBase64("{")), 1, {}},
  };
  for (const auto& [status, body, requests, result] : cases) {
    SCOPED_TRACE(Format("{0} {1}", status, body));
    if (status == 200 && requests == 1) stage.ExpectLog("The stored avatar can't be read");
    stage.Services.Add({.Path = Path, .Times = requests, .Status = status, .Body = body});
    ExpectRetries(requests - 1);
    stage.Http.Requests.clear();
    EXPECT_EQ(Load(), result);
    EXPECT_EQ(stage.Http.Count("GET", Path), requests);
  }
}

TEST_F(AvatarModelTest, KeepsASavedAvatarWhateverTheServerSays) {
  StoreOnServer(Mop);
  stage.Services.Add({.Path = Path, .Delay = 5});
  const auto slowLoad = Model().LoadAvatarData();
  // Lets the GET take the delayed answer, so that the save, which uses the same path, gets the
  // normal one.
  stage.Pass(0.2);
  EXPECT_TRUE(stage.Await(Model().SaveAvatarData(Bun)));
  EXPECT_EQ(stage.Http.Requests.back().Body,
            JsonObject("dataVersion", "1.0.0", "dataEncoding", "base64", "data", ToBase64(Bun)));
  // The save is newer than the load, so the load gives Bun, although the server held Mop when it
  // began.
  EXPECT_EQ(stage.Await(slowLoad), Bun);

  stage.Services.Add({.Path = Path, .Times = 3, .Status = 500});
  ExpectRetries(2);
  stage.ExpectLog("[AvatarModel] StatusCode=500");
  EXPECT_FALSE(stage.Await(Model().SaveAvatarData(Mop)));
  // A failed save still counts on this device: the model keeps Mop while the server has Bun.
  EXPECT_EQ(Model().GetCurrentPart(Hair), "hair-mop");
  EXPECT_EQ(Load(), Mop);

  stage.Kill();
  EXPECT_EQ(Load(), Mop) << "also in the next run";
  stage.Await(Model().SendUnsentAvatar());
  EXPECT_EQ(stage.StoredPlayer().avatar, ToBase64(Mop));
}

TEST_F(AvatarModelTest, ARetriedSaveDoesNotOvertakeALaterOne) {
  stage.Services.Add({.Path = Path, .Status = 500});
  ExpectRetries(1);
  // This save fails once and has to be repeated, and the next one begins meanwhile. If the repeat
  // came last, the server would end with Bun.
  const auto first = Model().SaveAvatarData(Bun);
  stage.Await(Model().SaveAvatarData(Mop));
  stage.Await(first);
  EXPECT_EQ(stage.StoredPlayer().avatar, ToBase64(Mop));
  EXPECT_EQ(Load(), Mop);
}

TEST_F(AvatarModelTest, NothingThatIsUnderWayReachesTheNextPlayer) {
  StoreOnServer(Bun);
  // The load takes the first answer and the first save the second. Both need 5 seconds, so the
  // login after 0.2 seconds finds them under way.
  stage.Services.Add({.Path = Path, .Delay = 5});
  stage.Services.Add({.Path = Path, .Status = 500, .Delay = 5});
  ExpectRetries(1);
  stage.ExpectLog("[AvatarModel] StatusCode=401");
  const auto load = Model().LoadAvatarData();
  const auto retriedSave = Model().SaveAvatarData(Mop), queuedSave = Model().SaveAvatarData(Mop);
  stage.Pass(0.2);
  LogInAsAnotherPlayer();
  EXPECT_EQ(stage.Await(load), std::nullopt);
  EXPECT_FALSE(stage.Await(retriedSave));
  EXPECT_FALSE(stage.Await(queuedSave));
  EXPECT_EQ(Load(), "");

  Model().UpdateCachedAvatar(Bun);
  stage.GetService<SignalDispatcher>().Dispatch<GameUserChangedSignal>();
  EXPECT_EQ(Model().GetCurrentPart(Hair), "");
  EXPECT_EQ(Load(), "");
}

TEST_F(AvatarModelTest, ListsItemsByRankAndOwnership) {
  stage.LoadConfiguration();
  stage.GetService<AvatarRepository>().AddConfig({.Id = "late", .Category = "hair", .MinimumRank = 4});
  // Rank and ownership are independent: rank 3 leaves hair-swan locked although it is owned, and
  // "late" needs rank 4.
  stage.ChangePlayer([](auto& player) {
    player.currencies.rank = 3;
    player.currencies.avatarItems = {"hair-swan"};
  });
  Texts items;
  for (const AvatarItem& item : stage.Await(Model().GetCategoryItems(Hair)))
    items.push_back(item.Config.Id + (item.Owned ? " owned" : "") + (item.Unlocked ? "" : " locked"));
  EXPECT_EQ(items, (Texts{"hair-sensible owned", "hair-mop owned", "hair-bun owned", "hair-pompadour",
                          "hair-explosion locked", "hair-swan owned locked", "late locked"}));
  // Gives asset names, not ids: hair-sensible appears as hair_accessory_short_straight. hair-swan
  // is listed although it is locked.
  EXPECT_EQ(stage.Await(Model().GetOwnedCategoryItems(Hair)),
            (Texts{"hair_accessory_short_straight", "hair-mop", "hair-bun", "hair-swan"}));
  EXPECT_EQ(stage.Await(Model().GetAvatarConfigFromId("hair-sensible"))->Config.Asset, "hair_accessory_short_straight");
  EXPECT_FALSE(stage.Await(Model().GetAvatarConfigFromAssetName("hair-sensible")));
  EXPECT_TRUE(AvatarModel::HasUnlockedAvatarNewItem(15));
  EXPECT_FALSE(AvatarModel::HasUnlockedAvatarNewItem(16));
}

TEST_F(AvatarModelTest, BuysAnItemOrSaysWhyNot) {
  using enum AvatarItemPurchaseError;
  constexpr char purchase[] = "/purchase-avatar-item";
  stage.LoadConfiguration();
  stage.ChangePlayer([](auto& player) { player.currencies.rank = 4; });
  EXPECT_FALSE(stage.Await(Model().GetAvatarConfigFromId("body-tie"))->Owned);
  EXPECT_EQ(stage.Await(Model().PurchaseAvatarItem("body-tie")), NoError);
  EXPECT_TRUE(stage.Await(Model().GetAvatarConfigFromId("body-tie"))->Owned);
  EXPECT_EQ(stage.Await(Model().PurchaseAvatarItem("face-monocle")), NotEnoughCurrency);
  // The purchase that the player can't afford is posted too, which makes 2. The three failed
  // attempts below bring the count to 5.
  EXPECT_EQ(stage.Http.Count("POST", purchase), 2);
  stage.Services.Add({.Path = purchase, .Times = 3, .Status = 500});
  ExpectRetries(2);
  EXPECT_EQ(stage.Await(Model().PurchaseAvatarItem("head-boater")), Unknown);
  EXPECT_EQ(stage.Http.Count("POST", purchase), 5);
}

TEST_F(AvatarModelTest, TracksEachSlotForTheAnalytics) {
  stage.LoadConfiguration();
  Model().UpdateCachedAvatar(Bun);
  Model().SetupAvatarAnalyticsInfo();
  // The part is the same as in Bun, but green instead of red, so only the colour counts as
  // changed.
  Model().UpdateAvatarAnalyticsCache(Hair, "hair-bun", "", false, {0, 1, 0, 1}, true);
  EXPECT_EQ(Model().GetColorCache().size(), 9u);
  const AvatarAnalyticsInfo& hair = Model().GetColorCache().at(Hair);
  EXPECT_EQ(std::tie(hair.PriceType, hair.HasItemChanged, hair.HasColorChanged), std::tuple("softCurrency", 0, 1));
  // Starts again from the current avatar, which is still the red Bun. `hair` is a reference into
  // the cache, so its entry has to stay in place during this call.
  Model().SetupAvatarAnalyticsInfo();
  EXPECT_EQ(std::tie(hair.Color, hair.HasColorChanged), std::tuple(Color{1, 0, 0, 1}, 0));
}

}  // namespace
}  // namespace Gavelon
