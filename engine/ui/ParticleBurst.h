#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "engine/ui/Theme.h"
#include "engine/ui/Widgets.h"

// Many copies of one picture that fly apart and fade.
//
//   PlayBurst(panel, "Particles/confetti", Bursts::Confetti).At(Anchor::Top);
//   PlayBurst(button, "Particles/spark", Bursts::Sparks);
//   PlayBurst(image, pictureKey, Bursts::Fountain);

namespace Engine {

class Random;

// Sizes, speeds and lifetimes are the largest ones; each particle gets a random part of them.
struct BurstStyle {
  int count = 20;
  float size = 80;
  float speed = 1500;  // at the start, in units per second
  float spread = 360;  // the angle, in degrees, around straight up
  float gravity = 0;
  float drag = 3;                // above 0; each second divides the speed by e to this power
  float spin = 0;                // degrees per second
  float flips = 0;               // turns per second about the particle's own vertical axis
  float sway = 0;                // how far a particle swings from side to side
  float emission = 0;            // the seconds over which the particles start
  float lifetime = 1;            // seconds
  std::span<const Color> tints;  // taken in turn; without any, the picture keeps its colours
};

namespace Bursts {
// Light pieces in the theme's colours that shoot up and flutter down. For a white picture.
inline constexpr BurstStyle Confetti{.count = 90,
                                     .size = 68,
                                     .speed = 4300,
                                     .spread = 96,
                                     .gravity = 1700,
                                     .drag = 4.5f,
                                     .spin = 320,
                                     .flips = 2,
                                     .sway = 34,
                                     .emission = 0.08f,
                                     .lifetime = 2.6f,
                                     .tints = Theme::Festive};
// Heavy pieces that leap up and fall.
inline constexpr BurstStyle Fountain{.count = 26,
                                     .size = 128,
                                     .speed = 2300,
                                     .spread = 48,
                                     .gravity = 4200,
                                     .drag = 0.6f,
                                     .spin = 140,
                                     .flips = 1.4f,
                                     .emission = 0.4f,
                                     .lifetime = 1.25f};
// Sheets that are thrown up and sail down.
inline constexpr BurstStyle Flutter{.count = 22,
                                    .size = 170,
                                    .speed = 3300,
                                    .spread = 90,
                                    .gravity = 1700,
                                    .drag = 4,
                                    .spin = 130,
                                    .flips = 0.7f,
                                    .sway = 50,
                                    .emission = 0.2f,
                                    .lifetime = 2};
// A short flash in all directions.
inline constexpr BurstStyle Sparks{.count = 22,
                                   .size = 128,
                                   .speed = 2400,
                                   .gravity = 300,
                                   .drag = 6,
                                   .spin = 160,
                                   .emission = 0.06f,
                                   .lifetime = 0.75f};
}  // namespace Bursts

// Plays each time it is enabled, and again when it is asked to, in game time. The particles start inside the widget's
// rectangle and don't catch taps. In flight the burst allocates nothing, and all its particles share one texture.
class ParticleBurst : public Widget {
 public:
  ParticleBurst(std::string_view pictureKey, const BurstStyle& burstStyle);

  // Destroys the object when the last particle has faded, or when the burst is disabled before that.
  bool DestroysWhenDone = true;

  // Starts again from the beginning. A burst that is played often is kept for this, and then allocates nothing.
  void Play();
  bool IsPlaying() const { return elapsed < style.emission + style.lifetime; }

  void Enabled() override { Play(); }
  void Update() override;
  void Disabled() override;
  void Draw(Canvas& canvas, const Rect& bounds) override;

 private:
  // Fixed at the start. Where the particle is follows from its age.
  struct Particle {
    Vector2 origin;  // -0.5 to 0.5 of the widget's size
    Vector2 velocity;
    float delay, lifetime, scale, angle, spin, flips, phase;
    Color tint;
  };

  Particle MakeParticle(int index, Random& random) const;
  Vector2 OffsetAt(const Particle& particle, float age) const;
  void DrawParticle(Canvas& canvas, const Rect& bounds, const Particle& particle, float age);

  BurstStyle style;
  PictureStyle picture;
  std::vector<Particle> particles;
  float elapsed = 0;
};

// Starts a burst in the middle of the parent, over its other children. The burst removes itself.
ParticleBurst& PlayBurst(WidgetParent parent, std::string_view pictureKey, const BurstStyle& style);

}  // namespace Engine
