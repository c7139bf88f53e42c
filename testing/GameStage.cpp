#include "testing/GameStage.h"

#include "engine/data/Text.h"
#include "framework/core/analytics/KvAnalytics.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/KvAudio.h"
#include "framework/services/identity/KvAuth.h"
#include "framework/services/login/IKvLogin.h"
#include "framework/services/remoteconfig/IRemoteConfig.h"
#include "game/core/analytics/AnalyticsService.h"
#include "game/core/analytics/VirtualOffersAndTransactionsAnalytics.h"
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
    return found == stage.RemoteValues.end() ? "" : found->second;
  }
  std::string GetShippedValue(std::string_view) const override { return {}; }

 private:
  const GameStage& stage;
};

std::unique_ptr<Vendors::IIdentity> Users(const char* project) {
  return std::make_unique<Vendors::HttpIdentity>(Vendors::IdentityProject{.Id = project}, "");
}

}  // namespace

GameStage::GameStage()
    : Services({.Now = [this] { return Runtime().Get<Clock>().UtcNow(); }}),
      Http(Runtime().Provide<IHttp, InProcessHttp>([this](const HttpRequest& call) { return Services.Handle(call); })),
      Signals(GameServices::RegisterService<SignalDispatcher>(std::make_unique<SignalDispatcher>())),
      Api(GameServices::RegisterService<GameApiClient>(std::make_unique<GameApiClient>())),
      Balances(GameServices::RegisterService<CurrencyModel>(std::make_unique<CurrencyModel>(Api, Signals))),
      Profile(GameServices::RegisterService<PlayerProfile>(std::make_unique<PlayerProfile>(Api, Signals))),
      Inventory(GameServices::RegisterService<IInventoryModel>(std::make_unique<InventoryModel>(Api, Signals))),
      Config(GameServices::RegisterService<ConfigDownloader>(std::make_unique<ConfigDownloader>(Api))) {
  Runtime().Provide<IAudioManager, KvAudio>().Initialize();
  Runtime().Provide<IRemoteConfig, StagedRemoteConfig>(*this);
  Runtime().Provide<IKvLogin, StagedLogin>(*this);
  Runtime().Provide<IAuthProvider, KvAuth>(Users("default"), Users("authServer"));
  GameServices::RegisterService<VirtualOffersAndTransactionsAnalytics>(
      std::make_unique<VirtualOffersAndTransactionsAnalytics>());
  GameServices::RegisterService<AnalyticsService>(std::make_unique<AnalyticsService>(Balances));
  KvAnalytics::Instance().AddSystem("Stage", std::make_unique<Recorder>(Events));  // hears the service as well
  RegisterConfigRepositories();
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
