#pragma once

#include <concepts>
#include <filesystem>
#include <memory>
#include <string>

#include "engine/drawing/Canvas.h"

namespace Engine {

struct ScreenSettings {
  std::string Title;
  int Width = 540;
  int Height = 960;
  bool HasWindow = true;  // false: draws into memory
};

// The game's window: it draws the frames and reads the input. The game also runs without a Screen.
//
//   Screen screen({.Title = "Demo"});
//   while (!System<PlatformInfo>().WantsToQuit) {
//     screen.PassEvents();                       // input and window events, to the game's systems
//     runtime.Frame(screen.WaitForNextFrame());
//     screen.Draw(DrawScenes);
//     screen.Show();
//   }
//
// A test draws into memory:
//
//   Screen screen({.HasWindow = false});
//   screen.Draw([](Canvas& canvas) { canvas.DrawBox({0, 0, 100, 100}, {.top = red, .bottom = red}); });
//   EXPECT_EQ(screen.ColorAt({50, 50}), red);    // in logical units; or screen.Save("screen.png")
class Screen {
 public:
  explicit Screen(const ScreenSettings& settings);
  ~Screen();

  // Passes input and window events to the game, and fits the Display to the window.
  void PassEvents();

  // Sleeps to keep to 60 frames a second. Returns the seconds since the last frame.
  double WaitForNextFrame();

  // Returns false if the frame equals the last one. It isn't painted then, so a still screen costs next to nothing.
  bool Draw(std::invocable<Canvas&> auto draw) {
    draw(Begin());
    return End();
  }
  void Show();

  // These read the frame back. Call them between Draw and Show.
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
