#include "game/startup/screens/GameInitialization.h"

#include <utility>

#include "engine/assets/RemoteContent.h"
#include "engine/core/PlatformInfo.h"
#include "engine/core/Scenes.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/WaitForSignal.h"
#include "game/core/constants/AssetConstants.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/router/RouterService.h"
#include "game/core/screens/TitleScreen.h"
#include "game/qa/screens/QAPanelsTool.h"
#include "game/services.h"
#include "game/startup/screens/DownloadContentView.h"
#include "game/startup/screens/LoadingBar.h"

namespace Gavelon {

Task<> GameInitialization::Initialize() {
  System<PlatformInfo>().NeverSleeps = true;
  auto& dispatcher = GameServices::RegisterService<SignalDispatcher>(std::make_unique<SignalDispatcher>());
  const std::vector<std::string> keys(std::begin(AddressablesAssets::All), std::end(AddressablesAssets::All));
  const double size = co_await GetDownloadSizeInMb(keys);
  if (size > 0) {
    const WaitForSignal<OnExitPopupSignal> downloaded(dispatcher);
    co_await LoadPopupDownloadContent(size, keys);
    co_await downloaded;
    dispatcher.Clear();
  }
  InitializeGame(dispatcher);
}

// Returns 0 if the query fails, so that the game starts with the content it has.
Task<double> GameInitialization::GetDownloadSizeInMb(std::vector<std::string> keys) {
  try {
    co_return static_cast<double>(co_await System<RemoteContent>().DownloadSize(std::move(keys))) / 1024 / 1024;
  } catch (const std::exception& failure) {
    KvDebug::LogError(failure.what(), "GameInitialization", SourceTypes::Game);
    co_return 0;
  }
}

Task<> GameInitialization::LoadPopupDownloadContent(double size, std::vector<std::string> keys) {
  const Ref<Object> popup = co_await System<Scenes>().LoadAdditive(SceneNameConstants::PopupDownloadContent);
  popup->Get<DownloadContentView>()->StartConfig(size, std::move(keys));
}

void GameInitialization::InitializeGame(SignalDispatcher& dispatcher) {
  constexpr auto counter = PlayerPrefsConstants::SESSION_COUNTER;
  KvPlayerPrefs::Set(counter, KvPlayerPrefs::GetOrDefault(counter, 0) + 1);
  RegisterServices(dispatcher);
  QAPanelsTool::OpenHandle();
  GameServices::GetService<RouterService>().OpenRouter(RoutingSource::Initialization);
}

void BuildGameInitialization(Object& root) {
  root.Add<GameInitialization>();
  AddTitleScreen(root);
  AddLoadingBar(root, LoadingBar::Phase::AppStart).Reached = 1;
}

}  // namespace Gavelon
