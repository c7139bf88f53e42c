#include "game/pawnshop/directsale/screens/SellItemsIAPUI.h"

#include <algorithm>
#include <utility>

#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "framework/services/localization/Localize.h"
#include "game/core/constants/AnalyticsConstants.h"
#include "game/core/currencies/VirtualOffersAndTransactionsAnalytics.h"
#include "game/core/screens/RarityBadge.h"
#include "game/pawnshop/directsale/DirectSaleModel.h"
#include "game/pawnshop/shop/IPawnShopController.h"
#include "game/pawnshop/shop/SellableItems.h"
#include "game/store/StoreController.h"
#include "game/store/screens/StoreBasicPopupUI.h"

namespace Gavelon {

namespace {

using namespace Theme;

IPawnShopController& Controller() { return GameServices::GetService<IPawnShopController>(); }
DirectSaleModel& Model() { return GameServices::GetService<DirectSaleModel>(); }
const GameConfig& Config() { return GameServices::GetService<GameConfigRepository>().GetConfig(); }

void AddItem(Stack& grid, const ItemMove& stack) {
  const ItemConfig& item = *GameServices::GetService<ItemRepository>().GetConfig(stack.itemId);
  Box& card = AddWidget<Box>(grid, stack.itemId).Filling();
  card.Style = Surface(RarityStyleOf(item.Rarity).Shade, CardRadius, 4);
  AddImage(card, "Picture").Filling(Tight).Load(item.Thumbnail);
  AddRarityEmblem(card, item.Rarity).At(Anchor::UpperLeft, {-10, 10}).Sized(52, 52);
  AddOutlinedText(card, "Amount", Format("x{0}", stack.quantity), Small).At(Anchor::LowerRight, {-8, 0}).Sized(90, 48);
}

AnimatedUICounter& AddSum(Stack& row, std::string name, float size, Color color) {
  IconLabel& sum = AddIconLabel(row, std::move(name), "coin", "0", size, color);
  auto& counter = sum.GetObject().Add<AnimatedUICounter>();
  counter.text = sum.Text;
  return counter;
}

}  // namespace

void SellItemsIAPUI::Started() {
  BasicPopup::Started();
  purchaseButton->Clicked.Listen(*this, [this] { Buy(); });
  // A late payment closes the popup too: nobody should pay for a batch that has been sold.
  GameServices::GetService<SignalDispatcher>().AddListener<SellItemsIapFinishedSignal>(*this, [this] { Close(); });
  Init();
}

Task<> SellItemsIAPUI::Init() {
  purchaseButton->Interactable = false;
  const std::vector<StoreItemConfig> offers =
      co_await GameServices::GetService<StoreController>().GetStoreItemConfigs();
  std::vector<ItemData> stock = Model().FindPaidBatch();
  if (stock.empty()) stock = co_await GetSellableItems();
  batch = ChooseDirectSaleBatch(stock, GameServices::GetService<ItemRepository>(), Config());
  ShowBatch();
  const auto offer = std::ranges::find(offers, Config().PawnDirectSaleProductId, &StoreItemConfig::Id);
  SetPrice(offer == offers.end() || offer->IapPrice.empty() ? nullptr : &*offer);
}

void SellItemsIAPUI::ShowBatch() {
  items->GetObject().DestroyChildren();
  for (const ItemMove& stack : batch.Items) AddItem(*items, stack);
  totalValueTxt->UpdateValue(batch.Value);
  totalProfitTxt->UpdateValue(batch.Profit);
}

void SellItemsIAPUI::SetPrice(const StoreItemConfig* offer) {
  const bool hasPaid = Model().HasPaid();
  if (hasPaid) {
    Localize(*descriptionTxt, "PawnShopDirectSalePaid");
    purchaseButton->SetPrice({PriceKind::Free});
  } else if (offer) {
    Localize(*descriptionTxt, "PawnShopDirectSaleDescription", Config().PawnDirectSaleMaxAmount,
             DirectSaleBonus(Config()));
    purchaseButton->SetPrice(Price::FromConfig(offer->PriceType, offer->Price, offer->IapPrice));
    if (!std::exchange(hasLoggedOffer, true)) LogOffer(*offer);
  } else {
    Localize(*descriptionTxt, "PawnShopDirectSaleNoOffer");
    purchaseButton->SetPrice({});
  }
  purchaseButton->Interactable = (hasPaid || offer) && !batch.Items.empty() && !Controller().IsOnboarding();
}

void SellItemsIAPUI::LogOffer(const StoreItemConfig& offer) const {
  GameServices::GetService<VirtualOffersAndTransactionsAnalytics>().LogVirtualOffer(
      {.Location = ScreenAnalyticConstants::PawnShopScreen,
       .OfferId = "pawnshop-sell-items-iap",
       .OfferType = offer.PriceType,
       .CurrencyType = {"ItemsToSell"},
       .CurrencyValue = {batch.Profit},
       .ProductId = offer.Id,
       .OfferPrice = offer.IapPrice});
}

Task<> SellItemsIAPUI::Buy() {
  KvApp::Audio().PlaySound("sfx_generic_button");
  const Subscription waiting = purchaseButton->ShowWaiting();
  const PurchaseCompleteResult result = co_await Model().Buy(batch.Items, *this);
  if (result == PurchaseCompleteResult::Success) co_return Close();
  const std::string product = Config().PawnDirectSaleProductId;
  KvDebug::LogError(
      Format("[SellItemsIapUI] Could not purchase IAP product ${0}. result={1}", product, EnumName(result)));
  co_await ShowPurchaseResult({.Product = product, .Result = result});
  co_await Init();  // the stock may have changed, and the payment may be waiting
}

void BuildSellItemsPopup(Object& root) {
  auto& popup = root.Add<SellItemsIAPUI>();
  Stack& panel = AddPopup(root, Localized("PawnShopDirectSaleTitle"));
  popup.okButton = AddCloseButton(panel);
  popup.items = AddGrid(panel, "Items", {150, 150}, Tight);
  Stack& sums = AddRow(panel, "Sums", 130);
  popup.totalValueTxt = AddSum(sums, "Value", Heading, Faded);
  AddImage(sums, "Arrow", "DirectSale/arrow").Sized(110, 110);
  popup.totalProfitTxt = AddSum(sums, "Profit", Title, Gold);
  popup.totalProfitTxt->text->Style.outline = TextOutline;
  popup.totalProfitTxt->text->Style.outlineColor = Amber.Edge;
  popup.descriptionTxt = AddParagraph(panel, "Description", "");
  popup.purchaseButton = AddPriceButton(panel, "Buy");
}

}  // namespace Gavelon
