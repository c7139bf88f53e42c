#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/auction/match/screens/AuctionController.h"
#include "game/auction/room/AuctionSignals.h"
#include "game/settings/qa/screens/QATool.h"

namespace Gavelon {

namespace {

IAuctionRoom& Room() {
  const auto match = AuctionController::GetInstance();
  if (!match) throw NotAvailable("No auction controller was found.");
  return match->Room();
}

// The field always names the lot that comes next.
void FollowLots(QAToolView& tool) {
  GameServices::GetService<SignalDispatcher>().AddListener<OnLotFinishedSignal>(
      tool, [&tool](const auto& sold) { tool.SetText("currentLotIndex", std::to_string(sold.LotIndex + 1)); });
}

void ApplyStopPower(QAToolView& tool) {
  const IAuctionRoom& room = Room();
  const int index = tool.NumberOf("TargetIndex");
  const auto enemies = room.GetEnemiesData();
  if (index < 0 || index >= std::ssize(enemies)) throw NotAvailable("Invalid enemy index.");
  Room().SendPower("stop", enemies[static_cast<std::size_t>(index)].PlayerId);
}

}  // namespace

QATool OnlineQATool() {
  using enum QAControl::Kind;
  return {
      .Tab = "Match",
      .Name = "OnlineQATool",
      .Controls = {{Field, "currentLotIndex", "Next lot"},
                   {Button, "ApplyCalculatorPower", "Use calculator", [](auto&) { Room().SendPower("calculator"); }},
                   {Button, "ApplyBuyCalculatorPower", "Buy calculators",
                    [](auto&) { Room().ReloadPowerAmount("calculator"); }},
                   {Field, "TargetIndex", "Opponent: 0, 1, 2"},
                   {Button, "ApplyStopPower", "Stop opponent", ApplyStopPower},
                   {Button, "ApplyBuyStopPower", "Buy stops", [](auto&) { Room().ReloadPowerAmount("stop"); }}},
      .Created = FollowLots};
}

}  // namespace Gavelon
