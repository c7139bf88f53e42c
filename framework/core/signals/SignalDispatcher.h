#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Owner.h"
#include "framework/core/signals/TypeNumber.h"

namespace KvKit {

// The game's event bus. A signal is a plain struct; its listeners are called at once, in the order of their
// registration, with exactly that type. See Event for what listeners may do during a dispatch.
//
//   struct OnUpdatePlayerName { std::string PlayerName; };
//   struct OnAuctionFinished {};
//
//   dispatcher.AddListener<OnUpdatePlayerName>(*this, [this](const OnUpdatePlayerName& signal) { ... });
//   dispatcher.AddListener<OnAuctionFinished>(*this, [this] { Close(); });          // ends with this component
//   dispatcher.AddListener<OnAuctionFinished>(whileEnabled, [this] { Refresh(); });  // ends when it is disabled
//
//   dispatcher.Dispatch(OnUpdatePlayerName{name});
//   dispatcher.Dispatch<OnAuctionFinished>();
//
// To wait for a signal in a task, see WaitForSignal.
class SignalDispatcher {
 public:
  template <class T>
  void AddListener(auto& owner, auto listener) {
    ChannelOf<T>().Listen(owner, std::move(listener));
  }
  // Without an owner, the listener ends with the subscription.
  template <class T>
  [[nodiscard]] Subscription AddListener(auto listener) {
    return ChannelOf<T>().Listen(std::move(listener));
  }

  template <class T>
  void Dispatch(const T& signal = T()) {
    const std::size_t number = TypeNumber<SignalDispatcher>::Of<T>();
    if (number < channels.size() && channels[number]) static_cast<Channel<T>&>(*channels[number])(signal);
  }

  // Removes every listener of every signal. A dispatch under way calls nobody further.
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
