/*
 * Sets up the one running game, steps it through a frame and takes it down again. Frame passes
 * control from the clock to posted work, components, animations and scene changes in a fixed
 * order. The destructor ends tasks and scenes while `current` still points here, since CloseAll
 * looks up the World through it.
 */
#include "engine/core/Runtime.h"

#include <algorithm>
#include <cassert>

#include "engine/core/Clock.h"
#include "engine/core/Console.h"
#include "engine/core/Loop.h"
#include "engine/core/Scenes.h"
#include "engine/core/World.h"

namespace Engine {

Runtime* Runtime::current = nullptr;

Runtime::Runtime() {
  assert(!current && "One game runs at a time");
  current = this;
  Get<Console>();
  Get<Clock>();
  Get<Loop>();
  Get<World>();
  Get<Scenes>();
}

Runtime::~Runtime() {
  // Stop the tasks while everything they use still exists, and then those that the Destroyed hooks have started.
  Get<Loop>().StopAllTasks();
  Get<Scenes>().CloseAll();
  Get<Loop>().StopAllTasks();
  Get<World>().RunDestructions();
  while (!owned.empty()) {
    const size_t id = owned.back().id;
    std::shared_ptr<void> last = std::move(owned.back().system);
    // Popped before the reset, so that a system created by this destructor becomes the next one to
    // go.
    owned.pop_back();
    last.reset();
    systems[id] = nullptr;
  }
  current = nullptr;
}

void Runtime::Frame(double seconds) {
  Get<Clock>().Advance(seconds);
  Loop& loop = Get<Loop>();
  World& world = Get<World>();
  loop.RunPosted();
  world.RunStarted();
  world.RunUpdate();
  loop.RunNextFrame();
  loop.Moving();
  world.RunLateUpdate();
  loop.RunEndOfFrame();
  world.RunDestructions();
  Get<Scenes>().RunChanges();
  world.RunDestructions();
  loop.LogUnobservedFailures();
}

size_t Runtime::NextId() {
  static size_t count = 0;
  return count++;
}

void Runtime::Put(size_t id, void* system, std::shared_ptr<void> made) {
  // Ids count across all Runtimes, so a first id of 5 grows the list to 6, with nulls below it.
  if (id >= systems.size()) systems.resize(id + 1);
  systems[id] = system;
  owned.push_back({id, std::move(made)});
}

}  // namespace Engine
