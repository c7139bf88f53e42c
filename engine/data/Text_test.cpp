/*
 * Pins down the text, parsing, formatting, encoding, rounding and random helpers with fixed inputs
 * and exact expected results. The inputs lean towards the edges: broken UTF-8, empty texts,
 * numbers one past a type's range, halves and malformed placeholders. The tests share no state and
 * can run in any order. Several loops stream the input into the assertion, so that a failure names
 * the case.
 */
#include "engine/data/Text.h"

#include <cmath>
#include <gtest/gtest.h>
#include <limits>

#include "engine/data/Encoding.h"
#include "engine/data/Format.h"
#include "engine/data/Parse.h"
#include "engine/data/Random.h"
#include "engine/data/Rounding.h"

namespace Engine {
namespace {

TEST(TextTest, CutsBetweenCharacters) {
  // The limit counts characters, not bytes: the four that are kept take 1 + 1 + 2 + 4 = 8 bytes.
  EXPECT_EQ(FirstCharacters("Zoë😀x", 4), "Zoë😀");
  EXPECT_EQ(FirstCharacters("Zoë", 9), "Zoë");
  EXPECT_EQ(CharacterCount("Zoë😀x"), 5u);
}

TEST(TextTest, BrokenBytesCountOneByOne) {
  // a continuation alone, an overlong slash, half a surrogate pair, beyond the last character, an end that is cut off
  for (const char* text : {"\x80", "\xC0\xAF", "\xED\xA0\x80", "\xF4\x90\x80\x80", "\xF0\x9F\x98", "\xFF"}) {
    EXPECT_FALSE(IsUtf8(text));
    // A broken sequence is not counted as one unit: the three bytes of half a surrogate pair give
    // 3.
    EXPECT_EQ(CharacterCount(text), std::string_view(text).size());
    EXPECT_TRUE(IsUtf8(ToValidUtf8(text)));
  }
  // U+FFFD is a valid character in its own right, so finding it in a text must not count as a
  // decoding error.
  EXPECT_TRUE(IsUtf8("é\uFFFD😀"));
  EXPECT_EQ(FromCharacters(ToCharacters("aé€😀")), "aé€😀");
}

TEST(TextTest, LettersOfAllScriptsFold) {
  EXPECT_EQ(ToLower("ÀÉÎ ŽAR Ω"), "àéî žar ω");
  // The capital form of ß would be two letters, so it stays as it is.
  EXPECT_EQ(ToUpper("straße"), "STRAßE");
  EXPECT_TRUE(EqualsIgnoreCase("Привет", "ПРИВЕТ"));
  EXPECT_FALSE(EqualsIgnoreCase("a", "á"));
}

TEST(TextTest, PartsAndReplacements) {
  // Empty parts are kept, also after a trailing separator: three commas give four parts.
  EXPECT_EQ(Split("a,,b,", ','), (std::vector<std::string_view>{"a", "", "b", ""}));
  EXPECT_EQ(Split("", ',').size(), 1u);
  // Inserted text is not searched again; otherwise a replacement that contains the pattern would
  // never end.
  EXPECT_EQ(Replace("{V} of {V}", "{V}", "{V}{V}"), "{V}{V} of {V}{V}");
  EXPECT_EQ(Replace("abc", "", "x"), "abc");
  EXPECT_EQ(Trim(" \t a b\r\n"), "a b");
  EXPECT_EQ(Trim("  "), "");
}

TEST(TextTest, NumbersFromTexts) {
  EXPECT_EQ(ParseInt(" +42 "), 42);
  EXPECT_EQ(ParseInt("-2147483648"), -2147483648);
  // The last text is one more than the largest 32-bit int; it has to fail, not wrap around.
  for (const char* text : {"", "+", "+-1", "++1", "1 2", "0x10", "1.0", "2147483648"})
    EXPECT_FALSE(ParseInt(text)) << text;
  EXPECT_EQ(ParseNumber("-1.5e3"), -1500);
  for (const char* text : {"", "nan", "inf", "1e999", "1,5", "1.5x"}) EXPECT_FALSE(ParseNumber(text)) << text;
  EXPECT_EQ(Parse<std::uint8_t>("255"), 255);
  for (const char* text : {"256", "-1"}) EXPECT_FALSE(Parse<std::uint8_t>(text)) << text;
  EXPECT_EQ(Parse<std::uint64_t>("18446744073709551615"), UINT64_MAX);
  // This would fit a double, but the largest float is about 3.4e38.
  EXPECT_FALSE(Parse<float>("1e39"));
}

TEST(FormatTest, PlaceholdersAndBraces) {
  EXPECT_EQ(Format("{0} / {1}", 3, "x"), "3 / x");
  // The difference of two chars is an int, so it prints as 1 and not as a character.
  EXPECT_EQ(Format("{1}{0}{1}", 'b' - 'a', true), "True1True");
  // Widths count characters: "né" has three bytes but gets three spaces to fill five places. A
  // negative width pads on the right, and a longer value is not cut.
  EXPECT_EQ(Format("[{0,5}|{0,-5}|{1,3}]", "né", 12345), "[   né|né   |12345]");
  EXPECT_EQ(Format("{{0}} {{{0}}}", 5), "{0} {5}");
  EXPECT_EQ(Format("{0}", DateTime(2024, 5, 1, 8)), "05/01/2024 08:00:00");
  EXPECT_EQ(Format("{0:yyyyMMdd}", DateTime(2024, 5, 1, 8)), "20240501");
  // One bad placeholder leaves the text as it was, including an index without an argument.
  for (const char* text : {"{1}", "{VALUE}", "{", "}", "{0", "{-1}", "{}", "{0,99999999}", "a } b"}) {
    EXPECT_EQ(Format(text, 5), text);
  }
  EXPECT_EQ(Format("{0}"), "{0}");
}

TEST(FormatTest, Numbers) {
  struct {
    const char* Style;
    double Number;
    const char* Text;
  } const cases[] = {
      {"{0}", 5, "5"},
      {"{0}", 0.1, "0.1"},
      {"{0}", std::nan(""), "NaN"},
      {"{0:00}", 7, "07"},
      {"{0:00}", 123, "123"},
      {"{0:00}", -5, "-05"},
      {"{0:00}", 2.5, "03"},
      {"{0:000}", 0, "000"},
      {"{0:0.0}", 0.25, "0.3"},
      {"{0:0.0}", 9.96, "10.0"},
      {"{0:0.}", 59.6, "60"},
      {"{0:0.##}", 12, "12"},
      {"{0:0.##}", 12.5, "12.5"},
      {"{0:0.##}", 12.345, "12.35"},
      {"{0:F1}", 0.04, "0.0"},
      {"{0:F1}", -0.04, "0.0"},
      {"{0:F2}", 1.005, "1.01"},
      {"{0:F2}", 1e21, "1000000000000000000000.00"},
      {"{0:F0}", 0.5, "1"},
      {"{0:N0}", 1234567, "1,234,567"},
      {"{0:N0}", -999.5, "-1,000"},
      {"{0:+#;-#;0}", 12, "+12"},
      {"{0:+#;-#;0}", -12, "-12"},
      {"{0:+#;-#;0}", 0, "0"},
      {"{0:+#;-#;0}", 0.3, "0"},
      {"{0:00}%", 7.4, "07%"},
  };
  // Halves round away from zero by their decimal digits: 1.005 gives 1.01 although the nearest
  // double lies slightly below it. A result that rounds to zero loses its minus sign.
  for (const auto& expected : cases) {
    EXPECT_EQ(Format(expected.Style, expected.Number), expected.Text) << expected.Style << " " << expected.Number;
  }
  EXPECT_EQ(Format("{0:F1} {0:00} {0}", 0.1f), "0.1 00 0.1");
  // This value has no positive counterpart in its type, so its digits can't come from simply
  // negating it.
  EXPECT_EQ(Format("{0:N0} {0}", INT64_MIN), "-9,223,372,036,854,775,808 -9223372036854775808");
}

TEST(EncodingTest, Base64) {
  for (const auto& [bytes, text] :
       {std::pair{"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"\xFF\xFE", "//4="}}) {
    EXPECT_EQ(ToBase64(bytes), text);
    EXPECT_EQ(FromBase64(text), bytes);
  }
  for (const char* text : {"Zg", "Zg=", "Z===", "Z g=", "===="}) EXPECT_FALSE(FromBase64(text)) << text;
}

TEST(EncodingTest, Addresses) {
  EXPECT_EQ(PercentEncode("a b+ü/~"), "a%20b%2B%C3%BC%2F~");
  EXPECT_EQ(PercentDecode("a%20b%2b%C3%BC%zz%4"), "a b+ü%zz%4");
  // Separators and existing escapes stay, unlike in PercentEncode, so %20 doesn't become %2520.
  EXPECT_EQ(EncodeAddress("http://x/a b?c=%20&d=\r\nü"), "http://x/a%20b?c=%20&d=%0D%0A%C3%BC");
}

TEST(RoundingTest, HalvesAndLimits) {
  EXPECT_EQ(RoundHalfToEven(2.5), 2);
  EXPECT_EQ(RoundHalfToEven(3.5f), 4);
  EXPECT_EQ(RoundHalfToEven(-2.5), -2);
  EXPECT_EQ(RoundHalfAwayFromZero(2.5), 3);
  EXPECT_EQ(RoundHalfAwayFromZero(-2.5), -3);
  EXPECT_EQ(Ceil(1.2f * 100), 121);  // single precision shows
  // A plain cast of a number outside the target's range is undefined in C++, so the limits and NaN
  // need defined results.
  EXPECT_EQ(Truncate(1e300), std::numeric_limits<int>::max());
  EXPECT_EQ(Truncate<std::int64_t>(-1e300), std::numeric_limits<std::int64_t>::min());
  EXPECT_EQ(Truncate(std::nan("")), 0);
}

TEST(RandomTest, SeedsRepeatAndRangesHold) {
  Random first(7), second(7);
  for (int i = 0; i < 1000; ++i) {
    // Both generators must be asked for the same kinds of values in the same order, or their
    // sequences drift apart.
    const int number = first.Int(-2, 3);
    EXPECT_EQ(number, second.Int(-2, 3));
    EXPECT_TRUE(number >= -2 && number < 3);
    const float share = first.Float();
    EXPECT_EQ(share, second.Float());
    EXPECT_TRUE(share >= 0 && share < 1);
  }
  EXPECT_EQ(first.Int(5, 5), 5);
  EXPECT_EQ(first.Characters(10).size(), 10u);
  const std::string guid = first.Guid();
  EXPECT_EQ(guid.size(), 36u);
  // In the 8-4-4-4-12 layout, index 14 holds the version digit and index 19 the variant, which is
  // 8, 9, a or b.
  EXPECT_EQ(guid[14], '4');
  EXPECT_TRUE(std::string_view("89ab").contains(guid[19])) << guid;
  EXPECT_NE(Random().Guid(), Random().Guid());
}

}  // namespace
}  // namespace Engine
