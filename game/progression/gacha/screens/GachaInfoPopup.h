#pragma once

#include "engine/core/Object.h"
#include "game/Gavelon.h"

namespace Gavelon {

// "PopupGachaInfo" describes a chest. With a timer, it also offers to unlock the chest or to open it for gems; it then
// answers with a GachaOpenResponse.
//
//   const GachaTimerInfoSignal info{.Config = chest};
//   co_await ShowPopup(SceneNameConstants::PopupGachaInfo, info);
void BuildGachaInfoPopup(Object& root);

}  // namespace Gavelon
