#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Owner.h"
#include "framework/core/signals/TypeNumber.h"

namespace KvKit {

// The game's event bus. A signal is a plain struct. Dispatch calls the listeners of exactly that type, synchronously
// and in the order in which they subscribed. Event.h says what a listener may do during a dispatch.
//
//   struct OnUpdatePlayerName { std::string PlayerName; };
//   struct OnLevelEnded {};
//
//   dispatcher.AddListener<OnUpdatePlayerName>(*this, [this](const OnUpdatePlayerName& signal) { ... });
//   dispatcher.AddListener<OnLevelEnded>(*this, [this] { Close(); });           // until this component is destroyed
//   dispatcher.AddListener<OnLevelEnded>(whileEnabled, [this] { Refresh(); });  // until it is disabled
//
//   dispatcher.Dispatch(OnUpdatePlayerName{name});
//   dispatcher.Dispatch<OnLevelEnded>();
//
// To wait for a signal in a task, see WaitForSignal.
class SignalDispatcher {
 public:
  template <class T>
  void AddListener(auto& owner, auto listener) {
    ChannelOf<T>().Listen(owner, std::move(listener));
  }
  // The listener is removed when the returned subscription is destroyed.
  template <class T>
  [[nodiscard]] Subscription AddListener(auto listener) {
    return ChannelOf<T>().Listen(std::move(listener));
  }

  template <class T>
  void Dispatch(const T& signal = T()) {
    const std::size_t number = TypeNumber<SignalDispatcher>::Of<T>();
    if (number < channels.size() && channels[number]) static_cast<Channel<T>&>(*channels[number])(signal);
  }

  // Removes every listener of every signal. A running dispatch calls no further listener.
  void Clear() {
    for (auto& channel : channels)
      if (channel) channel->RemoveAll();
  }

 private:
  struct AnyChannel {
    virtual ~AnyChannel() = default;
    virtual void RemoveAll() = 0;
  };

  template <class T>
  struct Channel final : AnyChannel, Event<const T&> {
    void RemoveAll() override { this->Clear(); }
  };

  template <class T>
  Channel<T>& ChannelOf() {
    const std::size_t number = TypeNumber<SignalDispatcher>::Of<T>();
    if (number >= channels.size()) channels.resize(number + 1);
    if (!channels[number]) channels[number] = std::make_unique<Channel<T>>();
    return static_cast<Channel<T>&>(*channels[number]);
  }

  std::vector<std::unique_ptr<AnyChannel>> channels;  // by the signal's number
};

}  // namespace KvKit
