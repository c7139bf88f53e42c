#pragma once

#include "engine/core/Object.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The record of "PopupConfirmationHaul", which asks whether the truck shall leave with free slots. Its answer is a
// bool.
struct OnHaulConfirmationOpenedSignal {
  int remainingSlots = 0;
};
void BuildHaulConfirmationPopup(Object& root);

void BuildHaulSlotBoughtPopup(Object& root);

}  // namespace Gavelon
