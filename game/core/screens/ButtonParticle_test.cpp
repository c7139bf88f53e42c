#include "game/core/screens/ButtonParticle.h"

#include <gtest/gtest.h>

#include "engine/ui/ParticleBurst.h"
#include "testing/Stage.h"

namespace Gavelon {
namespace {

TEST(ButtonParticle, EachClickShowsTheBurstForASecond) {
  Testing::Stage stage;
  Button& button = AddButton(System<Scenes>().CreateObject("Root"), "Bid", "Bid");
  ParticleBurst& sparks = PlayBurst(button, "Particles/spark", Bursts::Sparks);
  sparks.DestroysWhenDone = false;
  sparks.GetObject().SetActive(false);
  auto& particle = button.GetObject().Add<ButtonParticle>();
  particle.particleFX = sparks.GetObject();
  button.Clicked.Listen(particle, [&particle] { particle.ParticleEnter(); });

  for (int click = 0; click < 2; ++click) {
    stage.Tap("Bid");
    stage.Pass(0.9);
    EXPECT_NE(stage.Find("Burst"), nullptr);
    stage.Pass(0.1);
    EXPECT_EQ(stage.Find("Burst"), nullptr);
  }
}

}  // namespace
}  // namespace Gavelon
