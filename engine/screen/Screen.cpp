/*
 * Opens a window or a surface in memory, puts a renderer on it, and drives one canvas through each
 * frame. Both ways share the same drawing and reading back. Events come first, because they fit
 * the Display to the window before Begin reads its size. End stores whether the frame was new, and
 * that decides whether Show presents it, how long the next wait is, and whether Capture must paint
 * again.
 */
#include "engine/screen/Screen.h"

#include <SDL.h>
#include <chrono>
#include <cstring>
#include <stdexcept>
#include <thread>

#include "engine/assets/PictureFile.h"
#include "engine/core/Console.h"
#include "engine/core/Runtime.h"
#include "engine/data/Files.h"
#include "engine/drawing/Drawings.h"
#include "engine/screen/Events.h"
#include "engine/screen/ScreenCanvas.h"
#include "engine/ui/Display.h"

namespace Engine {
namespace {

// Passes a pointer through, or turns SDL's null into an exception with SDL's error text, so that a
// creation call can stand directly inside a reset.
template <class T>
T* OrThrow(T* made) {
  if (!made) throw std::runtime_error(std::string("There is no screen: ") + SDL_GetError());
  return made;
}

// The function is part of the type, so a unique_ptr with this deleter needs no room for a function
// pointer.
template <auto destroy>
struct Deleter {
  void operator()(auto* owned) const { destroy(owned); }
};

// If the constructor throws, the destructor doesn't run, so only a successful start is matched by
// a quit.
struct VideoSystem {
  VideoSystem() {
    // An SDL_VIDEODRIVER in the environment takes precedence over this hint.
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "x11,wayland,KMSDRM");  // not SDL's invisible offscreen driver
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
      throw std::runtime_error("There is no display to open a window on. With --no-window it runs without one.");
  }
  ~VideoSystem() { SDL_QuitSubSystem(SDL_INIT_VIDEO); }
};

// On a low display, a window as high as a phone would hide the buttons at its bottom.
SDL_Point FitOnDisplay(SDL_Point size) {
  SDL_Rect display{};
  if (SDL_GetDisplayUsableBounds(0, &display) != 0) return size;
  // One factor for both sides keeps the shape. For 540 by 960 with 720 usable rows and enough
  // width, fit is 0.75 and withFrame 0.69, which gives 372 by 662.
  const double fit = std::min(double(display.w) / size.x, double(display.h) / size.y);
  if (fit >= 1) return size;
  const double withFrame = fit * 0.92;
  return {int(size.x * withFrame), int(size.y * withFrame)};
}

// Without a graphics card OpenGL is emulated, at five times the cost of drawing without it.
bool IsGpuEmulated() {
  constexpr unsigned rendererName = 0x1F01;
  using GetString = const char* (*)(unsigned);
  // Without a current OpenGL context there is no driver to ask for its name.
  if (!SDL_GL_GetCurrentContext()) return false;
  const auto getString = reinterpret_cast<GetString>(SDL_GL_GetProcAddress("glGetString"));
  const char* name = getString ? getString(rendererName) : nullptr;
  // These are Mesa's software rasterizers.
  return name && (std::strstr(name, "llvmpipe") || std::strstr(name, "softpipe"));
}

}  // namespace

// Members are destroyed from last to first, and the order matters: the canvas with its textures
// goes before the renderer, the renderer before the window or surface it draws on, and the video
// system last. Either `window` or `memory` stays null.
struct Screen::Device {
  std::unique_ptr<VideoSystem> video;
  std::unique_ptr<SDL_Window, Deleter<SDL_DestroyWindow>> window;
  std::unique_ptr<SDL_Surface, Deleter<SDL_FreeSurface>> memory;
  std::unique_ptr<SDL_Renderer, Deleter<SDL_DestroyRenderer>> renderer;
  std::unique_ptr<ScreenCanvas> canvas;
  bool hasVsync = false;
  bool isNew = true;  // whether the last frame drawn differs from the one before
  Uint64 lastFrame = SDL_GetPerformanceCounter();

  void OpenWindow(const ScreenSettings& settings) {
    video = std::make_unique<VideoSystem>();
    const auto [width, height] = FitOnDisplay({settings.Width, settings.Height});
    window.reset(OrThrow(SDL_CreateWindow(settings.Title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width,
                                          height, SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI)));
    SDL_SetWindowMinimumSize(window.get(), 135, 240);
    renderer.reset(SDL_CreateRenderer(window.get(), -1, SDL_RENDERER_PRESENTVSYNC));
    const bool isChosenByUser = SDL_GetHint(SDL_HINT_RENDER_DRIVER);  // SDL_RENDER_DRIVER=opengl ./play
    // An emulated renderer is kept if the user asked for a driver; one that couldn't be created is
    // replaced in any case.
    if (!renderer || (IsGpuEmulated() && !isChosenByUser)) UseSoftwareRenderer();
    SDL_RendererInfo info{};
    // Vsync was only requested, so the renderer is asked whether it has it. If the query fails,
    // the zeroed flags mean no.
    SDL_GetRendererInfo(renderer.get(), &info);
    hasVsync = info.flags & SDL_RENDERER_PRESENTVSYNC;
  }

  void UseSoftwareRenderer() {
    // A window can have only one renderer, so the old one must go first.
    renderer.reset();
    // Otherwise SDL may bring the software renderer's pixels to the window through 3D
    // acceleration.
    SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
    renderer.reset(OrThrow(SDL_CreateRenderer(window.get(), -1, SDL_RENDERER_SOFTWARE)));
  }

  void OpenMemory(const ScreenSettings& settings) {
    memory.reset(
        OrThrow(SDL_CreateRGBSurfaceWithFormat(0, settings.Width, settings.Height, 32, SDL_PIXELFORMAT_RGB888)));
    renderer.reset(OrThrow(SDL_CreateSoftwareRenderer(memory.get())));
  }

  Vector2 Size() const {
    int width = 0, height = 0;
    SDL_GetRendererOutputSize(renderer.get(), &width, &height);
    return {float(width), float(height)};
  }

  // On high-DPI displays, window coordinates are not pixels.
  Vector2 ToCanvas(Vector2 windowPoint) const {
    int width = 1, height = 1;
    SDL_GetWindowSize(window.get(), &width, &height);
    const Vector2 pixels = Size();
    // In a window 540 wide with 1080 pixels, x = 270 becomes pixel 540 before the canvas converts
    // it to logical units.
    return canvas->FromPixels({windowPoint.x * pixels.x / float(width), windowPoint.y * pixels.y / float(height)});
  }
};

Screen::Screen(const ScreenSettings& settings) : device(std::make_unique<Device>()) {
  System<Drawings>();  // a mistake in the drawings stops the start, instead of every frame
  settings.HasWindow ? device->OpenWindow(settings) : device->OpenMemory(settings);
  device->canvas = std::make_unique<ScreenCanvas>(device->renderer.get());
  // Gives the canvas its size and scale now, because PassEvents converts points before the first
  // Draw.
  Begin();
}

Screen::~Screen() = default;

void Screen::PassEvents() {
  SDL_Event event;  // without a window, only SDL_QUIT arrives
  while (SDL_PollEvent(&event)) {
    // A reset loses the content of textures or targets. They are made anew when needed, and the
    // next frame is painted even if it equals the last.
    if (event.type == SDL_RENDER_DEVICE_RESET || event.type == SDL_RENDER_TARGETS_RESET)
      device->canvas->ReleaseTextures();
    if (event.type == SDL_WINDOWEVENT) device->canvas->Invalidate();
    Attempt("Input", [&] { PassEvent(event, [&](Vector2 point) { return device->ToCanvas(point); }); });
  }
  // Done once after the loop, however many resize events came in.
  System<Display>().FitToWindow(device->Size());
  if (!device->window) return;
  FollowTextFocus();
  PassClipboard();
}

// Sleeps for what is left of 16.7 ms, or of 12.5 ms after a new frame with vsync, as presenting
// that one waits for the display too. An unchanged frame isn't presented, so the sleep alone sets
// its pace. After a slow frame the rest is negative and the sleep returns at once.
double Screen::WaitForNextFrame() {
  constexpr double frame = 1.0 / 60;
  // With vsync the display sets the pace, and only one that is much faster than 60 Hz is slowed down.
  const double shortest = device->hasVsync && device->isNew ? frame * 0.75 : frame;
  const auto elapsed = [&] {
    return double(SDL_GetPerformanceCounter() - device->lastFrame) / double(SDL_GetPerformanceFrequency());
  };
  std::this_thread::sleep_for(std::chrono::duration<double>(shortest - elapsed()));
  // Measured again, so that the result includes any oversleeping.
  const double seconds = elapsed();
  device->lastFrame = SDL_GetPerformanceCounter();
  return seconds;
}

Canvas& Screen::Begin() {
  device->canvas->BeginFrame(device->Size(), System<Display>().Size);
  return *device->canvas;
}

bool Screen::End() { return device->isNew = device->canvas->EndFrame(); }

void Screen::Show() {
  // An unchanged frame wasn't painted, so presenting would show a back buffer with undefined
  // content.
  if (device->isNew) SDL_RenderPresent(device->renderer.get());
}

Picture Screen::Capture() const {
  // The back buffer is undefined after a frame was shown.
  if (!device->isNew) device->canvas->Paint();
  const Vector2 size = device->Size();
  Picture picture{.Key = "screen", .Width = int(size.x), .Height = int(size.y)};
  picture.Rgba.resize(size_t(picture.Width) * size_t(picture.Height) * 4);
  SDL_RenderReadPixels(device->renderer.get(), nullptr, SDL_PIXELFORMAT_RGBA32, picture.Rgba.data(), picture.Width * 4);
  return picture;
}

// Alpha is returned as 1, whatever the renderer reports for it.
Color Screen::ColorAt(Vector2 point) const {
  const Vector2 pixel = device->canvas->ToPixels(point);
  const SDL_Rect one{int(pixel.x), int(pixel.y), 1, 1};
  std::array<std::uint8_t, 4> rgba{};
  SDL_RenderReadPixels(device->renderer.get(), &one, SDL_PIXELFORMAT_RGBA32, rgba.data(), 4);
  return {float(rgba[0]) / 255, float(rgba[1]) / 255, float(rgba[2]) / 255, 1};
}

void Screen::Save(const std::filesystem::path& png) const {
  if (const auto written = WriteFile(png, EncodePng(Capture())); !written)
    throw std::runtime_error(written.error().Text);
}

}  // namespace Engine
