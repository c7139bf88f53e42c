#pragma once

#include <array>
#include <cstddef>

#include "framework/core/analytics/KvAnalytics.h"

// The shop's analytics events. Each is called with the values of its parameters, in their order.
//
//   ShopAnalytics::LogIapRequest("gems1", "USD", transactionId, "0.99");

namespace KvKit::ShopAnalytics {

template <std::size_t Count>
struct ShopEvent {
  const char* Name;
  std::array<const char*, Count> Keys;

  void operator()(const auto&... values) const
    requires(sizeof...(values) == Count)
  {
    IAnalytics::Parameters parameters;
    (parameters.emplace_back(Keys[parameters.size()], values), ...);
    KvAnalytics::Instance().SendEvent(Name, parameters);
  }
};

inline constexpr ShopEvent<4> LogIapRequest = {"kv_iap_request", {"product_id", "tcurrency_code", "tiap_id", "tprice"}};
inline constexpr ShopEvent<5> LogIapPurchase = {
    "kv_iap_purchase", {"product_id", "tcurrency_code", "tiap_id", "tprice", "tpurchase_restore"}};
inline constexpr ShopEvent<5> LogNoCurrency = {"kv_no_currency",
                                               {"fail_transaction_id", "fail_transaction_credit", "fail_credit_current",
                                                "fail_credit_delta", "fail_transaction_source"}};
inline constexpr ShopEvent<5> LogVirtualTransaction = {
    "kv_virtual_transaction",
    {"transaction_id", "transaction_credit", "credit_current", "credit_delta", "transaction_source"}};

}  // namespace KvKit::ShopAnalytics
