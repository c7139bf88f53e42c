#include "game/core/loading/LoadingSteps.h"

#include "engine/core/Scenes.h"
#include "framework/core/analytics/KvAnalytics.h"
#include "framework/core/app/KvApp.h"
#include "framework/services/identity/IAuthProvider.h"
#include "game/core/constants/SceneNameConstants.h"

namespace Gavelon {

namespace {

Task<> SetupUserIdProperty(Ref<LoadingSequence>) {
  KvAnalytics::Instance().SetUserProperty("game_user_id", KvApp::Auth().GetGameUserId());
  co_return;
}

Task<> LoadLobbyScene(Ref<LoadingSequence>) { return System<Scenes>().Load(SceneNameConstants::Lobby); }

constexpr LoadingStep Steps[] = {
    {"", CreateAccount},
    {"", ValidateProfile},
    {"LoadingMessage2", ClaimMissingRewards},
    {"LoadingMessage3", UpdateConfigs},
    {"", SetupUserIdProperty},
    {"", LoadLobbyScene},
};

}  // namespace

std::span<const LoadingStep> LoadingSteps() { return Steps; }

}  // namespace Gavelon
