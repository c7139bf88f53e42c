#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/motion/Timeline.h"
#include "engine/ui/Button.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalBoard.h"
#include "game/onboarding/OnboardingAnalytics.h"
#include "game/onboarding/OnboardingSignals.h"

// The clips of which the tutorial's scripts are made. Nearly all of them do the same: they freeze their timeline until
// the player has done something, and then let it play on. A new kind of wait is one line:
//
//   using SpinRouletteBehaviour = SignalStep<RouletteStartSpinSignal>;  // a signal of the dispatcher
//   using InventoryOpenBehaviour = BoardStep<OnInventoryOpenedSignal>;  // a record on the board
//   using GoToAuctionOnlinePlayableBehaviour = SignalStep<OnOpenCitySelect, PlainClip>;  // no highlight, no analytics
//
// TutorialScript.h puts them on a timeline.
namespace Gavelon {

// Freezes its timeline, and nothing else.
class PlainClip : public TimelineClip {
 protected:
  void Pause() { GetTimeline().SetSpeed(0); }
  void Resume() { GetTimeline().SetSpeed(1); }

  void Begin() { Pause(); }
  void Complete() { Resume(); }
};

struct OnboardingPlayableAsset {
  bool shouldPause = true;  // until the step is completed
  bool showHighlight = false;
  bool showArrow = false;
  bool enableClick = true;  // the elements can be tapped
  std::vector<OnboardingElementType> highlightedElements = {};
  bool shouldLogAnalytics = true;
  OnboardingActions analyticsTrigger = OnboardingActions::Unassigned;
};

// A step: it points at what the player is to use, and reports when the player has used it.
class OnboardingPlayableBehaviour : public PlainClip {
 public:
  explicit OnboardingPlayableBehaviour(OnboardingPlayableAsset asset) : settings(std::move(asset)) {}

  void Left() override;

 protected:
  void Begin();
  void Complete();
  void OnExit();
  void LogAnalytics() const;

  const OnboardingPlayableAsset settings;

 private:
  std::shared_ptr<const OnOnboardingStepStartedSignal> started;
};

// Completed by the next signal of a type. Override IsMet for one that must have certain values.
template <class Signal, class Family = OnboardingPlayableBehaviour>
class SignalStep : public Family {
 public:
  using Family::Family;

  void Entered() override {
    Family::Begin();
    listening = GameServices::GetService<SignalDispatcher>().AddListener<Signal>([this](const Signal& signal) {
      if (!IsMet(signal)) return;
      const Subscription last = std::exchange(listening, {});
      Family::Complete();
    });
  }

 protected:
  virtual bool IsMet(const Signal&) const { return true; }

 private:
  Subscription listening;
};

// The same for a record on the SignalBoard, which may be there already.
template <class Record, class Family = OnboardingPlayableBehaviour>
class BoardStep : public Family {
 public:
  using Family::Family;

  void Entered() override {
    Family::Begin();
    auto& board = GameServices::GetService<SignalBoard>();
    if (const auto record = board.Look<Record>(); record && IsMetBefore(*record)) return Family::Complete();
    listening = board.AddPublishListener<Record>([this](const Record& record) {
      if (!IsMet(record)) return;
      const Subscription last = std::exchange(listening, {});
      Family::Complete();
    });
  }

 protected:
  virtual bool IsMet(const Record&) const { return true; }
  virtual bool IsMetBefore(const Record& record) const { return IsMet(record); }  // by a record that is there already

 private:
  Subscription listening;
};

// Keeps a record on the SignalBoard while playback is inside the clip.
template <class Record>
class Publishing final : public TimelineClip {
 public:
  explicit Publishing(Record shown) : record(std::move(shown)) {}

  void Entered() override {
    auto& board = GameServices::GetService<SignalBoard>();
    board.Publish(record);
    published = board.Look<Record>();
  }
  void Left() override { GameServices::GetService<SignalBoard>().Unpublish(std::exchange(published, nullptr)); }

 private:
  Record record;
  std::shared_ptr<const Record> published;
};

// Completed by any touch or key. Passing it once is enough, also when the timeline jumps back.
class WaitForClickPlayableBehaviour : public OnboardingPlayableBehaviour {
 public:
  explicit WaitForClickPlayableBehaviour(OnboardingPlayableAsset asset,
                                         std::string_view soundName = "sfx_generic_button")
      : OnboardingPlayableBehaviour(std::move(asset)), sound(soundName) {}

  void Entered() override;

 private:
  Task<> Wait();

  std::string_view sound;  // may be empty
  bool wasTriggered = false;
};

// Silent, because the pawn shop's buttons have sounds of their own.
class WaitForClickPawnShopBehaviour final : public WaitForClickPlayableBehaviour {
 public:
  explicit WaitForClickPawnShopBehaviour(OnboardingPlayableAsset asset)
      : WaitForClickPlayableBehaviour(std::move(asset), "") {}

  void Entered() override;
};

// Completed by a button that carries a DispatchOnClickButtonSignal.
class WaitForClickButtonBehaviour final : public SignalStep<OnClickButton, PlainClip> {
 public:
  void Entered() override {
    if (!std::exchange(wasTriggered, true)) SignalStep::Entered();
  }

 private:
  bool wasTriggered = false;
};

// Disables a button from the script's beginning to the end of the clip.
class BlockButtonPlayableBehaviour final : public TimelineClip {
 public:
  explicit BlockButtonPlayableBehaviour(Ref<Button> blocked) : button(std::move(blocked)) {}

  void GraphStarted() override { SetInteractable(false); }
  void Left() override { SetInteractable(true); }

 private:
  void SetInteractable(bool isOn) {
    if (button) button->Interactable = isOn;
  }

  Ref<Button> button;
};

// The last clip of a script.
class TimelineFinishedPlayableBehaviour final : public TimelineClip {
 public:
  void Entered() override { GameServices::GetService<SignalDispatcher>().Dispatch<OnTimelineFinishedSignal>(); }
};

// Sets one of the tutorial's balances.
class CurrencyOfflineBehaviour final : public TimelineClip {
 public:
  explicit CurrencyOfflineBehaviour(std::string currencyId = "softCurrency", int currencyValue = 0)
      : CurrencyId(std::move(currencyId)), CurrencyValue(currencyValue) {}

  void Entered() override;

 private:
  std::string CurrencyId;
  int CurrencyValue;
};

// Dispatches OnClickButton when the button of its object is clicked.
class DispatchOnClickButtonSignal final : public Component {
 public:
  void Created() override;
};

}  // namespace Gavelon
