#pragma once

#include "engine/core/Object.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Shows a particle effect for a second when a button is clicked.
//
//   ParticleBurst& sparks = PlayBurst(button, "Particles/spark", Bursts::Sparks);
//   sparks.DestroysWhenDone = false;
//   sparks.GetObject().SetActive(false);
//   auto& particle = button.GetObject().Add<ButtonParticle>();
//   particle.particleFX = sparks.GetObject();
//   button.Clicked.Listen(particle, [&particle] { particle.ParticleEnter(); });
class ButtonParticle final : public Component {
 public:
  Ref<Object> particleFX;

  Task<> ParticleEnter();
};

}  // namespace Gavelon
