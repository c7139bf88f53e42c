#include "game/progression/gacha/screens/GachaInfoPopup.h"

#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/services/localization/Localize.h"
#include "game/core/api/ServerClock.h"
#include "game/core/constants/AnalyticsConstants.h"
#include "game/core/screens/CountdownLabel.h"
#include "game/progression/gacha/GachaController.h"
#include "game/progression/gacha/GachaRules.h"
#include "game/progression/gacha/GachaSignals.h"
#include "game/progression/gacha/screens/ChestPopup.h"

namespace Gavelon {
namespace {

GachaController& Chests() { return GameServices::GetService<GachaController>(); }

class GachaInfoPopup final : public ChestPopup {
 public:
  Ref<Stack> panel;

  Task<> SetTimerInfo(GachaTimer shown, int openTimeSeconds);

 protected:
  Task<int> GetPrice() override { co_return Chests().PriceOf(timer); }  // every second, so without a request
  Task<std::optional<GachaOpenResponse>> OpenChest() override { return Chests().OpenGachaTimerById(timer.Id, true); }
  Task<bool> CanOpenChest() override;

 private:
  void OfferUnlock();
  void OfferOpening();
  void StartTimer(Label& timeLeft);
  Task<> UpdatePrice();
  Task<> UnlockGachaTimer(Ref<Button> button);
  Task<> LogVirtualOffer();

  GachaTimer timer;
};

Task<> GachaInfoPopup::SetTimerInfo(GachaTimer shown, int openTimeSeconds) {
  timer = std::move(shown);
  const bool isOneOpening = co_await Chests().IsTimerOpening();
  IconLabel& time = AddIconLabel(*panel, "Time", "clock", "", Theme::Heading);
  time.Text->SetText(TimerUtils::FormatOpenTimeText(TimeSpan::FromSeconds(openTimeSeconds)));
  if (!isOneOpening) co_return OfferUnlock();
  if (timer.State == GachaTimerState::OPENING) StartTimer(*time.Text);
  OfferOpening();
}

void GachaInfoPopup::OfferUnlock() {
  Button& unlock = AddButton(*panel, "Unlock", Localized("GachaUnlockButton"));
  unlock.Clicked.Listen(*this, [this, &unlock] { UnlockGachaTimer(unlock); });
}

void GachaInfoPopup::OfferOpening() {
  openButton = AddOpenNowButton(*panel);
  openButton->Clicked.Listen(*this, [this] { PayToOpen(); });
  UpdatePrice();
  LogVirtualOffer();
}

void GachaInfoPopup::StartTimer(Label& timeLeft) {
  auto& countdown = GetObject().Add<CountdownLabel>();
  countdown.text = timeLeft;
  countdown.Ticked.Listen(*this, [this](TimeSpan) { UpdatePrice(); });
  // A ready chest is opened in the lobby. While a payment runs, its end decides.
  countdown.Finished.Listen(*this, [this] {
    if (!busy->IsSet()) Close();
  });
  countdown.Start(timer.Expiration);
}

Task<> GachaInfoPopup::UpdatePrice() {
  const int price = co_await GetPrice();
  if (openButton) openButton->SetPrice({PriceKind::Gems, price});
}

Task<> GachaInfoPopup::UnlockGachaTimer(Ref<Button> button) {
  if (busy->IsSet()) co_return;
  KvApp::Audio().PlaySound("sfx_button_select");
  const Subscription unlocking = busy->Hold();
  button->Interactable = false;
  if (co_await Chests().UnlockGachaTimerById(timer.Id)) co_return Close();
  button->Interactable = true;
}

Task<bool> GachaInfoPopup::CanOpenChest() {
  const auto current = co_await Chests().GetGachaTimerById(timer.Id);
  co_return current && !IsReady(*current, System<ServerClock>().UtcNow());
}

Task<> GachaInfoPopup::LogVirtualOffer() {
  const int price = co_await GetPrice();
  if (timer.State == GachaTimerState::LOCKED)
    co_return LogOffer(ScreenAnalyticConstants::GachaInfoScreen, "gacha-direct-open", price);
  const TimeSpan left = timer.Expiration - System<ServerClock>().UtcNow();
  LogOffer(ScreenAnalyticConstants::GachaInfoScreen, "gacha-hurry", price, static_cast<int>(left.TotalSeconds()));
}

}  // namespace

void BuildGachaInfoPopup(Object& root) {
  const auto info = GameServices::GetService<SignalBoard>().Consume<GachaTimerInfoSignal>();
  if (!info) throw std::logic_error("PopupGachaInfo needs a GachaTimerInfoSignal");
  auto& popup = root.Add<GachaInfoPopup>();
  popup.panel = AddChestPanel(popup, info->Config);
  popup.okButton = AddCloseButton(*popup.panel);
  popup.busy->LockChanged.Listen(popup, [&popup](bool isLocked) { popup.okButton->Interactable = !isLocked; });
  if (info->Timer) popup.SetTimerInfo(*info->Timer, info->Config.openTimeSeconds);
}

}  // namespace Gavelon
