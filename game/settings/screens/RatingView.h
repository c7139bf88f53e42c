#pragma once

#include <vector>

#include "game/core/popups/screens/BasicPopup.h"

namespace Gavelon {

// The prompt of the RatingController. It asks whether the player enjoys the game, and only then for a rating. The back
// key is a refusal.
class RatingView final : public BasicPopup {
 public:
  std::vector<Ref<Widget>> stars;
  Ref<Widget> firstPage;
  Ref<Widget> secondPage;

  void Started() override;

  void FirstOk();
  void SecondOk();
  void Cancel();  // later; no button calls it, because the prompt would come back with the next lobby
  void Never();

 protected:
  void HandleBackKey() override { Never(); }

 private:
  Task<> PopStars();
};

void BuildRatingPopup(Object& root);

}  // namespace Gavelon
