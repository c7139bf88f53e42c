#include "game/progression/gacha/screens/GachaSlot.h"

#include "engine/motion/Animator.h"
#include "framework/core/signals/GameServices.h"
#include "framework/services/localization/Localize.h"
#include "game/core/api/ServerClock.h"
#include "game/core/timers/TimerUtils.h"
#include "game/progression/gacha/GachaController.h"
#include "game/progression/gacha/GachaRules.h"

namespace Gavelon {
namespace {

using namespace Theme;

constexpr float ChestSize = 180;

const AnimatorController ChestMotion{
    .States = {{.Name = "Empty"},
               {.Name = "Locked", .Length = 0.3, .Moves = {ScaleFrom(0.8f), SlideYTo(0)}},
               {.Name = "Unlocking", .Length = 0.3, .Moves = {ScaleFrom(0.8f), SlideYTo(0)}},
               {.Name = "Waiting", .Length = 0.5, .Moves = {ScaleTo(1.08f), ShakeX(14)}, .Loop = MoveLoop::Again},
               {.Name = "Ready", .Length = 0.8, .Next = "Hop"},
               {.Name = "Hop", .Length = 0.2, .Next = "Drop", .Moves = {SlideYTo(34), ScaleTo(1.06f)}},
               {.Name = "Drop",
                .Length = 0.4,
                .Next = "Ready",
                .Moves = {SlideYTo(0, Ease::OutBounce), ScaleTo(1, Ease::OutBounce)}}}};

const GachaChestConfig& ChestOf(const GachaTimer& timer) {
  return *GameServices::GetService<GachaRepository>().GetConfig(timer.ChestId);
}

BoxStyle WellStyle(std::string_view state) {
  if (state == "Ready") return Surface(Amber, CardRadius, 6);
  if (state == "Unlocking") return Surface(Teal, CardRadius, 5);
  BoxStyle style = Inset(Night, CardRadius, 5);
  style.borderColor = Cream;
  style.borderColor.a = state == "Empty" ? 0.35f : 0.6f;
  style.top.a = style.bottom.a = state == "Empty" ? 0.3f : 0.75f;
  return style;
}

}  // namespace

void GachaSlot::Created() {
  Button::Created();
  Localization::OnLocalizationLanguageChange().Listen(*this, [this] { UpdateUnlockTime(); });
  countdown->Ticked.Listen(*this, [this](TimeSpan) { UpdatePrice(); });
  countdown->Finished.Listen(*this, [this] { Show(shown); });
  Show(std::nullopt);
}

void GachaSlot::Show(std::optional<GachaTimer> timer) {
  shown = std::move(timer);
  countdown->Stop();
  gachaChestImage->GetObject().SetActive(shown.has_value());
  if (!shown) return ShowState("Empty");
  gachaChestImage->Load(ChestOf(*shown).IconKey());
  if (shown->State == GachaTimerState::LOCKED) return ShowState("Locked");
  if (IsReady(*shown, System<ServerClock>().UtcNow())) return ShowState("Ready");
  ShowState("Unlocking");
  countdown->Start(shown->Expiration);
}

void GachaSlot::ShowState(const char* state) {
  const std::string_view name = state;
  gachaChestImage->GetObject().Get<Animator>()->SetTrigger(name);
  well->Style = WellStyle(name);
  UpdateUnlockTime();
  unlockTimeText->GetObject().SetActive(name == "Locked");
  countdown->text->GetObject().SetActive(name == "Unlocking");
  hurryPrice->GetObject().SetActive(name == "Unlocking");
  readyText->GetObject().SetActive(name == "Ready");
  emptyText->GetObject().SetActive(false);
  startHint->GetObject().SetActive(false);
}

void GachaSlot::ShowWaiting() { gachaChestImage->GetObject().Get<Animator>()->SetTrigger("Waiting"); }

void GachaSlot::UpdateUnlockTime() {
  if (shown)
    unlockTimeText->Text->SetText(
        TimerUtils::FormatOpenTimeText(TimeSpan::FromSeconds(ChestOf(*shown).openTimeSeconds)));
}

void GachaSlot::UpdatePrice() {
  const int price = GameServices::GetService<GachaController>().PriceOf(*shown);
  hurryPrice->GetObject().GetInChildren<Label>()->SetText(std::to_string(price));
}

GachaSlot& AddGachaSlot(WidgetParent row, std::string name) {
  GachaSlot& slot = AddWidget<GachaSlot>(row, std::move(name)).Filling();
  slot.well = AddWidget<Box>(slot, "Well").Filling();
  const auto addText = [&](const char* name, const LabelText& text) -> Label& {
    Label& label = AddOutlinedText(slot, name, text, Body).Across(Anchor::Bottom, 56, Tight, 6);
    label.Style.wraps = false;
    return label;
  };
  slot.gachaChestImage = AddImage(slot, "Chest").At(Anchor::Top, {0, 32}).Sized(ChestSize, ChestSize);
  slot.gachaChestImage->GetObject().Add<Animator>(ChestMotion);
  slot.unlockTimeText = AddIconLabel(slot, "UnlockTime", "clock", "", Small, Cream).Across(Anchor::Bottom, 52, 8, 8);
  const auto addTag = [&](const char* name, const Shade& shade, float width) -> Box& {
    Box& tag = AddWidget<Box>(slot, name).At(Anchor::Top, {0, 24}).Sized(width, 56);
    tag.Style = Surface(shade, 28, 4);
    return tag;
  };
  Box& price = addTag("HurryPrice", Leaf, 132);
  AddIconLabel(price, "Price", "hardcurrency", "", Small, Cream).Filling(6);
  slot.hurryPrice = price;
  Box& start = addTag("Start", Amber, 210);
  AddText(start, "Text", Localized("GachaSlotStart"), Small).Filling(6).Style.wraps = false;
  slot.startHint = start;
  slot.countdown = slot.GetObject().Add<CountdownLabel>();
  slot.countdown->text = addText("TimeLeft", "");
  slot.readyText = addText("Ready", Localized("GachaReady"));
  slot.emptyText = AddText(slot, "HowToWin", Localized("GachaSlotEmpty"), Small, Cream).Filling(Gap);
  slot.Show(std::nullopt);
  return slot;
}

}  // namespace Gavelon
