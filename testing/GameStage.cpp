#include "testing/GameStage.h"

#include "engine/assets/Assets.h"
#include "engine/data/Text.h"
#include "framework/core/analytics/KvAnalytics.h"
#include "framework/core/app/ISession.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/app/Rating.h"
#include "framework/core/audio/KvAudio.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/services/consent/PrivacyPolicy.h"
#include "framework/services/identity/KvAuth.h"
#include "framework/services/localization/Localization.h"
#include "framework/services/login/IKvLogin.h"
#include "framework/services/remoteconfig/IRemoteConfig.h"
#include "framework/services/shop/KvShop.h"
#include "game/config.h"
#include "game/core/api/GameApiClient.h"
#include "game/core/config/ConfigDownloader.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/database.h"
#include "game/onboarding/OnboardingDAO.h"
#include "game/scenes.h"
#include "game/services.h"
#include "localservices/Balances.h"
#include "testing/RoomNetwork.h"
#include "vendors/analytics/AnalyticsSink.h"

namespace Testing {

using namespace Gavelon;

namespace {

std::string EventText(const Vendors::AnalyticsRecord& event) {
  std::string text = event.Name;
  for (const auto& [key, value] : event.Values) {
    const auto* string = std::get_if<std::string>(&value);
    text += " " + key + "=" + (string ? *string : NumberText(std::get<double>(value)));
  }
  return text;
}

// Connects one run of the game to the stage's network, which outlives it.
class Connection final : public IHttp {
 public:
  explicit Connection(IHttp& itsNetwork) : network(itsNetwork) {}
  Task<HttpResponse> Send(HttpRequest request) override { return network.Send(std::move(request)); }

 private:
  IHttp& network;
};

class StagedLogin final : public IKvLogin, public Owner {
 public:
  explicit StagedLogin(const GameStage& itsStage) : stage(itsStage) {}
  const std::optional<KvLoginUser>& LoggedUser() const override { return user; }
  EngineSignInWithApple& AppleSignIn() const override { throw std::logic_error("This stage has no Apple login"); }
  bool IsLoggedIn() const override { return true; }
  Task<KvLoginResult> Login(Providers provider) override {
    if (provider == Providers::Backend) co_await KvApp::Auth().LoginWithInstallation();
    co_return {.Success = true, .Provider = provider};
  }
  Task<KvLoginResult> Logout(Providers provider) override { co_return {.Success = true, .Provider = provider}; }
  Task<> RepairLogin() override { return {}; }
  bool NeedsLogin() const override { return KvApp::Auth().GetGameUserId().empty(); }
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
    return found == stage.RemoteValues.end() ? GetShippedValue(key) : found->second;
  }
  std::string GetShippedValue(std::string_view key) const override { return shipped[key] ? ToJson(shipped[key]) : ""; }

 private:
  const GameStage& stage;
  const JsonDocument shipped{System<Assets>().ReadText("KvRemoteConfig/Defaults").value()};
};

// The app store is ready two frames later.
void StartShop() {
  Object& object = System<Scenes>().CreateObject("Shop");
  System<Scenes>().Keep(object);
  auto& modules = object.Add<KvAppLifecycleManager>();
  KvShop::Initialize(modules);
  modules.InitializeModules();
}

// Provides the framework's modules that the game's services need, and then those services.
void StartServices(GameStage& stage) {
  auto& runtime = stage.Runtime();
  Localization::Init();
  runtime.Provide<IAudioManager, KvAudio>().Initialize();
  runtime.Provide<IRemoteConfig, StagedRemoteConfig>(stage);
  runtime.Provide<ISession>();
  runtime.Provide<IPrivacyPolicy, PrivacyPolicy>(nullptr, KvAnalytics::Instance(), nullptr).Initialize();
  runtime.Provide<IKvLogin, StagedLogin>(stage);
  runtime.Provide<IRatingProvider, Rating>(Rating::StoreAddress(), KvAnalytics::Instance());
  runtime.Keep<IAuthProvider>(KvAuthFactory::Create());
  StartShop();
  GameServices::RegisterService<SQLDatabase>(OpenClientDatabase());
  RegisterServices(GameServices::RegisterService<SignalDispatcher>(std::make_unique<SignalDispatcher>()));
}

bool IsInLobby() { return System<Scenes>().IsLoaded(SceneNameConstants::Lobby); }

}  // namespace

GameStage::GameStage(StartAt where)
    : Services({.Admin = true,
                .Now = [this] { return System<Clock>().UtcNow() + ServerAhead; },
                .SteadySeconds = [this] { return MatchClock; },
                .LogFault = [](const std::string& line) { LogError("The local services failed: " + line); }}),
      Http([this](const HttpRequest& request) { return Services.Handle(request); }),
      start(where) {
  Services.Seed(1);
  try {
    Launch();
    if (start == StartAt::SignedIn) SignInGuest();
  } catch (...) {
    Stop();
    throw;
  }
}

GameStage::~GameStage() { Stop(); }

void GameStage::Launch() {
  Runtime().Provide<IHttp, Connection>(Http);
  Runtime().Provide<RoomNetwork>(Services, MatchClock);
  // Marketing is the one back end that receives every event.
  Observe(System<Vendors::AnalyticsSinks>().Marketing.Recorded.Listen([this](const Vendors::AnalyticsRecord& record) {
    if (record.Kind == "event") Events.push_back(EventText(record));
  }));
  if (start == StartAt::SignedIn) StartServices(*this);
  RegisterScenes();
  if (start == StartAt::FirstFrame) KvApp::LaunchApp();
}

void GameStage::SignInGuest() {
  Await(KvApp::Auth().LoginWithInstallation());
  Await(GetService<GameApiClient>().PostProfileInfo("Guest", "default"));
  SkipTutorial();
  Http.Requests.clear();
  Events.clear();
}

void GameStage::SkipTutorial() {
  KvPlayerPrefs::Set(PlayerPrefsConstants::USED_SOCIAL_LOGIN_SCREEN, false);  // or loading starts the tutorial anew
  using Keys = PlayerPrefsConstants;
  for (const char* shown :
       {Keys::UNLOCK_LEVEL_DIALOG_ONBOARDING, Keys::HAS_SHOWN_GACHA_INTRO, Keys::HAS_SHOWN_HAUL_TRUCK_ONBOARDING,
        Keys::HAS_SHOWN_LEAGUE_ONBOARDING, Keys::HAS_SHOWN_BIDBOOM_ONBOARDING, Keys::HAS_SHOWN_CALCULATOR_ONBOARDING,
        Keys::HAS_RATED_KEY})
    KvPlayerPrefs::Set(shown, true);
  KvPlayerPrefs::Set(Keys::RATED_VERSION, System<PlatformInfo>().AppVersion);
  OnboardingDAO().FinishOnboarding();
}

void GameStage::LoadConfiguration() {
  auto& downloader = GetService<ConfigDownloader>();
  Await(downloader.DownloadCurrentConfig());
  for (const ConfigSection& section : ConfigSections()) downloader.Read(section);
}

void GameStage::PlayToLobby(std::source_location where) {
  constexpr double limit = 60;
  constexpr double settling = 0.5;
  for (const char* button : {"Accept", "PlayAsGuest"}) {
    PassUntil([&] { return Find(button) || Find("PlayAsGuest") || IsInLobby(); }, limit, where);
    Pass(settling);
    if (!Find(button)) continue;
    Tap(button, where);
    if (button == std::string_view("PlayAsGuest")) SkipTutorial();
  }
  PassUntil(IsInLobby, limit, where);
  Pass(settling);
}

void GameStage::ChangePlayer(const std::function<void(LocalServices::Player&)>& change) {
  Services.Transact("a test", [&](const LocalServices::Transaction& transaction) {
    change(transaction.Players.Get(KvApp::Auth().GetGameUserId()));
  });
}

void GameStage::Credit(std::string_view currency, int amount) {
  Services.Transact("a test", [&](const LocalServices::Transaction& transaction) {
    LocalServices::Credit(transaction.Players.Get(KvApp::Auth().GetGameUserId()), currency, amount, transaction);
  });
}

LocalServices::Player GameStage::StoredPlayer() {
  LocalServices::Player stored;
  ChangePlayer([&](const LocalServices::Player& player) { stored = player; });
  return stored;
}

}  // namespace Testing
