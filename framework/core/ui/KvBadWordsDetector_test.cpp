/*
 * Runs the detector against small lists written to a temporary data folder, and once against the
 * list that the program itself loads. The detector reads its list in the constructor, so each list
 * has to be on disk before the detector is made; WithList() keeps that order.
 */
#include "framework/core/ui/KvBadWordsDetector.h"

#include <gtest/gtest.h>

#include "engine/assets/Assets.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "testing/Stage.h"

namespace KvKit {
namespace {

class BadWordsTest : public testing::Test {
 protected:
  BadWordsTest() { stage.Runtime().Provide<Assets>(stage.DataFolder()); }

  KvBadWordsDetector WithList(std::string_view list) {
    EXPECT_TRUE(WriteFile(stage.DataFolder() / "BadWordsList.json", list));
    // The empty braces call the default constructor, which reads the file just written.
    return {};
  }

  Testing::Stage stage;
};

TEST_F(BadWordsTest, FindsListedWordsAndTheirLookAlikes) {
  // In "$1((", each character stands for one letter of "sick": $ for s, 1 for i, and ( for both c
  // and k. "BAD" finds "bad" through case folding, but misses "b@d" because capitals have no
  // look-alikes.
  const struct {
    const char *list, *text;
    bool isBad;
  } cases[] = {
      {R"(["bad"])", "B@D", true},
      {R"(["bad"])", "3ad", true},
      {R"(["bad"])", "i@d", true},
      {R"(["bad"])", "Sinbad the sailor", true},
      {R"(["bad"])", "bid", false},
      {R"(["bad"])", "", false},
      {R"(["bad", "sick"])", "$1((", true},
      {R"([])", "bad", false},
      {R"(["ab"])", "a ", true},  // a blank is a look-alike
      {R"(["BAD"])", "bad", true},
      {R"(["BAD"])", "b@d", false},
      {R"(["m.d"])", "möd", true},
      {R"(["^no+$"])", "n0oo", true},
      {R"(["^no+$"])", "not", false},
      {R"(["Плохо"])", "пЛОХО", true},
      {R"(["bad"])", "\xff bad", true},
  };
  for (const auto& [list, text, isBad] : cases) EXPECT_EQ(WithList(list).IsBadWord(text), isBad) << list << " " << text;
}

TEST_F(BadWordsTest, SkipsWordsThatAreInvalidOrWouldMatchEverything) {
  // The quotes are part of the logged message, so the second fragment stands for the empty word.
  // "x|" is skipped because its second alternative is empty.
  for (const char* word : {"\"(\"", "\"\"", "\"x|\""}) stage.ExpectLog(std::string(word) + " is skipped");
  const KvBadWordsDetector detector = WithList(R"(["(", "", "x|", "bad"])");
  EXPECT_TRUE(detector.IsBadWord("bad"));
  EXPECT_FALSE(detector.IsBadWord("good"));
}

TEST_F(BadWordsTest, RebuildingDropsWordsThatAreNotListed) {
  KvBadWordsDetector detector = WithList(R"(["bad"])");
  detector.GenerateRegex("worse");
  // Read as w, 0 for o, r, $ for s and 3 for e.
  EXPECT_TRUE(detector.IsBadWord("w0r$3"));
  detector.GenerateRegexBlacklist();
  EXPECT_FALSE(detector.IsBadWord("worse"));
  EXPECT_TRUE(detector.IsBadWord("bad"));
}

TEST_F(BadWordsTest, AMissingOrMalformedListThrows) {
  // Has to come before the first WithList(), while the data folder holds no list yet.
  EXPECT_THROW(KvBadWordsDetector(), std::runtime_error);
  // In turn: no JSON at all, an object instead of an array, and an array whose element is no text.
  for (const char* list : {"bad", R"({"bad": 1})", R"([["bad"]])"}) EXPECT_THROW(WithList(list), JsonError) << list;
}

TEST(BadWordsList, LetsOrdinaryTextsPass) {
  Testing::Stage stage;
  // No Assets are provided for the stage's folder here, unlike in the fixture above.
  const KvBadWordsDetector detector;
  EXPECT_TRUE(detector.IsBadWord("B@$T@RD"));
  // Since a blank passes for many letters, a listed word could match across the gaps between
  // harmless words. The text of blanks alone catches a word whose letters all accept a blank.
  for (const char* text :
       {"Is it here until the class has a hit?", "That was an error", "            ", "Хорошая цена", "いい値段"})
    EXPECT_FALSE(detector.IsBadWord(text)) << text;
}

}  // namespace
}  // namespace KvKit
