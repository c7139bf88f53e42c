#include "game/pawnshop/energy/screens/EnergyPopup.h"

#include "engine/data/Format.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/services/localization/Localize.h"
#include "game/core/constants/AnalyticsConstants.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/currencies/CurrencyAmounts.h"
#include "game/core/currencies/VirtualOffersAndTransactionsAnalytics.h"
#include "game/core/popups/screens/PackPopup.h"
#include "game/pawnshop/energy/EnergyConfig.h"
#include "game/pawnshop/energy/EnergyModel.h"

namespace Gavelon {

static void LogOffer(const EnergyConfig& pack) {
  GameServices::GetService<VirtualOffersAndTransactionsAnalytics>().LogVirtualOffer(
      {.Location = ScreenAnalyticConstants::EnergyPurchase,
       .OfferId = "energy-purchase",
       .OfferType = CurrencyAmounts::HardCurrencyString,
       .CurrencyType = {CurrencyAmounts::EnergyString},
       .CurrencyValue = {pack.amount}});
}

static Pack PackOf(const EnergyConfig& pack, const char* pictureKey) {
  return {.PictureKey = pictureKey,
          .AmountText = Format("x{0}", pack.amount),
          .Price = {PriceKind::Gems, pack.price},
          .Buy = [id = pack.id] { return GameServices::GetService<EnergyModel>().PurchaseEnergy(id); }};
}

static void BuildEnergyPurchasePopup(Object& root) {
  const auto& packs = GameServices::GetService<EnergyRepository>();
  PackPopup& popup = AddPackPopup(root, Localized("EnergyTitle"), Localized("EnergyMessage"));
  popup.boughtSound = "sfx_pawn_buy_energy";
  if (const EnergyConfig* pack = packs.FindConfig("energy01")) popup.AddPack("Pack1", PackOf(*pack, "energy"));
  if (const EnergyConfig* pack = packs.FindConfig("energy02")) popup.AddPack("Pack2", PackOf(*pack, "energy-crate"));
  for (const EnergyConfig& pack : packs.GetAllConfigs()) LogOffer(pack);
  popup.Closed.Listen(popup, [&packs](bool confirmed) {
    const std::string first = packs.IsEmpty() ? "" : packs.GetAllConfigs().front().id;
    GameServices::GetService<SignalDispatcher>().Dispatch(EnergyPurchasePopupCloseSignal{first, confirmed});
  });
}

void RegisterEnergyScenes(Scenes& scenes) {
  scenes.Register(SceneNameConstants::PopupBuyMoreEnergy, BuildEnergyPurchasePopup, Layer::Popup);
}

void AddBuyEnergyButton(HudController& hud) {
  Object& pill = *hud.energyTxt->text->GetObject().Parent();
  Button& button = AddWidget<Button>(pill, "BuyEnergy").Filling();
  AddImage(button, "Plus", "Powers/buy_more").At(Anchor::LowerLeft, {38, -12}).Sized(52, 52);
  button.Clicked.Listen(button, [] {
    KvApp::Audio().PlaySound("sfx_generic_button");
    ShowPopup(SceneNameConstants::PopupBuyMoreEnergy);
  });
}

}  // namespace Gavelon
