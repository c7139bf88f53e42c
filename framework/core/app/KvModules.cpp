#include "framework/core/app/KvModules.h"

#include "framework/core/analytics/KvAnalytics.h"
#include "framework/core/app/KvRealWorldClocks.h"
#include "framework/core/app/Rating.h"
#include "framework/core/app/Session.h"
#include "framework/core/audio/AudioAnalyticsHandler.h"
#include "framework/core/audio/KvAudio.h"
#include "framework/services/consent/PrivacyPolicy.h"
#include "framework/services/identity/KvAuth.h"
#include "framework/services/login/EngineSignInWithApple.h"
#include "framework/services/login/KvLogin.h"
#include "framework/services/login/KvSocial.h"
#include "framework/services/login/SocialAnalytics.h"
#include "framework/services/notifications/KvPushNotifications.h"
#include "framework/services/remoteconfig/KvRemoteConfig.h"
#include "framework/services/saves/ICloudSaveServices.h"

namespace KvKit {

namespace {

constexpr int newSessionAfterSeconds = 1800;

// Stores the module under its interface for as long as the game runs.
template <class Interface, std::derived_from<Interface> Made>
IKvAppComponent* Keep(std::unique_ptr<Made> made) {
  Made& module = Runtime::Current().Keep<Interface>(std::move(made));
  if constexpr (std::derived_from<Made, IKvAppComponent>)
    return &module;
  else
    return nullptr;
}

template <class Interface, class Made = Interface, class... Arguments>
IKvAppComponent* Make(Arguments&&... arguments) {
  return Keep<Interface>(std::make_unique<Made>(std::forward<Arguments>(arguments)...));
}

// A module that an earlier row has created.
template <class Interface>
Interface& Earlier() {
  return Runtime::Current().Require<Interface>();
}

const MakeKvModule frameworkModules[] = {
    [](const KvArguments& game) {
      return Make<IPrivacyPolicy, PrivacyPolicy>(game.UserConsentSolver.get(), KvAnalytics::Instance(),
                                                 game.PrivacyPolicyCustomUrl.get());
    },
    [](const KvArguments&) { return Make<IRemoteConfig, KvRemoteConfig>(KvAnalytics::Instance()); },
    [](const KvArguments&) { return Make<ISession, Session>(newSessionAfterSeconds, KvAnalytics::Instance()); },
    [](const KvArguments& game) -> IKvAppComponent* {
      if (!game.PlayerAudioConfigProvider) return nullptr;
      return Make<AudioAnalyticsHandler>(Earlier<ISession>(), *game.PlayerAudioConfigProvider, KvAnalytics::Instance());
    },
    [](const KvArguments&) { return Keep<IAuthProvider>(KvAuthFactory::Create()); },
    [](const KvArguments&) { return Make<ICloudSaveServices, NoCloudSaves>(); },
    [](const KvArguments&) { return Make<IAudioManager, KvAudio>(); },
    [](const KvArguments&) { return Make<IKvRealWorldClocks, KvRealWorldClocks>(); },
    [](const KvArguments&) { return Make<SocialAnalytics>(KvAnalytics::Instance()); },
    [](const KvArguments&) { return Make<EngineSignInWithApple>(System<Vendors::IAppleSignIn>()); },
    [](const KvArguments&) { return Make<ISocialNetwork, KvSocial>(Earlier<SocialAnalytics>()); },
    [](const KvArguments&) {
      return Make<IKvLogin, KvLogin>(Earlier<IAuthProvider>(), Earlier<ISocialNetwork>(), Earlier<ICloudSaveServices>(),
                                     Earlier<SocialAnalytics>(), Earlier<EngineSignInWithApple>());
    },
    [](const KvArguments&) {
      return Make<KvPushNotifications>(Earlier<IAuthProvider>(), std::make_unique<KvPushNotificationsDummy>());
    },
    [](const KvArguments&) { return Make<IRatingProvider, Rating>(Rating::StoreAddress(), KvAnalytics::Instance()); },
};

}  // namespace

KvModules::KvModules() : Rows(std::begin(frameworkModules), std::end(frameworkModules)) {}

}  // namespace KvKit
