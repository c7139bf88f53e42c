#pragma once

#include "engine/core/Event.h"

namespace Engine {

// What the device does to the app. The screen reports it at the start of a frame; a test calls the same functions.
class AppEvents {
 public:
  Event<> Paused;  // in the background: the game may be ended at any moment from now on
  Event<> Resumed;
  Event<> FocusGained;
  Event<> FocusLost;
  Event<> LowMemory;
  Event<> Quitting;  // raised once, just before the game ends

  void SetPaused(bool paused) {
    if (std::exchange(isPaused, paused) != paused) paused ? Paused() : Resumed();
  }
  void SetFocus(bool focus) {
    if (std::exchange(hasFocus, focus) != focus) focus ? FocusGained() : FocusLost();
  }

  // Asks for the end of the game, which comes after this frame.
  void Quit() {
    if (!std::exchange(isQuitting, true)) Quitting();
  }

  bool IsPaused() const { return isPaused; }
  bool HasFocus() const { return hasFocus; }
  bool IsQuitting() const { return isQuitting; }

 private:
  bool isPaused = false;
  bool hasFocus = true;
  bool isQuitting = false;
};

}  // namespace Engine
