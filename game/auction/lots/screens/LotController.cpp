/*
 * Leads the row of storage rooms through the phases of the match. Signals call the phase handlers,
 * which look up the lot's display by its index, change it and steer the camera. Waiting steps run
 * as tasks in `pauses`, which the next phase stops, so that no step of an old phase comes late. A
 * scene that starts in the middle of a match calls the same handlers from Resume, after it has put
 * the camera in place.
 */
#include "game/auction/lots/screens/LotController.h"

#include <cmath>

#include "engine/core/Waits.h"
#include "engine/data/Format.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/auction/lots/LotSignals.h"
#include "game/auction/lots/screens/Scenery.h"
#include "game/auction/lots/screens/StorageRoom.h"
#include "game/auction/match/screens/Match.h"
#include "game/core/constants/AssetConstants.h"

namespace Gavelon {
namespace {

constexpr double SalePause = Match::LotFinishedDelay + Match::AuctioneerFinishDelay;
constexpr double ReadyDelay = 1.5;

}  // namespace

// ---- set-up ----

void LotController::Started() {
  if (!Match::GetInstance()) return;
  Subscribe();
  // The displays then come with OnAuctionStartedSignal or, at the latest, with the first lot that
  // opens.
  if (Room().GetAuctionStatus() == AuctionStatus::WAITING) return;
  CreateStorageDisplays();
  if (!storageDisplays.empty()) Resume();
}

void LotController::Subscribe() {
  auto& signals = GameServices::GetService<SignalDispatcher>();
  signals.AddListener<OnAuctionStartedSignal>(*this, [this] { CreateStorageDisplays(); });
  signals.AddListener<OnLotInspectSignal>(*this, [this](const auto& lot) { OnLotInspect(lot.LotIndex); });
  signals.AddListener<OnLotStartedSignal>(*this, [this](const auto& lot) { OnLotStarted(lot.LotIndex); });
  signals.AddListener<OnLotFinishedSignal>(*this, [this](const auto& lot) { OnLotFinished(lot.LotIndex, SalePause); });
  signals.AddListener<OnLotEffectSignal>(*this, [this](const auto& effect) { OnLotEffect(effect); });
  signals.AddListener<MoveToNextLotSignal>(*this, [this](const auto& lot) { MoveCameraToLotAtIndex(lot.LotIndex); });
}

// Adds the displays that are missing: the start of a match is announced again after each rejoin, and the tutorial's
// room gets its lots late.
void LotController::CreateStorageDisplays() {
  if (std::ssize(storageDisplays) >= Room().GetLotCount()) return;
  const std::string key = StorageKey();
  const Floor floor = Floor::Read();
  // Displays are only appended, so a display's place in the vector is its lot index. Lot 2 stands
  // at x = 802, and its room is built with the number 3.
  for (int index = int(storageDisplays.size()); index < Room().GetLotCount(); ++index) {
    StorageDisplay& display = AddStorageRoom(view->GetObject(), key, index + 1, floor);
    display.GetObject().Position.x = lotWidth * float(index);
    display.Distribute(Room(), index);
    storageDisplays.emplace_back(display);
    if (index == Room().GetCurrentLotIndex()) display.DrawAhead();
  }
}

// The signals up to the room's current phase came before this scene existed.
void LotController::Resume() {
  // An index past the end counts as the last lot: with 4 lots, 4 becomes 3. Setting cameraLot here
  // tells OpenLot that the camera is already in place, so it starts no travel.
  const int current = cameraLot = std::min(Room().GetCurrentLotIndex(), Room().GetLotCount() - 1);
  cameraMover->CM_CameraControls->Position.x = lotWidth * float(current);
  for (int index = 0; index < current; ++index)
    DisplayOf(index)->ShowSale(Room().IsOwnLot(index) ? "reconnectWinner" : "sold");
  const LotStatus status = Room().GetCurrentLotStatus();
  if (status == LotStatus::INSPECT) OnLotInspect(current);
  if (status == LotStatus::PLAY) OnLotStarted(current);
  // The sale came before this scene, so its pause is left out. The travel and ReadyDelay still
  // come before the report.
  if (status == LotStatus::FINISHED) OnLotFinished(current, 0);
}

StorageDisplay* LotController::DisplayOf(int lotIndex) const {
  if (lotIndex >= 0 && lotIndex < std::ssize(storageDisplays)) return storageDisplays[std::size_t(lotIndex)].Get();
  KvDebug::LogError(Format("[LotController] Lot {0} has no display.", lotIndex));
  return nullptr;
}

// ---- the phases of a lot ----

void LotController::OpenLot(int lotIndex) {
  CreateStorageDisplays();
  // A DoMoveToNextLot that is still waiting would otherwise report the player as ready for a lot
  // that is already open.
  pauses.StopAll();
  StorageDisplay* display = DisplayOf(lotIndex);
  if (!display) return;
  display->Open();
  // cameraLot is also the destination of a travel under way, so a camera that is coming here isn't
  // sent again.
  if (cameraLot != lotIndex) MoveCameraToLotAtIndex(lotIndex);
}

void LotController::OnLotInspect(int lotIndex) {
  KvDebug::Log("[LotController] Inspect phase started.");
  KvApp::Audio().PlaySound("sfx_padlock");
  OpenLot(lotIndex);
  if (!Match::GetInstance()->IsOnboarding()) pauses.Add(HoldZoom());
}

// Locks the zoom after a delay. As one of the `pauses` it is dropped when play starts earlier;
// otherwise it would lock the view again after OnLotStarted had released it.
Task<> LotController::HoldZoom() {
  co_await Seconds(Match::auctionInspectDelay);
  cameraMover->StartInspect(true);
}

void LotController::OnLotStarted(int lotIndex) {
  KvDebug::Log("[LotController] Play phase started.");
  OpenLot(lotIndex);
  // Ends the locked zoom of the inspection: from now on the view is zoomed only between StartZoom
  // and FinishtZoom.
  cameraMover->StartInspect(false);
  DoPostponedEffectSignal(lotIndex);
}

void LotController::OnLotFinished(int lotIndex, double pause) {
  KvDebug::Log("[LotController] Finished lot phase started.");
  pauses.StopAll();
  cameraMover->FinishInspect();
  StorageDisplay* display = DisplayOf(lotIndex);
  if (!display) return;
  display->ShowSale();
  // The last lot has no successor: its highlight stays, the camera remains, and no report is sent.
  if (lotIndex >= Room().GetLotCount() - 1) return;
  display->RemoveHighlightEffect();
  if (!Match::GetInstance()->IsOnboarding()) pauses.Add(DoMoveToNextLot(pause, lotIndex + 1));
}

// ---- the camera ----

Task<> LotController::DoMoveToNextLot(double initialDelay, int lotIndex) {
  co_await Seconds(initialDelay);
  co_await MoveCameraToLotAtIndex(lotIndex);
  DisplayOf(lotIndex)->DrawAhead();  // now, because nobody notices a long frame while the picture stands still
  co_await Seconds(ReadyDelay);
  Room().SendLotReady();
}

Tween LotController::MoveCameraToLotAtIndex(int lotIndex) {
  KvApp::Audio().PlaySound("sfx_storage_move");
  cameraLot = lotIndex;
  Object& rig = *cameraMover->CM_CameraControls;
  const float x = lotWidth * float(lotIndex);
  // The time grows with the distance, so the average speed stays the same. With the rig's y and z
  // at 0, two lots take 3 s, and a travel that starts halfway between two lots takes 0.75 s.
  const double seconds = cameraMoveDuration * std::hypot(x - rig.Position.x, rig.Position.y, rig.Position.z) / lotWidth;
  // The old travel would go on writing the same x. The new one starts from where the rig is now,
  // so the picture doesn't jump.
  travel.Kill();
  travel = TweenValue(*this, rig.Position.x, x, seconds, [&rig](float now) { rig.Position.x = std::round(now); });
  return travel.Of(rig).SetEase(Ease::OutQuad);
}

// ---- skills ----

void LotController::OnLotEffect(const OnLotEffectSignal& signal) {
  // Before play, the effect is only noted, together with the current lot. OnLotStarted applies it
  // once that lot is open.
  if (Room().GetCurrentLotStatus() == LotStatus::PLAY)
    ApplyLotEffectSignal(Room().GetCurrentLotIndex(), signal);
  else
    postponedEffects.push_back({Room().GetCurrentLotIndex(), signal});
}

void LotController::ApplyLotEffectSignal(int lotIndex, const OnLotEffectSignal& signal) {
  StorageDisplay* display = DisplayOf(lotIndex);
  if (!display) return;
  display->ApplyHighlightEffect(signal.highlight);
  display->ApplyXRayEffect(signal.xray);
}

void LotController::DoPostponedEffectSignal(int lotIndex) {
  // In the order of arrival, so a later effect is applied on top of an earlier one.
  for (const PostponedEffect& effect : postponedEffects)
    if (effect.lotIndex == lotIndex) ApplyLotEffectSignal(lotIndex, effect.signal);
}

}  // namespace Gavelon
