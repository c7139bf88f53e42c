#include "testing/GameStage.h"

#include "engine/data/Text.h"
#include "framework/core/analytics/KvAnalytics.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/KvAudio.h"
#include "framework/services/identity/KvAuth.h"
#include "framework/services/localization/Localization.h"
#include "framework/services/login/IKvLogin.h"
#include "framework/services/remoteconfig/IRemoteConfig.h"
#include "game/config.h"
#include "game/core/analytics/VirtualOffersAndTransactionsAnalytics.h"
#include "game/scenes.h"
#include "game/services.h"
#include "vendors/backend/HttpIdentity.h"

namespace Testing {

using namespace Gavelon;

namespace {

class Recorder final : public IAnalyticsSystem {
 public:
  explicit Recorder(std::vector<std::string>& recorded) : events(recorded) {}
  void SendEvent(const std::string& eventName, const std::vector<AnalyticsParameter>& parameters) override {
    std::string& event = events.emplace_back(eventName);
    for (const AnalyticsParameter& parameter : parameters) {
      const auto* text = std::get_if<std::string>(&parameter.parameterValue);
      event +=
          " " + parameter.parameterKey + "=" + (text ? *text : NumberText(std::get<double>(parameter.parameterValue)));
    }
  }

 private:
  std::vector<std::string>& events;
};

class StagedLogin final : public IKvLogin {
 public:
  explicit StagedLogin(const GameStage& itsStage) : stage(itsStage) {}
  const std::optional<KvLoginUser>& LoggedUser() const override { return user; }
  EngineSignInWithApple& AppleSignIn() const override { throw std::logic_error("This stage has no Apple login"); }
  bool IsLoggedIn() const override { return true; }
  Task<KvLoginResult> Login(Providers provider) override { co_return {.Success = true, .Provider = provider}; }
  Task<KvLoginResult> Logout(Providers provider) override { co_return {.Success = true, .Provider = provider}; }
  bool IsLoggedIntoSocial() const override { return stage.IsLoggedIntoFacebook; }
  bool IsLoggedInto(Providers provider) const override {
    return provider == Providers::Facebook && stage.IsLoggedIntoFacebook;
  }
  bool CanLoginInto(Providers) const override { return true; }

 private:
  const GameStage& stage;
  std::optional<KvLoginUser> user;
};

class StagedRemoteConfig final : public IRemoteConfig {
 public:
  explicit StagedRemoteConfig(const GameStage& itsStage) : stage(itsStage) {}
  std::string GetValue(std::string_view key) const override { return GetRemoteValue(key); }
  std::string GetRemoteValue(std::string_view key) const override {
    const auto found = stage.RemoteValues.find(key);
    return found == stage.RemoteValues.end() ? R"("")" : found->second;  // an empty text, as a shipped default reads
  }
  std::string GetShippedValue(std::string_view) const override { return {}; }

 private:
  const GameStage& stage;
};

std::unique_ptr<Vendors::IIdentity> Users(const char* project) {
  return std::make_unique<Vendors::HttpIdentity>(Vendors::IdentityProject{.Id = project}, "");
}

// What the services of the game need from the app, and then those services.
SignalDispatcher& StartServices(GameStage& stage) {
  auto& runtime = stage.Runtime();
  Localization::Init();
  runtime.Provide<IAudioManager, KvAudio>().Initialize();
  runtime.Provide<IRemoteConfig, StagedRemoteConfig>(stage);
  runtime.Provide<IKvLogin, StagedLogin>(stage);
  runtime.Provide<IAuthProvider, KvAuth>(Users("default"), Users("authServer"));
  auto& dispatcher = GameServices::RegisterService<SignalDispatcher>(std::make_unique<SignalDispatcher>());
  RegisterServices(dispatcher);
  KvAnalytics::Instance().AddSystem("Stage", std::make_unique<Recorder>(stage.Events));  // hears them all
  RegisterScenes();
  return dispatcher;
}

template <class Service>
Service& Registered() {
  return GameServices::GetService<Service>();
}

}  // namespace

GameStage::GameStage()
    : Services({.Now = [this] { return Runtime().Get<Clock>().UtcNow(); }}),
      Http(Runtime().Provide<IHttp, InProcessHttp>([this](const HttpRequest& call) { return Services.Handle(call); })),
      Signals(StartServices(*this)),
      Api(Registered<GameApiClient>()),
      Balances(Registered<CurrencyModel>()),
      Profile(Registered<PlayerProfile>()),
      Inventory(Registered<IInventoryModel>()),
      Config(Registered<ConfigDownloader>()) {
  Await(KvApp::Auth().LoginWithInstallation());
  Await(Api.PostProfileInfo("Guest", "default"));
  Http.Requests.clear();
  Events.clear();
}

void GameStage::LoadConfiguration() {
  Await(Config.DownloadCurrentConfig());
  for (const ConfigSection& section : ConfigSections()) Config.Read(section);
}

}  // namespace Testing
