#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <utility>

#include "framework/KvKit.h"

namespace KvKit {

// A state machine with named states and named transitions.
//
//   KvStateMachine door({{"Closed", {.Transitions = {{"push", "Open"}}}},
//                        {"Open", {.Transitions = {{"pull", "Closed"}}, .OnStart = [] { Ring(); }}}},
//                       "Closed");
//   door.TransitionState("push");
class KvStateMachine {
 public:
  struct State {
    std::map<std::string, std::string, std::less<>> Transitions;  // the transition's name, and its target state
    std::function<void()> OnStart = [] {};
    std::function<void()> OnStop = [] {};
  };

  // Starts in the state `first`, without calling its OnStart.
  KvStateMachine(std::map<std::string, State> allStates, std::string first)
      : states(std::move(allStates)), currentStateName(std::move(first)) {}

  const std::string& CurrentStateName() const { return currentStateName; }
  // Throws std::out_of_range if there is no state of that name, so that a typo doesn't read as false.
  bool IsCurrentState(const std::string& name) const { return &states.at(name) == &states.at(currentStateName); }

  // Does nothing if the current state has no such transition.
  void TransitionState(std::string_view transition) {
    const State& left = states.at(currentStateName);
    const auto found = left.Transitions.find(transition);
    if (found == left.Transitions.end()) return;
    const State& entered = states.at(found->second);
    left.OnStop();
    currentStateName = found->second;
    entered.OnStart();
  }

 private:
  const std::map<std::string, State> states;
  std::string currentStateName;
};

}  // namespace KvKit
