#include "game/pawnshop/haul/screens/HaulDeliveryBoxesUI.h"

#include "engine/core/Scenes.h"
#include "engine/ui/ParticleBurst.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"

namespace Gavelon {
namespace {

// The marks of the timeline, in seconds.
constexpr double Unloads = 2, Leaves = 3.2, Ends = 4.8;
constexpr double SecondsBetweenBoxes = 0.2;

constexpr float TruckLength = 340, OffScreen = 760, Stop = 120;
constexpr float TruckHeight = -186;  // of its middle; the wheels then stand at the kerb
constexpr float BoxSize = 68;
constexpr Vector2 BoxPlaces[] = {{-170, -290}, {-242, -290}, {-204, -232}};

}  // namespace

void HaulDeliveryBoxesUI::Started() {
  for (int box = 0; box < std::ssize(BoxPlaces); ++box) truck->AddBox();
  truck->DriveTo(Stop, 1.7, Ease::OutQuad);
  timeline->Mark(Unloads, [] { KvApp::Audio().PlaySound("sfx_haul_truck_deliver"); });
  double time = Unloads;
  for (const Vector2 place : BoxPlaces) timeline->Mark(time += SecondsBetweenBoxes, [this, place] { DropBox(place); });
  timeline->Mark(Leaves, [this] { truck->DriveTo(OffScreen, Ends - Leaves, Ease::InQuad); });
  timeline->Mark(Ends, [this] { TruckAnimationFinished(); });
  timeline->Play();
}

void HaulDeliveryBoxesUI::DropBox(Vector2 place) {
  Image& box = AddImage(*street, "Delivered", "scenery/carton").At(Anchor::Center, place).Sized(BoxSize, BoxSize);
  ThrowFrom(*this, box, truck->TakeBox());
}

void HaulDeliveryBoxesUI::TruckAnimationFinished() {
  PlayBurst(*street, "Particles/spark", Bursts::Sparks).At(Anchor::Center, BoxPlaces[0]);
  TweenTo(*this, *street, &Widget::Alpha, 0, Theme::Smooth).OnComplete([this] {
    System<Scenes>().UnloadSceneOf(GetObject());
  });
}

void BuildHaulDelivery(Object& root) {
  auto& delivery = root.Add<HaulDeliveryBoxesUI>();
  Widget& street = AddWidget<Widget>(root, "Delivery").Filling();
  street.BlocksTaps = false;
  delivery.street = street;
  delivery.truck = AddHaulTruck(street, "Truck", TruckLength);
  delivery.truck->GetObject().GetWidget()->At(Anchor::Center, {-OffScreen, TruckHeight});
  delivery.timeline = root.Add<Timeline>();
}

}  // namespace Gavelon
