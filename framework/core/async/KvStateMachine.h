#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <utility>

#include "framework/KvKit.h"

namespace KvKit {

// A few named states, and named ways from one to the next.
//
//   KvStateMachine door({{"Closed", {.Transitions = {{"push", "Open"}}}},
//                        {"Open", {.Transitions = {{"pull", "Closed"}}, .OnStart = [] { Ring(); }}}},
//                       "Closed");
//   door.TransitionState("push");
class KvStateMachine {
 public:
  struct State {
    std::map<std::string, std::string, std::less<>> Transitions;  // to the state of that name
    std::function<void()> OnStart = [] {};
    std::function<void()> OnStop = [] {};
  };

  // Begins in a state without starting it.
  KvStateMachine(std::map<std::string, State> allStates, std::string first)
      : states(std::move(allStates)), currentStateName(std::move(first)) {}

  const std::string& CurrentStateName() const { return currentStateName; }

  // Ignored when the current state has no such way.
  void TransitionState(std::string_view transition) {
    const State& left = states.at(currentStateName);
    const auto way = left.Transitions.find(transition);
    if (way == left.Transitions.end()) return;
    const State& entered = states.at(way->second);
    left.OnStop();
    currentStateName = way->second;
    entered.OnStart();
  }

 private:
  const std::map<std::string, State> states;
  std::string currentStateName;
};

}  // namespace KvKit
