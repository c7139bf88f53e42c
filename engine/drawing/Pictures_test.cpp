/*
 * Checks that opacity queries, rasterized pixels and taps agree about where a picture is visible,
 * and that resizing blends as expected. The opacity cases run on a file-like picture and on a
 * drawing of the same shape, which must give the same answers. The fixture's stage supplies the
 * runtime, and a test that needs the small drawings registers them first.
 */
#include "engine/drawing/Pictures.h"

#include <gtest/gtest.h>

#include "engine/drawing/Drawings.h"
#include "engine/ui/WidgetTree.h"
#include "engine/ui/Widgets.h"
#include "testing/Stage.h"

namespace Engine {
namespace {

// Without width, height or bytes, the picture can only be resolved through its key.
PicturePtr Drawn(std::string key) { return std::make_shared<Picture>(Picture{.Key = std::move(key)}); }

// 2 x 2 pixels, of which only the upper left one is opaque.
PicturePtr CornerFile() {
  Picture picture{.Width = 2, .Height = 2, .Rgba = std::vector<std::uint8_t>(16)};
  // Byte 3 is the alpha of the first pixel; the other 15 bytes stay zero.
  picture.Rgba[3] = 255;
  return std::make_shared<Picture>(std::move(picture));
}

struct PicturesTest : testing::Test {
  // With its margin a drawing is 104 units wide, so "corner" fills the upper left quarter.
  void UseTestDrawings() {
    const DrawingFile files[] = {{"test",
                                  "color red #ff0000\ndraw corner\n  .red box 0 0 50 50 0\n"
                                  "draw haze\n  .red40 all"}};
    stage.Runtime().Provide<Drawings>(files);
  }

  Testing::Stage stage;
  static constexpr Rect wide{100, 100, 600, 200};  // a square picture lies between x = 300 and x = 500
};

TEST_F(PicturesTest, OpacityFollowsTheRectangleInWhichThePictureIsShown) {
  UseTestDrawings();
  // The opaque quarter ends at x = 400 and y = 200. From x = 420 a slack of 10 reaches 410 and
  // misses it, while 30 reaches 390. The last point is too far away for its grid position to fit
  // an int.
  const struct {
    Vector2 point;
    float slack, opacity;
  } cases[] = {
      {{350, 250}, 0, 1},  {{450, 250}, 0, 0},  {{350, 150}, 0, 0},  {{200, 250}, 0, 0},  {{350, 320}, 0, 0},
      {{420, 250}, 10, 0}, {{420, 250}, 30, 1}, {{350, 180}, 30, 1}, {{280, 250}, 30, 1}, {{-1e9f, 1e9f}, 30, 0},
  };
  for (const PicturePtr& picture : {Drawn("corner"), CornerFile()})
    for (const auto& [point, slack, opacity] : cases)
      EXPECT_EQ(OpacityAt(wide, {.picture = picture}, point, slack), opacity)
          << picture->Key << " at " << point.x << ", " << point.y;

  // Stretched over x = 100 to 700, the left column of the file ends at 400, so x = 200 falls into
  // it.
  EXPECT_EQ(OpacityAt(wide, {.picture = CornerFile(), .keepsAspect = false}, {200, 250}), 1) << "a file is stretched";
  EXPECT_EQ(OpacityAt(wide, {.picture = Drawn("corner"), .keepsAspect = false}, {200, 250}), 0) << "a drawing isn't";
  // This drawing fills the whole rectangle, also beside the middle square. 0.4 is 102/255, so
  // rounding to a byte would not change it.
  EXPECT_FLOAT_EQ(OpacityAt(wide, {.picture = Drawn("haze"), .keepsAspect = false}, {200, 250}), 0.4f);
  EXPECT_EQ(OpacityAt(wide, {}, {350, 250}), 0);
  EXPECT_EQ(OpacityAt({}, {.picture = Drawn("haze")}, {}), 0);
}

// At 256 x 256 one unit is one pixel. The half offsets aim at pixel centres and flip y, so without
// slack each query reads exactly the pixel that it is compared with.
TEST_F(PicturesTest, OpacityOfADrawingIsThatOfItsPixels) {
  for (const char* key : {"Items/Textures/left-handed-teapot", "Items/Textures/penny-farthing", "Badge/dustwick"}) {
    const PictureStyle style{.picture = Drawn(key)};
    const Pixels whole = Rasterize(*style.picture, 256, 256);
    for (int y = 3; y < 256; y += 25)
      for (int x = 3; x < 256; x += 25)
        ASSERT_NEAR(OpacityAt({0, 0, 256, 256}, style, {float(x) + 0.5f, 255.5f - float(y)}) * 255, whole.At(x, y)[3],
                    2)
            << key << " at " << x << ", " << y;
  }
}

TEST_F(PicturesTest, TapsPassThroughTheClearPartsOfADrawnImage) {
  Image& image = AddImage(System<Scenes>().CreateObject("Shelf"), "Trophy", "trophy").Sized(1000, 400);
  image.CatchesTaps = true;
  // 220 to the right of the cup is outside the middle 400 x 400 square but still inside the 1000 x
  // 400 image.
  const Vector2 cup = image.Bounds().Center() + Vector2{0, 80}, beside = cup + Vector2{220, 0};
  const Vector2 corner = image.Bounds().Center() - Vector2{190, 190};
  // Until TapOpacity is set, the whole rectangle catches taps, even where it is clear.
  EXPECT_EQ(TopmostAt(corner), &image);

  image.TapOpacity = 1;
  EXPECT_EQ(TopmostAt(cup), &image);
  EXPECT_EQ(TopmostAt(corner), nullptr);
  EXPECT_EQ(TopmostAt(beside), nullptr);
}

TEST(Pixels, AreBlendedWhenTheyAreResizedByAnyFactor) {
  const auto reds = [](int width) {
    Pixels row(3, 1);
    row.rgba = {0, 0, 0, 255, 240, 0, 0, 255, 0, 0, 0, 255};
    const Pixels resized = row.Resized(width, 1);
    std::vector<int> values;
    for (int x = 0; x < width; ++x) values.push_back(*resized.At(x, 0));
    return values;
  };
  // Each new pixel covers 1.5 old ones, a third of that being the middle one: 240 / 3 = 80.
  EXPECT_EQ(reds(2), (std::vector{80, 80}));
  EXPECT_EQ(reds(6), (std::vector{0, 60, 180, 180, 60, 0}));
}

}  // namespace
}  // namespace Engine
