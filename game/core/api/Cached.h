#pragma once

#include <functional>
#include <memory>
#include <utility>

#include "engine/core/Event.h"
#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "game/core/api/Moment.h"
#include "game/core/api/PerseveringRequestTask.h"

namespace Gavelon {

// Something that the server keeps, as the game has heard of it last: the profile, the balances, the items.
//
//   class PlayerProfile : public Owner {
//     Cached<ProfileInfo> profile{[this] { return api.GetProfile(); }};   // asks; any task will do
//   };
//   signals.AddListener<GetProfileResponseSignal>(*this, [this](const GetProfileResponseSignal& answer) {
//     if (const JsonNode node = answer.message["profile"]) profile.Put(FromJson<ProfileInfo>(node), answer.asked);
//   });
//
//   const std::shared_ptr<const ProfileInfo> known = co_await profile.Get();
//
// Rules:
// - Every answer that holds the value comes in by Put(), whoever has asked for it: the question itself brings nothing.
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
      co_await PerseveringRequestTask::Run(*this, std::move(ask), 5);
    } catch (const RequestFailureException& failure) {
      OnRequestFailure(failure);
      throw;
    }
  }

  std::function<Task<>()> fetch;
  Task<> fetching;
  Moment fetchedAt, askedAt, invalidatedAt;
  Value value;
};

}  // namespace Gavelon
