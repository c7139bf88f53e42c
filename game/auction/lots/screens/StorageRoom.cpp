/*
 * Builds one storage unit from pictures laid out in metres and plays its opening, sale and
 * collecting with a state machine. AddStorageRoom puts up the room behind the door, then the yard,
 * the doorway and the front, and keeps what others need later in the unit's StorageDisplay.
 * UnitMotion finds the parts by the names they are given here ("Interior", "Door", "Padlock",
 * "SoldSign"), so a part and the moves that name it have to be renamed together.
 */
#include "game/auction/lots/screens/StorageRoom.h"

#include "engine/assets/Assets.h"
#include "engine/core/Runtime.h"
#include "engine/ui/ParticleBurst.h"
#include "framework/services/localization/Localize.h"
#include "game/auction/lots/screens/AuctionMathScan.h"
#include "game/auction/lots/screens/LotController.h"
#include "game/auction/lots/screens/StorageDisplay.h"

namespace Gavelon {
namespace {

// In metres. The camera is higher than the roof, so the ceiling slopes down to stay hidden behind the front.
constexpr float DoorHeight = 300, BackHeight = 190;
// The fronts are wider than the doorway and start SillHeight below the sill, so a front reaches
// from -8 to 408 metres.
constexpr float FrontSize = 416, SillHeight = 8;  // of the pictures of the front and the yard
constexpr Vector2 FloorPicture{300, 336};         // the shape that the floors are drawn in

// The door is 300 * 3 = 900 units high and rises by 866, which leaves 34 units of it in the
// doorway.
constexpr float DoorTravel = DoorHeight * StorageResolution - 34;  // its lowest slat stays in sight

// Both ends of these fades are equal, so they hold a value instead of blending. A state that can
// follow several others uses them to get its parts right whatever came before.
const Move ShowInterior = FadeFrom(1, 1).Of("Interior"), HideInterior = FadeFrom(0, 0).Of("Interior");
const Move HidePadlock = FadeFrom(0, 0).Of("Padlock");

// The states that no .Next leads to, such as "open", "sold", "reconnectWinner" and "collect", have
// to be entered by name from outside. "open" runs through Unlocking and Rising to "Open", a
// different state in spite of the name, in 0.2 + 0.4 + 0.95 = 1.55 seconds. "collect" joins the
// same path at Rising. "reconnectWinner" has no length and puts the sign at once where Stamping
// would leave it, at scale 0.8.
const AnimatorController UnitMotion{
    .States = {
        {.Name = "Locked"},
        {.Name = "open", .Length = 0.2, .Next = "Unlocking", .Moves = {ShowInterior, ShakeX(16).Of("Padlock")}},
        {.Name = "Unlocking",
         .Length = 0.4,
         .Next = "Rising",
         .Moves = {SlideYTo(-420, Ease::InBack).Of("Padlock"), SlideXTo(190, Ease::Linear).Of("Padlock"),
                   RotateTo(-110).Of("Padlock"), FadeTo(0, Ease::InCirc).Of("Padlock")}},
        {.Name = "Rising",
         .Length = 0.95,
         .Next = "Open",
         .Moves = {ShowInterior, HidePadlock, SlideYTo(DoorTravel, Ease::InOutQuad).Of("Door"), ShakeX(6).Of("Door")}},
        {.Name = "Open"},
        {.Name = "sold",
         .Length = 0.7,
         .Next = "Stamping",
         .Moves = {HidePadlock, SlideYTo(0, Ease::OutBounce).Of("Door")}},
        {.Name = "Stamping",
         .Length = 0.18,
         .Next = "Sold",
         .Moves = {FadeFrom(0.3f).Of("SoldSign"), ScaleFrom(1.25f, 0.8f, Ease::InQuad).Of("SoldSign")}},
        {.Name = "Sold", .Length = 0.3, .Moves = {HideInterior, ShakeX(9).Of("Door"), ShakeY(10).Of("SoldSign")}},
        {.Name = "reconnectWinner",
         .Moves = {HideInterior, HidePadlock, FadeTo(1).Of("SoldSign"), ScaleTo(0.8f).Of("SoldSign")}},
        {.Name = "collect",
         .Length = 0.25,
         .Next = "Rising",
         .Moves = {ShowInterior, HidePadlock, FadeTo(0).Of("SoldSign"), ScaleTo(1).Of("SoldSign")}},
    }};

constexpr BurstStyle Dust{
    .count = 26, .size = 30, .speed = 70, .gravity = -14, .drag = 0.4f, .sway = 16, .emission = 1.5f, .lifetime = 4};

// A card that stands on the point, with its size in metres.
Card& AddStandingCard(Object& parent, std::string name, Vector3 position, float width, float height) {
  // The size is in units of the screen and the Resolution tells how many of them make a metre, so
  // both need the same factor. The position stays in metres, and the pivot makes it the foot of
  // the card.
  Card& card = AddWidget<Card>(parent, std::move(name)).Sized(width * StorageResolution, height * StorageResolution);
  card.Pivot = Anchor::Bottom;
  card.Resolution = StorageResolution;
  card.GetObject().Position = position;
  return card;
}

// The picture is stretched over the whole card, since the width of a card can follow the floor and
// needn't match the drawing.
Image& AddCover(Card& card, std::string name, const std::string& key) {
  Image& image = AddImage(card, std::move(name), key).Filling();
  image.Style.keepsAspect = false;
  return image;
}

// The pictures of the front and the yard reach into the neighbouring units, which have their own.
void AddUnitWideCover(Card& card, std::string name, const std::string& key) {
  // The size of a filling widget is added to that of its parent. If a lot were 300 metres wide,
  // the clip would get (300 - 416) * 3 = -348 units and end up 900 wide. The picture inside takes
  // the 348 back, so it keeps its full width and only its sides are cut off.
  Widget& unit = AddWidget<Widget>(card, "Unit").Filling();
  unit.Size.x = (LotController::lotWidth - FrontSize) * StorageResolution;
  unit.ClipsChildren = true;
  Image& image = AddImage(unit, std::move(name), key).Filling();
  image.Size.x = -unit.Size.x;
  image.Style.keepsAspect = false;
}

// The size only settles how the picture is laid out flat. Where the surface lies in the room comes
// from the Corners, which the caller has to set.
Quad& AddSurface(Object& parent, std::string name, const std::string& key, Vector2 metres) {
  Quad& quad = AddWidget<Quad>(parent, std::move(name));
  quad.Size = metres * StorageResolution;
  quad.Style.picture = System<Assets>().ReadPicture(key);
  return quad;
}

// The surfaces reach a little behind each other, so that no gap shows between them.
Object& AddInterior(Object& unit, const std::string& key, const Floor& floor) {
  Object& interior = unit.AddChild("Interior");
  const float half = floor.width / 2, back = floor.depth;
  AddCover(AddStandingCard(interior, "BackWall", {0, -1, back + 1}, floor.width + 4, BackHeight), "Wall",
           key + "/back");
  // With a floor 300 metres wide this runs from -152 to 152, just as wide as the card of the back
  // wall.
  AddSurface(interior, "Floor", key + "/floor", FloorPicture).Corners = {
      {{-half - 2, 0, -1}, {half + 2, 0, -1}, {half + 2, 0, back}, {-half - 2, 0, back}}};
  // The upper edge of a side wall falls from DoorHeight at the front to BackHeight at the back,
  // which gives the sloping ceiling. The left wall, with x below 0, gets the darker tint.
  for (const float x : {-half, half}) {
    Quad& wall = AddSurface(interior, "SideWall", key + "/wall", {floor.width, BackHeight});
    wall.Corners = {{{x, 0, -1}, {x, 0, back}, {x, BackHeight, back}, {x, DoorHeight, -1}}};
    wall.Style.tint = x < 0 ? Color{0.8f, 0.76f, 0.8f} : Color{0.93f, 0.9f, 0.9f};
  }
  // Stays unseen behind the closed door until a state with ShowInterior begins.
  interior.Motion.Opacity = 0;
  return interior;
}

// The text is a child of the sign, so it tilts, fades and scales with it. It starts empty and is
// returned for the caller to fill.
Label& AddSoldSign(Card& front) {
  Image& sign = AddImage(front, "SoldSign", "Storage/sold").At(Anchor::Center, {0, -70}).Sized(900, 900);
  sign.GetObject().Rotation = 8;
  sign.GetObject().Motion.Opacity = 0;
  Label& text = AddOutlinedText(sign, "Text", "", 1.5f * Theme::Huge).At(Anchor::Center).Sized(700, 220);
  text.Style.outlineColor = Theme::Brick.Edge;
  text.Style.wraps = false;
  return text;
}

Card& AddFront(Object& unit, const std::string& key, int unitNumber, const Floor& floor) {
  AddUnitWideCover(AddStandingCard(unit, "Yard", {0, -FrontSize, 0}, FrontSize, FrontSize), "Ground", key + "/yard");
  // Clips the door, so the part that has risen above the opening disappears instead of covering
  // the facade.
  Card& doorway = AddStandingCard(unit, "Doorway", {}, floor.width + 4, DoorHeight);
  doorway.ClipsChildren = true;
  AddCover(doorway, "Door", key + "/door");

  Card& front = AddStandingCard(unit, "Front", {0, -SillHeight, 0}, FrontSize, FrontSize);
  AddUnitWideCover(front, "Facade", key + "/front");
  AddOutlinedText(front, "Number", Localized("LotUnitSign", unitNumber), Theme::Title)
      .At(Anchor::Bottom, {0, 871})
      .Sized(340, 84);
  AddImage(front, "Padlock", "Storage/padlock").At(Anchor::Center, {0, -410}).Sized(230, 230);
  return front;
}

}  // namespace

// The front stands for the whole set, so a new key needs its other drawings as well.
bool HasStorageRoom(const std::string& key) { return System<Assets>().HasPicture(key + "/front"); }

StorageDisplay& AddStorageRoom(Object& parent, const std::string& key, int unitNumber, const Floor& floor) {
  Object& unit = parent.AddChild("Unit " + std::to_string(unitNumber));
  auto& display = unit.Add<StorageDisplay>();
  display.floor = floor;
  display.interior = AddInterior(unit, key, floor);
  display.propGroup = display.interior->AddChild("Props");
  // Props are placed from the middle of the floor, not from the sill.
  display.propGroup->Position.z = floor.depth / 2;
  AddMathScan(*display.interior, floor.width, floor.depth);
  Card& air = AddStandingCard(*display.interior, "Air", {0, 60, 1}, floor.width - 40, DoorHeight - 100);
  display.soldText = AddSoldSign(AddFront(unit, key, unitNumber, floor));
  display.animator = unit.Add<Animator>(UnitMotion);
  // Rising is part of both "open" and "collect", so the dust comes each time the door goes up. The
  // card is also the owner of the listener, as the lambda holds a reference to it.
  display.animator->StateBegan.Listen(air, [&air](const std::string& state) {
    if (state == "Rising") PlayBurst(air, "Storage/dust", Dust).Filling();
  });
  return display;
}

}  // namespace Gavelon
