#include "game/pawnshop/haul/HaulController.h"

#include <set>
#include <span>

#include "engine/data/Rounding.h"
#include "framework/core/analytics/KvAnalytics.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/core/signals/GameServices.h"
#include "game/ads/IAdsService.h"
#include "game/core/api/GameApiClient.h"
#include "game/core/constants/AdLocationConstants.h"
#include "game/core/constants/AnalyticsConstants.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/items/ItemConfig.h"
#include "game/core/items/RarityCounts.h"
#include "game/pawnshop/haul/HaulRules.h"
#include "game/pawnshop/stock/Stacks.h"

namespace Gavelon {
namespace {

constexpr GameCall<> Move = {.Method = "POST", .Path = "/haul/move-and-sell-excess-v2", .Attempts = 3};
constexpr GameCall<> UpgradeSlots = {.Method = "POST", .Path = "/haul/upgrade-slots", .Attempts = 3};

std::vector<ItemMove> MovesOf(std::span<const ItemData> stacks) {
  std::vector<ItemMove> moves;
  for (const ItemData& stack : stacks) moves.push_back(MoveOf(stack));
  return moves;
}

std::set<std::string> IdsOf(std::span<const ItemData> stacks) {
  std::set<std::string> ids;
  for (const ItemData& stack : stacks) ids.insert(stack.Id);
  return ids;
}

std::string RaritiesOf(const std::set<std::string>& ids) {
  RarityCounts counts;
  for (const std::string& id : ids)
    if (const ItemConfig* item = GameServices::GetService<ItemRepository>().GetConfig(id)) counts.Add(item->Rarity);
  return Format("({0})", counts.Text());
}

// The truck had this many slots, and `bonus` is the part of the coins that the player owes to an ad.
void LogMove(std::span<const ItemData> kept, std::span<const ItemData> sold, const HaulSale& sale, int bonus, int slots,
             int slotsBought) {
  const std::set<std::string> keptIds = IdsOf(kept);
  std::set<std::string> allIds = IdsOf(sold);
  allIds.insert(keptIds.begin(), keptIds.end());
  KvAnalytics::Instance().SendEvent(
      "haul_item_collected",
      {{"room_id", KvPlayerPrefs::GetOrDefault<std::string>(PlayerPrefsConstants::LAST_ROOM_ID, "undefined")},
       {"slots_available", slots},
       {"slots_used", keptIds.size()},
       {"items_rarity_available", RaritiesOf(allIds)},
       {"items_rarity_got", RaritiesOf(keptIds)},
       {"automatic_sales_result", sale.Amount},
       {"automatic_bonus_result", bonus},
       {"slots_bought", slotsBought}});
}

}  // namespace

Task<bool> HaulController::ShouldOpenHaul() {
  if (!repository.GetConfig().HaulEnabled || purchase.IsTaken() || moving.IsTaken()) co_return false;
  co_return !(co_await FetchInventory()).empty();
}

Task<std::vector<ItemData>> HaulController::FetchInventory() {
  std::vector<ItemData> stacks;
  for (const ItemData& item : co_await inventory.GetInventoryItems())
    for (ItemData& stack : CutIntoStacks(item, item.HaulAmount)) stacks.push_back(std::move(stack));
  co_return stacks;
}

double HaulController::SellModifier(bool isAd) const {
  const HaulConfig& config = repository.GetConfig();
  return isAd ? config.AutoSellModifierWithAds : config.AutoSellModifier;
}

Task<std::optional<HaulSale>> HaulController::MoveItemsAndSellExcess(std::vector<ItemData> kept,
                                                                     std::vector<ItemData> sold, bool isAd) {
  const Subscription held = co_await moving;
  const int slots = co_await AvailableSlotAmount();  // before the move takes away the bought ones
  RequestBody request = JsonObject("items", MovesOf(kept), "ads", isAd);
  request.Seen = ToJson(MovesOf(sold));  // with what is kept, the truck's load
  const auto response = co_await api.Transact(ScreenAnalyticConstants::HaulScreen, Move, std::move(request));
  if (!response) {
    KvDebug::LogError(response.error().Describe("HaulModel"));
    co_return std::nullopt;
  }
  if (isAd) bonusOf.clear();
  const HaulSale sale{(*response)["haulModifierSellAmount"].Int(), (*response)["haulModifierApplied"].Number()};
  const int value = CalculatePrice(sold);
  const int bonus = isAd ? Truncate(SellModifier(true) * value) - Truncate(SellModifier(false) * value) : 0;
  LogMove(kept, sold, sale, bonus, slots, SlotPurchases(repository.GetConfig(), slots));
  co_return sale;
}

bool HaulController::HasBonus() const { return !bonusOf.empty() && bonusOf == GameApiClient::SignedInUser(); }

bool HaulController::CanEarnBonus() const {
  return HasBonus() || GameServices::GetService<IAdsService>().CanShowVideoAd();
}

Task<bool> HaulController::EarnBonus() {
  if (HasBonus()) co_return true;
  const std::string user = GameApiClient::SignedInUser();
  auto& ads = GameServices::GetService<IAdsService>();
  if (co_await ads.ShowRewardedVideo(AdLocationConstants::HaulAdLocation)) bonusOf = user;
  co_return HasBonus();
}

Task<int> HaulController::AvailableSlotAmount() {
  const auto balances = co_await currencyModel.Get();
  co_return repository.GetConfig().SlotsAmount + (balances ? balances->HaulSlotsTemporary : 0);
}

Task<std::optional<int>> HaulController::SettledSlotAmount() {
  if (purchase.IsTaken()) co_return std::nullopt;
  try {
    co_await currencyModel.GetFresh();
  } catch (const RequestFailureException&) {
    co_return std::nullopt;
  }
  co_return co_await AvailableSlotAmount();
}

Task<int> HaulController::GetUpgradeSlotsPrice() {
  co_return UpgradeSlotsPrice(repository.GetConfig(), co_await AvailableSlotAmount());
}

Task<bool> HaulController::BuyNewSlot(int shownSlots) {
  if (purchase.IsTaken()) co_return false;
  const Subscription buying = co_await purchase;
  const std::string user = GameApiClient::SignedInUser();
  const int slots = co_await AvailableSlotAmount();
  if (GameApiClient::SignedInUser() != user) co_return false;
  if (slots > shownSlots) co_return true;
  const auto response = co_await currencyModel.Buy(
      ScreenAnalyticConstants::HaulUpgrade, UpgradeSlots, "{}",
      [](const auto& before, const auto& now) { return now.HaulSlotsTemporary > before.HaulSlotsTemporary; });
  if (!response) {
    KvDebug::LogError(response.error().Describe("HaulModel"));
    co_return false;
  }
  currencyModel.DispatchBalances();
  co_return true;
}

}  // namespace Gavelon
