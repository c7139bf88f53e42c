#include "game/pawnshop/haul/screens/HaulTruck.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/core/Clock.h"
#include "engine/core/Runtime.h"

namespace Gavelon {
namespace {

constexpr BurstStyle Smoke{.count = 2,
                           .size = 76,
                           .speed = 300,
                           .spread = 40,
                           .gravity = -90,
                           .drag = 1.6f,
                           .spin = 60,
                           .sway = 10,
                           .emission = 0.1f,
                           .lifetime = 1.1f};

// Places on the truck, as parts of its length from its centre.
constexpr Vector2 WheelPlaces[] = {{-0.3f, -0.31f}, {0.3f, -0.31f}};
constexpr float WheelSize = 0.19f;
constexpr Vector2 BedPlace{-0.19f, -0.08f};  // the middle of its floor
constexpr Vector2 ExhaustPlace{0.13f, 0.3f};
constexpr Vector2 PlatePlace{-0.182f, -0.12f};
constexpr float BoxSize = 0.15f;
constexpr int BoxesInARow = 4;

Vector2 BoxPlace(int index) {
  const int row = index / BoxesInARow, column = index % BoxesInARow;
  const float shift = row % 2 == 0 ? 0 : 0.2f;  // each box rests on two
  return {(static_cast<float>(column) - 1.5f + shift) * BoxSize * 0.92f,
          (static_cast<float>(row) + 0.5f) * BoxSize * 0.84f};
}

}  // namespace

void HaulTruck::Spring::Step(float force, float seconds) {
  constexpr float stiffness = 190, damping = 9;
  Velocity += (force - stiffness * Position - damping * Velocity) * seconds;
  Position += Velocity * seconds;
}

Tween HaulTruck::DriveTo(float x, double seconds, Ease ease) {
  return TweenTo(*this, GetObject(), &Object::Position, &Vector3::x, x, seconds).SetEase(ease);
}

Widget& HaulTruck::AddBox() {
  const float length = GetObject().GetWidget()->Size.x;
  Image& box = AddImage(*cargo, "Box", boxCount % 3 == 1 ? "scenery/crate" : "scenery/carton");
  return box.At(Anchor::Center, BoxPlace(boxCount++) * length).Sized(BoxSize * length, BoxSize * length);
}

void HaulTruck::Load(Vector2 from, double delay) {
  ThrowFrom(*this, AddBox(), from, delay).OnComplete([this] { height.Velocity -= 90; });
}

Vector2 HaulTruck::TakeBox() {
  Object& box = *cargo->GetObject().Children().at(static_cast<std::size_t>(--boxCount));
  box.SetActive(false);
  height.Velocity += 60;
  return box.GetWidget()->ScreenPosition();
}

void HaulTruck::Started() { lastX = GetObject().Position.x; }

void HaulTruck::Update() {
  const float seconds =
      static_cast<float>(std::min(System<Clock>().Delta(), 1 / 30.0));  // the springs need small steps
  if (seconds <= 0) return;
  const float x = GetObject().Position.x, length = GetObject().GetWidget()->Size.x;
  const float speed = (x - std::exchange(lastX, x)) / seconds;
  const float acceleration = (speed - std::exchange(lastSpeed, speed)) / seconds;
  for (const auto& wheel : wheels)
    wheel->GetObject().Rotation = -x / (WheelSize * length / 2) * 180 / std::numbers::pi_v<float>;

  pitch.Step(std::clamp(acceleration, -900.f, 900.f), seconds);
  const float idling = std::sin(static_cast<float>(System<Clock>().GameTime()) * 47);
  height.Step(idling * 4000, seconds);
  body->GetObject().Rotation = pitch.Position;
  body->GetObject().Position.y = height.Position;
  Puff(std::abs(speed), seconds);
}

void HaulTruck::Puff(float speed, float seconds) {
  untilPuff -= seconds;
  if (untilPuff > 0) return;
  untilPuff = speed > 50 ? 0.12f : 0.6f;
  auto puff = std::ranges::find_if(smoke, [](const auto& burst) { return !burst->IsPlaying(); });
  if (puff == smoke.end()) {
    puff = smoke.insert(puff, PlayBurst(*GetObject().Parent(), "haul/smoke", Smoke));
    (*puff)->DestroysWhenDone = false;
  } else {
    (*puff)->Play();
  }
  (*puff)->SetScreenPosition(exhaust->ScreenPosition());
}

Tween ThrowFrom(Owner& owner, Widget& box, Vector2 from, double delay) {
  const Vector2 start = from - box.ScreenPosition();
  const float rise = std::max(150.f, std::hypot(start.x, start.y) * 0.45f);
  box.GetObject().Motion.Offset = start;
  box.Order = 1;
  return TweenValue(owner, 0.f, 1.f, ThrowSeconds,
                    [&box, start, rise](float way) {
                      Pose& motion = box.GetObject().Motion;
                      motion.Offset = start * (1 - way) + Vector2{0, rise * 4 * way * (1 - way)};
                      motion.Rotation = 360 * (1 - way);
                      if (way > 0.8f) box.Order.reset();  // it falls behind what stands before its place
                    })
      .SetEase(Ease::Linear)
      .Delay(delay)
      .Of(box);
}

HaulTruck& AddHaulTruck(WidgetParent parent, std::string name, float size) {
  Widget& root = AddWidget<Widget>(parent, std::move(name)).Sized(size, size);
  root.BlocksTaps = false;
  auto& truck = root.GetObject().Add<HaulTruck>();
  AddImage(root, "Shadow", "haul/shadow").Filling();
  Widget& body = AddWidget<Widget>(root, "Body").Filling();
  body.Pivot = {0.5f, 0.2f};
  AddImage(body, "Bed", "haul/bed").Filling();
  truck.cargo = AddWidget<Widget>(body, "Cargo").At(Anchor::Center, BedPlace * size);
  AddImage(body, "Front", "haul/body").Filling();
  truck.plate =
      AddText(body, "Plate", "", 0.09f * size).At(Anchor::Center, PlatePlace * size).Sized(0.34f * size, 0.14f * size);
  truck.exhaust = AddWidget<Widget>(body, "Exhaust").At(Anchor::Center, ExhaustPlace * size).Sized(8, 8);
  truck.body = body;
  for (const Vector2 place : WheelPlaces)
    truck.wheels.push_back(AddImage(root, "Wheel", "haul/wheel")
                               .At(Anchor::Center, place * size)
                               .Sized(WheelSize * size, WheelSize * size));
  return truck;
}

}  // namespace Gavelon
