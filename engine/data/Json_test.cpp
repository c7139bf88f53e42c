/*
 * Checks how JSON texts are read, refused and written again. Most tests parse a short literal and
 * compare what the nodes return; ErrorOf() turns an exception into its message, and Rewritten()
 * sends a text through the parser and the writer, so both can be compared as plain strings.
 */
#include "engine/data/Json.h"

#include <climits>
#include <gtest/gtest.h>
#include <vector>

#include "engine/data/JsonWriter.h"

namespace Engine {
namespace {

// Each row gives a JSON value and what all four lenient readers make of it, with 0 and false where
// it doesn't fit. 2147483648 is one more than INT_MAX, so Int() gives 0 while Number() still has
// it. 1e999 shows as Infinity but has no finite number.
TEST(JsonNodeTest, ScalarsConvertToTheRequestedType) {
  struct {
    const char* Json;
    const char* Text;
    int Int;
    double Number;
    bool Bool;
  } const cases[] = {
      {"5", "5", 5, 5, false},
      {"\"5\"", "5", 5, 5, false},
      {"\" -5 \"", " -5 ", -5, -5, false},
      {"5.0", "5.0", 5, 5, false},
      {"5.5", "5.5", 0, 5.5, false},
      {"\"1.5\"", "1.5", 0, 1.5, false},
      {"\"1,5\"", "1,5", 0, 0, false},
      {"2147483647", "2147483647", INT_MAX, INT_MAX, false},
      {"2147483648", "2147483648", 0, 2147483648.0, false},
      {"18446744073709551615", "18446744073709551615", 0, 18446744073709551615.0, false},
      {"1e999", "Infinity", 0, 0, false},
      {"\"nan\"", "nan", 0, 0, false},
      {"true", "true", 0, 0, true},
      {"\"True\"", "True", 0, 0, true},
      {"\"1\"", "1", 1, 1, false},
      {"\"\"", "", 0, 0, false},
      {"null", "", 0, 0, false},
      {"[1]", "", 0, 0, false},
      {"{\"a\":1}", "", 0, 0, false},
  };
  for (const auto& expected : cases) {
    // Wrapped in an object, so that the value is read as a member.
    const JsonDocument document("{\"value\":" + std::string(expected.Json) + "}");
    const JsonNode node = document["value"];
    EXPECT_EQ(node.Text(), expected.Text) << expected.Json;
    EXPECT_EQ(node.Int(), expected.Int) << expected.Json;
    EXPECT_EQ(node.Number(), expected.Number) << expected.Json;
    EXPECT_EQ(node.Bool(), expected.Bool) << expected.Json;
  }
}

TEST(JsonNodeTest, MissingReadsAsAbsentAllTheWayDown) {
  const JsonDocument document(R"({"list":[1,2],"text":"x","none":null})");
  EXPECT_FALSE(document["a"]["b"]["c"]);
  EXPECT_FALSE(document["text"]["b"][std::size_t{3}]);
  EXPECT_FALSE(document["list"][std::size_t{2}]);
  EXPECT_EQ(document["a"].Text("undefined"), "undefined");
  // Null takes the fallback just as an absent member does; only IsNull() tells them apart.
  EXPECT_EQ(document["none"].Int(7), 7);
  EXPECT_TRUE(document["none"].IsNull());
  EXPECT_FALSE(document["a"].IsNull());
  // A text has no items and a list no members, so neither loop may run even once.
  for ([[maybe_unused]] JsonNode item : document["text"].Items()) FAIL();
  for ([[maybe_unused]] auto member : document["list"].Members()) FAIL();
  // A default document has no tree behind it and must still be readable.
  const JsonDocument none;
  EXPECT_FALSE(none["a"]);
}

// The names count down from k40 to k1, so an order by name or by hash would be noticed.
TEST(JsonNodeTest, WalksInTheDocumentsOrder) {
  std::string object = "{";
  for (int i = 40; i > 0; --i) object += "\"k" + std::to_string(i) + "\":" + std::to_string(i) + (i > 1 ? "," : "}");
  const JsonDocument document(object);
  int expected = 40;
  for (const auto& [name, value] : document.Root().Members()) {
    EXPECT_EQ(name, "k" + std::to_string(expected));
    EXPECT_EQ(value.Int(), expected--);
  }
  // Reaches 0 only if all 40 members were visited.
  EXPECT_EQ(expected, 0);

  const JsonDocument list("[3,1,2]");
  std::vector<int> numbers;
  for (JsonNode item : list.Root().Items()) numbers.push_back(item.Int());
  EXPECT_EQ(numbers, (std::vector{3, 1, 2}));
}

// Returns "no error" when nothing is thrown, which then fails a comparison with the expected
// message. Exceptions of other types pass through and fail the test.
std::string ErrorOf(auto read) {
  try {
    read();
  } catch (const JsonError& error) {
    return error.what();
  }
  return "no error";
}

TEST(JsonNodeTest, RequiredValuesNameTheirMember) {
  const JsonDocument document(R"({"amount":"many","big":3000000000,"list":[{}],"token":"secret"})");
  EXPECT_EQ(ErrorOf([&] { document["price"].RequireInt(); }), "\"price\" should be a whole number, but it is missing");
  EXPECT_EQ(ErrorOf([&] { document["amount"].RequireInt(); }),
            "\"amount\" should be a whole number, but its text isn't one");
  // 3000000000 is a whole number, so it passes RequireInt64() and fails only at the range of int.
  EXPECT_EQ(ErrorOf([&] { document["big"].RequireInt(); }),
            "\"big\" should be a smaller number, but it is another number");
  // The item has no name of its own and reports that of its list.
  EXPECT_EQ(ErrorOf([&] { document["list"][std::size_t{0}].RequireText(); }),
            "\"list\" should be a text, but it is an object");
  // The message may tell that the text is no number, but must not quote it.
  EXPECT_EQ(ErrorOf([&] { document["token"].RequireNumber(); }).find("secret"), std::string::npos);
  EXPECT_EQ(document["big"].RequireInt64(), 3'000'000'000);
}

// Among them are an empty text, a literal cut short, half of a surrogate pair, and a complete
// object with more text behind it.
TEST(JsonDocumentTest, MalformedTextsGiveNoDocumentAndAReason) {
  for (const char* text : {"", " ", "{", "{\"a\":}", "[1,]", "hello", "{} x", "{'a':1}", "\"\\ud800\"", "nul"}) {
    const JsonDocument document(text);
    EXPECT_FALSE(document) << text;
    EXPECT_FALSE(document.Root()) << text;
    EXPECT_NE(document.Error(), "") << text;
  }
  const JsonDocument scalar("5");  // fine as a stored value, yet no document
  EXPECT_FALSE(scalar);
  EXPECT_EQ(scalar.Root().Int(), 5);
  EXPECT_EQ(scalar.Error(), "");
}

TEST(JsonDocumentTest, RefusesNestingBombsAndGiants) {
  // Ten million bytes are below the default limit of 64 << 20, which is 67108864, so it is the
  // depth that stops this one.
  const std::string bomb(10'000'000, '[');
  EXPECT_NE(JsonDocument(bomb).Error(), "");
  // Exactly the default depth of 64 is accepted, and one level more is refused.
  EXPECT_TRUE(JsonDocument(std::string(64, '[') + std::string(64, ']')));
  EXPECT_FALSE(JsonDocument(std::string(65, '[') + std::string(65, ']')));
  // The text has 7 bytes, one more than allowed.
  EXPECT_FALSE(JsonDocument("[1,2,3]", {.Bytes = 6}));
}

// The byte order mark in front disappears, the stray 0xFF becomes U+FFFD, and the members around
// it stay readable.
TEST(JsonDocumentTest, BrokenUtf8CostsOnlyTheBrokenBytes) {
  const JsonDocument document("\xEF\xBB\xBF{\"name\":\"a\xFFz\",\"id\":7}");
  EXPECT_EQ(document["name"].Text(), "a\uFFFDz");
  EXPECT_EQ(document["id"].Int(), 7);
}

TEST(JsonDocumentTest, ParsesOneObjectAtTheStartOfABuffer) {
  using namespace std::string_view_literals;
  // The sv suffix keeps the whole literal; a plain pointer would end at the zero byte.
  const std::string_view buffer = "{\"a\":\"}\"}  \0\xFF{binary"sv;
  const JsonDocument document = JsonDocument::AtStartOf(buffer);
  EXPECT_EQ(document["a"].Text(), "}");
  // The object takes 9 bytes and two blanks follow. The parser stops at 11, and the search back
  // for the last bracket gives 9 again. The brace inside the text doesn't mislead it, as the
  // closing one lies further back.
  EXPECT_EQ(document.Length(), 9u);
  // The first value is a scalar, and the object behind it doesn't count.
  EXPECT_FALSE(JsonDocument::AtStartOf("5 {}"));
  EXPECT_FALSE(JsonDocument::AtStartOf("{\"a\":"));
}

TEST(JsonDocumentTest, CopiesShareTheTree) {
  JsonDocument copy;
  {
    const JsonDocument document(R"({"name":"a text that is too long for a small buffer"})");
    // The copy has to keep the tree alive when the first document goes out of scope.
    copy = document;
  }
  EXPECT_EQ(copy["name"].Text(), "a text that is too long for a small buffer");
}

std::string Rewritten(std::string_view text, JsonLayout layout = JsonLayout::Compact) {
  // Needs a variable: Root() is deleted for temporaries, and the nodes must stay valid while
  // ToJson() runs.
  const JsonDocument document(text);
  return ToJson(document.Root(), {.Layout = layout});
}

TEST(JsonWriterTest, Layouts) {
  const char* text = R"({"b":[1,2.0,[]],"a":{"t":"x\"\n","n":null,"f":true},"e":{}})";
  // The input is already in compact form, so it has to come back unchanged.
  EXPECT_EQ(Rewritten(text), text);
  // The empty list has two blanks because its opening and its closing bracket each add one.
  EXPECT_EQ(Rewritten(text, JsonLayout::Quoted),
            R"({"b":[ "1", "2.0", [  ] ], "a":{"t":"x\"\n", "n":"null", "f":"true"}, "e":{}})");
  EXPECT_EQ(Rewritten(R"({"b":[1,[]],"e":{}})", JsonLayout::Indented),
            "{\n  \"b\": [\n    1,\n    []\n  ],\n  \"e\": {}\n}");
  EXPECT_EQ(Rewritten("\"abc\"", JsonLayout::Quoted), "\"abc\"");
}

TEST(JsonWriterTest, NumbersComeBackToTheLastBit) {
  // Includes the smallest and the largest positive double, where a lost digit or a wrong rounding
  // would show.
  for (const double number :
       {249.77792341670946, 0.1, 1e-7, 5e-324, 1.7976931348623157e308, 123456789012345680.0, 1e20}) {
    JsonWriter writer;
    writer.Number(number);
    const JsonDocument document(writer.Take());
    // Read through Root(), since a bare number counts as no document.
    EXPECT_EQ(document.Root().Number(), number);
  }
  // The ends of the int64 and uint64 ranges, a whole float that must keep its .0, and a zero that
  // must keep its sign.
  for (const char* text : {"-9223372036854775808", "18446744073709551615", "100000.0", "-0.0", "0.5"}) {
    EXPECT_EQ(Rewritten(text), text);
  }
}

}  // namespace
}  // namespace Engine
