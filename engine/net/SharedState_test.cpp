/*
 * Checks the schema text, the exact patches between successive states, the refusal of broken
 * patches and the size limit. The records below cover a map, a list, a text, a flag and integers
 * with and without a narrower wire type.
 */
#include "engine/net/SharedState.h"

#include <gtest/gtest.h>

namespace Engine {
namespace {

struct Seat {
  std::string name;
  std::int64_t chips = 0;
  bool away = false;
  // The field could hold 2147483648, but its wire type can't, which a broken patch below relies
  // on.
  static constexpr NarrowField Narrow[] = {{"chips", Wire::Int32}};
  bool operator==(const Seat&) const = default;
};
BOOST_DESCRIBE_STRUCT(Seat, (), (name, chips, away))

struct Card {
  std::int8_t value = 0;
  bool operator==(const Card&) const = default;
};
BOOST_DESCRIBE_STRUCT(Card, (), (value))

struct Table {
  OrderedMap<Seat> seats;
  std::vector<Card> cards;
  std::uint32_t round = 0;
  static constexpr NarrowField Narrow[] = {{"round", Wire::UInt8}};
  bool operator==(const Table&) const = default;
};
BOOST_DESCRIBE_STRUCT(Table, (), (seats, cards, round))

void Apply(Table& table, const std::string& patch) {
  const JsonDocument document(patch);
  ApplyPatch(table, document.Root());
}

TEST(SharedState, TheSchemaHasClassesFieldsAndWireTypesInOrder) {
  EXPECT_EQ(DescribeSchema<Table>(),
            R"({"class":"Table","fields":[{"name":"seats","type":"map","child":{"class":"Seat","fields":[)"
            R"({"name":"name","type":"string"},{"name":"chips","type":"int32"},{"name":"away","type":"boolean"}]}},)"
            R"({"name":"cards","type":"array","child":{"class":"Card","fields":[{"name":"value","type":"int8"}]}},)"
            R"({"name":"round","type":"uint8"}]})");
}

TEST(SharedState, PatchesNameOnlyTheChangesAndKeepAReplicaEqual) {
  // Each patch starts from the replica that the previous step left, so the order of the steps
  // matters. New entries equal to a default one, such as seat "a" and the second card, still
  // appear as {}, or the replica would lack them. In the last step the removed "z" precedes the
  // new "b", because WriteChanges writes a map's removals first.
  const std::pair<Table, std::string> steps[] = {
      {{}, "{}"},
      {{{{"z", {"Zoe", 5}}, {"a", {}}}, {{1}, {0}, {-3}}, 255},
       R"({"seats":{"z":{"name":"Zoe","chips":5},"a":{}},"cards":{"0":{"value":1},"1":{},"2":{"value":-3}},"round":255})"},
      {{{{"z", {"Zoe", 0, true}}, {"a", {}}}, {{1}, {7}, {-3}}, 255},
       R"({"seats":{"z":{"chips":0,"away":true}},"cards":{"1":{"value":7}}})"},
      {{{{"a", {}}, {"b", {"Bo"}}}, {{1}}, 0},
       R"({"seats":{"z":null,"b":{"name":"Bo"}},"cards":{"1":null,"2":null},"round":0})"},
  };
  Table replica;
  for (const auto& [table, patch] : steps) {
    EXPECT_EQ(MakePatch(replica, table), patch);
    Apply(replica, patch);
    EXPECT_EQ(replica, table) << patch;
  }
}

TEST(SharedState, ABrokenPatchChangesNothing) {
  // With a single card, position 1 would append, so the "2" below leaves a gap.
  const Table before{{{"a", {"Al"}}}, {{1}}, 1};
  for (const std::string broken :
       {R"("round":256)", R"("round":-1)", R"("round":null)", R"("round":1.5)", R"("rounds":1)", R"("cards":[])",
        R"("cards":null)", R"("cards":{"2":{}})", R"("cards":{"-1":{}})", R"("cards":{"x":null})", R"("cards":{"0":5})",
        R"("cards":{"0":{"value":128}})"}) {
    Table table = before;
    // The valid change of the name comes first, so a patch applied directly to the table would
    // leave "Changed" behind.
    EXPECT_THROW(Apply(table, R"({"seats":{"a":{"name":"Changed"}},)" + broken + "}"), JsonError) << broken;
    EXPECT_EQ(table, before) << broken;
  }
  // These fail as a whole text or deeper inside a seat: chips is one above the int32 maximum, and
  // name isn't a text.
  for (const char* broken : {"", "[]", R"({"seats":{"a":{"chips":2147483648}}})", R"({"seats":{"a":{"name":5}}})"}) {
    Table table = before;
    EXPECT_THROW(Apply(table, broken), JsonError) << broken;
  }
}

TEST(SharedState, CollectionsStopGrowingAtTheLimit) {
  Table table;
  table.cards.resize(MaxSharedEntries);
  // Looking up a missing key adds an empty seat, which fills the map with the keys "0" to "255".
  for (std::size_t i = 0; i < MaxSharedEntries; ++i) table.seats[std::to_string(i)];
  // A full collection still accepts changes to the entries it has. For the list, position 256
  // equals its size and passes ReadPosition, so it is CheckRoomFor that refuses it.
  Apply(table, R"({"seats":{"255":{"chips":1}},"cards":{"255":{"value":1}}})");
  EXPECT_THROW(Apply(table, R"({"seats":{"256":{}}})"), JsonError);
  EXPECT_THROW(Apply(table, R"({"cards":{"256":{}}})"), JsonError);
}

}  // namespace
}  // namespace Engine
