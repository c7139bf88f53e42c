#include "game/auction/results/screens/ProfitCounter.h"

#include <cstdint>
#include <cstdlib>

#include "engine/core/Waits.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"

namespace Gavelon {
namespace {

constexpr int FewestSlots = 5;
constexpr Vector2 SlotSize{110, 150};
constexpr float SlotSpacing = 10;
constexpr float FramePadding = 20;
constexpr float DigitSize = 112;
constexpr float DigitOutline = 6;
constexpr Color Black{0, 0, 0}, Red{1, 0, 0}, Green{0, 1, 0};

// One digit passes the window in each loop of "Spin".
const AnimatorController SlotMotion{
    .States = {
        {.Name = "Rest"},
        {.Name = "Spin",
         .Length = 0.09,
         .Moves = {SlideYFrom(90, -90, Ease::Linear).Of("Digit")},
         .Loop = MoveLoop::Again},
        {.Name = "Stop", .Length = 0.25, .Moves = {SlideYFrom(90, 0, Ease::OutBack).Of("Digit"), Flash(Theme::Gold)}},
    }};

Label& AddDigit(WidgetParent parent, std::string name, std::string_view text, Color color) {
  Label& digit = AddOutlinedText(parent, std::move(name), text, DigitSize);
  digit.Style.color = color;
  digit.Style.outline = DigitOutline;
  return digit;
}

// The new slot is the leftmost one.
void AddSlot(ProfitCounter& counter) {
  auto& slot = AddWidget<NumberSlot>(counter, "Slot " + std::to_string(counter.NumberSlots.size()));
  slot.Sized(SlotSize.x, SlotSize.y).Style = Theme::Inset(Theme::Cardboard, 18);
  slot.GetObject().SetSiblingIndex(0);
  Widget& window = AddWidget<Widget>(slot, "Window").Filling();
  window.ClipsChildren = true;
  slot.digit = AddDigit(window, "Digit", "", Black).Filling(-10);
  slot.digit->GetObject().SetActive(false);
  slot.animator = slot.GetObject().Add<Animator>(SlotMotion);
  counter.NumberSlots.emplace_back(slot);
}

}  // namespace

void NumberSlot::Update() {
  const int passed = animator->State() == "Spin" ? static_cast<int>(animator->NormalizedTime()) + 1 : 0;
  const char shown = static_cast<char>('0' + (static_cast<int>(animator->GetFloat("Value")) + passed) % 10);
  digit->SetText(animator->State() == "Rest" ? std::string_view() : std::string_view(&shown, 1));
}

void ProfitCounter::SetProfit(int profitAmmount) {
  counting.StopAll();
  ProfitTotal = profitAmmount;
  const std::string digits = std::to_string(std::abs(std::int64_t{profitAmmount}));
  digitCount = digits.size();
  while (NumberSlots.size() < digitCount) AddSlot(*this);
  for (size_t i = 0; i < digitCount; ++i) NumberSlots[i]->animator->SetInt("Value", digits[digitCount - 1 - i] - '0');
  minusSign->GetObject().SetParent(NumberSlots[digitCount - 1]->GetObject());
  minusSign->GetObject().SetActive(false);
  ColorDigits(Black, 0);
}

void ProfitCounter::StartCounter() {
  KvApp::Audio().PlaySound("sfx_results_slot_roll");
  for (size_t i = 0; i < NumberSlots.size(); ++i) {
    NumberSlots[i]->digit->GetObject().SetActive(i < digitCount);
    NumberSlots[i]->animator->SetTrigger(i < digitCount ? "Spin" : "Rest");
  }
  counting.StopAll();
  counting.Add(TriggerStop());
}

Task<> ProfitCounter::TriggerStop() {
  co_await Seconds(LoopDuration);
  for (size_t i = 0; i < digitCount; ++i) {
    co_await Seconds(IntervalDuration);
    NumberSlots[i]->animator->SetTrigger("Stop");
    KvApp::Audio().PlaySound("sfx_results_slot_stop");
  }
  if (ProfitTotal == 0) co_return;
  co_await Seconds(NegativeRevealTime);
  minusSign->GetObject().SetActive(ProfitTotal < 0);
  ColorDigits(ProfitTotal < 0 ? Red : Green, DigitOutline);
}

void ProfitCounter::ColorDigits(Color color, float outline) {
  for (const Ref<NumberSlot>& slot : NumberSlots) {
    slot->digit->Style.color = color;
    slot->digit->Style.outline = outline;
  }
}

ProfitCounter& AddProfitCounter(WidgetParent parent, std::string name) {
  auto& counter = AddWidget<ProfitCounter>(parent, std::move(name)).Sized(0, SlotSize.y + 2 * FramePadding);
  counter.Direction = Stack::Kind::Horizontal;
  counter.FitsContent = true;
  counter.Spacing = SlotSpacing;
  counter.Padding = FramePadding;
  counter.Surface = Theme::Surface(Theme::Night, Theme::CardRadius, 6);
  counter.Surface.borderColor = Theme::Gold;
  for (int i = 0; i < FewestSlots; ++i) AddSlot(counter);

  // It stands one slot to the left of the highest digit, whose child it is.
  counter.minusSign = AddDigit(*counter.NumberSlots.back(), "Minus", "-", Red)
                          .At(Anchor::Center, {-SlotSize.x - SlotSpacing, 0})
                          .Sized(SlotSize.x, SlotSize.y + 20);
  counter.minusSign->GetObject().SetActive(false);
  return counter;
}

}  // namespace Gavelon
