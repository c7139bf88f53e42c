#pragma once

#include <expected>
#include <filesystem>
#include <functional>
#include <optional>
#include <source_location>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Clock.h"
#include "engine/core/Console.h"
#include "engine/core/PlatformInfo.h"
#include "engine/core/Runtime.h"
#include "engine/core/Scenes.h"
#include "engine/core/Task.h"
#include "engine/data/TypeName.h"
#include "engine/ui/Input.h"
#include "testing/Folders.h"
#include "testing/ScenePictures.h"
#include "testing/TextFitCheck.h"

namespace Testing {

// Runs the engine without a window and simulates a player who taps, types and waits. Time advances only when the test
// asks for it. The data folder starts empty and is removed at the end. GameStage adds the game and its server.
//
//   Stage stage;
//   stage.Open("Lobby");
//   stage.Tap("Shop/Buy");            // the widget "Buy" below "Shop"; fails if a finger couldn't tap it
//   stage.PassUntil([&] { return stage.Has("Thank you!"); });
//   const Balance balance = stage.Await(shop.Pay(5));
//
// An error or an exception on the console fails the test, unless the test has declared it with ExpectLog. So does a
// text of ours that doesn't fit its label, in any language: see TextFitCheck.
class Stage {
 public:
  Stage();
  virtual ~Stage();

  // The running game. Provide its systems here before their first use.
  Engine::Runtime& Runtime() { return *runtime; }
  const std::filesystem::path& DataFolder() const { return folder.Path(); }

  // Both end the game and start it again on the same device. References to the old game's services become invalid.
  // Restart quits in the ordinary way, with AppEvents::Quit(), and what the game saves on its way out is kept.
  void Restart();
  // Kill ends it as the operating system would: only what is on disk at this moment is kept. Whatever `Destroyed`
  // hooks and destructors write, send, report or log is discarded, and no event is raised.
  void Kill();

  // Loads a scene and lets time pass until it is open.
  void Open(std::string scene, std::source_location where = std::source_location::current());

  // The player's input. Widgets are found by name; "Row 3/Buy" is a "Buy" inside "Row 3". If several match, the topmost
  // is used. The stage scrolls it into view. A tap on a widget that is hidden, covered or not interactable fails the
  // test, with the reason and a list of what is on the screen.
  void Tap(std::string_view widget, std::source_location where = std::source_location::current());
  bool CanTap(std::string_view widget) const;  // scrolls as well
  void Hold(std::string_view widget, double seconds, std::source_location where = std::source_location::current());
  void Drag(std::string_view widget, Engine::Vector2 by, std::source_location where = std::source_location::current());
  void Type(std::string_view textInput, std::string_view text,
            std::source_location where = std::source_location::current());
  // Taps whatever is at a point of the screen, in logical units from the lower left.
  void TapAt(Engine::Vector2 point, std::source_location where = std::source_location::current());
  void PressBack();

  // Gives the screen the shape of a window of this many pixels, such as 360 x 840, and lets a frame pass.
  void ResizeScreen(int width, int height);

  // These advance time in frames of 1/60 second. Longer frames make a long wait cheaper.
  void Pass(double seconds, double frame = 1.0 / 60);
  double WaitingFrame = 1.0 / 60;  // the length of a frame of PassUntil, PassUntilShown and Await
  void PassUntil(const std::function<bool()>& condition, double limit = 10,
                 std::source_location where = std::source_location::current());
  void PassUntilShown(std::string_view text, double limit = 10,
                      std::source_location where = std::source_location::current());
  // Lets time pass until the task has ended, and returns its result or throws its exception. A time-out fails the test
  // and ends it with an exception.
  template <class T>
  T Await(Engine::Task<T> task, double limit = 60, std::source_location where = std::source_location::current()) {
    PassUntil([&] { return task.IsFinished(); }, limit, where);
    if (task.IsRunning()) throw std::runtime_error("The awaited task is still running");
    if (const std::exception_ptr failure = task.Failure()) std::rethrow_exception(failure);
    if constexpr (!std::is_void_v<T>) {
      if (!task.HasSucceeded()) throw std::runtime_error("The awaited task is empty");
      return task.Result();
    }
  }

  // The texts that the player sees, without their tags, in drawing order. A text is not seen when all of it is off the
  // screen, clipped, transparent, or behind opaque boxes and pictures. One that a popup only dims is seen.
  std::vector<std::string> Texts() const;
  bool Has(std::string_view text) const;  // whether one of them contains this
  // The text of a label, or of the first label inside a widget such as a button. Fails the test when it isn't seen.
  std::string TextOf(std::string_view widget, std::source_location where = std::source_location::current()) const;
  Engine::Widget* Find(std::string_view widget) const;  // the topmost active one, or null
  // Saves what the player sees at this moment.
  void SaveScreenshot(const std::filesystem::path& png, int width = 540) const;
  template <class C>
  C& Get(std::string_view widget, std::source_location where = std::source_location::current()) const {
    Engine::Widget* found = Find(widget);
    C* component = found ? found->GetObject().Get<C>() : nullptr;
    if (!component) ThrowMissing(Engine::ShortTypeName<C>(), widget, where);
    return *component;
  }

  // Allows one error or exception whose message contains this text. The test fails if none is logged.
  void ExpectLog(std::string text) { expected.push_back(std::move(text)); }
  // Allows any number of them, for an error that repeats as long as a fault lasts.
  void AllowLog(std::string text) {
    if (text.empty()) throw std::invalid_argument("Say which error, or call AllowAnyLog()");
    allowed.push_back(std::move(text));
  }
  // Allows every error, for a test whose random trouble explains any. It then notices no fault by its log.
  void AllowAnyLog() { allowed.emplace_back(); }
  const std::vector<std::string>& Log() const { return log; }

 protected:
  // Called after Restart and Kill, when the engine is running again.
  virtual void Launch() {}
  // Every frame of the game. A benchmark measures it here.
  virtual void RunFrame(double seconds) { runtime->Frame(seconds); }
  // Keeps a subscription until the game has been destroyed; a kill cancels it before that.
  void Observe(Engine::Subscription subscription) { observers.push_back(std::move(subscription)); }
  // Destroys the game. A derived stage calls this in its destructor, while its members still exist.
  void Stop();

 private:
  void Start(Engine::PlatformInfo device);
  void StartAgainAfter(const std::function<void()>& stop);
  void Frame(double seconds);
  void CheckTextsFit() const;
  void HoldAt(Engine::Vector2 point, double seconds);
  void OnConsoleMessage(const Engine::ConsoleMessage& message);
  // The point at which a finger would touch the widget, or why it couldn't.
  std::expected<Engine::Vector2, std::string> FindTapPoint(std::string_view widget) const;
  std::string WhyUntappable(std::string_view name, const Engine::Widget& widget, Engine::Vector2 point) const;
  std::string DescribeScreen() const;
  [[noreturn]] void ThrowMissing(std::string_view kind, std::string_view widget,
                                 const std::source_location& where) const;

  TemporaryFolder folder;  // removed after the game has ended
  std::vector<std::string> log;
  std::vector<std::string> expected;
  std::vector<std::string> allowed;
  mutable TextFitCheck textFit;
  std::optional<ScenePictures> pictures = ScenePictures::FromEnvironment();
  std::vector<Engine::Subscription> observers;
  std::optional<Engine::Runtime> runtime;
};

}  // namespace Testing
