#include "game/progression/milestones/screens/ObjectToHudAnimationUI.h"

namespace Gavelon {

static float Within(FloatRange range, Random& random) { return random.Float(range.Min, range.Max); }

void ObjectToHudAnimationUI::SetupPositions(Vector2 originPos, Vector2 target) {
  GetObject().Scale = {0, 0, 0};
  GetObject().Position = {originPos.x, originPos.y, 0};
  targetPos = target;
}

Sequence ObjectToHudAnimationUI::Play(Random& random) {
  Object& icon = GetObject();
  const float size = Within(scaleRange, random);
  Sequence flight(*this);
  flight.Append(TweenTo(*this, icon, &Object::Scale, {size, size, size}, fadeInTime).Delay(fadeInDelay));
  if (shouldJump) flight.Append(CreateJumpTween(random));
  flight.Append(TweenTo(*this, icon, &Object::Position, {targetPos.x, targetPos.y, 0}, transitionToHudTime)
                    .SetEase(easeType)
                    .Delay(transitionToHudDelay));
  flight.Append(TweenTo(*this, icon, &Object::Scale, {0, 0, 0}, fadeOutTime));
  flight.OnComplete([&icon] { icon.Destroy(); });
  return flight;
}

Sequence ObjectToHudAnimationUI::CreateJumpTween(Random& random) {
  Object& icon = GetObject();
  const auto move = [&](float Vector3::* axis, float distance, double share) {
    return TweenTo(*this, icon, &Object::Position, axis, icon.Position.*axis + distance, share * jumpDuration);
  };
  const float direction = random.Chance(0.5f) ? 1 : -1;
  Sequence jump(*this);
  jump.Insert(0, move(&Vector3::x, direction * Within(jumpHorizontalRange, random), 1));
  jump.Insert(0, move(&Vector3::y, jumpHeight, 0.2).SetEase(Ease::OutQuad));
  jump.Insert(0.2 * jumpDuration, move(&Vector3::y, Within(jumpVerticalRange, random), 0.8).SetEase(Ease::OutBounce));
  return jump;
}

}  // namespace Gavelon
