/*
 * Checks the drawing language and its pictures, from the parser's messages to the colours of
 * single pixels. The fixture loads the shipped files, while the other tests write small files as
 * text. DrawLayers with its default view maps one unit to one pixel at 100 by 100, so expected
 * values can be worked out by hand. Draw adds a margin of 2 units on each side, hence sizes such
 * as 104.
 */
#include "engine/drawing/Drawings.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include "engine/core/Runtime.h"
#include "engine/data/Files.h"

namespace Engine {
namespace {

// Members are built in this order, so the Runtime exists before the shipped files are read, and
// outlives the drawings.
struct DrawingsTest : testing::Test {
  Runtime runtime;
  Drawings drawings;
};

// The second picture comes from a new Drawings and a key in lower case, so neither may make a
// difference.
TEST_F(DrawingsTest, AKeyAlwaysLooksTheSame) {
  const Pixels teapot = drawings.Draw("Items/Textures/left-handed-teapot", 48, 48);
  EXPECT_EQ(teapot.rgba, Drawings().Draw("items/textures/left-handed-teapot", 48, 48).rgba);
}

TEST(DrawingFiles, AMistakeIsReportedWithItsFileAndLine) {
  const struct {
    const char *text, *error;
  } cases[] = {
      {"\n# vases\ndraw urn vase", "b.txt:3: the drawing \"vase\" is already defined at a.txt:2"},
      {"draw urn urn", "b.txt:1: the drawing \"urn\" is already defined at b.txt:1"},
      {"choice red #000000", "b.txt:1: the colour \"red\" is already defined at a.txt:1"},
      {"draw Urn", "b.txt:1: no key finds \"Urn\": names are in lower case"},
      {"draw urn\n  red all; red cirlce 1 2 3", "b.txt:2: unknown shape \"cirlce\""},
      {"draw urn\n  red circle 1 2o 3", "b.txt:2: malformed number \"2o\""},
      {"draw urn\n  red5x all", "b.txt:2: malformed number \"5x\""},
      {"draw urn\n  use vase 1 2 nan", "b.txt:2: malformed number \"nan\""},
      {"color blue #00f", "b.txt:1: malformed colour \"#00f\""},
      {"color blue #0000fg", "b.txt:1: malformed colour \"#0000fg\""},
      {"draw urn\n  red circle 1 2 3 4 5", "b.txt:2: \"circle\" takes X Y R"},
      {"draw urn\n  red line 3 1 2", "b.txt:2: \"line\" takes WIDTH X Y X Y ..."},
      {"draw urn\n  red blob 1 2 3 4 5 6 7", "b.txt:2: \"blob\" takes X Y X Y X Y ..."},
      {"draw urn\n  use vase 50 50", "b.txt:2: a placement has three numbers: X Y SCALE"},
      {"draw urn\n  red", "b.txt:2: a shape is missing"},
      {"draw urn\n  set red red red all", "b.txt:2: unexpected \"red\""},
      {"draw urn\n  .rde+50 all\n  red all", "b.txt:2: unknown colour \"rde\""},
      {"draw urn\n  use jug\n  red all", "b.txt:2: unknown drawing \"jug\""},
      {"draw urn\n  use big/jug\ndraw big/*\n  use *", "b.txt:2: unknown drawing \"big/jug\""},
      {"draw urn big/*\n  use *", "b.txt:2: \"*\" needs a \"*\" in each name of its drawing"},
      {"draw urn\n  use big/vase\ndraw big/*\n  use *", "none"},
      {"draw urn\n  .red>rde all", "b.txt:2: unknown colour \"rde\""},
      {"draw urn\n  repeat 3 10 0", "b.txt:2: a step is missing"},
      {"draw urn\n  repeat 1e9 1 0 use vase", "b.txt:2: a step is repeated 1 to 100 times"},
      {"draw urn\n  pen 4", "b.txt:2: a pen is above 0, and at most 1"},
      {"draw urn\nred all", "b.txt:2: unknown keyword \"red\""},
      {"  red all", "b.txt:1: a step needs a \"draw\" line above it"},
      {"draw urn\r\n\t.red+50 all;\r\n", "none"},
  };
  for (const auto& [text, expected] : cases) {
    const DrawingFile files[] = {{"a.txt", "color red #ff0000\ndraw vase\n  use urn"}, {"b.txt", text}};
    std::string error = "none";
    try {
      ParseDrawings(files);
    } catch (const std::runtime_error& thrown) {
      error = thrown.what();
    }
    EXPECT_EQ(error, expected);
  }
}

TEST(DrawingSteps, PutTheirColoursWhereTheyBelong) {
  // The red of one pixel on a black ground. Three quarters down from black to red it is 0.75 * 255
  // = 191, and from red to red0 a quarter is left, 64. Three copies of a box 10 wide start at 0,
  // 20 and 40, so the last covers x = 45 and none reaches 65. The curve is 9 wide around y = 50,
  // so its edge at 54.5 halves pixel 54: 128.
  const struct {
    const char* steps;
    int x, y, red;
  } cases[] = {
      {".black>red box 0 20 100 40 0", 50, 20, 0},
      {".black>red box 0 20 100 40 0", 50, 50, 191},
      {".red>red0 box 0 -100 100 200 0", 50, 50, 64},
      {"*red circle 0 50 40", 0, 50, 255},
      {"*red circle 0 50 40", 20, 50, 103},
      {"*red circle 0 50 40", 38, 50, 0},
      {"repeat 3 20 0 repeat 2 0 30 .red box 0 0 10 10 0", 45, 35, 255},
      {"repeat 3 20 0 repeat 2 0 30 .red box 0 0 10 10 0", 65, 35, 0},
      {"repeat 2 20 10 use dot", 70, 60, 255},
      {"repeat 2 20 10 use dot 10 10 0.5", 30, 20, 255},
      {".red line 20 20 50 50 50 50 80", 55, 44, 255},  // the outside of a joint, whichever way the line turns
      {".red line 20 50 80 50 50 20 50", 55, 44, 255},
      {".red line 20 20 50 20 50", 12, 50, 255},
      {".red curve 9 10 50 30 50 50 50 70 50 90 50", 40, 54, 128},  // half covered, by however many segments
      {"red box 20 20 60 60 0", 18, 50, 94},
      {"pen 0.4; red box 20 20 60 60 0", 18, 50, 0},
  };
  for (const auto& [steps, x, y, red] : cases) {
    const DrawingFile files[] = {{"a", "color red #ff0000\ncolor black #000000\ndraw dot\n  .red circle 50 50 4"},
                                 {"b", fmt::format("draw scene\n  .black all; {}", steps)}};
    const DrawingLayer scene[] = {{"scene"}};
    EXPECT_NEAR(Drawings(files).DrawLayers(scene, {}, 100, 100).Rgba[size_t(y * 100 + x) * 4], red, 2)
        << steps << " at " << x << ", " << y;
  }
}

TEST(DrawingSteps, ADrawingThatUsesASkyIsASceneAndIsNotScaledDown) {
  const DrawingFile files[] = {{"a",
                                "color red #ff0000\ncolor blue #0000ff\ndraw sky\n  .blue all\n"
                                "draw town\n  use sky; .red box -500 80 1100 500 0"}};
  // The square and its margins fill 104 pixels at scale 1, so the box's top at 80 is in row 82. If
  // the box counted, which is 1100 wide, the picture would be scaled down.
  const Pixels town = Drawings(files).Draw("town", 104, 104);
  EXPECT_EQ(town.At(50, 81)[0], 0);
  EXPECT_EQ(town.At(50, 82)[0], 255);
}

TEST(DrawingLayers, ShareOnePlaneAndTakeTheirOwnColours) {
  const DrawingFile files[] = {{"test",
                                "color A #ffffff\ncolor skin #ffffff\ndraw placeholder\n  .A all\n"
                                "draw body\n  .skin box 40 10 20 140 0; .A box 40 80 20 10 0\n"
                                "draw brim\n  .A box 30 10 40 10 0\ndraw hat\n  use brim"}};
  const Drawings drawings(files);
  // The hat's A is clamped to 0, 1, 0 and has to reach the brim, which the hat only uses. The
  // unknown layer mustn't fall back to the placeholder, which would cover the plane.
  const DrawingLayer layers[] = {{"Body", {{"skin", {1, 0, 0}}}}, {"hat", {{"A", {-3, 1e30f, 0}}}}, {"unknown"}};
  const auto colorAt = [](const Picture& picture, int x, int y) {
    const std::uint8_t* pixel = &picture.Rgba[size_t(y * picture.Width + x) * 4];
    return pixel[3] ? fmt::format("{:02x}{:02x}{:02x}", pixel[0], pixel[1], pixel[2]) : "clear";
  };

  const Picture full = drawings.DrawLayers(layers, {}, 100, 100);
  EXPECT_EQ(colorAt(full, 50, 15), "00ff00") << "the hat lies over the body";
  EXPECT_EQ(colorAt(full, 41, 21), "ff0000");
  EXPECT_EQ(colorAt(full, 50, 85), "ffffff") << "the hat's colour is its own";
  EXPECT_EQ(colorAt(full, 39, 21), "clear");

  // The scale is 40 / 10 = 4, and 40, 20 lands on pixel 30, 20. The body's left edge and the
  // brim's lower edge cross there, so an error of one pixel would show.
  const Picture zoom = drawings.DrawLayers(layers, {.Center = {40, 20}, .Height = 10}, 60, 40);
  EXPECT_EQ(colorAt(zoom, 29, 19), "00ff00");
  EXPECT_EQ(colorAt(zoom, 30, 20), "ff0000");
  EXPECT_EQ(colorAt(zoom, 29, 20), "clear");
}

TEST(DrawingSize, ATallDrawingFillsATallPicture) {
  const DrawingFile files[] = {{"test", "color red #ff0000\ndraw pole\n  .red box 0 0 100 204 0"}};
  const Drawings drawings(files);
  // With its margins the pole needs 104 by 208 units: scale 1 here, and 0.5 in the wide picture,
  // where 204 units become 102 pixels.
  EXPECT_EQ(drawings.Draw("pole", 104, 208).OpaqueArea().Height(), 204);
  EXPECT_EQ(drawings.Draw("pole", 208, 104).OpaqueArea().Height(), 102);
}

TEST(DrawingKeys, FindADrawingByItsWholeNameOrGetTheFoldersPlaceholder) {
  const DrawingFile files[] = {{"test", R"(
color red #ff0000
color green #00ff00
color blue #0000ff
color white #ffffff
draw lamp things/lamp things/desk-lamp
  .red all
draw things/placeholder
  .blue all
draw shop/*_icon shop/*
  use things/*
draw shop/desk-lamp
  .green all
draw placeholder
  .white all
draw loop/*
  use loop/*
)"}};
  const Drawings drawings(files);
  const struct {
    const char* key;
    bool isKnown;
    std::string_view color;
  } cases[] = {
      {"Things/Lamp", true, "ff0000"},
      {"Things/old-lamp", false, "0000ff"},
      {"Things/lamps", false, "0000ff"},
      {"Shop/lamp_icon", true, "ff0000"},
      {"Shop/vase_icon", false, "0000ff"},
      {"Shop/desk-lamp", true, "00ff00"},
      {"Shop/desk-lamp_icon", true, "ff0000"},
      {"Shop/_icon", false, "0000ff"},
      {"Shop/*", false, "0000ff"},
      {"Shop/", false, "0000ff"},
      {"Loop/vase", false, "ffffff"},
      {"Other/lamp", false, "ffffff"},
      {"old-lamp", false, "ffffff"},
  };
  for (const auto& [key, isKnown, color] : cases) {
    EXPECT_EQ(drawings.Knows(key), isKnown) << key;
    const Pixels pixel = drawings.Draw(key, 1, 1);
    EXPECT_EQ(fmt::format("{:02x}{:02x}{:02x}", pixel.rgba[0], pixel.rgba[1], pixel.rgba[2]), color) << key;
  }
}

TEST_F(DrawingsTest, KnowsEverythingThatIsSoldAndShowsAllOfIt) {
  // Looks for a strongly opaque pixel on the four edges, the sign of a drawing that goes on beyond
  // them. One index serves rows and columns, so the picture has to be square.
  const auto isCut = [](const Pixels& picture) {
    const int end = picture.width - 1;
    for (int i = 0; i <= end; ++i)
      for (const std::uint8_t* pixel : {picture.At(i, 0), picture.At(i, end), picture.At(0, i), picture.At(end, i)})
        if (pixel[3] > 200) return true;
    return false;
  };
  const auto text = ReadFile("localservices/content/items.json");
  ASSERT_TRUE(text);
  // The file is searched as plain text, so the mark must match its spacing exactly.
  const std::string_view mark = "\"archive\": \"";
  int found = 0;
  for (size_t at = text->find(mark); at != text->npos; at = text->find(mark, at + 1), ++found) {
    const size_t begin = at + mark.size();
    const std::string key = "Items/Textures/" + text->substr(begin, text->find('"', begin) - begin);
    EXPECT_TRUE(drawings.Knows(key)) << key;
    EXPECT_FALSE(isCut(drawings.Draw(key, 64, 64))) << key;
  }
  // Without a lower limit the test would pass if the mark were never found.
  EXPECT_GE(found, 250);
}

}  // namespace
}  // namespace Engine
