#include "game/core/currencies/VirtualOffersAndTransactionsAnalytics.h"

#include <fmt/ranges.h>
#include <utility>

#include "engine/data/Text.h"
#include "framework/core/analytics/KvAnalytics.h"
#include "framework/core/logging/KvDebug.h"

namespace Gavelon {

static void LogRow(const std::string& current, const std::string& delta, const std::string& credit,
                   const std::string& id, const std::string& source) {
  // The event carries the balance before the change.
  const auto after = ParseInt(current), change = ParseInt(delta);
  const std::string before = after && change ? std::to_string(std::int64_t{*after} - *change) : current;
  KvAnalytics::Instance().SendEvent("kv_virtual_transaction", {{"credit_current", before},
                                                               {"credit_delta", delta},
                                                               {"transaction_credit", credit},
                                                               {"transaction_id", id},
                                                               {"transaction_source", source}});
}

void VirtualOffersAndTransactionsAnalytics::LogVirtualOffer(const VirtualOffer& offer) {
  KvAnalytics::Instance().SendEvent("virtual_offer",
                                    {{"location", offer.Location},
                                     {"offer_id", offer.OfferId},
                                     {"offer_type", offer.OfferType},
                                     {"currency_type", fmt::format("{}", fmt::join(offer.CurrencyType, ","))},
                                     {"currency_value", fmt::format("{}", fmt::join(offer.CurrencyValue, ","))},
                                     {"product_id", offer.ProductId},
                                     {"offer_price", offer.OfferPrice},
                                     {"ends_in", offer.EndsIn > 0 ? std::to_string(offer.EndsIn) : ""}});
}

void VirtualOffersAndTransactionsAnalytics::LogVirtualTransaction(const std::vector<BalanceChange>& changes) {
  if (transactionSource.empty()) return;
  const std::string id = KvAnalytics::GenerateUniqueString();
  for (const BalanceChange& change : changes)
    if (change.delta != 0)
      LogRow(std::to_string(change.current), std::to_string(change.delta), change.key, id, transactionSource);
  transactionSource.clear();
}

void VirtualOffersAndTransactionsAnalytics::LogVirtualTransaction(const std::string& creditCurrent,
                                                                  const std::string& creditDelta,
                                                                  const std::string& transactionCredit,
                                                                  const std::string& source) {
  LogVirtualTransaction(std::vector{creditCurrent}, std::vector{creditDelta}, std::vector{transactionCredit}, source);
}

void VirtualOffersAndTransactionsAnalytics::LogVirtualTransaction(const std::vector<std::string>& creditCurrent,
                                                                  const std::vector<std::string>& creditDelta,
                                                                  const std::vector<std::string>& transactionCredit,
                                                                  const std::string& source) {
  if (!source.empty()) transactionSource = source;
  if (transactionSource.empty()) return;
  if (creditCurrent.size() != creditDelta.size() || creditCurrent.size() != transactionCredit.size()) {
    KvDebug::LogError("Error logging Transaction Analytics, credit type amounts are different");
    return;
  }
  const std::string id = KvAnalytics::GenerateUniqueString();
  for (std::size_t i = 0; i < creditCurrent.size(); ++i)
    LogRow(creditCurrent[i], creditDelta[i], transactionCredit[i], id, transactionSource);
  transactionSource.clear();
}

}  // namespace Gavelon
