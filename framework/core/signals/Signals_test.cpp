/*
 * Tests the signal bus, the board, waiting in tasks and the service locator. The fixture holds a
 * runtime, a dispatcher and an owner for listeners. Most listeners append to a shared list of
 * calls, and comparing that list checks both who ran and in what order. A waiting task goes on in
 * a runtime frame, so those tests step the frames by hand. The service test makes its own runtime,
 * because it checks what the end of the runtime destroys.
 */
#include <gtest/gtest.h>
#include <string>
#include <vector>

#include "engine/core/Console.h"
#include "engine/core/Owner.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalBoard.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "framework/core/signals/WaitForSignal.h"

namespace KvKit {
namespace {

struct Scored {
  int Points = 0;
};
struct ScoredTwice : Scored {};
struct Finished {};

struct Listener : Owner {};

class SignalsTest : public testing::Test {
 protected:
  SignalsTest() { System<Console>().quiet = true; }

  auto Recorder(std::string name) {
    return [this, name] { calls.push_back(name); };
  }

  Runtime runtime;
  SignalDispatcher dispatcher;
  std::vector<std::string> calls;
  // Declared last, so it is destroyed first, and its listeners end while the dispatcher and the
  // list they write to still exist.
  Listener owner;
};

TEST_F(SignalsTest, ListenersReceiveExactlyTheirSignal) {
  int points = 0;
  dispatcher.AddListener<Scored>(owner, [&](const Scored& signal) { points += signal.Points; });
  dispatcher.AddListener<Finished>(owner, Recorder("finished"));

  dispatcher.Dispatch(Scored{3});
  // A derived signal has a type number of its own, so its 100 doesn't reach the Scored listener.
  // The next line sends a default Scored with 0 points, and the sum stays 3 + 0 = 3.
  dispatcher.Dispatch(ScoredTwice{{100}});
  dispatcher.Dispatch<Scored>();
  dispatcher.Dispatch<Finished>();

  EXPECT_EQ(points, 3);
  EXPECT_EQ(calls, std::vector<std::string>{"finished"});
}

TEST_F(SignalsTest, ListenersEndWithTheirOwner) {
  {
    Listener screen;
    dispatcher.AddListener<Finished>(screen, Recorder("screen"));
    dispatcher.AddListener<Finished>(owner, Recorder("service"));
  }
  dispatcher.Dispatch<Finished>();
  EXPECT_EQ(calls, std::vector<std::string>{"service"});
}

TEST_F(SignalsTest, ListenersMayChangeWhoListensDuringADispatch) {
  Subscription later;
  dispatcher.AddListener<Finished>(owner, [&] {
    later.Cancel();
    // Tested before the push below, so only the first call adds a listener. That one still runs in
    // the same dispatch, after "last".
    if (calls.empty()) dispatcher.AddListener<Finished>(owner, Recorder("added"));
    calls.push_back("first");
  });
  later = dispatcher.AddListener<Finished>(Recorder("removed"));
  dispatcher.AddListener<Finished>(owner, Recorder("last"));

  dispatcher.Dispatch<Finished>();
  EXPECT_EQ(calls, (std::vector<std::string>{"first", "last", "added"}));
}

TEST_F(SignalsTest, AThrowingListenerIsLoggedAndTheNextStillRuns) {
  std::vector<std::string> errors;
  System<Console>().Written.Listen(owner, [&](const ConsoleMessage& message) { errors.emplace_back(message.text); });
  dispatcher.AddListener<Finished>(owner, [] { throw std::runtime_error("broken"); });
  dispatcher.AddListener<Finished>(owner, Recorder("next"));

  dispatcher.Dispatch<Finished>();
  EXPECT_EQ(calls, std::vector<std::string>{"next"});
  ASSERT_EQ(errors.size(), 1u);
  EXPECT_NE(errors[0].find("broken"), std::string::npos);
}

// The start of the game clears the dispatcher from inside a dispatch, and registers everything anew.
TEST_F(SignalsTest, ClearingEndsTheDispatchUnderWay) {
  dispatcher.AddListener<Finished>(owner, [&] {
    // This also removes the running listener itself, and "old" before its turn. Unlike a listener
    // added in an ordinary dispatch, one added after Clear waits for the next dispatch.
    dispatcher.Clear();
    dispatcher.AddListener<Finished>(owner, Recorder("new"));
  });
  dispatcher.AddListener<Finished>(owner, Recorder("old"));

  dispatcher.Dispatch<Finished>();
  EXPECT_TRUE(calls.empty());
  dispatcher.Dispatch<Finished>();
  EXPECT_EQ(calls, std::vector<std::string>{"new"});
}

TEST_F(SignalsTest, TheBoardKeepsTheLatestSignalOfAType) {
  SignalBoard board;
  auto recorderOf = [&](std::string what) {
    return [this, what](const Scored& signal) { calls.push_back(what + std::to_string(signal.Points)); };
  };
  // Published before anyone listens, so "published 1" is not recorded.
  board.Publish(Scored{1});
  board.AddPublishListener<Scored>(owner, recorderOf("published "));
  board.AddUnpublishListener<Scored>(owner, recorderOf("unpublished "));

  const auto first = board.Look<Scored>();
  // Publish takes the old signal off the board before it announces the new one. The pointer in
  // first keeps the old signal alive.
  board.Publish(Scored{2});
  EXPECT_EQ(calls, (std::vector<std::string>{"unpublished 1", "published 2"}));
  EXPECT_EQ(first->Points, 1);

  // The board now holds signal 2, so this stale pointer removes nothing.
  board.Unpublish(first);
  EXPECT_TRUE(board.HasPublishedSignal<Scored>());
  EXPECT_EQ(board.Consume<Scored>()->Points, 2);
  EXPECT_EQ(board.Consume<Scored>(), nullptr);
  EXPECT_EQ(calls.back(), "unpublished 2");
}

// Each co_await makes a new wait, which starts to listen only when the task gets there. The
// dispatcher is held by reference and must outlive the task.
Task<> AddUp(int* sum, SignalDispatcher& dispatcher) {
  *sum += (co_await WaitForSignal<Scored>(dispatcher)).Points;
  *sum += (co_await WaitForSignal<Scored>(dispatcher)).Points;
}

TEST_F(SignalsTest, ATaskWaitsForTheNextSignal) {
  int sum = 0;
  dispatcher.Dispatch(Scored{100});
  Task<> task = AddUp(&sum, dispatcher);
  dispatcher.Dispatch(Scored{1});
  // The first wait is already complete and the second doesn't exist until the next frame, so this
  // 100 is not added.
  dispatcher.Dispatch(Scored{100});
  EXPECT_EQ(sum, 0) << "it went on inside the dispatch";
  runtime.Frame(0.02);
  EXPECT_EQ(sum, 1);
  dispatcher.Clear();
  runtime.Frame(0.02);
  EXPECT_TRUE(task.IsFinished()) << "it would wait for ever";
}

Task<> WaitFor(SignalBoard* board, WaitSignalBoardKind kind) { co_await WaitForSignal<Scored>(*board, kind); }

TEST_F(SignalsTest, AWaitOnTheBoardEndsOnlyWithItsOwnKind) {
  SignalBoard board;
  board.Publish(Scored{1});
  const Task<> look = WaitFor(&board, WaitSignalBoardKind::LOOK);
  const Task<> unpublish = WaitFor(&board, WaitSignalBoardKind::UNPUBLISH);
  const Task<> publish = WaitFor(&board, WaitSignalBoardKind::PUBLISH);
  const auto finished = [&] {
    runtime.Frame(0.02);
    return std::vector{look.IsFinished(), unpublish.IsFinished(), publish.IsFinished()};
  };
  // HasPublishedSignal doesn't notify the look listeners, so the LOOK wait goes on.
  EXPECT_TRUE(board.HasPublishedSignal<Scored>());
  EXPECT_EQ(finished(), (std::vector{false, false, false}));
  board.Look<Scored>();
  EXPECT_EQ(finished(), (std::vector{true, false, false}));
  board.Unpublish<Scored>();
  EXPECT_EQ(finished(), (std::vector{true, true, false}));
  board.Publish(Scored{2});
  EXPECT_EQ(finished(), (std::vector{true, true, true}));
}

// This can be false only if System rejects the type in its declaration; an error inside its body
// would stop the build instead.
template <class T>
concept HasSystem = requires { System<T>(); };
static_assert(HasSystem<Console>);
static_assert(!HasSystem<SignalDispatcher> && !HasSystem<SignalBoard>, "It would be a second bus, without listeners");

struct IClock {
  virtual ~IClock() = default;
};
// Logs its name when destroyed, into a list that must outlive it. Deriving from Owner lets it be
// registered by reference too.
struct Watch final : IClock, Owner {
  explicit Watch(std::vector<std::string>& log, std::string itsName) : ended(log), name(std::move(itsName)) {}
  ~Watch() override { ended.push_back(name); }
  std::vector<std::string>& ended;
  std::string name;
};

TEST(GameServices, AServiceIsFoundUnderItsOneType) {
  std::vector<std::string> ended;
  {
    Runtime runtime;
    EXPECT_EQ(GameServices::FindService<IClock>(), nullptr);
    Watch& first = GameServices::RegisterService<IClock>(std::make_unique<Watch>(ended, "first"));
    EXPECT_EQ(GameServices::FindService<IClock>(), &first);
    EXPECT_EQ(GameServices::FindService<Watch>(), nullptr);
    EXPECT_THROW(GameServices::GetService<Watch>(), std::logic_error);

    GameServices::RegisterService<IClock>(std::make_unique<Watch>(ended, "second"));
    EXPECT_TRUE(ended.empty()) << "others may still hold it";
    {
      Watch screen(ended, "screen");
      GameServices::RegisterService<IClock>(screen);
      EXPECT_EQ(GameServices::FindService<IClock>(), &screen);
    }
    // The slot doesn't fall back to "second", though the registry still owns that service.
    EXPECT_EQ(GameServices::FindService<IClock>(), nullptr) << "it is held weakly";
    GameServices::RegisterService<IClock>(first);
    GameServices::RegisterService<IClock>(nullptr);
    EXPECT_EQ(GameServices::FindService<IClock>(), nullptr);
  }
  // The screen ended with its block. The end of the runtime then destroyed the owned services,
  // last registered first.
  EXPECT_EQ(ended, (std::vector<std::string>{"screen", "second", "first"}));
}

}  // namespace
}  // namespace KvKit
