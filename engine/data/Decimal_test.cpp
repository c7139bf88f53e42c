/*
 * Checks that decimal texts parse exactly, up to the largest value allowed, and that malformed
 * ones are refused.
 */
#include "engine/data/Decimal.h"

#include <gtest/gtest.h>

namespace Engine {
namespace {

TEST(Decimal, ParsesExactlyWithinItsRange) {
  EXPECT_EQ(ParseDecimal(" +0.1 ").value() + ParseDecimal(".2").value(), ParseDecimal("0.30"));
  EXPECT_EQ(ParseDecimal("-007."), -7);
  // A double would lose the last of these 29 digits.
  EXPECT_EQ(ParseDecimal("79228162514264337593543950335").value() - 1, ParseDecimal("79228162514264337593543950334"));
  for (const char* text : {"", ".", "-", "abc", "nan", "1,5", "1e3", "-79228162514264337593543950336"})
    EXPECT_FALSE(ParseDecimal(text)) << text;
}

}  // namespace
}  // namespace Engine
