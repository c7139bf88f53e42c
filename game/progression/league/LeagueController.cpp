#include "game/progression/league/LeagueController.h"

#include <limits>

#include "framework/core/logging/KvDebug.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/core/signals/GameServices.h"
#include "game/characters/avatars/AvatarController.h"
#include "game/characters/roster/CharacterModel.h"
#include "game/core/api/GameApiClient.h"
#include "game/core/api/RequestSignals.h"
#include "game/core/constants/ContentConstants.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/progression/gacha/GachaController.h"
#include "game/progression/league/LeagueAnalytics.h"
#include "game/progression/milestones/MilestoneRules.h"

namespace Gavelon {

static constexpr GameCall<> PlayerLeagueCall = {.Path = "/league/player?topAvatars={0}", .Attempts = 3};
static constexpr GameCall<> RewardLeagueCall = {.Path = "/league/reward", .Attempts = 3};

static JsonNode RequireObject(const JsonDocument& response) {
  if (!response.Root().IsObject()) response.Root().Refuse("an object");
  return response.Root();
}

template <class Result>
Task<std::optional<Result>> LeagueController::EmptyOnFailure(Task<Result> request) {
  try {
    co_return co_await std::move(request);
  } catch (const RequestFailureException& failure) {
    KvDebug::Log(failure.Describe("LeagueModel"));
  } catch (const JsonError& error) {
    KvDebug::LogError(Format("The league's response can't be read: {0}", error.what()));
  }
  co_return std::nullopt;
}

Task<std::optional<GetPlayerLeagueResult>> LeagueController::GetPlayerLeague(int topAvatars) {
  return EmptyOnFailure(FetchPlayerLeague(topAvatars));
}

Task<GetPlayerLeagueResult> LeagueController::FetchPlayerLeague(int topAvatars) {
  const JsonDocument response = co_await api.Call(PlayerLeagueCall, {}, std::to_string(topAvatars));
  GetPlayerLeagueResult result;
  result.currentLeague.Init(RequireObject(response)["league"]);
  result.playerLeague.Init(response["playerLeague"]);
  result.minimumLevelToJoinLeague =
      RankThatUnlocks(milestones, UnlockId::League).value_or(std::numeric_limits<int>::max());
  co_return result;
}

Task<std::optional<PlayerLeagueRewardResult>> LeagueController::GetLeagueReward(GetPlayerLeagueResult league) {
  const Subscription turn = co_await claiming;
  const auto claim = co_await EmptyOnFailure(ClaimReward());
  GameServices::GetService<SignalDispatcher>().Dispatch<InvalidateInventoryAndCurrenciesSignal>();
  GameServices::GetService<CharacterModel>().InvalidateCachedCharacterList();
  GameServices::GetService<GachaController>().InvalidateCache();
  if (claim) {
    GameServices::GetService<AvatarController>().DeleteCachedFiles(LeagueConstants::AVATAR_IMG_PREFIX);
    LogLeagueFinishedClaim(league, *claim);
  } else {
    KvDebug::LogError("[League Finished Popup] Error trying to obtain league rewards!");
  }
  co_return claim;
}

Task<PlayerLeagueRewardResult> LeagueController::ClaimReward() {
  const std::string user = GameApiClient::SignedInUser();
  const JsonDocument response = co_await api.Call(RewardLeagueCall);
  GameApiClient::RequireSameUser(user);
  PlayerLeagueRewardResult result{.rewards = RecordsOf<RewardConfig>(RequireObject(response)["rewards"])};
  result.playerLeague.Init(response["playerLeague"]);
  co_return result;
}

Task<bool> LeagueController::ShouldShowLeagueOnboarding() {
  if (KvPlayerPrefs::GetOrDefault(PlayerPrefsConstants::HAS_SHOWN_LEAGUE_ONBOARDING, false)) co_return false;
  const auto balances = co_await currencyModel.Get();
  const auto league = co_await GetPlayerLeague(0);
  if (!balances || !league) co_return false;
  co_return balances->Rank >= league->minimumLevelToJoinLeague;
}

void LeagueController::MarkLeagueOnboardingSeen() {
  KvPlayerPrefs::Set(PlayerPrefsConstants::HAS_SHOWN_LEAGUE_ONBOARDING, true);
}

}  // namespace Gavelon
