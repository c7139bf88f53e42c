#pragma once

#include <string>

#include "framework/KvKit.h"

namespace KvKit {

// What follows from the player's answer to "Do you like the app?". The popup that asks belongs to the game.
class IRatingProvider {
 public:
  virtual ~IRatingProvider() = default;
  virtual bool ShowNativePopUp() = 0;                           // whether the system has asked instead
  virtual void ShowRatingPopUp(const std::string& screen) = 0;  // opens the scene, unless the player has had enough
  virtual void RateButton() = 0;                                // opens the app's page in the store
  virtual void LaterButton() = 0;
  virtual void NeverButton() = 0;
  virtual void ClearUserRatingHistory() = 0;  // the question may be asked again
};

}  // namespace KvKit
