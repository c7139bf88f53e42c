/*
 * Draws a burst of particles whose flight is a pure function of their age. Play draws each
 * particle's random values once, Update only advances the shared elapsed time, and Draw works out
 * position, scale, turn and tint anew from elapsed minus the particle's delay. No motion is added
 * up from frame to frame, so drawing twice or skipping a draw changes nothing.
 */
#include "engine/ui/ParticleBurst.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/assets/Assets.h"
#include "engine/core/Clock.h"
#include "engine/core/Runtime.h"
#include "engine/data/Random.h"

namespace Engine {
namespace {

constexpr float FullTurn = 2 * std::numbers::pi_v<float>;
constexpr float GrowSeconds = 0.1f;
constexpr float FadingPart = 0.3f;  // of a particle's life
constexpr float SwaysPerSecond = 0.9f;

}  // namespace

ParticleBurst::ParticleBurst(std::string_view pictureKey, const BurstStyle& burstStyle)
    : style(burstStyle), picture{.picture = System<Assets>().ReadPicture(pictureKey)} {
  IgnoresLayout = true;
  // Particles start scattered over this square, up to 20 units from its centre on each axis.
  Size = {40, 40};
}

void ParticleBurst::Play() {
  Random random(std::uint64_t(System<Clock>().FrameCount()));  // varies in play, and repeats in tests
  elapsed = 0;
  // Clearing keeps the vector's capacity, so a replay with the same count needs no new memory.
  particles.clear();
  for (int i = 0; i < style.count; ++i) particles.push_back(MakeParticle(i, random));
}

void ParticleBurst::Update() {
  elapsed += float(System<Clock>().Delta());
  // The time limit adds the longest delay to the longest lifetime, so no particle is cut off.
  if (DestroysWhenDone && !IsPlaying()) GetObject().Destroy();
}

void ParticleBurst::Disabled() {
  if (DestroysWhenDone) GetObject().Destroy();
}

ParticleBurst::Particle ParticleBurst::MakeParticle(int index, Random& random) const {
  // Each particle has its own slice of the spread, so that no burst is lopsided.
  const float direction = ((float(index) + random.Float()) / float(style.count) - 0.5f) * style.spread / 360 * FullTurn;
  // The root favours the faster speeds, from about 0.39 to 1 of the style's speed; evenly drawn
  // speeds would crowd the middle of the burst.
  const float speed = style.speed * std::sqrt(random.Float(0.15f, 1));
  // Braces evaluate from left to right, so one seed gives the same particles each time. A random
  // call added or moved here changes all values drawn after it.
  return {.origin = {random.Float(-0.5f, 0.5f), random.Float(-0.5f, 0.5f)},
          .velocity = Vector2{std::sin(direction), std::cos(direction)} * speed,
          .delay = style.emission * random.Float(),
          .lifetime = style.lifetime * random.Float(0.7f, 1),
          .scale = random.Float(0.6f, 1),
          .angle = style.spin * random.Float(-0.3f, 0.3f),
          .spin = style.spin * random.Float(-1, 1),
          .flips = style.flips * random.Float(0.5f, 1),
          .phase = random.Float(0, FullTurn),
          .tint = style.tints.empty() ? Color() : style.tints[size_t(index) % style.tints.size()]};
}

// The exact path under gravity and drag, so that it is the same at every frame rate.
Vector2 ParticleBurst::OffsetAt(const Particle& particle, float age) const {
  // The integral of the decaying speed, per unit of starting speed. With drag 4 at age 0.5 it is
  // (1 - e^-2) / 4, about 0.216, and it never exceeds 1 / drag.
  const float coasting = (1 - std::exp(-style.drag * age)) / style.drag;
  const float fall = style.gravity * (age - coasting) / style.drag;
  // The swing widens over the first second, so that a particle doesn't jump aside by its phase
  // when it appears.
  const float sway = style.sway * std::min(age, 1.0f) * std::sin(particle.phase + age * SwaysPerSecond * FullTurn);
  return particle.velocity * coasting + Vector2{sway, -fall};
}

void ParticleBurst::Draw(Canvas& canvas, const Rect& bounds) {
  for (const Particle& particle : particles)
    if (const float age = elapsed - particle.delay; age > 0 && age < particle.lifetime)
      DrawParticle(canvas, bounds, particle, age);
}

// Only transform and tint change. Another size, or a scale above 1, would need a new texture.
void ParticleBurst::DrawParticle(Canvas& canvas, const Rect& bounds, const Particle& particle, float age) {
  const Vector2 start = bounds.Center() + Vector2{particle.origin.x * bounds.width, particle.origin.y * bounds.height};
  const Vector2 center = start + OffsetAt(particle, age);
  // Stays 1 for the first 70% of the life, then drops to 0. At 85% it is 0.5: the scale factor is
  // then 0.65, while the opacity is still full and fades only from here on.
  const float left = std::min((1 - age / particle.lifetime) / FadingPart, 1.0f);
  const float scale = particle.scale * std::min(age / GrowSeconds, 1.0f) * std::lerp(0.3f, 1.0f, left);
  // 1 when the particle faces the viewer, 0 when it is edge-on. Edge-on it is darkened slightly
  // and keeps a quarter of its width, so it never vanishes in mid-turn.
  const float facing = particle.flips > 0 ? std::abs(std::cos(particle.phase + age * particle.flips * FullTurn)) : 1;
  const float light = std::lerp(0.88f, 1.0f, facing);
  const Color& tint = particle.tint;
  picture.tint = {tint.r * light, tint.g * light, tint.b * light, tint.a * std::min(2 * left, 1.0f)};

  canvas.Push(center, {scale * std::lerp(0.25f, 1.0f, facing), scale}, particle.angle + particle.spin * age, 1);
  canvas.DrawPicture({center.x - style.size / 2, center.y - style.size / 2, style.size, style.size}, picture);
  canvas.Pop();
}

ParticleBurst& PlayBurst(WidgetParent parent, std::string_view pictureKey, const BurstStyle& style) {
  return parent.object.AddChild("Burst").Add<ParticleBurst>(pictureKey, style);
}

}  // namespace Engine
