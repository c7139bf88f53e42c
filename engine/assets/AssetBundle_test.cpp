/*
 * Checks that a bundle survives encoding and decoding, and that Decode refuses files whose index
 * is absent, malformed or at odds with the bytes.
 */
#include "engine/assets/AssetBundle.h"

#include <gtest/gtest.h>

namespace Engine {
namespace {

TEST(AssetBundle, KeepsAnyBytesUnderAnyName) {
  // The length is given because the zero byte would end the literal early. The leading line break
  // must not be taken for the end of the index.
  const std::string binary("\n\0\xff{", 4);
  const auto bundle = AssetBundle::Decode(AssetBundle({{"a\nb", binary}, {"empty", ""}, {"z.txt", "text"}}).Encode());
  ASSERT_TRUE(bundle) << bundle.error();
  EXPECT_EQ((*bundle)->Read("a\nb"), binary);
  EXPECT_EQ((*bundle)->Read("empty"), "");
  EXPECT_EQ((*bundle)->Read("z.txt"), "text");
  EXPECT_EQ((*bundle)->Read("absent"), std::nullopt);
  EXPECT_EQ(AssetBundle::Checksum("123456789"), 0xCBF43926);  // the check value of CRC-32
}

TEST(AssetBundle, RefusesAFileThatDoesNotMatchItsIndex) {
  // In the last case the sizes add up to 2^64 + 1, which wraps to 1 in 64 bits, exactly the one
  // byte that follows.
  for (const char* bytes : {"", "{}", "<html>\n", "[1]\nx", "{\"a\":2}\nx", "{\"a\":1}\nxy", "{\"a\":-1}\nx",
                            "{\"a\":9223372036854775807,\"b\":9223372036854775807,\"c\":3}\nx"})
    EXPECT_FALSE(AssetBundle::Decode(bytes)) << bytes;
}

}  // namespace
}  // namespace Engine
