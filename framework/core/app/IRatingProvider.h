#pragma once

#include <string>

#include "framework/KvKit.h"

namespace KvKit {

// Handles the buttons of the rating prompt. The game provides the popup itself.
class IRatingProvider {
 public:
  virtual ~IRatingProvider() = default;
  virtual bool ShowNativePopUp() = 0;                           // whether the system showed its own prompt
  virtual void ShowRatingPopUp(const std::string& screen) = 0;  // opens the scene, unless the player opted out
  virtual void RateButton() = 0;                                // opens the app's page in the store
  virtual void LaterButton() = 0;
  virtual void NeverButton() = 0;
  virtual void ClearUserRatingHistory() = 0;  // allows the prompt to be shown again
};

}  // namespace KvKit
