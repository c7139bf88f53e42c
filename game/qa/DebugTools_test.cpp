/*
 * Runs the testers' tools against a staged game with its own HTTP log and stored player. The tests
 * compare both ends: the body or address that was sent, and what the stored player or the loaded
 * scene looks like afterwards. Some also check failures, where the point is which exception
 * arrives or which request is never made.
 */
#include <gtest/gtest.h>
#include <set>

#include "engine/data/Record.h"
#include "framework/core/app/KvApp.h"
#include "framework/services/identity/IAuthProvider.h"
#include "game/auction/phases/screens/AuctionController.h"
#include "game/core/api/RequestFailure.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/qa/AuctionShortcut.h"
#include "game/qa/DebugApiClient.h"
#include "game/qa/ServerCheats.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

TEST(DebugApiClient, GrantsRewardsCharactersAndTokens) {
  Testing::GameStage stage;
  const std::string user = KvApp::Auth().GetGameUserId();
  // Taken before the grants, since the check below is relative to what the player already had.
  const int trophies = stage.StoredPlayer().currencies.trophies;
  stage.Await(DebugApiClient::PostAdminRewards(user, 5, {}, 0, 1));
  // Without items the body has no "items" field. The player's id is the only key at the top.
  EXPECT_EQ(stage.Http.Requests.back().Body, "{\"" + user + R"(":{"trophies":5,"price":0,"position":1}})");
  stage.Await(DebugApiClient::PostAdminRewards(user, 5, {{"item101", 2}, {"item102", 1}}, 0, 1));
  // Two grants of 5 trophies make 10. The storage counts entries, not pieces: 2 of one item and 1
  // of another are two entries.
  EXPECT_EQ(stage.StoredPlayer().currencies.trophies, trophies + 10);
  EXPECT_EQ(stage.StoredPlayer().storage.size(), 2);

  stage.Await(DebugApiClient::PostAdminCharactersUnlock(user));
  stage.Await(DebugApiClient::PostAdminCharacterTokens(user, {"char2", "char1"}, 7));
  // The order is that of the arguments. Sorted ids would put "char1" first.
  EXPECT_EQ(stage.Http.Requests.back().Body, R"({"char2":7,"char1":7})");
  // The character is at level 1 through the unlock, and the tokens don't raise it.
  EXPECT_EQ(stage.StoredPlayer().characters["char2"].level, 1);
  EXPECT_EQ(stage.StoredPlayer().characters["char2"].tokens, 7);
  const JsonDocument profiles = stage.Await(DebugApiClient::GetAdminProfiles(user));
  EXPECT_EQ(profiles[user]["alias"].Text(), "Guest");
}

TEST(DebugApiClient, IdsStayWithinTheirPlaceAndAnErrorIsAnAnswerOnlyForProfiles) {
  Testing::GameStage stage;
  // Has characters with a meaning in an address, in JSON and in a format string. The id must come
  // through all three as plain text.
  const std::string hostile = R"(a&b="/../{})";
  const JsonDocument error = stage.Await(DebugApiClient::GetAdminProfiles(hostile));
  EXPECT_EQ(error["type"].Text(), "errors/40300");
  EXPECT_TRUE(stage.Http.Requests.back().Url.ends_with("profiles?ids=a%26b%3D%22%2F..%2F%7B%7D"));
  // The error is thrown here, while the same id gave a document above. The body was sent before
  // that, so its key can still be checked.
  EXPECT_THROW(stage.Await(DebugApiClient::PostAdminRewards(hostile, 5, {}, 0, 1)), RequestFailureException);
  const JsonDocument sent(stage.Http.Requests.back().Body);
  EXPECT_EQ(sent[hostile]["trophies"].Int(), 5);
}

TEST(DebugApiClient, EachItemGetsARandomCondition) {
  std::set<std::string> states;
  // With three equally likely conditions, the chance that one is missing after 100 draws is about
  // 3 * (2/3)^100, which is practically zero.
  for (int i = 0; i < 100; ++i) {
    const JsonDocument items(DebugApiClient::GenerateItemListString({{"item101", 2}}));
    for (const auto& [name, item] : items.Root().Members()) {
      const std::string state = item["state"].Text();
      EXPECT_EQ(name, "item101-" + state);
      EXPECT_EQ(item["quantity"].Int(), 2);
      states.insert(state);
    }
  }
  EXPECT_EQ(states, (std::set<std::string>{"NEW", "OLD", "WORN"}));
}

TEST(ServerCheats, RandomItemsAddUpToTheirNumber) {
  Testing::GameStage stage;
  // With no kinds of items the loop in DrawRandomItems() doesn't run, so the five items are
  // dropped.
  EXPECT_TRUE(ServerCheats::DrawRandomItems(5).empty()) << "without a configuration";
  stage.LoadConfiguration();
  // The largest amount still fits into an int, as does the total. Drawing it piece by piece would
  // take far too long for a test.
  for (const int amount : {1, 50, 2'000'000'000}) {
    int total = 0;
    for (const auto& [id, count] : ServerCheats::DrawRandomItems(amount)) total += count;
    EXPECT_EQ(total, amount);
  }
  EXPECT_TRUE(ServerCheats::DrawRandomItems(-1).empty());
}

TEST(AuctionShortcut, NamesThePlayerAndEndsInAMatch) {
  Testing::GameStage stage;
  stage.Await(AuctionShortcut::OnLoginSuccess());
  // The shortcut only asks for the scene, so the test lets the game run until it is loaded.
  stage.PassUntil([] { return System<Scenes>().IsLoaded(SceneNameConstants::GameMain); });
  EXPECT_EQ(stage.StoredPlayer().profile.alias, "Player" + KvApp::Auth().GetGameUserId().substr(0, 6));
  ASSERT_TRUE(AuctionController::GetInstance());
  EXPECT_EQ(AuctionController::GetInstance()->Room().CityId(), "City01");
}

TEST(AuctionShortcut, AFailedProfileEndsItBeforeTheMatch) {
  Testing::GameStage stage;
  // The profile is the first step, so its failure must keep the room from being requested.
  stage.Services.Add({.Path = "/profile", .Status = 500});
  EXPECT_THROW(stage.Await(AuctionShortcut::OnLoginSuccess()), RequestFailureException);
  EXPECT_EQ(stage.Http.Count("GET", "request-room"), 0);
}

}  // namespace
}  // namespace Gavelon
