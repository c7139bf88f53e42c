#pragma once

#include <string>
#include <vector>

#include "game/Gavelon.h"

namespace Gavelon {

// A priced offer, as a screen shows it.
struct VirtualOffer {
  std::string Location;
  std::string OfferId;
  std::string OfferType;
  std::vector<std::string> CurrencyType;
  std::vector<int> CurrencyValue;
  std::string ProductId;
  std::string OfferPrice;
  int EndsIn = 0;  // 0: it doesn't end
};

// A balance after a change, and by how much it has changed.
struct BalanceChange {
  std::string key;  // the balance's id; see CurrencyAmounts
  int current = 0;
  int delta = 0;
};

// Reports the game's economy: the offers that a player sees, and each change of a balance with its source.
//
//   analytics.SetLastTransactionSource("EnergyPurchase");   // GameApiClient::Transact() takes it as an argument
//   ... the server changes balances, and their cache reports the changes:
//   analytics.LogVirtualTransaction(balances.GetDelta(before));
//
// A change without a source isn't reported. Each report clears the source.
class VirtualOffersAndTransactionsAnalytics {
 public:
  void LogVirtualOffer(const VirtualOffer& offer);

  void SetLastTransactionSource(std::string source) { transactionSource = std::move(source); }
  void LogVirtualTransaction(const std::vector<BalanceChange>& changes);

  // For a reward that comes without a refresh of the balances: the new balance, its change, and the balance's id. An
  // empty source means the one that was set last.
  void LogVirtualTransaction(const std::string& creditCurrent, const std::string& creditDelta,
                             const std::string& transactionCredit, const std::string& source);
  void LogVirtualTransaction(const std::vector<std::string>& creditCurrent, const std::vector<std::string>& creditDelta,
                             const std::vector<std::string>& transactionCredit, const std::string& source);

 private:
  std::string transactionSource;
};

}  // namespace Gavelon
