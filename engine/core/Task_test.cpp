/*
 * Tests tasks, completions, events, locks and waits by driving a runtime frame by frame. The
 * coroutines and listeners append words to a shared list of steps, which shows what ran and in
 * which order, while a second list collects what reaches the console. A coroutine runs inside the
 * call that creates it up to its first real wait. After that it needs the frame loop, so checks
 * placed between Frames calls pin down the frame in which something happens.
 */
#include "engine/core/Task.h"

#include <gtest/gtest.h>
#include <map>

#include "engine/core/Console.h"
#include "engine/core/Lock.h"
#include "engine/core/Waits.h"
#include "testing/Memory.h"

namespace Engine {
namespace {

class TaskTest : public testing::Test {
 protected:
  TaskTest() {
    System<Console>().quiet = true;
    listening =
        System<Console>().Written.Listen([this](const ConsoleMessage& message) { console.emplace_back(message.text); });
  }
  void Frames(int count, double seconds = 0.1) {
    while (count-- > 0) runtime.Frame(seconds);
  }

  // Members are destroyed in reverse order: the listener goes before the runtime, and both lists
  // outlive the runtime and anything that may still write to them during its shutdown.
  std::vector<std::string> console;
  std::vector<std::string> steps;
  Runtime runtime;
  Subscription listening;
};

// Logs from its destructor, so a step appears when a coroutine's locals are destroyed, whether it
// ran to its end or was cancelled while suspended.
struct Note {
  std::vector<std::string>* steps;
  std::string text;
  ~Note() { steps->push_back(text); }
};

class Worker : public Owner {
 public:
  explicit Worker(std::vector<std::string>& log) : steps(log) {}
  // Ends the tasks while this object is still whole, because their frames refer to it.
  ~Worker() { CancelAll(); }

  // A full run logs "worked" and then "left", since the note is destroyed after the body. A
  // cancelled run logs just "left".
  Task<int> Work(int frames) {
    Note leaving{&steps, "left"};
    for (int i = 0; i < frames; ++i) co_await NextFrame();
    steps.push_back("worked");
    co_return frames;
  }
  Task<> Nested() {
    Note leaving{&steps, "nested left"};
    // The temporary handle is moved into the awaiter. That leaves two references to the inner
    // task, the awaiter's and the coroutine's own, which is the count at which stopping the outer
    // task stops the inner one too.
    co_await Work(100);
  }

  std::vector<std::string>& steps;
};

Task<int> Immediately(int value) { co_return value; }

Task<int> Sum(int count) {
  int sum = 0;
  for (int i = 0; i < count; ++i) sum += co_await Immediately(1);
  co_return sum;
}

// Each level suspends on the next one, and the results add up on the way back: Depth(3) gives 0 +
// 1 + 1 + 1 = 3.
Task<int> Depth(int levels) {
  if (levels == 0) {
    co_await NextFrame();
    co_return 0;
  }
  co_return 1 + co_await Depth(levels - 1);
}

TEST_F(TaskTest, RunsAtOnceToItsFirstWaitAndGoesOnInTheFrameLoop) {
  Worker worker(steps);
  Task<int> task = worker.Work(2);
  EXPECT_TRUE(steps.empty());
  // This frame ends the first of two waits and reaches the second. The next frame leaves the loop.
  Frames(1);
  EXPECT_TRUE(task.IsRunning());
  Frames(1);
  EXPECT_EQ(task.Result(), 2);
  EXPECT_EQ(steps, (std::vector<std::string>{"worked", "left"}));
}

TEST_F(TaskTest, AMillionAwaitsThatFinishAtOnceGrowNothing) {
  // A first, shorter run gets one-time allocations out of the way before memory is measured. With
  // a limit of 1,000 bytes for a million awaits, even one byte kept per await would fail.
  EXPECT_EQ(Sum(1000).Result(), 1000);
  const size_t before = Testing::AllocatedBytes();
  Task<int> sum = Sum(1'000'000);
  EXPECT_EQ(sum.Result(), 1'000'000);
  EXPECT_LT(Testing::AllocatedBytes(), before + 1'000);
}

TEST_F(TaskTest, ALongChainEndsWithoutGrowingTheStack) {
  Task<int> chain = Depth(2000);
  // One frame is enough for all levels: a coroutine that runs to its end hands its awaiters to the
  // loop's ready list, so they resume in the same step without nesting inside each other.
  Frames(1);
  EXPECT_EQ(chain.Result(), 2000);
}

TEST_F(TaskTest, IsCancelledWithItsOwnerAndNotifiesItsAwaiters) {
  auto worker = std::make_unique<Worker>(steps);
  // The lambda gets everything as parameters, because its closure is a temporary that is gone when
  // the coroutine resumes. It has no owner, so it survives the worker.
  auto awaiting = [](Task<int> task, std::vector<std::string>& log) -> Task<> {
    try {
      co_await task;
    } catch (const TaskCancelled&) {
      log.push_back("cancelled");
    }
  }(worker->Work(5), steps);
  worker.reset();
  // Destroying the worker destroys the frame at once, but the awaiter is posted and learns of it
  // in the next frame.
  EXPECT_EQ(steps, (std::vector<std::string>{"left"}));
  Frames(1);
  EXPECT_EQ(steps, (std::vector<std::string>{"left", "cancelled"}));
  EXPECT_TRUE(awaiting.HasSucceeded());
  EXPECT_TRUE(System<Loop>().RunningTasks().empty());
}

Task<> AwaitDeeply(Task<> awaited, int levels) {
  if (levels > 0)
    co_await AwaitDeeply(awaited, levels - 1);
  else
    co_await awaited;
}

TEST_F(TaskTest, ACancellationPassesThroughAllWhoAwaitEachOther) {
  auto worker = std::make_unique<Worker>(steps);
  // None of the awaiting coroutines has an owner, since a Task parameter isn't one. Each is
  // cancelled by the TaskCancelled it doesn't catch, not by the worker's end.
  const Task<> awaiting = AwaitDeeply(worker->Nested(), 10);
  worker.reset();
  Frames(1);
  EXPECT_TRUE(awaiting.Failure());
}

Task<> HandleErrors(Ref<Worker> owner, Task<> awaited) {
  try {
    co_await awaited;
  } catch (const std::exception&) {
    owner->steps.push_back("taken for an error");
  }
}

TEST_F(TaskTest, AnUncaughtCancellationIsNoErrorButAWarning) {
  Worker worker(steps);
  auto screen = std::make_unique<Worker>(steps);
  std::optional<Completion<>> dropped(std::in_place);
  const Task<> awaiting = HandleErrors(worker, dropped->Task());
  HandleErrors(*screen, dropped->Task());
  // The tasks share the result but not its source, so dropping the Completion cancels them
  // although handles remain.
  dropped.reset();
  // The second coroutine's resumption is already posted. Destroying its frame takes it out of that
  // list, so it never sees the exception and writes no warning.
  screen.reset();
  Frames(3);
  EXPECT_TRUE(steps.empty());
  EXPECT_THROW(std::rethrow_exception(awaiting.Failure()), TaskCancelled);
  ASSERT_EQ(console.size(), 1u) << "only for the task whose owner is alive";
  EXPECT_TRUE(console[0].contains("HandleErrors"));
}

// For a member function, the first parameter is a reference to its object.
template <class... Parameters>
concept CoroutineCompiles = requires { sizeof(typename std::coroutine_traits<Task<>, Parameters...>::promise_type); };
struct ForgotOwner {};

static_assert(CoroutineCompiles<Worker&, int> && CoroutineCompiles<const Worker&> && CoroutineCompiles<Ref<Worker>>);
static_assert(CoroutineCompiles<> && CoroutineCompiles<std::string>);
// A reference to a class that isn't an Owner selects the coroutine_traits specialization whose
// promise type is never defined, so sizeof fails and the concept is false.
static_assert(!CoroutineCompiles<ForgotOwner&, int> && !CoroutineCompiles<const ForgotOwner&>);
static_assert(!CoroutineCompiles<Ref<Lock>>, "It looks like an owner, but can't be one");

TEST_F(TaskTest, StoppingATaskTakesAlongWhatItAloneWaitsFor) {
  Worker worker(steps);
  Task<> nested = worker.Nested();
  Frames(1);
  nested.Stop();
  // The awaiter is destroyed before the locals of the outer frame, and its destructor stops the
  // inner task. Hence "left" comes first.
  EXPECT_EQ(steps, (std::vector<std::string>{"left", "nested left"}));
  Frames(3);
  EXPECT_TRUE(nested.IsFinished());
  EXPECT_TRUE(System<Loop>().RunningTasks().empty());
}

Task<> StopItself(Ref<Worker>, Task<>& self, std::vector<std::string>& steps) {
  co_await NextFrame();
  // The frame is executing, so Stop just marks it as ending. The next co_await suspends it and
  // destroys it there, before "too far".
  self.Stop();
  steps.push_back("still running");
  co_await NextFrame();
  steps.push_back("too far");
}

TEST_F(TaskTest, ARunningTaskThatIsStoppedEndsAtItsNextWait) {
  Worker worker(steps);
  Task<> self;
  // The coroutine is already waiting for a frame when its handle is assigned, so self is set by
  // the time the body reads it.
  self = StopItself(worker, self, steps);
  Frames(3);
  EXPECT_EQ(steps, (std::vector<std::string>{"still running"}));
  EXPECT_TRUE(self.IsFinished());
}

Task<int> Fail() {
  co_await NextFrame();
  throw std::runtime_error("no such lot");
}

TEST_F(TaskTest, ExceptionsReachTheAwaiterOrElseTheConsole) {
  auto caught = []() -> Task<std::string> {
    try {
      co_await Fail();
    } catch (const std::runtime_error& error) {
      co_return error.what();
    }
    co_return "nothing";
  }();
  Frames(1);
  EXPECT_EQ(caught.Result(), "no such lot");
  EXPECT_TRUE(console.empty());

  // Nobody keeps this handle. The coroutine holds the last reference, so the failure is logged as
  // soon as its frame is gone, without the grace period of a kept task.
  Fail();
  Frames(1);
  ASSERT_EQ(console.size(), 1u);
  EXPECT_NE(console[0].find("no such lot"), std::string::npos);
}

TEST_F(TaskTest, AKeptTaskThatFailsIsLoggedOnceUnlessSomebodyLooksByTheNextFrame) {
  Task<int> kept = Fail();
  const Task<int> polled = Fail();
  TaskGroup group;
  group.Add(Fail());
  auto polling = [](Task<int> task) -> Task<> {
    co_await Until([&] { return task.IsFinished(); });
    co_await NextFrame();
    EXPECT_TRUE(task.Failure());
  }(polled);
  Frames(2);
  EXPECT_TRUE(polling.HasSucceeded());
  // The two lines are for the kept task and the one in the group. The polled one counts as
  // observed through Failure().
  EXPECT_EQ(console.size(), 2u);

  // Dropping the last references runs the check for unobserved failures again, but logging has
  // already marked them as observed.
  kept = {};
  group.StopAll();
  Frames(2);
  EXPECT_EQ(console.size(), 2u);
}

TEST_F(TaskTest, UsingAnEmptyRefCostsALogLine) {
  // The temporary unique_ptr destroys the worker at the end of this statement, so the Ref is empty
  // from here on.
  Ref<Worker> gone = *std::make_unique<Worker>(steps);
  Event<> event;
  const Subscription listener = event.Listen([&] { gone->CancelAll(); });
  event();
  Subscription([&] { (*gone).CancelAll(); }).Cancel();
  ASSERT_EQ(console.size(), 2u);
  for (const std::string& line : console) EXPECT_TRUE(line.contains("empty Ref") && line.contains("Worker")) << line;
}

TEST_F(TaskTest, AListenerMayDestroyItsEvent) {
  // With depth 2 the first listener calls the event again twice and destroys it in the innermost
  // call. Each of the three calls then still reads its captured name, hence depth + 1 entries.
  for (const int depth : {0, 2}) {
    auto left = std::make_unique<Event<int>>();
    Subscription later;
    const Subscription first = left->Listen([&, name = std::string(40, 'a')](int nested) {
      nested > 0 ? (*left)(nested - 1) : left.reset();
      later.Cancel();
      steps.push_back(name);  // its captures are still valid
    });
    later = left->Listen([&] { steps.push_back("later"); });
    const Subscription last = left->Listen([&] { steps.push_back("last"); });
    (*left)(depth);
    EXPECT_EQ(std::exchange(steps, {}), std::vector(static_cast<size_t>(depth) + 1, std::string(40, 'a')));
    EXPECT_FALSE(first || last);
  }
}

TEST_F(TaskTest, ACompletionRunsHandlersInTheCallAndCoroutinesInTheNextFrame) {
  Completion<int> completion;
  completion.Task().Then([&](const Task<int>& task) { steps.push_back("handler " + std::to_string(task.Result())); });
  auto awaiting = [](Task<int> task, std::vector<std::string>& log) -> Task<> {
    const int value = co_await task;
    log.push_back("coroutine " + std::to_string(value));
  }(completion.Task(), steps);
  completion.Complete(7);
  completion.Complete(8);
  EXPECT_EQ(steps, (std::vector<std::string>{"handler 7"}));
  Frames(1);
  EXPECT_EQ(steps, (std::vector<std::string>{"handler 7", "coroutine 7"}));

  Task<int> forgotten = Completion<int>().Task();
  EXPECT_TRUE(forgotten.IsFinished());
  EXPECT_TRUE(forgotten.Failure());
}

TEST_F(TaskTest, AHandlerMayDropWhatHasCalledIt) {
  std::map<int, Completion<>> pending;
  pending.try_emplace(1);
  // Clearing the map destroys the Completion while its Complete is still on the stack. Finish
  // holds its own reference to the state and has moved the handlers out of it.
  pending.at(1).Task().Then([&](const Task<>&) { pending.clear(); });
  pending.at(1).Complete();
  EXPECT_TRUE(pending.empty());

  // A listener that owns its subscription cancels it: once while it runs, and once while the event is destroyed.
  auto once = std::make_shared<Subscription>();
  Event<> event;
  *once = event.Listen([&steps = steps, once] { steps.push_back("once"), once->Cancel(); });
  event();
  event();
  EXPECT_EQ(steps, std::vector<std::string>{"once"});
  auto untilTheEnd = std::make_shared<Subscription>();
  *untilTheEnd = event.Listen([untilTheEnd] {});
}

TEST_F(TaskTest, AnOwnerDropsDeadSubscriptions) {
  Worker screen(steps);
  const auto fillList = [&] {
    Event<> clicked;  // of a cell that is filled again and again
    for (int i = 0; i < 10'000; ++i) {
      clicked.Clear();
      clicked.Listen(screen, [] {});
    }
  };
  // The first fill brings the owner's list to its working capacity. In the second, dead entries
  // are erased whenever the list is full, so it needn't grow for 10,000 more.
  fillList();
  const size_t before = Testing::AllocatedBytes();
  fillList();
  EXPECT_LT(Testing::AllocatedBytes(), before + 1'000);
}

TEST_F(TaskTest, AConsoleListenerThatThrowsIsReportedOnce) {
  const Subscription full = System<Console>().Written.Listen([] { throw std::runtime_error("the disk is full"); });
  LogError("no such lot");
  // One line is the error itself, the other the report of the exception. Writing that report must
  // not lead to a further one.
  EXPECT_EQ(console.size(), 2u);
}

// The list is passed as a pointer because a reference to a vector as first parameter wouldn't
// compile: a vector isn't an Owner.
Task<> Wait(std::vector<std::string>* steps, std::string name, double seconds, bool real) {
  if (real)
    co_await RealSeconds(seconds);
  else
    co_await Seconds(seconds);
  steps->push_back(std::move(name));
}

TEST_F(TaskTest, WaitsFollowTheirClock) {
  System<Clock>().SetScale(0.5);
  Wait(&steps, "game", 1, false);
  Wait(&steps, "real", 1, true);
  Wait(&steps, "sooner", 0.25, false);
  Wait(&steps, "nothing still lasts a frame", 0, false);
  EXPECT_TRUE(steps.empty());
  // At half speed, 9 frames of 0.125 are 1.125 real but 0.5625 game seconds, so "game" is still
  // waiting. After 17 frames the game clock is at 1.0625.
  Frames(9, 0.125);
  EXPECT_EQ(steps, (std::vector<std::string>{"nothing still lasts a frame", "sooner", "real"}));
  Frames(8, 0.125);
  EXPECT_EQ(steps.back(), "game");
}

Task<> Claim(Ref<Worker> owner, Lock& lock, std::vector<std::string>& steps, std::string name) {
  // The lock stays taken as long as this local lives, so it is released when the frame ends or is
  // destroyed.
  const Subscription turn = co_await lock;
  steps.push_back(std::move(name));
  co_await NextFrame();
}

TEST_F(TaskTest, ALockAdmitsOneTaskAtATime) {
  Lock lock;
  Worker owner(steps);
  auto screen = std::make_unique<Worker>(steps);
  Claim(owner, lock, steps, "first");
  EXPECT_EQ(steps, std::vector<std::string>{"first"}) << "one that is free is taken at once";
  Claim(*screen, lock, steps, "with a screen that goes");
  Claim(owner, lock, steps, "second");
  Claim(owner, lock, steps, "third");
  Frames(1);
  screen.reset();  // it has just been granted the lock
  // The turn of the destroyed task must pass to "second", which then logs its step in the next
  // frame.
  EXPECT_TRUE(lock.IsTaken());
  Frames(1);
  EXPECT_EQ(steps.size(), 2u);
  Frames(5);
  EXPECT_EQ(steps, (std::vector<std::string>{"first", "second", "third"}));
  EXPECT_FALSE(lock.IsTaken());

  auto service = std::make_unique<Lock>();
  Claim(owner, *service, steps, "first");
  const Task<> waiting = Claim(owner, *service, steps, "never");
  // The first task still holds its turn when the lock goes, and the waiting one must finish
  // instead of waiting forever.
  service.reset();
  Frames(2);
  EXPECT_TRUE(waiting.Failure());
}

TEST_F(TaskTest, AConditionIsTestedOnceAFrameAndMayThrow) {
  int tests = 0;
  auto waiting = [](int& count) -> Task<> { co_await Until([&count] { return ++count == 3; }); }(tests);
  Frames(1);
  EXPECT_TRUE(waiting.IsRunning());
  Frames(5);
  EXPECT_EQ(tests, 3);

  auto failing = []() -> Task<> {
    // The first test returns false so that the task suspends. The exception then comes from a
    // later test, run by the loop, and must still end up in this task.
    co_await Until([first = true]() mutable {
      if (std::exchange(first, false)) return false;
      throw std::runtime_error("gone");
    });
  }();
  Frames(1);
  EXPECT_TRUE(failing.Failure());
}

}  // namespace
}  // namespace Engine
