#include "game/progression/gacha/screens/LootBox.h"

#include "engine/motion/Animator.h"
#include "engine/ui/ParticleBurst.h"
#include "game/progression/gacha/GachaConfig.h"

namespace Gavelon {
namespace {

// Shares of the chest's size, from below.
constexpr float Floor = 0.08f;
constexpr float Hinge = 0.696f;
constexpr float FallHeight = 1700;

constexpr BurstStyle Dust{.count = 26,
                          .size = 330,
                          .speed = 1700,
                          .spread = 170,
                          .gravity = -60,
                          .drag = 5,
                          .spin = 40,
                          .emission = 0.03f,
                          .lifetime = 0.8f};

const AnimatorController ChestMotion{
    .States = {{.Name = "Rest"}, {.Name = "Rattle", .Length = 1.15, .Moves = {ShakeX(20)}, .Loop = MoveLoop::Again}}};

Tween MoveY(Owner& owner, Object& object, float to, double seconds, Ease ease) {
  return TweenTo(owner, object, &Object::Motion, &Pose::Offset, {0, to}, seconds).SetEase(ease);
}

Tween ScaleBy(Owner& owner, Object& object, Vector2 to, double seconds, Ease ease) {
  return TweenTo(owner, object, &Object::Motion, &Pose::Scale, to, seconds).SetEase(ease);
}

}  // namespace

void LootBox::Show(std::string_view asset) {
  const auto load = [&](const Ref<Image>& image, const char* part) {
    image->Load(ChestPictureKey("Gacha/LootBoxes/", asset, part));
  };
  load(back, "_back");
  load(front, "_front");
  load(lid, "_top");
  load(lock, "_locker");
}

void LootBox::Fall() {
  Object& object = body->GetObject();
  object.Motion.Offset.y = FallHeight;
  shadow->GetObject().Motion.Opacity = 0;
  Sequence fall(*this);
  fall.Append(MoveY(*this, object, 0, FallSeconds, Ease::InQuad));
  fall.AppendCallback([this] { Land(1); });
  fall.Append(MoveY(*this, object, 110, 0.14, Ease::OutQuad));
  fall.Append(MoveY(*this, object, 0, 0.14, Ease::InQuad));
  fall.AppendCallback([this] { Land(0.35f); });
  fall.Insert(0, TweenTo(*this, shadow->GetObject(), &Object::Motion, &Pose::Opacity, 1, FallSeconds));
}

void LootBox::Land(float strength) {
  Squash({1 + 0.24f * strength, 1 - 0.26f * strength});
  BurstStyle dust = Dust;
  dust.size *= 0.5f + strength / 2;
  ParticleBurst& cloud = PlayBurst(*this, "Gacha/dust", dust);
  cloud.At(Anchor::Bottom, {0, Floor * Height()}).Sized(Width() * 0.7f, 10);
  cloud.GetObject().SetSiblingIndex(0);
  Landed(strength);
}

void LootBox::Squash(Vector2 scale) {
  squashing.Kill();
  Sequence squash(*this);
  squash.Append(ScaleBy(*this, body->GetObject(), scale, 0.06, Ease::OutQuad));
  squash.Append(ScaleBy(*this, body->GetObject(), {1, 1}, 0.32, Ease::OutBack));
  squashing = squash;
}

void LootBox::SetRattling(bool on) { GetObject().Get<Animator>()->SetTrigger(on ? "Rattle" : "Rest"); }

void LootBox::Kick() { Squash({0.93f, 1.09f}); }

void LootBox::Open() {
  squashing.Kill();
  Sequence open(*this);
  open.Append(ScaleBy(*this, body->GetObject(), {1.1f, 0.86f}, 0.16, Ease::OutQuad));
  open.AppendCallback([this] {
    SwingLid();
    Kick();
  });
  DropLock();
}

void LootBox::DropLock() {
  Object& object = lock->GetObject();
  Sequence drop(*this);
  drop.Append(MoveY(*this, object, 60, 0.12, Ease::OutQuad));
  drop.Append(MoveY(*this, object, -900, 0.42, Ease::InQuad));
  drop.Insert(0.08, TweenTo(*this, object, &Object::Motion, &Pose::Rotation, -80, 0.46).SetEase(Ease::InQuad));
  drop.Insert(0.36, TweenTo(*this, object, &Object::Motion, &Pose::Opacity, 0, 0.18));
}

// Seen from the front, a lid that swings back flattens, and then stands upside down behind the chest.
void LootBox::SwingLid() {
  Object& object = lid->GetObject();
  Sequence swing(*this);
  swing.Append(ScaleBy(*this, object, {1.03f, 0.02f}, 0.08, Ease::InQuad));
  swing.AppendCallback([this] {
    lid->GetObject().SetSiblingIndex(0);
    lid->Style.tint = Theme::Kraft.Edge;  // its inside lies in the shade
  });
  swing.Append(ScaleBy(*this, object, {0.98f, -0.6f}, 0.3, Ease::OutBack));
}

LootBox& AddLootBox(WidgetParent parent, std::string name) {
  LootBox& chest = AddWidget<LootBox>(parent, std::move(name));
  chest.GetObject().Add<Animator>(ChestMotion);
  chest.shadow = AddImage(chest, "Shadow", "Gacha/shadow").Across(Anchor::Bottom, 160, -40, -30);
  Widget& body = AddWidget<Widget>(chest, "Body").Filling();
  body.Pivot.y = Floor;
  chest.body = body;
  chest.back = AddImage(body, "Back").Filling();
  chest.inside = AddWidget<Widget>(body, "Inside").Filling();
  chest.front = AddImage(body, "Front").Filling();
  chest.lid = AddImage(body, "Lid").Filling();
  chest.lid->Pivot.y = Hinge;
  chest.lock = AddImage(body, "Lock").Filling();
  return chest;
}

}  // namespace Gavelon
