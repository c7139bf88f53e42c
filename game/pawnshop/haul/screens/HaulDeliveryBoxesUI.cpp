#include "game/pawnshop/haul/screens/HaulDeliveryBoxesUI.h"

#include "engine/core/Scenes.h"
#include "engine/ui/ParticleBurst.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"

namespace Gavelon {
namespace {

// The marks of the timeline, in seconds.
constexpr double unloads = 2, leaves = 3.2, ends = 4.8;
constexpr double secondsBetweenBoxes = 0.2;

constexpr float truckLength = 340, offScreen = 760, stop = 120;
constexpr float truckHeight = -186;  // of its middle; the wheels then stand at the kerb
constexpr float boxSize = 68;
constexpr Vector2 boxPlaces[] = {{-170, -290}, {-242, -290}, {-204, -232}};

}  // namespace

void HaulDeliveryBoxesUI::Started() {
  for (int box = 0; box < std::ssize(boxPlaces); ++box) truck->AddBox();
  truck->DriveTo(stop, 1.7, Ease::OutQuad);
  timeline->Mark(unloads, [] { KvApp::Audio().PlaySound("sfx_haul_truck_deliver"); });
  double time = unloads;
  for (const Vector2 place : boxPlaces) timeline->Mark(time += secondsBetweenBoxes, [this, place] { DropBox(place); });
  timeline->Mark(leaves, [this] { truck->DriveTo(offScreen, ends - leaves, Ease::InQuad); });
  timeline->Mark(ends, [this] { TruckAnimationFinished(); });
  timeline->Play();
}

void HaulDeliveryBoxesUI::DropBox(Vector2 place) {
  Image& box = AddImage(*street, "Delivered", "scenery/carton").At(Anchor::Center, place).Sized(boxSize, boxSize);
  ThrowFrom(*this, box, truck->TakeBox());
}

void HaulDeliveryBoxesUI::TruckAnimationFinished() {
  PlayBurst(*street, "Particles/spark", Bursts::Sparks).At(Anchor::Center, boxPlaces[0]);
  TweenTo(*this, *street, &Widget::Alpha, 0, Theme::Smooth).OnComplete([this] {
    System<Scenes>().UnloadSceneOf(GetObject());
  });
}

void BuildHaulDelivery(Object& root) {
  auto& delivery = root.Add<HaulDeliveryBoxesUI>();
  Widget& street = AddWidget<Widget>(root, "Delivery").Filling();
  street.BlocksTaps = false;
  delivery.street = street;
  delivery.truck = AddHaulTruck(street, "Truck", truckLength);
  delivery.truck->GetObject().GetWidget()->At(Anchor::Center, {-offScreen, truckHeight});
  delivery.timeline = root.Add<Timeline>();
}

}  // namespace Gavelon
