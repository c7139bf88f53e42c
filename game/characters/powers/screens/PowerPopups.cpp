#include "game/characters/powers/screens/PowerPopups.h"

#include "framework/services/localization/Localize.h"
#include "game/characters/powers/PowerPurchaseController.h"
#include "game/characters/powers/PowerSignals.h"
#include "game/characters/powers/screens/PowerImage.h"
#include "game/core/currencies/CurrencyAmounts.h"
#include "game/core/currencies/VirtualOffersAndTransactionsAnalytics.h"
#include "game/core/popups/screens/PackPopup.h"
#include "game/core/popups/screens/PagedPopup.h"

namespace Gavelon {

namespace {

// The start of the keys of a power's texts.
std::string TextPrefix(std::string_view powerId) { return powerId == StopPowerId ? "PowerBidBoom" : "PowerCalculator"; }

void LogOffer(int price) {
  GameServices::GetService<VirtualOffersAndTransactionsAnalytics>().LogVirtualOffer(
      {.Location = "PowerPurchase",
       .OfferId = "power-purchase",
       .OfferType = CurrencyAmounts::HardCurrencyString,
       .CurrencyType = {CurrencyAmounts::HardCurrencyString},
       .CurrencyValue = {price},
       .ProductId = "",
       .OfferPrice = ""});
}

Pack PackOf(const std::string& powerId) {
  const auto& powers = GameServices::GetService<PowerModel>();
  return {.PictureKey = PowerIconKey(powerId),
          .AmountText = std::to_string(powers.GetPowerPurchaseAmount(powerId)),
          .Price = {PriceKind::Gems, powers.GetPowerPrice(powerId)},
          .Buy = [powerId] { return GameServices::GetService<PowerPurchaseController>().PurchasePower(powerId); }};
}

// The last record whose id contains the text; all zeros if there is none.
PowerConfig LastPowerLike(std::string_view id) {
  PowerConfig found;
  for (const PowerConfig& power : GameServices::GetService<PowerRepository>().GetAllConfigs())
    if (power.id.contains(id)) found = power;
  return found;
}

void AddPowerPage(PagedPopup& popup, const std::string& powerId) {
  const PowerConfig power = LastPowerLike(powerId);
  const std::string prefix = TextPrefix(powerId);
  Stack& page = popup.AddPage(powerId);
  page.Spacing = Theme::Tight;
  Image& glow = AddImage(page, "Glow", "Popups/glow").Sized(340, 340);
  AddPowerImage(glow, "Icon").Filling(Theme::Gap).LoadPowerAsset(powerId);
  AddTitle(page, "Name", Localized(prefix + "Name"));
  AddText(page, "Description", Localized(prefix + "Description")).Size.y = 120;
  Stack& times = AddCard(page, "Times").Across(Anchor::Top, 190);
  AddIconLabel(times, "Duration", "clock", Localized(prefix + "Duration", power.durationMs / 1000));
  AddIconLabel(times, "Cooldown", "refresh", Localized(prefix + "Cooldown", power.cooldownMs / 1000));
  AddText(page, "Hint", Localized("PowersInfoHint"), Theme::Small, Theme::Faded).Size.y = 96;
}

}  // namespace

void BuildPowerPurchasePopup(Object& root) {
  const auto request = GameServices::GetService<SignalBoard>().Consume<PowerPurchasePopupOpenSignal>();
  const std::string powerId = request ? request->powerId : CalculatorPowerId;
  PackPopup& popup = AddPackPopup(root, Localized("PowerEmptyTitle"), Localized(TextPrefix(powerId) + "Description"));
  const Pack pack = PackOf(powerId);
  popup.AddPack("Pack", pack);
  popup.Closed.Listen(popup, [powerId](bool confirmed) {
    GameServices::GetService<SignalDispatcher>().Dispatch(PowerPurchasePopupCloseSignal{confirmed, powerId});
  });
  LogOffer(pack.Price.Amount);
}

void BuildPowersDetailsPopup(Object& root) {
  PagedPopup& popup = AddPagedPopup(root, Localized("PowersInfoTitle"), 900);
  AddPowerPage(popup, CalculatorPowerId);
  AddPowerPage(popup, StopPowerId);
  popup.Closed.Listen(popup, [] { GameServices::GetService<SignalBoard>().Publish(PowerDetailsPopupCloseSignal{}); });
}

}  // namespace Gavelon
