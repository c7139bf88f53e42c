#include "game/pawnshop/shop/screens/ClosePawnShopButton.h"

#include "engine/core/Runtime.h"
#include "engine/core/Scenes.h"
#include "engine/ui/Button.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "game/core/constants/SceneNameConstants.h"

namespace Gavelon {

void ClosePawnShopButton::Created() {
  GetObject().Get<Button>()->Clicked.Listen(*this, [] {
    KvApp::Audio().PlaySound("sfx_button_select");
    System<Scenes>().Unload(SceneNameConstants::PawnShopUI);
  });
}

}  // namespace Gavelon
