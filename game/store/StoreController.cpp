#include "game/store/StoreController.h"

#include "engine/data/Enum.h"
#include "engine/data/Text.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalBoard.h"
#include "framework/services/shop/KvShop.h"
#include "framework/services/shop/ShopManager.h"
#include "game/ads/IAdsService.h"
#include "game/core/api/GameApiClient.h"
#include "game/core/api/RequestSignals.h"
#include "game/core/api/ServerClock.h"
#include "game/core/constants/AdLocationConstants.h"
#include "game/core/constants/ContentConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/popups/PopupWaitSignal.h"
#include "game/store/StoreRules.h"

namespace Gavelon {

using enum PurchaseCompleteResult;

static DateTime UtcNow() { return System<ServerClock>().UtcNow(); }

static bool IsPaidWith(const StoreItemConfig& offer, std::string_view priceType) {
  return EqualsIgnoreCase(offer.PriceType, priceType);
}

static void FillInPrice(StoreItemConfig& offer) {
  const KvProduct* product = KvShop::Shop().GetProduct(offer.Id);
  if (product && offer.PriceType == StorePriceTypes::IAP) offer.IapPrice = product->IAPPrice();
}

StoreController::StoreController(GameApiClient& client, CurrencyModel& balances, const StoreRepository& records,
                                 SQLDatabase& database, SignalDispatcher& dispatcher)
    : currencyModel(balances),
      storeRepository(records),
      signalDispatcher(dispatcher),
      storeDao(database),
      pending(database),
      delivery(client, pending) {
  dispatcher.AddListener<OnAdBecomeAvailableSignal>(*this, [this] { adAvailable = true; });
  dispatcher.AddListener<GameUserChangedSignal>(*this, [this](const GameUserChangedSignal& change) {
    lateResults.clear();
    storeDao.ForgetDailyCounts();
    if (change.hasPreviousEnded) pending.PassOn(change.previousUser, GameApiClient::SignedInUser());
  });
  delivery.LateResult.Listen(*this, [this](const StorePurchaseResultSignal& result) { Report(result); });
  delivery.Bought.Listen(*this, [this](const std::string& productId) {
    if (const StoreItemConfig* offer = storeRepository.FindConfig(productId)) CountPurchase(*offer, UtcNow(), storeDao);
  });
  delivery.Refused.Listen(*this, [this](const std::string& productId) {
    if (const StoreItemConfig* offer = storeRepository.FindConfig(productId)) ReachLimit(*offer, UtcNow(), storeDao);
  });
}

Task<std::vector<StoreItemConfig>> StoreController::GetStoreItemConfigs() {
  const auto balances = co_await currencyModel.Get();
  const std::optional<int> rank = balances ? std::optional(balances->Rank) : std::nullopt;
  const auto roster = co_await GameServices::GetService<CharacterModel>().GetCharacters();
  const auto& characters = GameServices::GetService<CharacterRepository>();
  std::vector<StoreItemConfig> offers = ListOffers(storeRepository, rank, UtcNow(), storeDao);
  std::erase_if(offers, [&](const auto& offer) { return !IsUseful(offer, roster.get(), characters); });
  for (StoreItemConfig& offer : offers) FillInPrice(offer);
  co_return offers;
}

std::optional<StoreItemConfig> StoreController::GetBestStoreItemPack(const RewardConfig& targetReward,
                                                                     std::string_view targetStoreType) const {
  const StoreItemConfig* best = FindBestPack(storeRepository, targetReward, targetStoreType);
  if (!best) return std::nullopt;
  StoreItemConfig pack = *best;
  FillInPrice(pack);
  return pack;
}

void StoreController::RegisterProductOfferView(const std::string& productId, DateTime endDate) {
  storeDao.SetProductView(productId, endDate);
  signalDispatcher.Dispatch<OnProductOfferViewSignal>();
}

bool StoreController::CanBuy(const std::string& productId) const {
  const StoreItemConfig* offer = storeRepository.FindOffer(productId);
  return offer && IsAvailableToPurchase(*offer, UtcNow(), storeDao);
}

Task<PurchaseCompleteResult> StoreController::Buy(std::string productId, Ref<Owner> screen) {
  Subscription pleaseWait = ShowPleaseWait(productId);
  const PurchaseCompleteResult result = co_await PurchaseItem(productId);
  pleaseWait.Cancel();
  // The screen of a second tap, which shares the purchase, shows its result.
  const bool isShown = !screen.HasExpired() || runningPurchases.contains(productId);
  Report({.Product = productId, .Result = result, .IsLate = result == Success && !isShown});
  co_return result;
}

std::optional<StorePurchaseResultSignal> StoreController::TakeLateResult() {
  if (lateResults.empty()) return std::nullopt;
  const StorePurchaseResultSignal oldest = lateResults.front();
  lateResults.pop_front();
  return oldest;
}

// The popup stays until the last of several purchases has ended.
Subscription StoreController::ShowPleaseWait(const std::string& productId) {
  auto& board = GameServices::GetService<SignalBoard>();
  const auto purchase = runningPurchases.insert(productId);
  board.Publish(PopupWaitSignal{"StoreWaitDescription"});
  return Subscription([this, &board, purchase] {
    runningPurchases.erase(purchase);
    if (runningPurchases.empty()) board.Unpublish<PopupWaitSignal>();
  });
}

void StoreController::Report(const StorePurchaseResultSignal& signal) {
  if (signal.IsLate) lateResults.push_back(signal);
  KvDebug::Log(Format("[StoreController] OnPurchaseComplete ProductId={0} PurchaseCompleteResult={1}", signal.Product,
                      EnumName(signal.Result)));
  signalDispatcher.Dispatch(signal);
}

const StoreItemConfig* StoreController::FindOffer(const std::string& productId) const {
  const StoreItemConfig* offer = storeRepository.FindOffer(productId);
  if (!offer) KvDebug::LogError(Format("[StoreModel] Could not purchase productId={0}. Config not found.", productId));
  return offer;
}

Task<PurchaseCompleteResult> StoreController::PurchaseItem(std::string productId) try {
  if (isBuyingWithMoney) co_return PurchaseInProgress;
  const StoreItemConfig* offer = FindOffer(productId);
  if (!offer) co_return Error;
  if (IsPaidWith(*offer, StorePriceTypes::IAP)) co_return co_await PurchaseWithMoney(productId);
  if (IsPaidWith(*offer, StorePriceTypes::ADS)) co_return co_await PurchaseWithVideo(productId);
  co_return co_await PurchaseWithBalance(*offer);
} catch (const ServerStateException&) {  // the router shows it
  co_return Error;
} catch (const std::exception& failure) {
  KvDebug::LogError(Format("[StoreModel] Could not purchase productId={0}. {1}", productId, failure.what()));
  co_return Error;
}

Task<PurchaseCompleteResult> StoreController::PurchaseWithMoney(std::string productId) {
  if (StoreDelivery::IsDirectSale({.ProductId = productId}))
    throw std::logic_error("The direct sale pays through BuyRawIpa.");
  isBuyingWithMoney = true;
  const Subscription mark([this] { isBuyingWithMoney = false; });
  if (const auto undelivered = delivery.FindUndelivered(productId)) co_return co_await delivery.Deliver(*undelivered);
  const auto paid = co_await TakeMoney(productId, PaymentKind::Offer, IapError);
  if (!paid) co_return paid.error();
  co_return co_await delivery.Deliver(*paid);
}

Task<PurchaseCompleteResult> StoreController::PurchaseWithVideo(std::string productId) {
  auto* ads = GameServices::FindService<IAdsService>();
  if (!ads) co_return AdNotAvailable;
  if (!ads->CanShowVideoAd() || !adAvailable) {
    KvDebug::LogInfo("[StoreModel] Can not show video ad.");
    AdLoader::RequestRewardedAd();  // the last load may have failed
    co_return AdNotAvailable;
  }
  const bool isRewarded = co_await ads->ShowRewardedVideo(AdLocationConstants::StoreSCAdLocation);
  AdLoader::RequestRewardedAd();
  if (isRewarded) co_return co_await delivery.Deliver(productId);
  KvDebug::LogInfo("[StoreModel] Daily video ad canceled by user.");
  co_return AdIncompleteView;
}

// The server takes the price. An unknown price type is left to it too.
Task<PurchaseCompleteResult> StoreController::PurchaseWithBalance(StoreItemConfig offer) {
  const bool costsGems = IsPaidWith(offer, StorePriceTypes::HARD_CURRENCY);
  if (costsGems || IsPaidWith(offer, StorePriceTypes::SOFT_CURRENCY)) {
    const auto balances = co_await currencyModel.Require();
    if ((costsGems ? balances->HardCurrency : balances->SoftCurrency) < offer.Price) co_return NotEnoughCurrency;
  }
  co_return co_await delivery.Deliver(offer.Id);
}

Task<RawPurchase> StoreController::BuyRawIpa(std::string productId) {
  const StoreItemConfig* offer = FindOffer(productId);
  if (!offer) co_return {.Result = Error};
  if (!IsPaidWith(*offer, StorePriceTypes::IAP)) {
    KvDebug::LogError(Format("[StoreModel] Trying to purchase productId={0} with IAP but is priceType={1}.", productId,
                             offer->PriceType));
    co_return {.Result = Error};
  }
  const auto paid = co_await TakeMoney(productId, PaymentKind::DirectSale, PurchaseInProgress);
  co_return paid ? RawPurchase{Success, paid->Receipt} : RawPurchase{.Result = paid.error()};
}

// After any other failure, such as a time-out, the payment may still come.
static bool HasTakenNoMoney(const IAPPurchaseCompleted& payment) {
  using enum PurchaseFailureReason;
  return !payment.Succeeded && payment.FailureReason != PurchasingUnavailable && payment.FailureReason != Unknown;
}

Task<std::expected<PendingDelivery, PurchaseCompleteResult>> StoreController::TakeMoney(
    std::string productId, PaymentKind kind, PurchaseCompleteResult ifAppStoreIsBusy) {
  if (KvShop::Shop().IsBuying()) co_return std::unexpected(PurchaseInProgress);
  const KvProduct* product = KvShop::Shop().GetProduct(productId);
  if (!product) {
    KvDebug::LogError(
        Format("[StoreModel] Could not purchase productId={0}. The shop has no such product.", productId));
    co_return std::unexpected(IapError);
  }
  const ExpectedPayment expected{GameApiClient::SignedInUser(), productId, kind};
  const bool mayComeAnyway = pending.IsExpected(expected);  // the payment of an earlier tap
  if (!pending.Expect(expected)) co_return std::unexpected(Error);
  const IAPPurchaseCompleted payment = co_await KvShop::Shop().BuyWithIAP(*product);
  if (HasTakenNoMoney(payment) && !mayComeAnyway) pending.StopExpecting(expected);
  if (payment.FailureReason == PurchaseFailureReason::ExistingPurchasePending)
    co_return std::unexpected(ifAppStoreIsBusy);
  if (!payment.Succeeded) co_return std::unexpected(IapError);
  if (const auto row = pending.Accept(payment.Receipt)) co_return *row;
  co_return std::unexpected(Error);  // the payment stays unfinished, and the next loading sequence tries again
}

}  // namespace Gavelon
