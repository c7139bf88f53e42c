#include "game/store/StoreDelivery.h"

#include <algorithm>
#include <optional>

#include "engine/data/Encoding.h"
#include "engine/data/Text.h"
#include "framework/core/logging/BuildConfig.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/signals/GameServices.h"
#include "framework/services/shop/KvShop.h"
#include "framework/services/shop/ShopManager.h"
#include "game/characters/roster/CharacterModel.h"
#include "game/core/api/GameApiClient.h"
#include "game/core/config/GameConfig.h"
#include "game/core/constants/AnalyticsConstants.h"
#include "game/core/constants/ContentConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/progression/gacha/GachaController.h"

namespace Gavelon {

using enum PurchaseCompleteResult;

namespace {

struct StoreItemRewardConfigs {
  std::string rewardId;
  std::string rewardType;
  std::string amount;
};
BOOST_DESCRIBE_STRUCT(StoreItemRewardConfigs, (), (rewardId, rewardType, amount))

struct PurchaseStoreItemResponse {
  std::vector<StoreItemRewardConfigs> rewards;
  std::optional<SerializedCurrencies> currencies;
};
BOOST_DESCRIBE_STRUCT(PurchaseStoreItemResponse, (), (rewards, currencies))

constexpr GameCall<PurchaseStoreItemResponse> PurchaseStoreItem = {
    .Method = "POST", .Path = "/purchases", .Attempts = 3};

std::string Describe(const PurchaseStoreItemResponse& response) {
  std::string text = response.currencies ? ToString(*response.currencies) : "";
  for (const auto& [id, type, amount] : response.rewards)
    text += Format("rewardId={0} rewardType={1} amount={2}", id, type, amount);
  return text;
}

bool ChangesRoster(const StoreItemRewardConfigs& reward) {
  return reward.rewardType == RewardTypes::CHARACTER || reward.rewardType == RewardTypes::CHARACTER_TOKEN;
}

bool IsChest(const StoreItemRewardConfigs& reward) { return reward.rewardType == RewardTypes::GACHA; }

void UpdateCaches(const PurchaseStoreItemResponse& response) {
  if (response.currencies) GameServices::GetService<CurrencyModel>().DispatchBalances();
  if (std::ranges::any_of(response.rewards, ChangesRoster))
    GameServices::GetService<CharacterModel>().InvalidateCachedCharacterList();
  if (std::ranges::any_of(response.rewards, IsChest)) GameServices::GetService<GachaController>().InvalidateCache();
}

// Whether the server has taken the offer's price, as the balances show. It may have done so within a larger change.
CurrencyModel::GoodsCheck TakesPriceOf(const std::string& productId) {
  const StoreItemConfig* offer = GameServices::GetService<StoreRepository>().FindConfig(productId);
  if (!offer) return [](const auto&, const auto&) { return false; };
  return [type = offer->PriceType, price = offer->Price](CurrencyAmounts before, CurrencyAmounts now) {
    const int* had = before.Find(type);
    return price > 0 && had && *now.Find(type) <= *had - price;
  };
}

bool IsPaidWithVideo(const std::string& productId) {
  const StoreItemConfig* offer = GameServices::GetService<StoreRepository>().FindConfig(productId);
  return offer && EqualsIgnoreCase(offer->PriceType, StorePriceTypes::ADS);
}

// What an offer gives, for a purchase that has worked without a response.
PurchaseStoreItemResponse ExpectedResponse(const std::string& productId) {
  PurchaseStoreItemResponse response;
  for (const auto& [id, type, amount] : GameServices::GetService<StoreRepository>().FindConfig(productId)->Rewards)
    response.rewards.push_back({id, type, std::to_string(amount)});
  return response;
}

PurchaseCompleteResult Fail(const std::string& line, PurchaseCompleteResult result = Error) {
  KvDebug::LogError(line);
  return result;
}

// Empty for a purchase that has worked without a response.
using Goods = std::expected<std::optional<PurchaseStoreItemResponse>, RequestFailureException>;

// Each kind of payment is kept from getting lost in its own way. Only an order of real money has a receipt, which
// counts whatever the offer costs by now.
Task<Goods> RequestGoods(Ref<GameApiClient> api, PendingDelivery order) {
  const char* source = ScreenAnalyticConstants::StoreScreen;
  const std::string body = JsonObject("store", StoreType(), "storeItemId", order.ProductId);
  // The request has the same key in another run, too, and the receipt must not appear in a header.
  if (!order.Receipt.empty())
    co_return co_await api->Transact(source, PurchaseStoreItem, {body, GuidOf(order.Receipt + body)});
  if (IsPaidWithVideo(order.ProductId)) co_return co_await api->Claim(source, PurchaseStoreItem, body);
  co_return co_await GameServices::GetService<CurrencyModel>().Buy(source, PurchaseStoreItem, body,
                                                                   TakesPriceOf(order.ProductId));
}

// Empty until the configuration has been read.
const std::string& DirectSaleProductId() {
  return GameServices::GetService<GameConfigRepository>().GetConfig().PawnDirectSaleProductId;
}

}  // namespace

std::string StoreType() {
  const BuildConfig& build = BuildConfig::Get();
  return build.store == StoreName::Google || build.store == StoreName::Apple ? build.StoreString() : "unknown";
}

StoreDelivery::StoreDelivery(GameApiClient& client, PendingDeliveries& pendingDeliveries)
    : api(client), pending(pendingDeliveries) {
  KvShop::Shop().UnexpectedPaymentEvent.Listen(*this, [this] { SendLate(pending.AcceptUnclaimed(), Reports::All); });
  api.OnRepeat.Listen(*this, [this] { SendPending(); });
}

bool StoreDelivery::IsDirectSale(const PendingDelivery& paid) {
  if (paid.Kind == PaymentKind::Unknown) return paid.ProductId == DirectSaleProductId();
  return paid.Kind == PaymentKind::DirectSale;
}

std::optional<PendingDelivery> StoreDelivery::FindUndelivered(const std::string& productId) {
  pending.AcceptUnclaimed();
  for (const PendingDelivery& paid : pending.OfSignedInPlayer())
    if (paid.ProductId == productId && !IsDirectSale(paid) && !IsDelivered(paid.Receipt)) return paid;
  return std::nullopt;
}

Task<> StoreDelivery::SendPending() {
  pending.AcceptUnclaimed();
  return SendLate(pending.OfSignedInPlayer(), Reports::Successes);
}

Task<> StoreDelivery::SendLate(std::vector<PendingDelivery> rows, Reports reports) {
  for (const PendingDelivery& row : rows) {
    if (!MaySend(row)) continue;
    const PurchaseCompleteResult result = co_await Send(row);
    if (awaited.contains(row.Receipt)) continue;
    if (result == Success || reports == Reports::All)
      LateResult({.Product = row.ProductId, .Result = result, .IsLate = true, .IsDirectSale = IsDirectSale(row)});
  }
}

// Without the configuration, any product could be the direct sale's. The loading sequence sends the row after it.
bool StoreDelivery::MaySend(const PendingDelivery& row) const {
  return !DirectSaleProductId().empty() && row.GameUserId == GameApiClient::SignedInUser() &&
         !IsUnderWay(row.Receipt) && !IsDelivered(row.Receipt);
}

bool StoreDelivery::IsUnderWay(const std::string& receipt) const {
  const auto attempt = attempts.find(receipt);
  return attempt != attempts.end() && attempt->second.IsRunning();
}

bool StoreDelivery::IsDelivered(const std::string& receipt) const {
  const auto attempt = attempts.find(receipt);
  return attempt != attempts.end() && attempt->second.HasSucceeded() && attempt->second.Result() == Success;
}

Task<PurchaseCompleteResult> StoreDelivery::Deliver(std::string productId) {
  if (IsPaidWithVideo(productId)) return Request({.ProductId = productId});
  const std::string order = Format("{0} {1}", GameApiClient::SignedInUser(), productId);
  if (!IsUnderWay(order)) attempts[order] = Request({.ProductId = productId});
  return attempts[order];
}

Task<PurchaseCompleteResult> StoreDelivery::Deliver(PendingDelivery paid) {
  const auto mark = awaited.insert(paid.Receipt);
  const Subscription waiting([this, mark] { awaited.erase(mark); });
  co_return co_await Send(paid);
}

Task<PurchaseCompleteResult> StoreDelivery::Send(const PendingDelivery& paid) {
  if (!IsUnderWay(paid.Receipt) && !IsDelivered(paid.Receipt))
    attempts[paid.Receipt] = IsDirectSale(paid) ? SellDirectly(paid) : Request(paid);
  return attempts[paid.Receipt];
}

PurchaseCompleteResult StoreDelivery::OnFailure(const std::string& productId, const RequestFailureException& failure) {
  if (failure.StatusCode == 403 && failure.IsRefusal()) Refused(productId);
  return Fail(failure.Describe("StoreModel"),
              failure.HasErrorCode(ServerError::NotEnoughCurrency) ? NotEnoughCurrency : Error);
}

Task<PurchaseCompleteResult> StoreDelivery::Request(PendingDelivery order) try {
  GameApiClient::RequireSameUser(order.GameUserId);
  const bool isForVideo = order.Receipt.empty() && IsPaidWithVideo(order.ProductId);
  if (isForVideo) Bought(order.ProductId);  // its claim is kept until it is answered
  const Goods goods = co_await RequestGoods(api, order);
  if (!goods) co_return OnFailure(order.ProductId, goods.error());
  const PurchaseStoreItemResponse response = *goods ? **goods : ExpectedResponse(order.ProductId);
  if (response.rewards.empty()) co_return Fail("[StoreModel] PurchaseStoreItemResult is null.");
  if (!order.Receipt.empty()) pending.Remove(order.Receipt);
  if (!isForVideo) Bought(order.ProductId);
  KvDebug::Log("[StoreModel] Delivered purchased items. " + Describe(response));
  UpdateCaches(response);
  if (!*goods) GameServices::GetService<CurrencyModel>().DispatchBalances();
  co_return Success;
} catch (const ServerStateException& state) {  // the router shows it
  KvDebug::LogWarning(Format("[StoreModel] Could not deliver productId={0}. {1}", order.ProductId, state.what()));
  co_return Error;
} catch (const std::exception& failure) {
  co_return Fail(Format("[StoreModel] Could not deliver productId={0}. {1}", order.ProductId, failure.what()));
}

}  // namespace Gavelon
