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
#include "game/core/api/Moment.h"
#include "game/core/api/PerseveringRequestTask.h"

namespace Gavelon {

// Something that the server keeps, as the game has heard of it last: the profile, the balances, the items.
//
//   Cached<Season> season{[this] { return api.Call(GetSeason); }};  // a GameCall<Season>: its answer is the value
//   const std::shared_ptr<const Season> known = co_await season.Get();
//
//   Cached<ProfileInfo> profile{[this] { return api.GetProfile(); }};  // the value is a part of many answers
//   signals.AddListener<GetProfileResponseSignal>(*this, [this](const GetProfileResponseSignal& answer) {
//     if (const JsonNode node = answer.message["profile"]) profile.Put(FromJson<ProfileInfo>(node), answer.asked);
//   });
//
// Rules:
// - A question that is a Task<T> brings the value. Any other only makes it come: it is Put() by who hears the answers,
//   whoever has asked.
// - All who need the value while it is stale wait for one question, which is tried five times, and go on in
//   their order.
// - After Invalidate() only an answer to a later question is fresh. Who waits for an earlier one waits for the next.
// - A value is never changed, only replaced: keep it as long as you like.
template <class T>
class Cached : public Owner {
 public:
  using Value = std::shared_ptr<const T>;

  template <class Ask>
  explicit Cached(Ask ask) : fetch([this, ask = std::move(ask)] { return Fetch(ask); }) {}

  // When the server doesn't tell, what was known before: perhaps nothing.
  Task<Value> Get() {
    try {
      co_return co_await GetFresh();
    } catch (const RequestFailureException&) {
      co_return value;
    }
  }

  // When the server doesn't tell, throws the RequestFailureException: for who will build on the value.
  Task<Value> GetFresh() {
    while (!IsFresh()) {
      if (!fetching.IsRunning()) {
        fetchedAt = Moment::Now();
        fetching = fetch();
      }
      const Moment asked = fetchedAt;
      co_await fetching;
      if (!IsFresh() && asked > invalidatedAt)
        throw RequestFailureException(NoAnswer("The answer lacks what was asked"));
    }
    co_return value;
  }

  // What is known now, fresh or not; perhaps nothing.
  const Value& Known() const { return value; }
  bool IsFresh() const { return value && askedAt > invalidatedAt; }

  void Put(T heard, Moment asked = Moment::Now()) {
    value = std::make_shared<const T>(std::move(heard));
    askedAt = asked;
  }
  void Invalidate() { invalidatedAt = Moment::Now(); }
  // The server has answered without the value.
  void Forget() { value = nullptr; }

  // A question has failed for good. Raised once, however many wait.
  Event<const RequestFailureException&> OnRequestFailure;

 private:
  template <class Ask>
  Task<> Fetch(Ask ask) {
    try {
      if constexpr (std::is_same_v<std::invoke_result_t<Ask&>, Task<T>>)
        Put(co_await PerseveringRequestTask::Run(*this, std::move(ask), 5), fetchedAt);
      else
        co_await PerseveringRequestTask::Run(*this, std::move(ask), 5);
    } catch (const RequestFailureException& failure) {
      OnRequestFailure(failure);
      throw;
    } catch (const JsonError& error) {
      LogError(error.what());  // an answer, but none that helps
    }
  }

  std::function<Task<>()> fetch;
  Task<> fetching;
  Moment fetchedAt, askedAt, invalidatedAt;
  Value value;
};

}  // namespace Gavelon
