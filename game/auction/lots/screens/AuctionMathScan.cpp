/*
 * Sweeps a grid through a room whenever the calculator's signal arrives. AddMathScan builds a
 * carriage at the back of the room and hides the grid on it. The signal shows the grid, slides the
 * carriage to the front and hides the grid again.
 */
#include "game/auction/lots/screens/AuctionMathScan.h"

#include "engine/motion/Tween.h"
#include "engine/ui/Widgets.h"
#include "engine/ui/WorldView.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/auction/match/PowerUseSignals.h"

namespace Gavelon {

static constexpr double ScanSeconds = 4;
static constexpr float GridResolution = 2;

void AuctionMathScan::Created() {
  // Read once, so the depth has to be set before the component is added.
  restingDepth = GetObject().Position.z;
  GameServices::GetService<SignalDispatcher>().AddListener<CalculatorScanSignal>(*this, [this] { Scan(); });
}

void AuctionMathScan::Scan() {
  Object& carriage = GetObject();
  // A new signal may come during a scan: the old tween has to stop before the sweep starts again
  // from the back.
  KillTweens(carriage);
  carriage.Position.z = restingDepth;
  grid->SetActive(true);
  TweenTo(*this, carriage, &Object::Position, &Vector3::z, 0, ScanSeconds).SetEase(Ease::Linear).OnComplete([this] {
    GetObject().Position.z = restingDepth;
    grid->SetActive(false);
  });
}

void AddMathScan(Object& room, float width, float depth) {
  Object& carriage = room.AddChild("MathScan");
  carriage.Position.z = depth;
  // Twice as wide as high: a width of 400 gives 800 by 400.
  Card& card = AddWidget<Card>(carriage, "ScanGrid").Sized(width * GridResolution, width * GridResolution / 2);
  card.Pivot = Anchor::Bottom;
  card.Resolution = GridResolution;
  card.GetObject().SetActive(false);
  AddImage(card, "Lines", "Powers/grid").Filling().Style.keepsAspect = false;
  carriage.Add<AuctionMathScan>().grid = card.GetObject();
}

}  // namespace Gavelon
