#include "game/core/screens/ButtonParticle.h"

#include "engine/core/Waits.h"

namespace Gavelon {

Task<> ButtonParticle::ParticleEnter() {
  particleFX->SetActive(true);
  co_await Seconds(1);
  if (particleFX) particleFX->SetActive(false);
}

}  // namespace Gavelon
