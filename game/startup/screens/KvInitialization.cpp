#include "game/startup/screens/KvInitialization.h"

#include <memory>

#include "framework/core/app/AppTracker.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/signals/GameServices.h"
#include "framework/services/localization/Localization.h"
#include "framework/services/shop/KvShop.h"
#include "game/consent/GavelonPrivacyPolicyCustomUrl.h"
#include "game/consent/screens/GdprView.h"
#include "game/core/audio/AudioGameProvider.h"
#include "game/core/persistence/GameSaveInformation.h"
#include "game/database.h"
#include "game/migrations.h"
#include "game/startup/screens/AppController.h"
#include "game/startup/screens/GameInitialization.h"
#include "game/startup/screens/SplashLoadingScreen.h"

namespace Gavelon {

void KvInitialization::Created() {
  KvSingleton::Created();
  Localization::Init();
}

void KvInitialization::Started() {
  KvApp::Initialize({.GameFirstScene = GameInitialization::SceneName,
                     .OpenGameDatabase = [] { GameServices::RegisterService<SQLDatabase>(OpenClientDatabase()); },
                     .GameFixturesProvider = std::make_shared<DataMigrationMethods>(),
                     .GameSaveManager = std::make_shared<GameSaveInformation>(),
                     .PlayerAudioConfigProvider = std::make_shared<AudioGameProvider>(),
                     .UserConsentSolver = std::make_shared<GdprUserConsentSolver>(),
                     .PrivacyPolicyCustomUrl = std::make_shared<GavelonPrivacyPolicyCustomUrl>()},
                    &SplashLoadingScreen::Splash, nullptr, KvShop::Initialize);
}

void BuildKvInitialization(Object& root) {
  root.AddChild("AppTracker").Add<AppTracker>();
  root.AddChild("KvInitialization").Add<KvInitialization>();
  root.AddChild("AppController").Add<AppController>();
}

}  // namespace Gavelon
