#pragma once

#include <concepts>
#include <filesystem>
#include <memory>
#include <string>

#include "engine/ui/Canvas.h"

namespace Engine {

struct ScreenSettings {
  std::string Title;
  int Width = 540;
  int Height = 960;
  bool HasWindow = true;  // without one, the same picture is drawn into memory
};

// Where the player sees, hears and touches the game. The game runs without it just as well.
//
//   Screen screen({.Title = "Auction"});
//   while (!System<PlatformInfo>().WantsToQuit) {
//     screen.PassEvents();                       // input and window events, to the game's systems
//     runtime.Frame(screen.WaitForNextFrame());
//     screen.Draw(DrawScenes);
//     screen.Show();
//   }
//
// A test looks at a screen in memory:
//
//   Screen screen({.HasWindow = false});
//   screen.Draw([](Canvas& canvas) { canvas.DrawBox({0, 0, 100, 100}, {.top = red, .bottom = red}); });
//   EXPECT_EQ(screen.ColorAt({50, 50}), red);    // in logical units; or look at it: screen.Save("look.png")
class Screen {
 public:
  explicit Screen(const ScreenSettings& settings);
  ~Screen();

  // Passes input and window events to the game, and fits the Display to the window.
  void PassEvents();

  // Sleeps until it is time for the next of 60 frames a second; the seconds since the last one.
  double WaitForNextFrame();

  // False when it looks like the frame before, which then isn't painted again: a still screen costs next to nothing.
  bool Draw(std::invocable<Canvas&> auto draw) {
    draw(Begin());
    return End();
  }
  void Show();

  // What was drawn and not yet shown.
  Color ColorAt(Vector2 point) const;
  Picture Capture() const;
  void Save(const std::filesystem::path& png) const;

 private:
  Canvas& Begin();
  bool End();

  struct Device;
  std::unique_ptr<Device> device;
};

}  // namespace Engine
