#pragma once

#include <functional>
#include <memory>
#include <type_traits>
#include <utility>

#include "engine/core/Console.h"
#include "engine/core/Event.h"
#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "engine/data/Json.h"
#include "game/core/api/LogicalTime.h"
#include "game/core/api/PerseveringRequestTask.h"

namespace Gavelon {

// The client's copy of a value that the server owns: the profile, the balances, the items.
//
//   Cached<Season> season{[this] { return api.Call(GetSeason); }};  // a GameCall<Season>: the response is the value
//   const std::shared_ptr<const Season> current = co_await season.Get();
//
//   Cached<ProfileInfo> profile{[this] { return api.GetProfile(); }};  // the value is a part of many responses
//   signals.AddListener<GetProfileResponseSignal>(*this, [this](const GetProfileResponseSignal& response) {
//     if (const JsonNode node = response.message["profile"]) profile.Put(FromJson<ProfileInfo>(node), response.sentAt);
//   });
//
// Rules:
// - A request that returns Task<T> supplies the value. Any other request only triggers a response, and a listener of
//   that response must Put() the value.
// - While the value is stale, all callers share one request, which gets five attempts unless the constructor is told
//   otherwise. They resume in their order.
// - After Invalidate(), only the response to a later request is fresh. Callers who wait for an earlier request go on to
//   wait for the next one.
// - A value is never modified, only replaced, so callers may keep it.
template <class T>
class Cached : public Owner {
 public:
  using Value = std::shared_ptr<const T>;

  template <class Request>
  explicit Cached(Request request, int attempts = 5)
      : fetch([this, request = std::move(request), attempts] { return Fetch(request, attempts); }) {}

  // The fresh value. If the request fails, the last known value, which may be null.
  Task<Value> Get() {
    try {
      co_return co_await GetFresh();
    } catch (const RequestFailureException&) {
      co_return value;
    }
  }

  // The fresh value. If the request fails, throws its RequestFailureException: use this before changing the value.
  Task<Value> GetFresh() {
    while (!IsFresh()) {
      if (!fetching.IsRunning()) {
        fetchSentAt = LogicalTime::Now();
        fetching = fetch();
      }
      const LogicalTime sentAt = fetchSentAt;
      co_await fetching;
      if (!IsFresh() && sentAt > invalidatedAt)
        throw RequestFailureException(NetworkError("The response lacks the requested value"));
    }
    co_return value;
  }

  // The current value, fresh or not; may be null. Sends no request.
  const Value& LastKnown() const { return value; }
  bool IsFresh() const { return value && valueSentAt > invalidatedAt; }

  // Stores the value from a response whose request was sent at `sentAt`. If the response to a later request is already
  // here, the server may have processed the two in either order: that value stays, but becomes stale.
  void Put(T received, LogicalTime sentAt = LogicalTime::Now()) {
    if (sentAt < clearedAt) return;
    if (sentAt < valueSentAt) return Invalidate();
    value = std::make_shared<const T>(std::move(received));
    valueSentAt = sentAt;
  }
  void Invalidate() { invalidatedAt = LogicalTime::Now(); }
  // Forgets the value, and ignores the responses that are still on their way.
  void Clear() {
    value = nullptr;
    clearedAt = LogicalTime::Now();
  }

  // The request has failed after its last attempt. Raised once, however many callers wait.
  Event<const RequestFailureException&> OnRequestFailure;

 private:
  template <class Request>
  Task<> Fetch(Request request, int attempts) {
    try {
      if constexpr (std::is_same_v<std::invoke_result_t<Request&>, Task<T>>)
        PutFetched(co_await PerseveringRequestTask::Run(*this, std::move(request), attempts));
      else
        co_await PerseveringRequestTask::Run(*this, std::move(request), attempts);
    } catch (const RequestFailureException& failure) {
      OnRequestFailure(failure);
      throw;
    } catch (const JsonError& error) {
      LogError(error.what());  // GetFresh() reports the missing value
    }
  }

  // A fetch changes nothing on the server, so a value that was put meanwhile stays fresh.
  void PutFetched(T fetched) {
    if (fetchSentAt > valueSentAt) Put(std::move(fetched), fetchSentAt);
  }

  std::function<Task<>()> fetch;
  Task<> fetching;
  LogicalTime fetchSentAt, valueSentAt, invalidatedAt, clearedAt;
  Value value;
};

}  // namespace Gavelon
