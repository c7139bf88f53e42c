/*
 * Draws small scenes on a screen without a window and compares single pixels with what the
 * geometry demands. A test hands Draw a function that gives its commands to a Canvas, then reads
 * the result with ColorAt in the same coordinates. Draw also tells whether it painted, which the
 * tests of unchanged frames rely on. The last test goes a longer way: it saves a scene of widgets
 * as a PNG, decodes it and searches the pixels for colours.
 */
#include "engine/screen/Screen.h"

#include <gtest/gtest.h>
#include <set>

#include "engine/assets/Assets.h"
#include "engine/assets/PictureFile.h"
#include "engine/core/Console.h"
#include "engine/core/Runtime.h"
#include "engine/data/Files.h"
#include "engine/screen/Fonts.h"
#include "engine/ui/Widgets.h"
#include "testing/Memory.h"
#include "testing/Stage.h"

namespace Engine {
namespace {

constexpr Color Red{1, 0, 0, 1}, Blue{0, 0, 1, 1}, White{1, 1, 1, 1};

BoxStyle Plain(Color color) { return {.top = color, .bottom = color}; }

PicturePtr Striped() {
  // Green above, red below.
  Picture picture{.Key = "striped", .Width = 32, .Height = 32};
  for (int i = 0; i < 32 * 16; ++i) picture.Rgba.insert(picture.Rgba.end(), {0, 255, 0, 255});
  for (int i = 0; i < 32 * 16; ++i) picture.Rgba.insert(picture.Rgba.end(), {255, 0, 0, 255});
  return std::make_shared<Picture>(std::move(picture));
}

struct ScreenTest : testing::Test {
  Runtime runtime;
  Screen screen{{.HasWindow = false}};

  // Looks at every second unit in both directions, so 300 x 60 units give at most 150 x 30 = 4500.
  // Dark means little green: black, red and blue count alike, white doesn't.
  int DarkPixels(const Rect& bounds) const {
    int count = 0;
    for (float y = bounds.y; y < bounds.Top(); y += 2)
      for (float x = bounds.x; x < bounds.Right(); x += 2) count += screen.ColorAt({x, y}).g < 0.5f;
    return count;
  }
};

TEST_F(ScreenTest, AQuadShowsItsPictureInPerspective) {
  const PictureStyle style{.picture = Striped()};
  const auto draw = [&](float farLeft) {
    return screen.Draw([&](Canvas& canvas) {
      canvas.DrawBox({0, 0, 1080, 1920}, Plain(White));
      canvas.DrawQuad({{{-60, 100}, {1140, 100}, {farLeft + 400, 900}, {farLeft, 900}}}, {600, 600}, style);
    });
  };
  draw(340);
  // The far edge is a third as wide as the near one, so the picture's middle is three quarters of the way up.
  EXPECT_EQ(screen.ColorAt({540, 685}), Red);
  // An edge a third as wide is 3 times as far away, so the picture's middle lies at 0.5 * 3 / (0.5
  // * 1 + 0.5 * 3) = 0.75 of the height, at 100 + 0.75 * 800 = 700. Without perspective the
  // colours would change at 500.
  EXPECT_EQ(screen.ColorAt({540, 715}), (Color{0, 1, 0, 1}));
  EXPECT_EQ(screen.ColorAt({130, 500}), White);
  EXPECT_EQ(screen.ColorAt({150, 500}), Red);
  EXPECT_FALSE(draw(340));
  // At half the height the left edge was halfway from -60 to 340, at x = 140. Now it is at (-60 +
  // 440) / 2 = 190, so x = 150 turns white.
  draw(440);
  EXPECT_EQ(screen.ColorAt({150, 500}), White);
}

TEST_F(ScreenTest, CoordinatesStartAtTheLowerLeft) {
  screen.Draw([](Canvas& canvas) {
    canvas.DrawBox({0, 0, 1080, 1920}, Plain(White));
    canvas.DrawBox({0, 0, 100, 200}, Plain(Red));
    canvas.DrawBox({980, 1820, 100, 100}, {.top = Blue, .bottom = Red});
  });
  EXPECT_EQ(screen.ColorAt({50, 190}), Red);
  EXPECT_EQ(screen.ColorAt({50, 210}), White);
  EXPECT_GT(screen.ColorAt({1030, 1910}).b, 0.8f);  // a fill begins with its top colour
  EXPECT_GT(screen.ColorAt({1030, 1830}).r, 0.8f);
}

TEST_F(ScreenTest, MasksAndGroupsEndWithTheirPop) {
  screen.Draw([](Canvas& canvas) {
    canvas.DrawBox({0, 0, 1080, 1920}, Plain(White));
    canvas.PushMask({100, 100, 100, 100});
    // The masks share only x from 150 to 200: 120 lies in the first alone, 220 in the second alone
    // and 180 in both.
    canvas.PushMask({150, 100, 400, 100});  // only what both show is seen
    canvas.DrawBox({0, 0, 1080, 600}, Plain(Red));
    canvas.Pop();
    canvas.Pop();
    // Turns and doubles about (500, 1000), so the box covers x from 460 to 500 and y from 1000 to
    // 1200. Without the scale it would end below y = 1180, and without the turn it would cover x =
    // 620.
    canvas.Push({500, 1000}, {2, 2}, 90, 0.5f);
    canvas.DrawBox({500, 1000, 100, 20}, Plain(Blue));  // to the right, turned: upwards
    canvas.Pop();
    canvas.DrawBox({0, 1800, 20, 20}, Plain(Blue));
  });
  EXPECT_EQ(screen.ColorAt({120, 150}), White);
  EXPECT_EQ(screen.ColorAt({180, 150}), Red);
  EXPECT_EQ(screen.ColorAt({220, 150}), White);
  const Color half = screen.ColorAt({480, 1180});
  EXPECT_NEAR(half.r, 0.5f, 0.02f);
  EXPECT_EQ(half.b, 1);
  EXPECT_EQ(screen.ColorAt({620, 1010}), White);
  EXPECT_EQ(screen.ColorAt({10, 1810}), Blue);
}

TEST_F(ScreenTest, PaintsOnlyWhatChanged) {
  // From the second call on, each differs from the one before in one respect at most, so a failing
  // line names the change that went unnoticed.
  const auto draw = [&](float x, Color color, float opacity = 1, float masked = 1080) {
    return screen.Draw([&](Canvas& canvas) {
      canvas.Push({}, {1, 1}, 0, opacity);
      canvas.PushMask({0, 0, masked, 1920});
      canvas.DrawBox({x, 0, 100, 100}, Plain(color));
    });
  };
  EXPECT_TRUE(draw(0, Red));
  EXPECT_FALSE(draw(0, Red));
  EXPECT_EQ(screen.ColorAt({50, 50}), Red);
  EXPECT_TRUE(draw(0, Blue));
  EXPECT_EQ(screen.ColorAt({50, 50}), Blue);
  EXPECT_TRUE(draw(200, Blue));
  EXPECT_TRUE(draw(200, Blue, 0.5f));
  EXPECT_TRUE(draw(200, Blue, 0.5f, 250));
  EXPECT_FALSE(draw(200, Blue, 0.5f, 250));
  EXPECT_TRUE(screen.Draw([](Canvas&) {}));
}

TEST_F(ScreenTest, ShowsPicturesInPart) {
  const PicturePtr picture = Striped();
  const auto draw = [&](PictureStyle style) {
    style.picture = picture;
    screen.Draw([&](Canvas& canvas) {
      canvas.DrawBox({0, 0, 1080, 1920}, Plain(White));
      canvas.DrawPicture({0, 0, 400, 200}, style);  // 200 x 200 in its middle
    });
  };
  draw({});
  EXPECT_EQ(screen.ColorAt({50, 100}), White);
  EXPECT_EQ(screen.ColorAt({200, 150}), (Color{0, 1, 0, 1}));
  EXPECT_EQ(screen.ColorAt({200, 50}), Red);
  // Stretched over all 400 units, a quarter of the picture ends at x = 100.
  draw({.keepsAspect = false, .fill = FillDirection::Horizontal, .fillAmount = 0.25f});
  EXPECT_EQ(screen.ColorAt({90, 50}), Red);
  EXPECT_EQ(screen.ColorAt({110, 50}), White);
  draw({.fill = FillDirection::Vertical, .fillAmount = 0.5f});
  EXPECT_EQ(screen.ColorAt({200, 90}), Red);
  EXPECT_EQ(screen.ColorAt({200, 110}), White);
  draw({.fill = FillDirection::Radial, .fillAmount = 0.25f});  // the upper right quarter
  EXPECT_EQ(screen.ColorAt({250, 150}), (Color{0, 1, 0, 1}));
  EXPECT_EQ(screen.ColorAt({250, 50}), White);
  EXPECT_EQ(screen.ColorAt({150, 150}), White);
  draw({.greyness = 1});
  // Pure red has a luminance of about 0.21 or 0.30, depending on which of the usual weights are
  // taken; the range admits both.
  const Color grey = screen.ColorAt({200, 50});
  EXPECT_TRUE(grey.r == grey.g && grey.g == grey.b && grey.r > 0.2f && grey.r < 0.4f);
}

TEST_F(ScreenTest, AScaledPictureKeepsItsPlaceWhenItIsCutOff) {
  const PictureStyle style{.picture = Striped()};
  for (const float scale : {0.7f, 1.0f, 1.2f}) {
    SCOPED_TRACE(scale);
    screen.Draw([&](Canvas& canvas) {
      canvas.PushMask({0, 100, 300, 200});
      // The picture reaches from y = -300 to 700, so its middle is the fixed point of the scaling
      // and the stripes meet at 200 at each scale. Even at 0.7 it spans x from -350 to 350 and
      // covers the whole mask, so points near the mask's corners must show it.
      canvas.Push({0, 200}, {scale, scale}, 0, 1);
      canvas.DrawPicture({-500, -300, 1000, 1000}, style);
      canvas.Pop();
      canvas.Pop();
    });
    for (const Vector2 point : {Vector2{1, 101}, {299, 175}}) EXPECT_EQ(screen.ColorAt(point), Red);
    for (const Vector2 point : {Vector2{1, 225}, {299, 299}}) EXPECT_EQ(screen.ColorAt(point), (Color{0, 1, 0, 1}));
  }
}

TEST_F(ScreenTest, APictureThatTakesAnothersPlaceIsSeen) {
  auto first = std::make_shared<Picture>(Picture{.Key = "avatar", .Width = 1, .Height = 1, .Rgba = {255, 0, 0, 255}});
  const auto draw = [&] { screen.Draw([&](Canvas& c) { c.DrawPicture({0, 0, 100, 100}, {.picture = first}); }); };
  draw();
  EXPECT_EQ(screen.ColorAt({50, 50}), Red);
  *first = Picture{.Key = "other"};
  // Has the key and size of the picture drawn before, but other pixels. If pictures were told
  // apart by key alone, the old red would stay. The lambda holds the pointer by reference and so
  // draws the new one.
  first = std::make_shared<Picture>(Picture{.Key = "avatar", .Width = 1, .Height = 1, .Rgba = {0, 0, 255, 255}});
  draw();
  EXPECT_EQ(screen.ColorAt({50, 50}), Blue);
}

TEST_F(ScreenTest, TextsFitTheirBounds) {
  const Color black{0, 0, 0, 1};
  const auto draw = [&](const Rect& bounds, const TextStyle& style) {
    screen.Draw([&](Canvas& canvas) {
      canvas.DrawBox({0, 0, 1080, 1920}, Plain(White));
      canvas.DrawText(bounds, style);
    });
  };
  const std::string many = "Nobody reads the small print, but everybody signs it, and then it is too late.";
  draw({100, 400, 300, 60}, {.text = many, .size = 40, .color = black});
  EXPECT_GT(DarkPixels({100, 400, 300, 60}), 100);
  // The text must not run over: these areas begin 20 units above and below the bounds and 12 to
  // the right of them.
  EXPECT_EQ(DarkPixels({0, 480, 1080, 200}) + DarkPixels({0, 180, 1080, 200}) + DarkPixels({412, 380, 300, 100}), 0);

  draw({0, 400, 1080, 60}, {.text = "A", .color = black, .horizontal = Align::End});
  EXPECT_GT(DarkPixels({1040, 400, 40, 60}), 5);
  EXPECT_EQ(DarkPixels({0, 400, 1000, 60}), 0);

  draw({0, 400, 1080, 60}, {.text = "<color=#FF0000>|||||||</color>", .color = black});
  int reds = 0;
  for (float x = 500; x < 580; x += 2) reds += screen.ColorAt({x, 430}).r > 0.9f && screen.ColorAt({x, 430}).g < 0.3f;
  EXPECT_GE(reds, 3);
}

TEST_F(ScreenTest, AWindowMayBeAsSmallAsItLikes) {
  // Nothing is expected of the pixels; it is enough that text can be drawn at such a size without
  // a crash.
  for (const int width : {1, 10, 30}) {
    Screen tiny({.Width = width, .Height = 2 * width, .HasWindow = false});
    tiny.Draw([](Canvas& canvas) { canvas.DrawText({0, 0, 800, 400}, {.text = "We use some data to run the game"}); });
  }
}

TEST_F(ScreenTest, EveryLanguageOfTheGameHasAFont) {
  Fonts fonts;
  for (const char32_t letter : std::u32string_view(U"aßŁőşțÐ€…жїђλงשع中國あ한đặ")) {
    const int face = fonts.FaceFor(letter, 0);
    EXPECT_TRUE(TTF_GlyphIsProvided32(fonts.Get(face, true, 20), letter)) << std::uint32_t(letter);
  }
  // The layout reverses a run whose direction differs from that of its face, so a wrong answer
  // here would spell Arabic backwards.
  EXPECT_TRUE(Fonts::IsRightToLeft(fonts.FaceFor(U'ع', 0)));
}

TEST_F(ScreenTest, AFrameLikeTheLastAllocatesNothing) {
  const auto things = std::make_shared<Picture>(Picture{.Key = "Items/Textures/left-handed-teapot"});
  // Too long for the buffer inside the string, so a copy made while drawing would take memory and
  // be noticed.
  const TextStyle text{.text = "A text that is longer than any buffer inside a string"};
  const auto draw = [&](Canvas& canvas) {
    canvas.DrawBox({0, 0, 1080, 1920}, {.radius = 20, .border = 4, .shadow = 20});
    canvas.Push({500, 500}, {1, 1}, 0, 0.5f);
    canvas.DrawPicture({100, 100, 200, 200}, {.picture = things});
    canvas.DrawText({100, 400, 800, 100}, text);
    canvas.Pop();
  };
  // The first frames may allocate what later ones use again, so counting starts after them.
  for (int i = 0; i < 3; ++i) screen.Draw(draw);
  const size_t before = Testing::AllocatedBytes();
  for (int i = 0; i < 10; ++i) screen.Draw(draw);
  EXPECT_EQ(Testing::AllocatedBytes(), before);
}

// A screenshot is drawn by the same code as a frame of the game.
TEST(SaveScreenshot, ShowsEachWidgetWhereItIs) {
  Testing::Stage stage;
  System<Scenes>().Register("Sign", [](Object& root) {
    AddWidget<Box>(root, "Wall").Filling().Style = Plain(White);
    Widget& frame = AddWidget<Widget>(root, "Frame").At({0, 0}, {200, 1000}).Sized(300, 100);
    frame.ClipsChildren = true;
    // Far wider than the frame on both sides, so the red that is seen has the frame's bounds only
    // if the frame clips it.
    AddWidget<Box>(frame, "Banner").At({0, 0}, {-500, 0}).Sized(2000, 100).Style = Plain(Red);
    AddText(root, "Sign", "SOLD", 60, Blue).At({0, 0}, {600, 300}).Sized(300, 100);
  });
  stage.Open("Sign");
  const std::filesystem::path png = stage.DataFolder() / "sign.png";
  stage.SaveScreenshot(png, 1080);
  const auto picture = DecodePicture(ReadFile(png).value());
  ASSERT_TRUE(picture);
  ASSERT_EQ(picture->Width, 1080);
  ASSERT_EQ(picture->Height, 1920);

  // Where a colour is seen: the smallest rectangle around it.
  const auto boundsOf = [&](auto isMeant) {
    // Starts beyond the picture, so that the first matching pixel sets all four sides. If none
    // matches, width and height come out negative.
    Rect bounds{2000, 2000, 0, 0};
    float right = 0, top = 0;
    for (int y = 0; y < picture->Height; ++y)
      for (int x = 0; x < picture->Width; ++x) {
        const std::uint8_t* pixel = &picture->Rgba[size_t(y * picture->Width + x) * 4];
        if (!isMeant(pixel[0], pixel[2])) continue;
        bounds.x = std::min(bounds.x, float(x));
        // Rows count down from the top, units up from the bottom. The frame from 1000 to 1100
        // fills rows 820 to 919: 1920 - 820 = 1100 is its top and 1919 - 919 = 1000 its bottom.
        bounds.y = std::min(bounds.y, float(1919 - y));
        right = std::max(right, float(x + 1));
        top = std::max(top, float(1920 - y));
      }
    return Rect{bounds.x, bounds.y, right - bounds.x, top - bounds.y};
  };
  EXPECT_EQ(boundsOf([](int r, int b) { return r > 200 && b < 50; }), stage.Find("Frame")->ScreenBounds());
  const Rect text = boundsOf([](int r, int b) { return r < 50 && b > 200; }), sign = stage.Find("Sign")->ScreenBounds();
  EXPECT_NEAR(text.Center().x, sign.Center().x, 6);
  EXPECT_NEAR(text.Center().y, sign.Center().y, 10);
  EXPECT_GT(text.width, 100);
  EXPECT_LT(text.width, 200);
}

}  // namespace
}  // namespace Engine
