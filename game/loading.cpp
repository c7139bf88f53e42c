#include "game/loading.h"

#include "engine/core/Scenes.h"
#include "engine/core/Waits.h"
#include "framework/core/analytics/KvAnalytics.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/core/persistence/SQLDatabase.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalBoard.h"
#include "framework/services/identity/IAuthProvider.h"
#include "game/ads/IAdsService.h"
#include "game/auction/room/AuctionConnectionService.h"
#include "game/auction/room/GameServerConnectionAnalytics.h"
#include "game/characters/avatars/AvatarController.h"
#include "game/characters/avatars/AvatarPhotoBoothView.h"
#include "game/characters/roster/CharacterModel.h"
#include "game/core/analytics/AnalyticsService.h"
#include "game/core/api/RequestSignals.h"
#include "game/core/audio/BgmManager.h"
#include "game/core/constants/AssetConstants.h"
#include "game/core/constants/ContentConstants.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/lobby/LobbySignals.h"
#include "game/core/profile/PlayerProfile.h"
#include "game/onboarding/OfflineDaos.h"
#include "game/onboarding/OnboardingDAO.h"
#include "game/pawnshop/shop/PawnShopModel.h"
#include "game/progression/gacha/GachaController.h"
#include "game/progression/milestones/MilestoneProgressionModel.h"
#include "game/store/StoreController.h"

namespace Gavelon {

namespace {

// A tutorial script may have been cut off.
Task<> SwitchToServerBalances(Ref<LoadingSequence>) {
  SwitchToOnlineDaos();
  co_return;
}

Task<> RefreshCharactersAndChests(Ref<LoadingSequence>) {
  const ProfileInfo profile = GameServices::GetService<PlayerProfile>().CachedProfileInfo();
  auto& characters = GameServices::GetService<CharacterModel>();
  characters.SetSelectedCharacter(profile.selectedCharacter);
  // A match that ended without a connection may have brought some.
  characters.InvalidateCachedCharacterList();
  GameServices::GetService<GachaController>().InvalidateCache();
  co_return;
}

// After a login, the account may have got further in the tutorial than this device knows. So may it when the device has
// lost its preferences.
Task<> CheckMyOnboardingProgression(Ref<LoadingSequence> loading) {
  const bool hasLoggedIn = KvPlayerPrefs::GetOrDefault(PlayerPrefsConstants::USED_SOCIAL_LOGIN_SCREEN, false);
  if (!hasLoggedIn && GameServices::GetService<OnboardingDAO>().IsKnown()) co_return;
  if (hasLoggedIn) loading->Show("LoadingMessage5");
  auto& milestones = GameServices::GetService<MilestoneProgressionModel>();
  const int rank = co_await milestones.GetCurrentRank();
  GameServices::GetService<OnboardingDAO>().ResumeAt(rank, milestones.GetLevelUnlock(UnlockId::Pawnshop));
  KvPlayerPrefs::Set(PlayerPrefsConstants::USED_SOCIAL_LOGIN_SCREEN, false);  // last, so that a failed step is repeated
}

Task<> UpdatePawnShop(Ref<LoadingSequence> loading) {
  loading->RunInBackground(GameServices::GetService<PawnShopModel>().Init());
  return {};
}

Task<> SendPendingDeliveries(Ref<LoadingSequence> loading) {
  loading->RunInBackground(GameServices::GetService<StoreController>().SendPendingDeliveries());
  return {};
}

// Moves long logs into their databases. Otherwise that could happen, and wait for the disk, in the middle of a match.
Task<> CheckpointDatabases(Ref<LoadingSequence>) {
  LibraryDatabase::Instance().Checkpoint(Sqlite::LongLog);
  GameServices::GetService<SQLDatabase>().Checkpoint(Sqlite::LongLog);
  co_return;
}

// The balances have arrived before the cities, so the properties that they set name no city yet.
Task<> UpdateUserProperties(Ref<LoadingSequence> loading) {
  loading->RunInBackground(GameServices::GetService<AnalyticsService>().UpdateCurrencyUserProperties());
  return {};
}

Task<> LogTimeToLoadConfigs(Ref<LoadingSequence>) {
  const float seconds = GameServices::GetService<AnalyticsService>().TimeSinceConnectionStart();
  KvAnalytics::Instance().SendEvent("time_to_load_config", {{"time_to_load", seconds}});
  co_return;
}

Task<> GenerateRandomAvatar(Ref<LoadingSequence> loading) {
  GameServices::GetService<AvatarController>().Model.SendUnsentAvatar();
  loading->RunInBackground(GameServices::GetService<AvatarPhotoBoothView>().EnsureMyselfPhotos());
  return {};
}

Task<> RequestAds(Ref<LoadingSequence>) {
  AdLoader::RequestAds();
  co_return;
}

Task<> SetupUserIdProperty(Ref<LoadingSequence>) {
  KvAnalytics::Instance().SetUserProperty("game_user_id", KvApp::Auth().GetGameUserId());
  co_return;
}

Task<> LoadMatchScene(Ref<LoadingSequence>) {
  GameServices::GetService<BgmManager>().PlayBgm(BGMFiles::Auction);
  GameServerConnectionAnalytics::LogReconnectionStatusSuccess();
  co_await System<Scenes>().Load(SceneNameConstants::GameMain);
}

Task<> LoadLobbyScene(Ref<LoadingSequence> loading) {
  // The full bar gets one frame, which stays on the screen while the lobby is built and drawn.
  loading->Show("", 1);
  co_await NextFrame();
  // The shop of the tutorial can't be reopened: the lobby starts its script again. One that still can't be reached
  // would lead back here.
  auto& shop = GameServices::GetService<PawnShopModel>();
  if (loading->Source() == RoutingSource::PawnShopScreen && shop.MayReopen() &&
      GameServices::GetService<OnboardingDAO>().HasFinishedOnboarding()) {
    shop.NoteReopening();
    GameServices::GetService<SignalBoard>().Publish(ReopenPawnShopSignal{});  // it has its own music
  } else {
    GameServices::GetService<BgmManager>().PlayBgm(BGMFiles::Lobby);
  }
  co_await System<Scenes>().Load(SceneNameConstants::Lobby);
}

Task<> WaitForBackground(Ref<LoadingSequence> loading) { return loading->WaitForBackground(); }

// Adds the trophies of a match that has ended without the player, or of a sale during which the game was killed. A sale
// that is still under way adds its own.
Task<> AddMissedTrophies(Ref<LoadingSequence> loading) {
  if (GameServices::GetService<PawnShopModel>().IsSelling()) co_return;
  loading->RunInBackground(GameServices::GetService<MilestoneProgressionModel>().AddMissedTrophies());
  co_await loading->WaitForBackground();
}

Task<> LoadPlayableScene(Ref<LoadingSequence> loading) {
  auto& connections = GameServices::GetService<AuctionConnectionService>();
  if (connections.HasActiveAuction()) {
    if (co_await connections.TryToReconnect()) co_return co_await LoadMatchScene(loading);
    GameServerConnectionAnalytics::LogReconnectionStatusFail();
    // The match may have been settled since the balances were loaded.
    GameServices::GetService<SignalDispatcher>().Dispatch<InvalidateInventoryAndCurrenciesSignal>();
  }
  if (!connections.HasActiveAuction()) co_await AddMissedTrophies(loading);
  co_await LoadLobbyScene(loading);
}

constexpr LoadingStep Steps[] = {
    {"", SwitchToServerBalances},
    {"", RequireAccount},
    {"", ValidateProfile},
    {"", DetectOtherGameUser},
    {"", RefreshCharactersAndChests},
    {"LoadingMessage2", ClaimMissingRewards},
    {"LoadingMessage3", UpdateConfigs},
    {"", CheckMyOnboardingProgression},
    {"LoadingMessage4", UpdatePawnShop},
    {"", SendPendingDeliveries},
    {"", CheckpointDatabases},
    {"", UpdateUserProperties},
    {"", LogTimeToLoadConfigs},
    {"", GenerateRandomAvatar},
    {"", RequestAds},
    {"", SetupUserIdProperty},
    {"", WaitForBackground},
    {"", LoadPlayableScene},
};

}  // namespace

std::span<const LoadingStep> LoadingSteps() { return Steps; }

}  // namespace Gavelon
