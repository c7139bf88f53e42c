/*
 * Builds the items and boxes of a lot, and plays what happens when they are collected or opened.
 * AddItemProp and AddBoxProp find the picture's name, let AddProp build the common card, shadow,
 * body and animator, and then add what only their kind needs. The motions address widgets by the
 * names "Body", "Shadow" and "ItemType", so a renamed widget needs the same change in PropMotion.
 * Collect and OpenBox both call Retire, which ends the prop's part in taps, before they trigger
 * their animation.
 */
#include "game/auction/lots/screens/LotProps.h"

#include <cmath>

#include "engine/assets/Assets.h"
#include "engine/data/Format.h"
#include "engine/drawing/Pictures.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/signals/GameServices.h"
#include "framework/services/localization/Localize.h"
#include "game/auction/lots/BoxConfig.h"
#include "game/auction/lots/screens/BoxLid.h"
#include "game/auction/lots/screens/ItemInfo.h"
#include "game/auction/lots/screens/StorageRoom.h"
#include "game/core/config/RarityConfig.h"
#include "game/core/items/ItemConfig.h"
#include "game/core/screens/RarityBadge.h"
#include "game/onboarding/screens/TutorialTarget.h"

namespace Gavelon {
namespace {

constexpr char ITEM_PREFAB_BASE_PATH[] = "Items/Prefabs/";
constexpr char BOX_PREFAB_BASE_PATH[] = "Items/BoxPrefabs/";
constexpr char Placeholder[] = "placeholder";

constexpr float FootHeight = 30;  // from the lower edge of a prop to the middle of the floor that it covers

// A collected item jumps up, so that it shows above its card, and then vanishes.
AnimatorState HopAway(std::string name, double seconds, float height, float scale) {
  return {.Name = std::move(name),
          .Length = seconds,
          .Next = "Gone",
          .Moves = {SlideYTo(height, Ease::OutCirc).Of("Body"), ScaleTo(scale, Ease::OutBack).Of("Body"),
                    FadeTo(0, Ease::OutCubic).Of("Shadow")}};
}

// For a rare or epic item, LotItem::Collect appends the rarity to "Collect", so the result has to
// be the name of a state here. "Unpacked" fades the body and the shadow but not "ItemType", so the
// revealed item remains when the box is gone.
const AnimatorController PropMotion{
    .States = {
        {.Name = "Idle"},
        {.Name = "InspectIn",
         .Length = 0.25,
         .Next = "InspectIdle",
         .Moves = {ScaleTo(1.3f, Ease::OutBack).Of("Body")}},
        {.Name = "InspectIdle"},
        {.Name = "InspectOut", .Length = 0.2, .Next = "Idle", .Moves = {ScaleTo(1).Of("Body")}},
        {.Name = "Refuse", .Length = 0.3, .Next = "Idle", .Moves = {ShakeX(14).Of("Body")}},
        HopAway("Collect", 0.6, 190, 1.15f),
        HopAway("CollectRare", 1, 220, 1.35f),
        HopAway("CollectEpic", 1.2, 260, 1.6f),
        {.Name = "Gone", .Length = 0.25, .Moves = {ScaleTo(0, Ease::InBack).Of("Body")}},
        {.Name = "Open",
         .Length = 0.3,
         .Next = "Unpacked",
         .Moves = {ShakeX(10).Of("Body"), ScaleFrom(0, 1, Ease::OutQuad).Of("ItemType"),
                   SlideYFrom(40, 170).Of("ItemType")}},
        {.Name = "Unpacked",
         .Length = 0.45,
         .Moves = {FadeTo(0, Ease::OutCubic).Of("Body"), FadeTo(0).Of("Shadow"),
                   SlideYTo(0, Ease::OutBounce).Of("ItemType")}},
    }};

// "Pulse" begins at the full size at which "In" ends, so the change doesn't show. It then swings
// between 1 and 0.84, 1.4 s for there and back.
const AnimatorController GlowMotion{.States = {{.Name = "In", .Length = 0.4, .Next = "Pulse", .Moves = {ScaleFrom(0)}},
                                               {.Name = "Pulse",
                                                .Length = 0.7,
                                                .Moves = {ScaleFrom(1, 0.84f, Ease::InOutSine)},
                                                .Loop = MoveLoop::BackAndForth}}};

const AnimatorController EmptyMotion{
    .States = {{.Name = "In", .Length = 0.7, .Next = "Out", .Moves = {ScaleFrom(0), SlideYTo(90)}},
               {.Name = "Out", .Length = 0.4, .Moves = {FadeTo(0), SlideYTo(130)}}}};

void ShowEmpty(Card& box) {
  Label& text = AddOutlinedText(box, "Empty", Localized("CollectEmptyBox"), Theme::Title).At(Anchor::Center);
  text.Sized(1.4f * LotProp::Size, 100).Order = 0;
  text.GetObject().Add<Animator>(EmptyMotion);
}

const ItemConfig* FindItem(std::string_view id) { return GameServices::GetService<ItemRepository>().FindConfig(id); }

// Returns a name without its folder, because AddProp puts the folder in front again. So the
// placeholder is taken from the folder of the kind that asked for it, items or boxes.
std::string ArchiveOr(std::string_view error, const char* folder, const std::string& archive) {
  if (System<Assets>().HasPicture(folder + archive)) return archive;
  KvDebug::LogError(std::string(error) + archive);
  return Placeholder;
}

std::string ItemArchive(const std::string& id) {
  if (const ItemConfig* config = FindItem(id))
    return ArchiveOr("MissingResource ", ITEM_PREFAB_BASE_PATH, config->Archive);
  KvDebug::LogError("Missing Config! " + id);
  return Placeholder;
}

std::string BoxArchive(const std::string& id) {
  if (const BoxConfig* config = GameServices::GetService<BoxConfigRepository>().FindConfig(id))
    return ArchiveOr("Missing BoxArchive ", BOX_PREFAB_BASE_PATH, config->Archive);
  KvDebug::LogError(Format("Missing Box Config! {0}", id));
  return Placeholder;
}

// Pictures have margins of their own: this lowers one onto the floor, and makes its shadow as wide as it is.
void Ground(Image& picture, Image& shadow) {
  if (!picture.Style.picture) return;
  constexpr int grid = 32;
  constexpr float cell = LotProp::Size / grid;
  const PixelArea opaque = Rasterize(*picture.Style.picture, grid, grid).OpaqueArea();
  // If the opaque part ends at row 28 of 32, the picture sinks by 4 * 10.3125 = 41.25. A width of
  // 20 cells scales the shadow to 1.2 * 0.625 = 0.75. Anything narrower than 16 cells counts as
  // 16, so the scale is at least 0.6.
  picture.GetObject().Position.y = -float(grid - opaque.bottom) * cell;
  shadow.GetObject().Scale = {1.2f * std::max(float(opaque.Width()) / grid, 0.5f), 0.36f, 1};
}

template <class Prop>
Prop& AddProp(Object& parent, const char* folder, const std::string& archive) {
  Card& card = AddWidget<Card>(parent, archive).Sized(LotProp::Size, LotProp::Size);
  // 30 / 330, about 0.09 of the height: the prop's position is the middle of its floor space, not
  // its lower edge.
  card.Pivot = {0.5f, FootHeight / LotProp::Size};
  card.Resolution = StorageResolution;
  card.CatchesTaps = true;
  Prop& prop = card.GetObject().Add<Prop>();
  prop.card = card;

  Image& shadow = AddImage(card, "Shadow", "Storage/shadow").Sized(1.3f * LotProp::Size, 1.3f * LotProp::Size);
  shadow.AnchorMin = shadow.AnchorMax = {0.5f, 0.06f};
  prop.body = AddWidget<Widget>(card, "Body").At(Anchor::Bottom).Sized(LotProp::Size, LotProp::Size);
  card.Collider = prop.picture = AddImage(*prop.body, "Picture", folder + archive).Filling();
  Ground(*prop.picture, shadow);
  prop.animator = card.GetObject().Add<Animator>(PropMotion);
  AddTutorialTarget(card, OnboardingElementType::AUCTION_THING_TO_COLLECT);
  return prop;
}

}  // namespace

// Only the body is narrowed, so the shadow and whatever else is on the card keep their width. An
// angle of 0.5 leaves cos(0.5) = 0.88 of it. At depth 1 the tint is 0.86, 0.83 and 0.85, so the
// back of the room loses a little more green than red or blue.
void LotProp::Stand(Vector3 position, float angle, float depth) {
  GetObject().Position = position;
  body->GetObject().Scale.x = std::cos(angle);
  picture->Style.tint = {1 - 0.14f * depth, 1 - 0.17f * depth, 1 - 0.15f * depth};
}

void LotProp::Refuse() {
  // The states of collecting and opening never lead back to "Idle", so a prop that is leaving
  // can't refuse any more.
  if (animator->State() != "Idle") return;
  animator->SetTrigger("Refuse");
  KvApp::Audio().PlaySound("sfx_generic_locked");
}

// To be called once for a prop, because it removes the very element that it looks up.
void LotProp::Retire(std::string_view sound) {
  collected = true;
  card->Collider = nullptr;
  GetObject().Get<OnboardingHighlightableElement>()->DestroyComponent();
  KvApp::Audio().PlaySound(sound);
}

std::string LotItem::Rarity() const {
  const ItemConfig* config = FindItem(Item.Id);
  return config ? config->Rarity : "";
}

Object& LotItem::AddHighlight() {
  // Collect finds the glow by this name.
  Image& glow = AddImage(*card, "skillEffect", "Storage/highlight").Sized(1.8f * Size, 1.8f * Size);
  glow.GetObject().Position.y = -0.08f * Size;
  glow.Style.tint = RarityStyleOf(Rarity()).Shade.Top;
  AddImage(glow, "Core", "Storage/highlight-core").Filling();
  AddRarityEmblem(glow, Rarity()).At(Anchor::UpperRight, {-110, -100});
  // Takes the body's place among the children and moves the body up by one, so the glow comes
  // after the shadow and before the body.
  glow.GetObject().SetSiblingIndex(body->GetObject().SiblingIndex());
  glow.GetObject().Add<Animator>(GlowMotion);
  return glow.GetObject();
}

void LotItem::Collect() {
  const std::string rarity = Rarity();
  const bool isSpecial = rarity == RarityTypes::Rare || rarity == RarityTypes::Epic;
  Retire("sfx_item_collect_var");
  body->Order = 0;  // or the wall over the door would hide the jump of an item at the back
  ItemInfo& info = *GetObject().Get<ItemInfo>();
  // The rarity chooses the state and the price its speed. A rare item with a price of 100 jumps as
  // high as other rare ones, but its 1 s takes only 0.65 s.
  info.PlayCollectAnimation(info.GetCollectTimeScale(), isSpecial ? "Collect" + rarity : "Collect");
  for (auto& child : GetObject().Children())
    if (child->Name == "skillEffect") child->Destroy();
}

void LotBox::ActivateXRay(const std::string& itemId) { xRayEffect->EnableXRay(itemId); }

void LotBox::OpenBox(LotItem* revealed) {
  xRayEffect->DisableXRay();
  // The item becomes a child of "ItemType", whose moves lift it out of the box and let it drop to
  // the floor. It gives up its own scale and order, because from now on it moves with that widget.
  if (revealed) {
    revealed->GetObject().SetParent(itemType->GetObject());
    revealed->GetObject().Scale = {1, 1, 1};
    revealed->card->Order.reset();
    revealed->card->At(Anchor::Bottom);
  }
  Retire("sfx_box_collect");
  animator->SetTrigger("Open");
  // The lid is attached to the card, not to the body, so the body's shaking and fading don't
  // affect it.
  ThrowLidOff(*picture, *card);
  if (!revealed) ShowEmpty(*card);
}

LotItem& AddItemProp(Object& parent, const Auction::ItemData& item) {
  LotItem& prop = AddProp<LotItem>(parent, ITEM_PREFAB_BASE_PATH, ItemArchive(item.Id));
  prop.Item = item;
  auto& info = prop.GetObject().Add<ItemInfo>();
  info.ItemAnimator = prop.animator;
  // Without a configuration the price stays 0, which gives the fastest animation and a single
  // coin.
  if (const ItemConfig* config = FindItem(item.Id)) info.price = config->Price;
  return prop;
}

LotBox& AddBoxProp(Object& parent, const std::string& boxId, int boxIndex) {
  LotBox& prop = AddProp<LotBox>(parent, BOX_PREFAB_BASE_PATH, BoxArchive(boxId));
  prop.BoxIndex = boxIndex;
  prop.xRayEffect = AddScanEffect(*prop.picture);
  // PropMotion moves this widget in "Open" and "Unpacked". Items have none, and the states that
  // Collect triggers don't refer to it.
  prop.itemType = AddWidget<Widget>(*prop.card, "ItemType").At(Anchor::Bottom).Sized(LotProp::Size, LotProp::Size);
  return prop;
}

}  // namespace Gavelon
