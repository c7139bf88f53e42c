#include "game/startup/LastGameUser.h"

#include "framework/core/app/KvApp.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/services/identity/IAuthProvider.h"
#include "game/core/api/RequestSignals.h"
#include "game/core/constants/PlayerPrefsConstants.h"

namespace Gavelon {

using Keys = PlayerPrefsConstants;

static std::string StoredUser() { return KvPlayerPrefs::GetOrDefault(Keys::LAST_GAME_USER_ID, ""); }

static void StoreWhetherGuest() { KvPlayerPrefs::Set(Keys::LAST_GAME_USER_IS_GUEST, KvApp::Auth().IsAnonymous()); }

LastGameUser::LastGameUser(SignalDispatcher& signals) : dispatcher(signals) {
  // A guest who links an account can come back, even if they log out before the next loading.
  KvApp::Auth().LoggedIntoGameAuth.Listen(*this, [] {
    if (KvApp::Auth().GetGameUserId() == StoredUser()) StoreWhetherGuest();
  });
}

bool LastGameUser::IsNewGuest() const {
  const std::string previous = StoredUser();
  return KvApp::Auth().IsAnonymous() && !previous.empty() && previous != KvApp::Auth().GetGameUserId();
}

// The id is stored after the signal, which is repeated when the game is killed in between.
void LastGameUser::Check() {
  const std::string user = KvApp::Auth().GetGameUserId();
  const std::string previous = StoredUser();
  if (user != previous) {
    // Earlier builds stored no id: a claim that they left is this user's.
    if (!previous.empty()) KvPlayerPrefs::DeleteValue(Keys::SHOULD_RETRY_CLAIM_AD_REWARD);
    const bool wasGuest = KvPlayerPrefs::GetOrDefault(Keys::LAST_GAME_USER_IS_GUEST, false);
    dispatcher.Dispatch(GameUserChangedSignal{.previousUser = previous, .hasPreviousEnded = wasGuest});
    KvPlayerPrefs::Set(Keys::LAST_GAME_USER_ID, user);
  }
  StoreWhetherGuest();
}

}  // namespace Gavelon
