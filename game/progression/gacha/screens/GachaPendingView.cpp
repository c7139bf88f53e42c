#include "game/progression/gacha/screens/GachaPendingView.h"

#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/services/localization/Localize.h"
#include "game/core/config/GameConfig.h"
#include "game/core/constants/AnalyticsConstants.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/progression/gacha/GachaController.h"
#include "game/progression/gacha/GachaRules.h"
#include "game/progression/gacha/screens/ChestPopup.h"
#include "game/progression/gacha/screens/GachaReveal.h"

namespace Gavelon {
namespace {

// The record of the popup.
struct GachaPendingSignal {
  GachaChestConfig config;
};

GachaController& Chests() { return GameServices::GetService<GachaController>(); }

class GachaPendingView final : public ChestPopup {
 public:
  Ref<Button> discardButton;

  void Started() override;
  void SetPrice(int price);

 protected:
  Task<int> GetPrice() override { co_return cachedPriceToOpen; }
  Task<std::optional<GachaOpenResponse>> OpenChest() override { return Chests().OpenPendingGachaChest(); }
  Task<bool> CanOpenChest() override { co_return (co_await Chests().GetPendingChest()).has_value(); }

 private:
  Task<> DiscardPendingGacha();

  int cachedPriceToOpen = 0;
};

void GachaPendingView::Started() {
  ChestPopup::Started();
  openButton->Clicked.Listen(*this, [this] { PayToOpen(); });
  discardButton->Clicked.Listen(*this, [this] { DiscardPendingGacha(); });
  busy->Changed.Listen(*this, [this](bool isBusy) { discardButton->Interactable = !isBusy; });
  busy->LockChanged.Listen(*this, [this](bool isLocked) { okButton->Interactable = !isLocked; });
}

void GachaPendingView::SetPrice(int price) {
  cachedPriceToOpen = price;
  openButton->SetPrice({PriceKind::Gems, price});
  LogOffer(ScreenAnalyticConstants::GachaPendingScreen, "gacha-pending-open", price);
}

Task<> GachaPendingView::DiscardPendingGacha() {
  if (busy->IsSet()) co_return;
  KvApp::Audio().PlaySound("sfx_button_select");
  const Subscription discarding = busy->Hold();
  if (co_await Chests().DiscardPendingGachaChest() || !co_await CanOpenChest()) Close();
}

}  // namespace

Task<> OfferPendingChest() {
  const auto chest = co_await Chests().GetPendingChest();
  if (!chest) co_return;
  const auto opened =
      co_await ShowPopup<GachaOpenResponse>(SceneNameConstants::PopupGachaPending, GachaPendingSignal{*chest});
  if (opened) co_await RevealChest(*opened);
}

void BuildGachaPendingPopup(Object& root) {
  const auto pending = GameServices::GetService<SignalBoard>().Consume<GachaPendingSignal>();
  if (!pending) throw std::logic_error("PopupGachaFullSlots needs a GachaPendingSignal");
  auto& popup = root.Add<GachaPendingView>();
  Stack& panel = AddChestPanel(popup, pending->config);
  AddParagraph(panel, "Message", Localized("GachaPendingDescription"));
  popup.openButton = AddOpenNowButton(panel);
  popup.discardButton = AddButton(panel, "Discard", Localized("GachaDiscardButton"), ButtonKind::Secondary);
  popup.discardButton->IsCostly = true;
  popup.okButton = AddCloseButton(panel);

  const double gemsPerMinute = GameServices::GetService<GameConfigRepository>().GetConfig().GachaHcPerMinute;
  popup.SetPrice(GetOpenPriceLocked(pending->config, gemsPerMinute));
}

}  // namespace Gavelon
