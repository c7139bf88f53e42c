#include "game/characters/roster/CharacterModel.h"

#include <algorithm>

#include "engine/data/Random.h"
#include "framework/core/logging/KvDebug.h"
#include "game/core/api/GameApiClient.h"
#include "game/core/api/PerseveringRequestTask.h"
#include "game/core/api/RequestSignals.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/profile/PlayerProfile.h"
#include "game/core/profile/ProfileSignals.h"

namespace Gavelon {

namespace {

constexpr GameCall<> GetRoster = {.Path = "/characters"};
constexpr GameCall<CharacterResponse> CharacterLevelUp = {.Method = "POST", .Path = "/characters/{0}/actions/level-up"};
constexpr int LevelUpAttempts = 5;

std::string ToString(const CharacterResponse& character) {
  return Format("CharacterID={0} level={1} tokens={2}", character.id, character.level, character.tokens);
}

const CharacterResponse* Find(const Roster& characters, const std::string& id) {
  const auto found = std::ranges::find(characters, id, &CharacterResponse::id);
  return found == characters.end() ? nullptr : &*found;
}

}  // namespace

CharacterResponse StatusOf(const std::string& characterId, const Roster& characters) {
  const CharacterResponse* character = Find(characters, characterId);
  return character ? *character : CharacterResponse{.id = characterId};
}

bool HasTokensForNextLevel(const CharacterConfig& config, const CharacterResponse& status) {
  const CharacterLevelProgression* next = config.GetLevelProgression(status.level + 1);
  return next && status.tokens >= next->tokens;
}

bool NeedsTokens(const CharacterConfig& config, const CharacterResponse& status) {
  int needed = 0;
  for (const CharacterLevelProgression& step : config.LevelProgression)
    if (step.level > status.level) needed += step.tokens;
  return status.tokens < needed;
}

bool CanAffordNextLevel(const CharacterConfig& config, const CharacterResponse& status, int coins) {
  return HasTokensForNextLevel(config, status) && coins >= config.GetLevelProgression(status.level + 1)->softCurrency;
}

CharacterModel::CharacterModel(GameApiClient& client, PlayerProfile& playerProfile, CurrencyModel& balances,
                               const CharacterRepository& records, SignalDispatcher& signals)
    : api(client), profile(playerProfile), currencyModel(balances), repository(records), signalDispatcher(signals) {
  signals.AddListener<MilestoneProgressionNewRankSignal>(*this, [this] { InvalidateCachedCharacterList(); });
  signals.AddListener<GameUserChangedSignal>(*this, [this] { InvalidateCachedCharacterList(); });
  // Any transaction may have brought tokens.
  signals.AddListener<InvalidateInventoryAndCurrenciesSignal>(*this, [this] { InvalidateCachedCharacterList(); });
  roster.OnRequestFailure.Listen(*this, [](const auto& failure) { KvDebug::LogError(failure.what()); });
}

Task<Roster> CharacterModel::FetchRoster() {
  const JsonDocument response = co_await api.Call(GetRoster);
  if (!response.Root().IsObject()) throw JsonError("[CharacterApiClient] Could not characters list json");
  Roster characters;
  for (const auto [id, status] : response.Root().Members())
    characters.push_back({std::string(id), status["level"].Int(), status["tokens"].Int()});
  co_return characters;
}

void CharacterModel::InvalidateCachedCharacterList() {
  roster.Invalidate();
  OnInvalidateCache();
}

// A stale roster is never returned: it may be another user's.
Task<std::shared_ptr<const Roster>> CharacterModel::GetCharacters() {
  try {
    co_return co_await roster.GetFresh();
  } catch (const RequestFailureException&) {
    co_return nullptr;
  }
}

Task<bool> CharacterModel::RequestCharacterLevelUp(std::string characterId, int level) {
  const std::string user = GameApiClient::SignedInUser();
  const std::string order = Format("{0} {1} {2}", user, characterId, level);
  const Subscription held = co_await levelingUp;
  roster.Invalidate();  // another phone may have brought the level
  const auto characters = co_await GetCharacters();
  if (characters && StatusOf(characterId, *characters).level >= level) {
    OnInvalidateCache();  // the screens show the level before
    currencyModel.InvalidateCache();
    co_return true;
  }
  if (!CanLevelUp(characters.get(), characterId)) co_return false;
  roster.Invalidate();
  const std::string key = unansweredKeys.try_emplace(order, Random().Guid()).first->second;
  const bool hasSucceeded = co_await SendLevelUp(StatusOf(characterId, *characters), user, key);
  if (hasSucceeded) unansweredKeys.erase(order);
  // Also after a failure, which may be a lost response. The response carries no balances.
  InvalidateCachedCharacterList();
  currencyModel.InvalidateCache();
  co_return hasSucceeded;
}

// Tokens and coins are the server's to check.
bool CharacterModel::CanLevelUp(const Roster* characters, const std::string& characterId) const {
  const auto refuse = [&](const std::string& reason) {
    KvDebug::LogError(Format("[CharacterModel] Character={0} {1}", characterId, reason));
    return false;
  };
  const CharacterResponse* character = characters ? Find(*characters, characterId) : nullptr;
  if (!character) return refuse("not found.");
  const CharacterConfig* config = repository.FindConfig(characterId);
  if (!config) return refuse("config not found.");
  if (character->level < config->GetLastLevel()) return true;
  return refuse(Format("max level reached. level={0} config={1}", character->level, config->GetLastLevel()));
}

Task<bool> CharacterModel::SendLevelUp(CharacterResponse before, std::string user, std::string key) {
  try {
    const auto attempt = [this, before, user, key, isRetry = false]() mutable {
      return SendLevelUpOnce(before, user, key, std::exchange(isRetry, true));
    };
    // A server that ignores the keys may carry out an attempt long after its failure, and each further one as well.
    const int attempts = api.CanRepeat() ? LevelUpAttempts : 1;
    const CharacterResponse character = co_await PerseveringRequestTask::Run(*this, attempt, attempts);
    KvDebug::Log(Format("Character level up successful. ${0}", ToString(character)));
    co_return true;
  } catch (const RequestFailureException& failure) {
    KvDebug::LogError(failure.what());
  } catch (const JsonError& error) {
    KvDebug::LogError(Format("The level-up of {0} has an unreadable response: {1}", before.id, error.what()));
  }
  co_return false;
}

// The request doesn't name the level. So a retry first checks whether another phone has brought it meanwhile, or it
// would pay for the next one.
Task<CharacterResponse> CharacterModel::SendLevelUpOnce(CharacterResponse before, std::string user, std::string key,
                                                        bool isRetry) {
  const CharacterResponse now = isRetry ? StatusOf(before.id, co_await FetchRoster()) : before;
  GameApiClient::RequireSameUser(user);
  if (now.level > before.level) co_return now;
  co_return co_await api.Call(CharacterLevelUp, {"{}", key}, before.id);
}

Task<> CharacterModel::SelectCharacterAndSync(std::string characterId) {
  signalDispatcher.Dispatch(OnUpdateCharacterSignal{characterId});
  selectedCharacter = characterId;
  return profile.SetPlayerCharacter(std::move(characterId));
}

}  // namespace Gavelon
