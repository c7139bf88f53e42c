#pragma once

#include <memory>

#include "engine/core/Event.h"
#include "engine/core/Task.h"
#include "engine/data/Json.h"
#include "game/Gavelon.h"
#include "game/core/api/RequestFailure.h"
#include "game/core/currencies/CurrencyAmounts.h"

namespace Gavelon {

struct CurrencyEvents {
  Event<> OnUpdateCache;      // a response with balances has arrived: call Get()
  Event<> OnInvalidateCache;  // the balances may have changed on the server
  Event<const RequestFailureException&> OnRequestFailure;
};

// Where balances come from: the server, or the tutorial.
class ICurrencyDao {
 public:
  virtual ~ICurrencyDao() = default;
  virtual Task<std::shared_ptr<const CurrencyAmounts>> Get() = 0;
  virtual Task<std::shared_ptr<const CurrencyAmounts>> GetFresh() = 0;
  virtual std::shared_ptr<const CurrencyAmounts> FreshOrNull() const = 0;  // without a request
  virtual void Put(const JsonDocument& response) = 0;
  virtual void Put(SerializedCurrencies currencies) = 0;
  virtual void InvalidateCache() = 0;
};

}  // namespace Gavelon
