/*
 * Checks that records survive the trip to JSON and back, and what becomes of values that are
 * missing, quoted, null or out of range. The tests share one record with a base and many kinds of
 * members. Its defaults of 3 and 5 tell a member that was left alone from one that was zeroed.
 */
#include "engine/data/Record.h"

#include <gtest/gtest.h>
#include <limits>
#include <map>

namespace Engine {
namespace {

// The gap between 0 and 5 leaves numbers that fit the underlying type but name no enumerator;
// reading refuses those.
enum class Rarity { Common, Rare = 5 };
BOOST_DESCRIBE_ENUM(Rarity, Common, Rare)

struct Stored {
  std::string id;
};
BOOST_DESCRIBE_STRUCT(Stored, (), (id))

struct Item : Stored {
  int amount = 3;
  float price = 5;
  bool isNew = false;
  Rarity rarity = Rarity::Common;
  std::vector<Stored> parts;
  std::map<std::string, int> counts;
  std::vector<std::pair<std::string, int>> sizes;
  std::optional<std::string> note;
  DateTime date;
  TimeSpan wait;
  std::string default_ = "d";
  // Compared with the name as written to JSON, so default_ would have to be listed here as
  // "default".
  static constexpr std::string_view Secrets[] = {"note"};
};
// A new member must be added here too, or it is neither read, written nor logged. Naming the base
// puts its id first.
BOOST_DESCRIBE_STRUCT(Item, (Stored), (amount, price, isNew, rarity, parts, counts, sizes, note, date, wait, default_))

TEST(RecordTest, WritesAllMembersInOrder) {
  Item item;
  item.id = "box";
  item.rarity = Rarity::Rare;
  item.parts = {{"a"}};
  // Not in alphabetical order, to show that a vector of pairs keeps its order where the map would
  // sort.
  item.sizes = {{"z", 1}, {"a", 2}};
  item.date = DateTime(2024, 5, 1, 8, 0, 0, DateTimeKind::Utc);
  const std::string text =
      R"({"id":"box","amount":3,"price":5.0,"isNew":false,"rarity":5,"parts":[{"id":"a"}],"counts":{},)"
      R"("sizes":{"z":1,"a":2},"note":null,"date":"2024-05-01T08:00:00Z","wait":"00:00:00","default":"d"})";
  EXPECT_EQ(ToJson(item), text);
  EXPECT_EQ(ToJson(FromJson<Item>(text)), text);
  EXPECT_NE(ToJson(item, {.EnumNames = true}).find(R"("rarity":"Rare")"), std::string::npos);
  EXPECT_EQ(ToJson(Stored{"x"}, {.Layout = JsonLayout::Indented}), "{\n  \"id\": \"x\"\n}");
}

TEST(RecordTest, ReadsWhatFitsAndKeepsDefaults) {
  const auto item = FromJson<Item>(
      R"({"unknown":{"a":[1]},"amount":"7","price":"1.5","isNew":"True","rarity":"Rare","parts":null,"counts":{"b":"2"}})");
  EXPECT_EQ(item.amount, 7);
  EXPECT_EQ(item.price, 1.5f);
  EXPECT_TRUE(item.isNew);
  EXPECT_EQ(item.rarity, Rarity::Rare);
  EXPECT_EQ(item.counts.at("b"), 2);
  EXPECT_EQ(item.default_, "d");
  EXPECT_EQ(FromJson<Item>(R"({"rarity":"5"})").rarity, Rarity::Rare);
  // Names match by case, so "Amount" counts as unknown and amount stays at 3.
  EXPECT_EQ(FromJson<Item>(R"({"Amount":9})").amount, 3);
}

TEST(RecordTest, WhatDoesNotFitIsAnErrorThatNamesTheMember) {
  for (const char* member :
       {R"("amount":null)", R"("amount":5.5)", R"("amount":3000000000)", R"("amount":"")", R"("price":null)",
        R"("price":[])", R"("isNew":"maybe")", R"("rarity":1)", R"("rarity":"rare")", R"("rarity":null)",
        R"("parts":{})", R"("parts":[5])", R"("counts":[])", R"("date":null)", R"("date":"soon")", R"("id":{})"}) {
    const std::string text = "{" + std::string(member) + "}";
    // The name keeps its quotes: in {"amount":null} the colon is at 9, so 8 characters from 1 give
    // "amount" quoted, as the error starts. For "parts":[5] that is the outer member, not the
    // item.
    const std::string name = text.substr(1, text.find(':') - 1);
    try {
      FromJson<Item>(text);
      ADD_FAILURE() << text;
    } catch (const JsonError& error) {
      EXPECT_TRUE(std::string(error.what()).starts_with(name)) << error.what();
    }
  }
  EXPECT_THROW(FromJson<Item>("{"), JsonError);
  // This is valid JSON, but a record can only be read from an object or null.
  EXPECT_THROW(FromJson<Item>("5"), JsonError);
}

TEST(RecordTest, PlainValuesAreStoredTheSameWay) {
  EXPECT_EQ(ToJson(true), "true");
  EXPECT_EQ(ToJson(2.0f), "2.0");
  EXPECT_EQ(ToJson(0.1f), "0.1");
  EXPECT_EQ(ToJson(Rarity::Rare), "5");
  EXPECT_EQ(ToJson("a\"b"), R"("a\"b")");
  EXPECT_EQ(FromJson<int>("7"), 7);
  EXPECT_EQ(FromJson<std::string>("null"), "");
  // A vector<bool> has no real bool elements to refer to, so the reader fills a separate entry and
  // then appends it.
  EXPECT_EQ(FromJson<std::vector<bool>>("[true,false]"), (std::vector{true, false}));
  EXPECT_THROW(FromJson<int>("null"), JsonError);
  EXPECT_EQ(JsonObject(), "{}");
  EXPECT_EQ(JsonObject("user_id", "é", "amount", 5), R"({"user_id":"é","amount":5})");
}

TEST(RecordTest, NumbersThatAreNotFiniteAreWrittenAndIgnored) {
  Item item;
  for (const float number : {std::numeric_limits<float>::infinity(), std::numeric_limits<float>::quiet_NaN()}) {
    item.price = number;
    // Both are written as quoted texts, which reading skips, so the new item keeps its own default
    // and not the number stored here.
    EXPECT_EQ(FromJson<Item>(ToJson(item)).price, 5);
  }
  EXPECT_EQ(FromJson<Item>(R"({"price":1e39})").price, 5) << "too large for a float";
  EXPECT_EQ(ToJson(-std::numeric_limits<double>::infinity()), "\"-Infinity\"");
}

TEST(RecordTest, LogTextHidesSecrets) {
  Item item;
  item.note = "my token";
  const std::string text = LogText(item);
  // Members are logged as JSON values, which is why the empty id shows as a pair of quotes.
  EXPECT_TRUE(text.starts_with(R"(Item { id = "", amount = 3, price = 5.0,)")) << text;
  EXPECT_EQ(text.find("my token"), std::string::npos);
  EXPECT_EQ(TypeName<std::string>().substr(0, 5), "std::");
  EXPECT_EQ(ShortTypeName<Item>(), "Item");
}

}  // namespace
}  // namespace Engine
