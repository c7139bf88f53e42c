#pragma once

#include <utility>

#include "engine/core/Scenes.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalBoard.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Passes a record of parameters to the scene of one load. The record is published on the signal board just before that
// scene is built, so two loads in one frame can't overwrite each other's, and a cancelled load publishes nothing. The
// scene consumes it in its build function, in `Created` or in `Started`.
//
//   System<Scenes>().Load(RouterService::SceneName, WithRecord(RoutingRequest{source}));
template <class Record>
Scenes::BeforeBuild WithRecord(Record record) {
  return [record = std::move(record)] { GameServices::GetService<SignalBoard>().Publish(record); };
}

}  // namespace Gavelon
