/*
 * Runs a Screen in an SDL window and checks the pixels that come out. Frame passes the events,
 * lets the stage advance and paints, in that order, so an event pushed before it takes effect in
 * the same frame. The last test opens no window of its own: it reads screenshots that the stage
 * saves.
 */
#include <SDL.h>
#include <cstdlib>
#include <gtest/gtest.h>

#include "engine/assets/PictureFile.h"
#include "engine/data/Files.h"
#include "engine/screen/Screen.h"
#include "engine/ui/WidgetTree.h"
#include "engine/ui/Widgets.h"
#include "testing/Memory.h"
#include "testing/Stage.h"

namespace Engine {
namespace {

constexpr Color Red{1, 0, 0, 1}, Green{0, 1, 0, 1}, Blue{0, 0, 1, 1}, White{1, 1, 1, 1};

BoxStyle Plain(Color color) { return {.top = color, .bottom = color}; }
BoxStyle Rounded(Color color) { return {.top = color, .bottom = color, .radius = 8}; }

Color PixelOf(const Picture& picture, int x, int y) {
  // There are four bytes to a pixel, with the top row first; alpha is ignored and returned as 1.
  const std::uint8_t* pixel = &picture.Rgba[size_t(y * picture.Width + x) * 4];
  return {float(pixel[0]) / 255, float(pixel[1]) / 255, float(pixel[2]) / 255, 1};
}

testing::AssertionResult IsNear(Color seen, Color expected) {
  const float error =
      std::max({std::abs(seen.r - expected.r), std::abs(seen.g - expected.g), std::abs(seen.b - expected.b)});
  return testing::AssertionResult(error < 0.02f) << "it is " << seen.r << " " << seen.g << " " << seen.b;
}

// A window that needs no display. To test the accelerated renderer, run these tests on a display with
// SDL_VIDEODRIVER=x11 SDL_RENDER_DRIVER=opengl.
class WindowTest : public testing::Test {
 protected:
  static Screen OpenWindow() {
    // The false keeps a driver that was set from outside. SDL reads the variable when its video
    // starts, so this has to precede the Screen.
    setenv("SDL_VIDEODRIVER", "dummy", false);
    return Screen({.Width = 270, .Height = 480});
  }

  static SDL_Window* Window() {
    // SDL numbers windows from 1 upwards, and earlier tests may have used up the first numbers, so
    // this takes the lowest one that is still open.
    for (Uint32 id = 1; id < 1000; ++id)
      if (SDL_Window* window = SDL_GetWindowFromID(id)) return window;
    return nullptr;
  }

  void Frame() {
    screen.PassEvents();
    stage.Pass(0.01);
    screen.Draw(DrawScenes);
  }

  void Resize(int width, int height) {
    SDL_SetWindowSize(Window(), width, height);
    screen.Show();  // an accelerated window changes its size when it is shown
    Frame();
  }

  Testing::Stage stage;
  Object& root = System<Scenes>().CreateObject("root");
  Screen screen = OpenWindow();
};

// The logical width stays 1080, so 360 x 840 is 840 * 1080 / 360 = 2520 high. The height is held
// between 1920 and 2520, and bars fill the rest: at 470 x 480 the scale is 480 / 1920 = 0.25,
// which makes the picture 270 wide and each bar 100; at 180 x 620 it is 420 high, again with bars
// of 100.
TEST_F(WindowTest, TheScreenFillsEveryPhoneAndTapsFollow) {
  AddWidget<Box>(root, "Wall").Filling().Style = Plain(White);
  Button& corner = AddWidget<Button>(root, "Corner").At(Anchor::UpperRight);
  corner.Face = Plain(Red);
  struct Case {
    int width, height;
    float screenHeight;
    int barX, barY;
  };
  for (const auto& [width, height, screenHeight, barX, barY] : {
           Case{360, 840, 2520, 0, 0}, Case{393, 852, 2341.4f, 0, 0}, Case{540, 960, 1920, 0, 0},
           Case{470, 480, 1920, 100, 0},  // wider than any phone
           Case{180, 620, 2520, 0, 100},  // higher than any phone
       }) {
    SCOPED_TRACE(width);
    Resize(width, height);
    EXPECT_EQ(System<Display>().Pixels, (Vector2{float(width), float(height)}));
    EXPECT_EQ(System<Display>().Size.x, 1080);
    EXPECT_NEAR(System<Display>().Size.y, screenHeight, 0.1);
    EXPECT_EQ(System<Display>().SafeArea, System<Display>().Bounds());
    const Picture seen = screen.Capture();
    // The two points lie just inside the bars, in the lower left and the upper right corner.
    EXPECT_EQ(PixelOf(seen, barX, height - 1 - barY), White);
    EXPECT_EQ(PixelOf(seen, width - 1 - barX, barY), Red);

    SDL_Event click{.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_LEFT}};
    click.button.x = width - barX - 5;
    click.button.y = barY + 5;
    SDL_PushEvent(&click);
    Frame();
    EXPECT_TRUE(corner.IsPressed());
    // Lets go of the button, so that the next size starts with it unpressed.
    System<Input>().PointerUp({});
  }
}

TEST_F(WindowTest, TexturesOfEarlierSizesAreFreed) {
  AddPanel(root).Filling();
  Resize(270, 480);
  const size_t before = Testing::AllocatedBytes();
  for (int i = 1; i <= 10; ++i) Resize(270 - i, 480);
  for (int i = 1; i <= 10; ++i) Resize(270, 480 + i);
  // A picture of the whole window takes 270 * 480 * 4 bytes; twenty resizes may not add even one.
  EXPECT_LT(Testing::AllocatedBytes(), before + 270 * 480 * 4);
}

TEST_F(WindowTest, AGroupFadesAsOnePicture) {
  const auto draw = [&](float opacity) {
    return screen.Draw([&](Canvas& canvas) {
      canvas.DrawBox({0, 0, 1080, 1920}, Plain(White));
      canvas.Push({}, {1, 1}, 0, opacity);
      canvas.DrawBox({0, 0, 1080, 1000}, Plain({0, 0, 0, 0.5f}));
      canvas.DrawBox({100, 100, 800, 400}, Rounded(Red));
      canvas.DrawBox({200, 200, 100, 100}, Rounded(Blue));
      canvas.Push({}, {1, 1}, 0, 0.5f);
      canvas.DrawBox({500, 200, 200, 200}, Rounded(Blue));
      canvas.DrawBox({500, 200, 100, 100}, Rounded(Green));
      canvas.Pop();
      canvas.Push({500, 1400}, {1, 1}, 90, 1);
      canvas.DrawBox({200, 1350, 600, 100}, Rounded(Blue));
      canvas.Pop();
      canvas.Pop();
      canvas.DrawBox({800, 100, 100, 100}, Plain(Green));
    });
  };
  EXPECT_TRUE(draw(0.6f));
  // The group is painted first and then laid over white: black at 0.5 * 0.6 = 0.3 leaves 0.7.
  EXPECT_TRUE(IsNear(screen.ColorAt({50, 800}), {0.7f, 0.7f, 0.7f})) << "a translucent part";
  EXPECT_TRUE(IsNear(screen.ColorAt({150, 150}), {1, 0.4f, 0.4f})) << "the panel hides the dimming";
  EXPECT_TRUE(IsNear(screen.ColorAt({250, 250}), {0.4f, 0.4f, 1})) << "the button hides the panel";
  // Green at 0.5 over red is 0.5, 0.5, 0; at 0.6 over white that gives 0.7, 0.7, 0.4.
  EXPECT_TRUE(IsNear(screen.ColorAt({550, 250}), {0.7f, 0.7f, 0.4f})) << "a group inside the group";
  // Turned by 90 degrees about (500, 1400), the bar of 600 x 100 reaches from 1100 to 1700;
  // unturned, it would end at 1450.
  EXPECT_TRUE(IsNear(screen.ColorAt({500, 1680}), {0.4f, 0.4f, 1})) << "a rotated part";
  EXPECT_EQ(screen.ColorAt({850, 150}), Green);
  EXPECT_EQ(screen.ColorAt({50, 1500}), White);

  EXPECT_FALSE(draw(0.6f)) << "a still frame isn't painted again";
  EXPECT_TRUE(draw(0.5f));
  Resize(360, 640);
  draw(0.6f);
  EXPECT_TRUE(IsNear(screen.ColorAt({850, 250}), {1, 0.4f, 0.4f})) << "in a larger window";
}

TEST(TallScreen, ABackgroundIsCroppedAndAPopupDimsAllOfIt) {
  Testing::Stage stage;
  Object& root = System<Scenes>().CreateObject("root");
  // A white square between two red ones: an upright screen shows only white.
  Picture file{.Key = "file", .Width = 3, .Height = 1, .Rgba = {255, 0, 0, 255, 255, 255, 255, 255, 255, 0, 0, 255}};
  AddBackground(root).SetPicture(std::make_shared<Picture>(std::move(file)));
  // To cover 360 x 840 the picture grows to 2520 x 840, so the white square is 840 wide and the
  // screen shows its middle.
  stage.ResizeScreen(360, 840);
  const auto screenshot = [&] {
    stage.SaveScreenshot(stage.DataFolder() / "tall.png", 90);
    return DecodePicture(ReadFile(stage.DataFolder() / "tall.png").value()).value();
  };
  const Picture background = screenshot();
  ASSERT_EQ(background.Height, 210);
  for (const int y : {0, 209}) EXPECT_GT(PixelOf(background, 0, y).g, 0.7f);

  AddPopup(root, "Title");
  stage.Pass(1);
  stage.Find("Popup/Content")->GetObject().Scale = {0.85f, 0.85f, 1};  // as small as it gets while it comes
  const Picture dimmed = screenshot();
  // Even with the content at 0.85, the first and the last row must be dark: the dimming may not
  // shrink with it.
  for (const int y : {0, 209}) EXPECT_LT(PixelOf(dimmed, 45, y).g, 0.4f);
}

}  // namespace
}  // namespace Engine
