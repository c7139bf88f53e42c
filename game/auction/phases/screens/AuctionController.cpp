#include "game/auction/phases/screens/AuctionController.h"

#include <utility>

#include "engine/core/Scenes.h"
#include "engine/core/Waits.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalBoard.h"
#include "framework/core/signals/WaitForSignal.h"
#include "game/auction/hud/HudSignals.h"
#include "game/auction/hud/screens/LotFinishedUI.h"
#include "game/auction/match/InspectAnalyticsSignal.h"
#include "game/auction/match/MatchAnalytics.h"
#include "game/auction/phases/screens/WaitingRoom.h"
#include "game/auction/results/CachedRoom.h"
#include "game/auction/results/screens/CollectSequence.h"
#include "game/auction/room/AuctionConnectionService.h"
#include "game/auction/room/AuctionSignals.h"
#include "game/characters/avatars/AvatarPhotoBoothView.h"
#include "game/core/analytics/AnalyticsService.h"
#include "game/core/audio/BgmManager.h"
#include "game/core/constants/AssetConstants.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/router/RouterService.h"

namespace Gavelon {

namespace {

constexpr const char* OpponentAvatarIds[] = {"1", "2", "3"};

void OpenRouter(RoutingSource source) { GameServices::GetService<RouterService>().OpenRouter(source); }

}  // namespace

// ---- set-up ----

void AuctionController::Created() {
  instance = *this;
  const bool isOnline = !ConnectToAuctionRoom(GameServices::GetService<AuctionConnectionService>());
  if (!room) return;
  opponentAvatars = RequestOpponentAvatars();
  System<Scenes>().LoadAdditive(SceneNameConstants::AuctionWorld);
  Subscribe();
  content->SetActive(true);
  if (isOnline) StartOnlineMatch();

  auto& analytics = GameServices::GetService<AnalyticsService>();
  analytics.LogLoadToReconnect();
  if (!room->Reconnected()) GameServices::GetService<MatchAnalytics>().IncrementAuctionsPlayed();
  analytics.UpdateCurrentScreen("Auction");
}

void AuctionController::Destroyed() {
  if (auto* board = GameServices::FindService<SignalBoard>()) board->Unpublish<InspectAnalyticsSignal>();
}

bool AuctionController::ConnectToAuctionRoom(AuctionConnectionService& connectionService) {
  room = connectionService.GetConnectedRoom();
  if (room) return false;
  KvDebug::LogError("There is no connected auction room!");
  OpenRouter(RoutingSource::Disconnected);
  return true;
}

void AuctionController::Subscribe() {
  auto& signals = GameServices::GetService<SignalDispatcher>();
  signals.AddListener<Gavelon::OnBidButtonClicked>(*this, [this] { OnBidButtonClicked(); });
  signals.AddListener<OnSelectEmojiSignal>(*this, [this](const auto& emoji) { room->SendEmoji(emoji.emojiId); });
  signals.AddListener<OnLotInspectSignal>(*this, [this](const auto& lot) { OnLotInspect(lot.LotIndex); });
  signals.AddListener<OnLotStartedSignal>(*this, [this](const auto& lot) { OnLotStarted(lot.LotIndex); });
  signals.AddListener<OnLotFinishedSignal>(*this, [this](const auto& lot) { OnLotFinished(lot.LotIndex); });
}

void AuctionController::OnBidButtonClicked() {
  if (room->GetAuctionStatus() == AuctionStatus::PLAY && room->GetCurrentLotStatus() == LotStatus::PLAY)
    room->SendBid();
}

void AuctionController::StartOnlineMatch() {
  room->OnRoomDisconnect.Listen(*this, [] { OpenRouter(RoutingSource::Disconnected); });
  room->OnRoomResultFailed.Listen(*this, [this] {
    room->LeaveRoom();
    OpenRouter(RoutingSource::ResultFailed);
  });
  if (room->GetCurrentLotIndex() == 0 && room->GetCurrentLotStatus() != LotStatus::FINISHED)
    PlayIntro();
  else
    room->SendLotReady();
  ResumeCurrentLot();
}

// The signals of the phase that the room is in came before this scene existed.
void AuctionController::ResumeCurrentLot() {
  const int lot = room->GetCurrentLotIndex();
  if (IsLotIn(lot, LotStatus::INSPECT)) OnLotInspect(lot);
  if (IsLotIn(lot, LotStatus::PLAY)) OnLotStarted(lot);
  if (IsLotIn(room->GetLotCount() - 1, LotStatus::FINISHED)) RunEndgameFlow();
}

// A match that is played on, or again, keeps its faces, unless the game was killed before they were drawn.
Task<> AuctionController::RequestOpponentAvatars() {
  const auto& avatars = GameServices::GetService<AvatarController>();
  AvatarRequestPhotoSignal request;
  const bool keepsFaces = room->Reconnected() || IsOnboarding();
  for (const char* id : OpponentAvatarIds)
    if (!keepsFaces || !avatars.Exists(id, AvatarImageSize::ZOOM)) request.AddRandom(id);
  co_await GameServices::GetService<AvatarPhotoBoothView>().TakePhotos(std::move(request));
}

Task<> AuctionController::PlayIntro() {
  if (room->GetAuctionStatus() == AuctionStatus::WAITING) {
    co_await WaitForSignal<OnAuctionStartedSignal>(GameServices::GetService<SignalDispatcher>());
    co_await waitingPanel->Opened();
  }
  LogMatchStartedEvent();
  GameServices::GetService<BgmManager>().PlayBgm(BGMFiles::Auction);
  co_await System<Scenes>().LoadAdditive(SceneNameConstants::MatchmakingUI);
  co_await Seconds(matchmakingTime);
  System<Scenes>().Unload(SceneNameConstants::MatchmakingUI);
  room->SendLotReady();
}

void AuctionController::LogMatchStartedEvent() { GameServices::GetService<MatchAnalytics>().LogMatchStarted(*room); }
void AuctionController::LogMatchFinished() { GameServices::GetService<MatchAnalytics>().LogMatchFinished(*room); }

// ---- the phases of a lot ----
// After a lost connection, the signals of several lots arrive in one frame. Only a lot that is still open gets screens.

bool AuctionController::IsLotIn(int lotIndex, LotStatus status) const {
  return room->GetCurrentLotIndex() == lotIndex && room->GetCurrentLotStatus() == status;
}

void AuctionController::EnterLot(int lotIndex) {
  if (std::exchange(shownLot, lotIndex) == lotIndex) return;
  lotPauses.StopAll();
  UnloadLotScreens();
}

void AuctionController::UnloadLotScreens() {
  for (const char* scene : {SceneNameConstants::InspectUI, SceneNameConstants::AuctionUI,
                            SceneNameConstants::AuctioneerUI, SceneNameConstants::LotFinishedUI})
    System<Scenes>().Unload(scene);
  isAuctionUILoaded = false;
}

void AuctionController::OnLotInspect(int lotIndex) {
  EnterLot(lotIndex);
  lotPauses.Add(LoadInspectUI(lotIndex));
}

Task<> AuctionController::LoadInspectUI(int lotIndex) {
  co_await Seconds(auctionInspectDelay);
  if (IsLotIn(lotIndex, LotStatus::INSPECT)) System<Scenes>().LoadAdditive(SceneNameConstants::InspectUI);
  LoadAuctionUI();
}

void AuctionController::OnLotStarted(int lotIndex) {
  EnterLot(lotIndex);
  if (IsLotIn(lotIndex, LotStatus::PLAY)) LoadAuctionUI();
}

void AuctionController::LoadAuctionUI() {
  if (std::exchange(isAuctionUILoaded, true)) return;
  System<Scenes>().LoadAdditive(SceneNameConstants::AuctionUI);
  System<Scenes>().LoadAdditive(SceneNameConstants::AuctioneerUI);
}

void AuctionController::OnLotFinished(int lotIndex) {
  EnterLot(lotIndex);
  if (room->IsOwnLot(lotIndex)) GameServices::GetService<MatchAnalytics>().IncrementLockersBought(1);
  lotPauses.StopAll();
  lotPauses.Add(ShowSale(lotIndex));
}

Task<> AuctionController::ShowSale(int lotIndex) {
  co_await Seconds(AuctioneerFinishDelay);
  System<Scenes>().Unload(SceneNameConstants::AuctioneerUI);
  KvApp::Audio().PlaySound("loc_storage_stinger_sold");
  if (const auto owner = room->GetLotOwner(lotIndex)) {
    if (const Ref<Object> panel = co_await System<Scenes>().LoadAdditive(SceneNameConstants::LotFinishedUI))
      panel->Get<LotFinishedUI>()->Init(*owner, room->GetLotProfit(lotIndex), room->GetLotBidValue(lotIndex),
                                        GetPlayerAvatarId(*owner));
    co_await Seconds(LotFinishedDelay);
  }
  UnloadLotScreens();
  if (lotIndex >= room->GetLotCount() - 1) RunEndgameFlow();
}

// ---- the end ----

void AuctionController::StoreProgress(const CachedRoom& match) {
  PersistLastAuctionData(*room);
  UpdatePlayerProgression(*this, match);
}

Task<> AuctionController::RunEndgameFlow() {
  co_await Until([this] { return room->GetAuctionStatus() == AuctionStatus::REWARDS; });
  const CachedRoom cachedRoom = CacheRoomData(*room);
  room->LeaveRoom();
  GameServices::GetService<BgmManager>().PlayBgm(BGMFiles::Results);
  StoreProgress(cachedRoom);
  co_await CollectAuctionReward(*this, cachedRoom.WonLots());
  LogMatchFinished();
  GameServices::GetService<MatchAnalytics>().LogInspectAnalytics(*room, IsOnboarding());
  System<Scenes>().LoadAdditive(SceneNameConstants::ResultsSceneUI);
}

}  // namespace Gavelon
