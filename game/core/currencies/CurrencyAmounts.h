#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/Gavelon.h"
#include "game/core/api/ApiRecords.h"
#include "game/core/currencies/VirtualOffersAndTransactionsAnalytics.h"

namespace Gavelon {

// The player's balances: money, progress, slots, powers and unlocks. Items are in IInventoryModel.
struct CurrencyAmounts {
  // The balance ids used by rewards, prices, entry costs and analytics.
  static constexpr char SoftCurrencyString[] = "softCurrency";
  static constexpr char TrophiesString[] = "trophies";
  static constexpr char HardCurrencyString[] = "hardCurrency";
  static constexpr char RankString[] = "rank";
  static constexpr char StorageSlotsString[] = "storageSlots";
  static constexpr char CitiesString[] = "cities";
  static constexpr char StorageSlotsTemporaryString[] = "storageSlotsTemporary";
  static constexpr char HaulSlotsTemporaryString[] = "haulSlotsTemporary";
  static constexpr char CalculatorPowerString[] = "calculatorPower";
  static constexpr char StopPowerString[] = "stopPower";
  static constexpr char EnergyString[] = "energy";
  static constexpr char AvatarItemsString[] = "avatarItems";

  CurrencyAmounts() = default;
  explicit CurrencyAmounts(SerializedCurrencies currencies);

  int SoftCurrency = 0;
  int Trophies = 0;
  int HardCurrency = 0;
  int Rank = 0;  // the first is 0
  int StorageSlots = 0;
  int StorageSlotsTemporary = 0;
  int HaulSlotsTemporary = 0;
  std::vector<std::string> Cities;
  int CalculatorPower = 0;
  int StopPower = 0;
  int Energy = 0;
  std::vector<std::string> AvatarItems;

  // The numeric balance with this id; null for the two lists and for unknown ids.
  int* Find(std::string_view id);

  // Every numeric balance, with its change since `before`.
  std::vector<BalanceChange> GetDelta(const CurrencyAmounts& before) const;
};

// One line for the log.
std::string ToString(const SerializedCurrencies& currencies);

}  // namespace Gavelon
