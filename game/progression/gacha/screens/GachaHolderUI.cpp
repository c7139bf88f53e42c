#include "game/progression/gacha/screens/GachaHolderUI.h"

#include <algorithm>

#include "engine/core/Waits.h"
#include "engine/data/Format.h"
#include "engine/motion/Tween.h"
#include "engine/ui/ParticleBurst.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/signals/GameServices.h"
#include "game/core/api/ServerClock.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/popups/screens/BasicPopup.h"
#include "game/core/screens/BusyFlag.h"
#include "game/progression/gacha/GachaController.h"
#include "game/progression/gacha/GachaRules.h"
#include "game/progression/gacha/GachaSignals.h"
#include "game/progression/gacha/screens/GachaReveal.h"
#include "game/progression/gacha/screens/LootBox.h"

namespace Gavelon {

static GachaController& Chests() { return GameServices::GetService<GachaController>(); }
static bool IsLocked(const GachaTimer& timer) { return timer.State == GachaTimerState::LOCKED; }

void GachaHolderUI::Started() {
  for (const Ref<GachaSlot>& slot : gachaCells)
    slot->Clicked.Listen(*this, [this, &slot = *slot] { OnSlotClicked(slot); });
  Chests().OnUpdateGacha.Listen(*this, [this] { RefreshCells(); });
  RefreshCells();
}

Task<> GachaHolderUI::RefreshCells() {
  const std::vector<GachaTimer> timers = co_await Chests().GetGachaTimers();
  const bool canStart = std::ranges::all_of(timers, IsLocked);  // one at a time
  for (size_t i = 0; i < gachaCells.size(); ++i) {
    gachaCells[i]->Show(i < timers.size() ? std::optional(timers[i]) : std::nullopt);
    gachaCells[i]->startHint->GetObject().SetActive(i < timers.size() && canStart);
  }
  if (timers.size() < gachaCells.size()) gachaCells[timers.size()]->emptyText->GetObject().SetActive(true);
}

void GachaHolderUI::OnSlotClicked(GachaSlot& slot) {
  if (!slot.Timer() || opening.IsRunning()) return;
  KvApp::Audio().PlaySound("sfx_button_select");
  opening = Open(slot);
}

Task<> GachaHolderUI::Open(Ref<GachaSlot> slot) {
  const GachaTimer timer = *slot->Timer();
  if (IsReady(timer, System<ServerClock>().UtcNow())) {
    slot->ShowWaiting();
    Patience patience(BusyFlag::LongestLock);  // then the other chests can be opened
    co_await RevealChestSoon(patience, Chests().OpenGachaTimerById(timer.Id, false));
    co_return;
  }
  const auto* chest = GameServices::GetService<GachaRepository>().GetConfig(timer.ChestId);
  const auto opened =
      co_await ShowPopup<GachaOpenResponse>(SceneNameConstants::PopupGachaInfo, GachaTimerInfoSignal{*chest, timer});
  if (opened) co_await RevealChest(*opened);
}

Task<> GachaHolderUI::ShowFirstChest() {
  LootBox& chest = AddLootBox(*this, "FirstChest").At(Anchor::Top, {0, 640}).Sized(520, 520);
  chest.IgnoresLayout = true;
  chest.Show("basic");
  chest.Fall();
  Image& place = *gachaCells.front()->gachaChestImage;
  place.Alpha = 0;
  KvApp::Audio().PlaySound("sfx_gacha_basic_fall");
  co_await Seconds(1.5);

  Object& object = chest.GetObject();
  const Vector2 way = place.ScreenPosition() - chest.ScreenPosition();
  const float scale = place.Width() / chest.Width();
  TweenTo(*this, object, &Object::Scale, {scale, scale, 1}, 0.5).SetEase(Ease::InOutQuad);
  co_await TweenTo(*this, object, &Object::Position, object.Position + Vector3{way.x, way.y}, 0.5)
      .SetEase(Ease::InBack);
  place.Alpha = 1;
  object.Destroy();
  PlayBurst(place, "Particles/spark", Bursts::Sparks);
  co_await Seconds(0.5);
}

Widget& AddGachaHolder(WidgetParent parent) {
  Stack& row = AddRow(parent, "Chests");
  row.Spacing = 20;
  auto& holder = row.GetObject().Add<GachaHolderUI>();
  for (int i = 1; i <= GachaHolderUI::SlotCount; ++i)
    holder.gachaCells.emplace_back(AddGachaSlot(row, Format("Slot{0}", i)));
  return row;
}

}  // namespace Gavelon
