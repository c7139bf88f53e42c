#pragma once

#include <boost/describe/class.hpp>
#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/Lock.h"
#include "engine/core/Owner.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/characters/roster/CharacterConfig.h"
#include "game/core/api/Cached.h"

namespace Gavelon {

class CurrencyModel;
class GameApiClient;
class PlayerProfile;

// The player's progress with one character.
struct CharacterResponse {
  std::string id;
  int level = 0;  // 0: not owned
  int tokens = 0;
};
BOOST_DESCRIBE_STRUCT(CharacterResponse, (), (id, level, tokens))

using Roster = std::vector<CharacterResponse>;

// The progress with a character that the roster doesn't list is level 0, without tokens.
CharacterResponse StatusOf(const std::string& characterId, const Roster& characters);
// Whether the player has the tokens for the character's next level.
bool HasTokensForNextLevel(const CharacterConfig& config, const CharacterResponse& status);
// Whether the further levels cost more tokens than the player has.
bool NeedsTokens(const CharacterConfig& config, const CharacterResponse& status);

// Whether the player has the tokens and the coins for the character's next level.
bool CanAffordNextLevel(const CharacterConfig& config, const CharacterResponse& status, int coins);

// The player has selected a character.
struct OnUpdateCharacterSignal {
  std::string name;  // its id
};

// The player's characters, and the one that plays the next match. Code that receives characters or tokens from the
// server in another way than by a new rank must call InvalidateCachedCharacterList().
class CharacterModel : public Owner {
 public:
  CharacterModel(GameApiClient& client, PlayerProfile& playerProfile, CurrencyModel& balances,
                 const CharacterRepository& records, SignalDispatcher& signals);

  // In the server's order. Null when the request fails; the next call sends it again.
  Task<std::shared_ptr<const Roster>> GetCharacters();
  void InvalidateCachedCharacterList();
  Event<> OnInvalidateCache;  // characters, levels or tokens have changed: read them again

  // Pays for this level, the next one on the player's screen; level 1 unlocks the character. Returns whether the server
  // has confirmed that the character has it. If an earlier tap or another phone has brought it meanwhile, nothing is
  // paid. A failure is logged.
  Task<bool> RequestCharacterLevelUp(std::string characterId, int level);

  // Selects at once, then stores the choice in the profile. Throws as PlayerProfile does; the selection stays.
  Task<> SelectCharacterAndSync(std::string characterId);
  void SetSelectedCharacter(std::string characterId) { selectedCharacter = std::move(characterId); }
  const std::string& GetSelectedCharacter() const { return selectedCharacter; }

 private:
  Task<Roster> FetchRoster();
  bool CanLevelUp(const Roster* characters, const std::string& characterId) const;
  Task<bool> SendLevelUp(CharacterResponse before, std::string user, std::string key);
  Task<CharacterResponse> SendLevelUpOnce(CharacterResponse before, std::string user, std::string key, bool isRetry);

  GameApiClient& api;
  PlayerProfile& profile;
  CurrencyModel& currencyModel;
  const CharacterRepository& repository;
  SignalDispatcher& signalDispatcher;
  Lock levelingUp;
  Cached<Roster> roster{[this] { return FetchRoster(); }};
  std::string selectedCharacter;
  // Of level-ups that have not succeeded, by user, character and level. Another tap for the level repeats the request.
  std::map<std::string, std::string> unansweredKeys;
};

}  // namespace Gavelon
