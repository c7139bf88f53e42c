#include "game/auction/tutorial/screens/OfflineAuctionController.h"

#include <algorithm>

#include "engine/core/Waits.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/auction/hud/HudSignals.h"
#include "game/auction/phases/screens/WaitingRoom.h"
#include "game/auction/room/AuctionSignals.h"
#include "game/core/audio/BgmManager.h"
#include "game/core/constants/AssetConstants.h"
#include "game/core/currencies/CurrencySignals.h"
#include "game/onboarding/OnboardingAnalytics.h"
#include "game/onboarding/OnboardingDAO.h"

namespace Gavelon {

using enum OnboardingActions;

namespace {

// In seconds.
constexpr double WaitForOpponents = 2;
constexpr double BeforeScript = 2;
constexpr double SilenceForMorton = 8;

}  // namespace

void OfflineAuctionController::Created() {
  AuctionController::Created();
  instance = *this;
  CanGotoResult = false;  // until the script allows it
  Open();

  // The base listens first, so the room has a bid before it is reported.
  auto& signals = GameServices::GetService<SignalDispatcher>();
  signals.AddListener<Gavelon::OnBidButtonClicked>(*this, [this] { ReportBid(); });
  signals.AddListener<OnBidButtonClickedWithoutMoney>(
      *this, [] { OnboardingAnalytics::TriggerOptionalAction(FTUEAuct1_OptionalMissBid); });
  signals.AddListener<OnLotStartedSignal>(*this, [this] { bidCount = 0; });
  signals.Dispatch(OnCurrencyOfflineSetValuesSignal{
      {{.id = "trophies", .quantity = FirstAuctionTrophies}, {.id = "rank", .quantity = FirstAuctionRank}}});
}

bool OfflineAuctionController::ConnectToAuctionRoom(AuctionConnectionService&) {
  room = roomOffline = std::make_shared<AuctionRoomOffline>(offlineLots, FirstAuctionTrophies);
  return true;
}

Task<> OfflineAuctionController::Open() {
  auto& music = GameServices::GetService<BgmManager>();
  co_await room->Connect("city", "", "");
  co_await Seconds(WaitForOpponents);
  music.PlayBgm(BGMFiles::Auction);
  roomOffline->SetAuctionStatus("PLAY");
  co_await waitingPanel->Opened();
  co_await Seconds(BeforeScript);
  music.StopBmg(BGMFiles::Auction);
  playableDirector->Play();
  co_await Seconds(SilenceForMorton);
  music.PlayBgm(BGMFiles::Auction);
}

void OfflineAuctionController::ReportBid() {
  if (room->GetAuctionStatus() != AuctionStatus::PLAY || room->GetCurrentLotStatus() != LotStatus::PLAY) return;
  constexpr OnboardingActions free[] = {FTUEAuct1_OptionalBid1, FTUEAuct1_OptionalBid2, FTUEAuct1_OptionalBid3};
  if (room->GetCurrentLotIndex() == 1)
    OnboardingAnalytics::TriggerOptionalAction(free[std::min(bidCount, 2)]);
  else if (waitingForPlayerBid)
    OnboardingAnalytics::TriggerAction(bidCount == 0 ? FTUEAuct1_Bid1 : FTUEAuct1_Bid2);
  else
    OnboardingAnalytics::TriggerOptionalAction(FTUEAuct1_MissBid1);
  waitingForPlayerBid = false;
  ++bidCount;
}

// From here on, the tutorial goes on in the lobby.
void OfflineAuctionController::StoreProgress(const CachedRoom& match) {
  AuctionController::StoreProgress(match);
  GameServices::GetService<OnboardingDAO>().SetCurrentStep(OnboardingSteps::LobbyIntroduction);
}

}  // namespace Gavelon
