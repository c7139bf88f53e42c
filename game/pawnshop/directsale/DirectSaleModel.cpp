#include "game/pawnshop/directsale/DirectSaleModel.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/data/Encoding.h"
#include "engine/data/Enum.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/core/persistence/SQLDatabase.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/core/api/GameApiClient.h"
#include "game/core/config/GameConfig.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/pawnshop/directsale/DirectSaleBatch.h"
#include "game/pawnshop/shop/RankProgression.h"
#include "game/store/StoreController.h"

namespace Gavelon {

using enum PurchaseCompleteResult;

namespace {

struct PawnDirectSaleResponse {
  std::optional<SerializedCurrencies> currencies;
  RankProgression rankProgression;
};
BOOST_DESCRIBE_STRUCT(PawnDirectSaleResponse, (), (currencies, rankProgression))

// The server sells once for each receipt, so a repetition is harmless.
constexpr GameCall<PawnDirectSaleResponse> SellItems = {
    .Method = "POST", .Path = "/pawn/actions/direct-sale", .Attempts = 3};

constexpr std::string_view ReceiptRefusals[] = {"errors/42257", "errors/42260"};

std::string BodyOf(const PendingDelivery& paid, const std::string& items) {
  const std::string purchase = JsonObject("store", StoreType(), "storeItemId", paid.ProductId, "receipt", paid.Receipt);
  return R"({"purchase": )" + purchase + R"(,"items": )" + items + " }";
}

std::vector<ItemData> ReadBatch(const std::string& items) {
  std::vector<ItemData> batch;
  for (const auto& [id, amount, state] : FromJson<std::vector<ItemMove>>(items))
    batch.push_back(
        {.Id = id, .Amount = amount, .State = EnumValue<ItemQualityState>(state).value_or(ItemQualityState::WORN)});
  return batch;
}

// The sum that the popup has promised for the batch.
int ProfitOf(const std::string& items) {
  const GameConfig& config = GameServices::GetService<GameConfigRepository>().GetConfig();
  return ChooseDirectSaleBatch(ReadBatch(items), GameServices::GetService<ItemRepository>(), config).Profit;
}

PurchaseCompleteResult Fail(const std::string& line) {
  KvDebug::LogError("[PawnShopModel] DirectSale " + line);
  return Error;
}

}  // namespace

DirectSaleModel::DirectSaleModel(GameApiClient& client, CurrencyModel& balances, StoreController& storeController,
                                 SQLDatabase& clientDatabase, SignalDispatcher& signals)
    : api(client), currencyModel(balances), store(storeController), database(clientDatabase), dispatcher(signals) {
  store.Delivery().SellDirectly = [this](const PendingDelivery& paid) { return Sell(paid); };
}

std::optional<PendingDelivery> DirectSaleModel::FindPayment() const {
  for (const PendingDelivery& row : store.Pending().OfSignedInPlayer())
    if (StoreDelivery::IsDirectSale(row)) return row;
  return std::nullopt;
}

std::vector<ItemData> DirectSaleModel::FindPaidBatch() const {
  const auto paid = FindPayment();
  const auto agreed = paid ? FindAgreed(paid->GameUserId) : std::nullopt;
  return agreed ? ReadBatch(agreed->Items) : std::vector<ItemData>();
}

std::optional<AgreedDirectSale> DirectSaleModel::FindAgreed(const std::string& user) const {
  return database.GetObjectOrDefault<AgreedDirectSale>(AgreedDirectSale::PrimaryKey, user);
}

Task<PurchaseCompleteResult> DirectSaleModel::Buy(std::vector<ItemMove> batch, Ref<Owner> screen) {
  const std::string user = GameApiClient::SignedInUser();
  if (batch.empty() || !database.InsertData(AgreedDirectSale{user, ToJson(batch)})) co_return Error;
  store.Pending().AcceptUnclaimed();
  if (!HasPaid()) {
    const GameConfig& config = GameServices::GetService<GameConfigRepository>().GetConfig();
    const RawPurchase payment = co_await store.BuyRawIpa(config.PawnDirectSaleProductId);
    if (payment.Result != Success) co_return payment.Result;
  }
  const auto paid = FindPayment();
  if (!paid) co_return Error;  // the payer has logged out meanwhile
  const PurchaseCompleteResult result = co_await store.Delivery().Deliver(*paid);
  if (result == Success && screen.HasExpired())
    store.Delivery().LateResult({.Product = paid->ProductId, .Result = result, .IsLate = true, .IsDirectSale = true});
  co_return result;
}

// Only StoreDelivery calls this, which never sends a receipt twice at a time.
Task<PurchaseCompleteResult> DirectSaleModel::Sell(PendingDelivery paid) try {
  if (const auto agreed = FindAgreed(paid.GameUserId)) co_return co_await Request(std::move(paid), agreed->Items);
  KvDebug::LogWarning("[PawnShopModel] DirectSale is paid for, and waits until the player has chosen a batch.");
  co_return Error;
} catch (const ServerStateException&) {  // the router shows it
  co_return Error;
} catch (const std::exception& failure) {
  co_return Fail(failure.what());
}

Task<PurchaseCompleteResult> DirectSaleModel::Request(PendingDelivery paid, std::string items) {
  GameApiClient::RequireSameUser(paid.GameUserId);
  const std::string body = BodyOf(paid, items);
  const auto response = co_await api.Transact("PawnShopSellItemsIAPOffer", SellItems, {body, GuidOf(body)});
  if (!response) {
    const RequestFailureException& failure = response.error();
    Fail(Format("StatusCode={0} {1}", failure.StatusCode, failure.RequestMessage));
    co_return failure.IsRefusal() ? OnRefusal(paid, failure) : Error;
  }
  if (!response->currencies) co_return Fail("response is null.");

  // The server may have sent its first response again, whose balances and rank are days old.
  const auto balances = co_await currencyModel.Get();
  if (paid.GameUserId != GameApiClient::SignedInUser()) co_return Error;  // they learn of the sale when they come back

  // These changes belong together. After a kill before them, the repeated request brings the same response.
  store.Pending().Remove(paid.Receipt);
  database.DeleteData(AgreedDirectSale{.GameUserId = paid.GameUserId});
  KvPlayerPrefs::Set(PlayerPrefsConstants::LAST_PAWN_DIRECT_SALE_DATETIME, System<Clock>().UtcNow());
  KvDebug::LogInfo(Format("[SellItemsIapUI] Done. Result={0}", EnumName(Success)));
  ProcessRankProgression(response->rankProgression, balances ? balances->Rank : response->currencies->rank);
  dispatcher.Dispatch(
      SellItemsIapFinishedSignal{.rankProgression = response->rankProgression, .softCurrency = ProfitOf(items)});
  currencyModel.DispatchBalances();
  co_return Success;
}

PurchaseCompleteResult DirectSaleModel::OnRefusal(const PendingDelivery& paid, const RequestFailureException& refusal) {
  database.DeleteData(AgreedDirectSale{.GameUserId = paid.GameUserId});
  dispatcher.Dispatch<InvalidateInventoryItems>();  // the batch may have been chosen from an outdated stock
  const auto isNamed = [&](std::string_view code) { return refusal.HasErrorCode(code); };
  if (std::ranges::none_of(ReceiptRefusals, isNamed)) return Error;  // the payment waits for another batch
  store.Pending().Remove(paid.Receipt);
  return InvalidReceipt;
}

}  // namespace Gavelon
