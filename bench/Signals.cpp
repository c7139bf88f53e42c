/*
 * Measures what it costs to send a signal to 1, 10 and 100 listeners through SignalDispatcher,
 * Boost.Signals2 and plain virtual calls. The three ways do the same work, adding the signal's
 * points to one shared sum, so the differences lie in how the listeners are reached.
 */
#include <boost/signals2.hpp>
#include <memory>
#include <string>
#include <vector>

#include "bench/Report.h"
#include "engine/core/Runtime.h"
#include "framework/core/signals/SignalDispatcher.h"

namespace {

struct Scored {
  int points;
};

struct IListener {
  virtual ~IListener() = default;
  virtual void OnScored(const Scored& signal) = 0;
};
// Holds a reference to the caller's sum, which must outlive it. In MeasureDispatch the sum is
// declared before the listeners and so is destroyed after them.
struct Adder final : IListener {
  explicit Adder(long& total) : sum(total) {}
  void OnScored(const Scored& signal) override { sum += signal.points; }
  long& sum;
};

void MeasureDispatch(Report& report, int count) {
  struct : Engine::Owner {
  } owner;
  long sum = 0;
  const auto listener = [&sum](const Scored& signal) { sum += signal.points; };

  KvKit::SignalDispatcher dispatcher;
  using boost::signals2::keywords::mutex_type;
  // The dummy mutex takes Boost's locking out of the comparison.
  boost::signals2::signal_type<void(const Scored&), mutex_type<boost::signals2::dummy_mutex>>::type boostSignal;
  std::vector<std::unique_ptr<IListener>> listeners;
  for (int i = 0; i < count; ++i) {
    dispatcher.AddListener<Scored>(owner, listener);
    boostSignal.connect(listener);
    listeners.push_back(std::make_unique<Adder>(sum));
  }

  const Scored signal{1};
  const auto ours = [&] { dispatcher.Dispatch(signal); };
  const auto virtualCalls = [&] {
    for (auto& listener : listeners) listener->OnScored(signal);
  };
  const std::string name = "signal to " + std::to_string(count) + " listeners";
  report.Compare(name + ", beside Boost.Signals2", 1.0, ours, [&] { boostSignal(signal); });
  // A single listener gets no promised ratio, as the fixed cost of a dispatch isn't spread over
  // several calls there; 10 and 100 listeners get 2.0.
  report.Compare(name + ", beside virtual calls", count > 1 ? 2.0 : Report::NoPromise, ours, virtualCalls);
  report.AllocatesNothing(name, ours);
}

}  // namespace

void MeasureSignals(Report& report) {
  const Engine::Runtime runtime;
  for (int count : {1, 10, 100}) MeasureDispatch(report, count);
}
