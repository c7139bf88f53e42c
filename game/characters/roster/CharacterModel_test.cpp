#include "game/characters/roster/CharacterModel.h"

#include <gtest/gtest.h>

#include "game/characters/roster/SkillConfig.h"
#include "game/core/api/GameApiClient.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/progression/milestones/MilestoneProgressionModel.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

class CharacterModelTest : public testing::Test, public Owner {
 protected:
  CharacterModelTest() { stage.LoadConfiguration(); }
  int Reads() const { return stage.Http.Count("GET", "/characters"); }
  int LevelUps() const { return stage.Http.Count("POST", "/level-up"); }
  int Coins() { return stage.Await(stage.GetService<CurrencyModel>().Get())->SoftCurrency; }
  std::string Second() { return ToJson(stage.Await(characters.GetCharacters())->at(1)); }

  Testing::GameStage stage;
  CharacterModel& characters = stage.GetService<CharacterModel>();
};

TEST_F(CharacterModelTest, AllReadersWaitForOneRequest) {
  const auto first = characters.GetCharacters(), second = characters.GetCharacters();
  EXPECT_EQ(stage.Await(first)->size(), 12);
  EXPECT_EQ(stage.Await(second)->size(), 12);
  EXPECT_EQ(ToJson(first.Result()->front()), R"({"id":"char1","level":1,"tokens":0})");
  EXPECT_EQ(Second(), R"({"id":"char2","level":0,"tokens":0})");
  EXPECT_EQ(Reads(), 1);

  stage.Credit("trophies", 30);
  stage.GetService<MilestoneProgressionModel>().SetNewRank(2);
  EXPECT_EQ(Second(), R"({"id":"char2","level":0,"tokens":10})");
}

TEST_F(CharacterModelTest, AFailedReadIsRepeatedByTheNext) {
  stage.Services.Add({.Path = "/characters", .Status = 403});
  stage.Services.Add({.Path = "/characters", .Status = 200, .Body = "null"});
  for (const char* log : {"Request Failure!", "Could not characters list json"}) {
    stage.ExpectLog(log);
    EXPECT_FALSE(stage.Await(characters.GetCharacters()));
  }
  EXPECT_EQ(stage.Await(characters.GetCharacters())->size(), 12);
}

TEST_F(CharacterModelTest, ALevelUpTakesTokensAndCoins) {
  stage.ChangePlayer([](auto& player) { player.characters["char2"].tokens = 12; });
  EXPECT_EQ(Coins(), 2000);
  stage.Services.Add({.Path = "/level-up", .Status = 503});
  stage.ExpectLog("Error on request");
  const auto levelUp = characters.RequestCharacterLevelUp("char2", 1);
  stage.PassUntil([&] { return LevelUps() == 1; });
  EXPECT_EQ(Second(), R"({"id":"char2","level":0,"tokens":12})") << "a read between the attempts";
  EXPECT_TRUE(stage.Await(levelUp));
  EXPECT_EQ(Second(), R"({"id":"char2","level":1,"tokens":2})");
  EXPECT_EQ(Coins(), 1900);
}

TEST_F(CharacterModelTest, ALevelUpWhoseResponseIsLostIsPaidOnce) {
  stage.ChangePlayer([](auto& player) { player.characters["char2"].tokens = 999; });
  stage.Services.Add({.Path = "/level-up", .Drop = true});
  stage.ExpectLog("Error on request");
  EXPECT_TRUE(stage.Await(characters.RequestCharacterLevelUp("char2", 1)));
  EXPECT_EQ(Second(), R"({"id":"char2","level":1,"tokens":989})");
  EXPECT_EQ(Coins(), 1900);
}

// An overloaded server may carry out a request long after its failure.
TEST_F(CharacterModelTest, ASecondTapForALevelWithoutAnAnswerIsTheSamePurchase) {
  stage.ChangePlayer([](auto& player) { player.characters["char2"].tokens = 999; });
  stage.AllowLog("Request Failure!");
  stage.Services.Add({.Path = "/level-up", .Times = 5, .Status = 504});
  EXPECT_FALSE(stage.Await(characters.RequestCharacterLevelUp("char2", 1), 60));
  const HttpRequest late = stage.Http.Requests.back();
  EXPECT_TRUE(stage.Await(characters.RequestCharacterLevelUp("char2", 1)));
  stage.Services.Handle(late);
  EXPECT_EQ(stage.StoredPlayer().characters["char2"].level, 1);
}

TEST_F(CharacterModelTest, AServerThatIgnoresTheKeysGetsALevelUpOnce) {
  stage.ChangePlayer([](auto& player) { player.characters["char2"].tokens = 999; });
  stage.Services.IgnoreKeys();
  stage.Services.Add({.Path = "/level-up", .Status = 504});
  stage.ExpectLog("Request Failure!");
  EXPECT_FALSE(stage.Await(characters.RequestCharacterLevelUp("char2", 1)));
  EXPECT_EQ(LevelUps(), 1);
}

// The player has closed the popup in a slow network, and opened it again.
TEST_F(CharacterModelTest, ASecondTapDuringALevelUpIsTheSameLevel) {
  stage.ChangePlayer([](auto& player) { player.characters["char2"].tokens = 999; });
  const auto first = characters.RequestCharacterLevelUp("char2", 1);
  EXPECT_TRUE(stage.Await(characters.RequestCharacterLevelUp("char2", 1)));
  EXPECT_TRUE(stage.Await(first));
  EXPECT_EQ(Second(), R"({"id":"char2","level":1,"tokens":989})");
  EXPECT_EQ(Coins(), 1900);
}

TEST_F(CharacterModelTest, APurchaseWhoseResponseIsLostMayHaveBroughtTokens) {
  EXPECT_EQ(Second(), R"({"id":"char2","level":0,"tokens":0})");
  stage.AllowLog("Error on request");
  stage.Services.Add({.Path = "/purchases", .Drop = true});
  stage.ChangePlayer([](auto& player) { player.characters["char2"].tokens = 5; });
  stage.Await(stage.GetService<GameApiClient>().Transact("", GameCall<>{.Method = "POST", .Path = "/purchases"}));
  EXPECT_EQ(Second(), R"({"id":"char2","level":0,"tokens":5})");
}

TEST_F(CharacterModelTest, ARefusedLevelUpTakesNothing) {
  stage.ChangePlayer(
      [](auto& player) { player.characters = {{"char1", {10, 999}}, {"char2", {0, 9}}, {"char3", {9, 999}}}; });
  const std::string before = ToJson(stage.StoredPlayer());
  const std::tuple<const char*, int, const char*> cases[] = {{"char1", 11, "max level reached. level=10 config=10"},
                                                             {"nobody", 1, "Character=nobody not found."},
                                                             {"char2", 1, "errors/42259"},
                                                             {"char3", 10, "errors/42259"}};
  for (const auto& [id, level, log] : cases) {
    stage.ExpectLog(log);
    EXPECT_FALSE(stage.Await(characters.RequestCharacterLevelUp(id, level))) << id;
  }
  EXPECT_EQ(LevelUps(), 2);
  EXPECT_EQ(ToJson(stage.StoredPlayer()), before);
}

TEST_F(CharacterModelTest, ALevelFromAnotherPhoneIsNotPaidForAgain) {
  stage.ChangePlayer([](auto& player) { player.characters["char2"].tokens = 999; });
  EXPECT_EQ(Second(), R"({"id":"char2","level":0,"tokens":999})");
  stage.ChangePlayer([](auto& player) { player.characters["char2"].level = 1; });
  EXPECT_TRUE(stage.Await(characters.RequestCharacterLevelUp("char2", 1)));
  EXPECT_EQ(LevelUps(), 0);
}

TEST_F(CharacterModelTest, ASelectionHoldsOnTheDeviceWhateverTheServerSays) {
  std::string announced;
  stage.GetService<SignalDispatcher>().AddListener<OnUpdateCharacterSignal>(
      *this, [&](auto& signal) { announced = signal.name; });
  const auto refused = characters.SelectCharacterAndSync("char2");
  EXPECT_EQ(announced, "char2");
  EXPECT_THROW(stage.Await(refused), RequestFailureException);
  EXPECT_EQ(characters.GetSelectedCharacter(), "char2");
  EXPECT_EQ(stage.StoredPlayer().profile.selectedCharacter, "char1");

  stage.ChangePlayer([](auto& player) { player.characters["char2"].level = 1; });
  stage.Await(characters.SelectCharacterAndSync("char2"));
  EXPECT_EQ(stage.StoredPlayer().profile.selectedCharacter, "char2");
}

TEST(SkillConfig, ALevelHasTheChanceOfTheNearestRowBelow) {
  const JsonDocument node(
      R"({"levelProgression": [{"level": "3", "probability": "0.2"}, {"level": 1, "probability": 0.05}]})");
  SkillConfig skill;
  EXPECT_FALSE(skill.GetLevelProgression(1));
  skill.Init(node.Root());
  for (const auto& [level, chance] : {std::pair(0, 0.05f), {1, 0.05f}, {2, 0.05f}, {3, 0.2f}, {7, 0.2f}})
    EXPECT_EQ(skill.GetLevelProgression(level)->Probability, chance) << level;
  EXPECT_EQ(skill.GetLastLevel(), 3);
}

}  // namespace
}  // namespace Gavelon
