/*
 * Builds the framework's modules from a table of functions. Each row creates one module, or none,
 * and stores it in the current runtime under an interface. Later rows fetch the modules they
 * depend on from that runtime, so the order of the rows is the order of construction. A row
 * returns its module as an app component, or null when there is nothing of that kind to return.
 */
#include "framework/core/app/KvModules.h"

#include "engine/core/PlatformInfo.h"
#include "framework/core/analytics/KvAnalytics.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/app/KvRealWorldClocks.h"
#include "framework/core/app/Rating.h"
#include "framework/core/app/Session.h"
#include "framework/core/audio/AudioAnalyticsHandler.h"
#include "framework/core/audio/KvAudio.h"
#include "framework/core/persistence/LibraryDatabase.h"
#include "framework/services/consent/PrivacyPolicy.h"
#include "framework/services/dlc/DLCManager.h"
#include "framework/services/identity/KvAuth.h"
#include "framework/services/login/EngineSignInWithApple.h"
#include "framework/services/login/KvLogin.h"
#include "framework/services/login/KvSocial.h"
#include "framework/services/login/SocialAnalytics.h"
#include "framework/services/notifications/KvPushNotifications.h"
#include "framework/services/remoteconfig/KvRemoteConfig.h"
#include "framework/services/saves/BackendCloudStorage.h"
#include "framework/services/saves/CloudSaveServices.h"
#include "framework/services/saves/KvLocalSave.h"
#include "framework/services/saves/KvSaveArchive.h"
#include "framework/services/saves/NoGameSaveManager.h"

namespace KvKit {

namespace {

// Half an hour.
constexpr int NewSessionAfterSeconds = 1800;

// Stores the module under its interface for as long as the game runs.
template <class Interface, std::derived_from<Interface> Made>
IKvAppComponent* Keep(std::unique_ptr<Made> made) {
  Made& module = Runtime::Current().Keep<Interface>(std::move(made));
  // A null result doesn't mean that nothing was stored: the runtime keeps the module, but it isn't
  // an app component.
  if constexpr (std::derived_from<Made, IKvAppComponent>)
    return &module;
  else
    return nullptr;
}

// With one type, a module is stored under its own class, as SocialAnalytics is. Rows whose object
// comes from a factory call Keep directly.
template <class Interface, class Made = Interface, class... Arguments>
IKvAppComponent* Make(Arguments&&... arguments) {
  return Keep<Interface>(std::make_unique<Made>(std::forward<Arguments>(arguments)...));
}

// A module that an earlier row has created.
template <class Interface>
Interface& Earlier() {
  // Calling this for a module of a later row breaks the start, so check these calls before moving
  // a row.
  return Runtime::Current().Require<Interface>();
}

// The save archive and the cloud saves both choose their manager here, so they work on the same
// one even when the game brings none.
IGameSaveManager& SaveManagerOf(const KvArguments& game) {
  return game.GameSaveManager ? *game.GameSaveManager : System<NoGameSaveManager>();
}

// The handlers are attached before the archive is handed over, so they are in place when it
// reaches the runtime. The archive covers the library database's file besides the game's own
// saves.
std::unique_ptr<KvSaveArchive> CreateSaveArchive(const KvArguments& game) {
  auto archive = std::make_unique<KvSaveArchive>(SaveManagerOf(game), FixtureManager(game.GameFixturesProvider),
                                                 std::vector{LibraryDatabase::Instance().DBPath()});
  // A handler from the game replaces the default and doesn't run in addition to it. A game that
  // sets only SaveRestored still gets ForcePersist and Shutdown for the other two events, but must
  // launch the app itself.
  const auto listen = [&](Event<>& event, const std::function<void()>& handler, void (*byDefault)()) {
    event.Listen(*archive, handler ? handler : byDefault);
  };
  listen(archive->ArchiveStarting, game.SaveArchiveEvents.ArchiveStarting, KvApp::ForcePersist);
  listen(archive->SaveRestoring, game.SaveArchiveEvents.SaveRestoring, KvApp::Shutdown);
  listen(archive->SaveRestored, game.SaveArchiveEvents.SaveRestored, KvApp::LaunchApp);
  return archive;
}

// The longest chain is authentication, cloud storage, save archive, cloud saves, login.
// SocialAnalytics must also come before the social network, and the session before the audio
// analytics. A new row belongs below all the modules that it asks for with Earlier.
const MakeKvModule FrameworkModules[] = {
    [](const KvArguments&) { return Make<IDLCManager, DLCManager>(KvAnalytics::Instance()); },
    [](const KvArguments& game) {
      // The module gets plain pointers, and ownership stays with the game's arguments.
      return Make<IPrivacyPolicy, PrivacyPolicy>(game.UserConsentSolver.get(), KvAnalytics::Instance(),
                                                 game.PrivacyPolicyCustomUrl.get());
    },
    [](const KvArguments&) { return Make<IRemoteConfig, KvRemoteConfig>(KvAnalytics::Instance()); },
    [](const KvArguments&) { return Make<ISession, Session>(NewSessionAfterSeconds, KvAnalytics::Instance()); },
    [](const KvArguments& game) -> IKvAppComponent* {
      // Without a provider no handler is created, so no other row may require it. The lambda
      // spells out its return type because its two returns have different types.
      if (!game.PlayerAudioConfigProvider) return nullptr;
      return Make<AudioAnalyticsHandler>(Earlier<ISession>(), *game.PlayerAudioConfigProvider, KvAnalytics::Instance());
    },
    [](const KvArguments&) { return Keep<IAuthProvider>(KvAuthFactory::Create()); },
    [](const KvArguments& game) {
      return Keep<ICloudStorage>(
          CloudStorageFactory::Create(Earlier<IAuthProvider>(), game.CloudStorageCustomParams.get()));
    },
    [](const KvArguments& game) { return Keep<ISaveArchive>(CreateSaveArchive(game)); },
    [](const KvArguments&) {
      return Make<IKvLocalSave, KvLocalSave>(Earlier<ISaveArchive>(), System<PlatformInfo>().DataFolder / "LocalSaves");
    },
    [](const KvArguments& game) {
      return Make<ICloudSaveServices, CloudSaveServices>(SaveManagerOf(game), Earlier<ICloudStorage>(),
                                                         Earlier<ISaveArchive>());
    },
    [](const KvArguments&) { return Make<IAudioManager, KvAudio>(); },
    [](const KvArguments&) { return Make<IKvRealWorldClocks, KvRealWorldClocks>(); },
    [](const KvArguments&) { return Make<SocialAnalytics>(KvAnalytics::Instance()); },
    [](const KvArguments&) { return Make<EngineSignInWithApple>(System<Vendors::IAppleSignIn>()); },
    [](const KvArguments&) { return Make<ISocialNetwork, KvSocial>(Earlier<SocialAnalytics>()); },
    [](const KvArguments&) {
      // Login needs five earlier modules, so its row stays below all of them.
      return Make<IKvLogin, KvLogin>(Earlier<IAuthProvider>(), Earlier<ISocialNetwork>(), Earlier<ICloudSaveServices>(),
                                     Earlier<SocialAnalytics>(), Earlier<EngineSignInWithApple>());
    },
    [](const KvArguments&) {
      return Make<KvPushNotifications>(Earlier<IAuthProvider>(), std::make_unique<KvPushNotificationsDummy>());
    },
    [](const KvArguments&) { return Make<IRatingProvider, Rating>(Rating::StoreAddress(), KvAnalytics::Instance()); },
};

}  // namespace

// Rows begins with the framework's modules in table order, which their dependencies rely on.
KvModules::KvModules() : Rows(std::begin(FrameworkModules), std::end(FrameworkModules)) {}

}  // namespace KvKit
