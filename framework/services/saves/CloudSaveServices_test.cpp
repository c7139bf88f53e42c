#include "framework/services/saves/CloudSaveServices.h"

#include <gtest/gtest.h>

#include "engine/data/Files.h"
#include "engine/net/InProcessHttp.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/services/identity/IAuthProvider.h"
#include "framework/services/localization/Localization.h"
#include "framework/services/saves/CloudSaveConflictScreen.h"
#include "framework/services/saves/SaveFileEncoder.h"
#include "localservices/Services.h"
#include "testing/Stage.h"
#include "vendors/analytics/AnalyticsSink.h"

namespace KvKit {
namespace {

using Solution = CloudSaveConflictSolution;
using Texts = std::vector<std::string>;

std::string State() { return KvPlayerPrefs::Get("state", ""); }
void SetState(const char* state) { KvPlayerPrefs::Set("state", state); }

// Resolves conflicts by its rule, or else asks the player.
struct SaveManager final : IGameSaveManager {
  std::string GetGameInformation() override { return State(); }
  std::vector<std::filesystem::path> GetFilesPathsToSave() override { return Files; }
  Task<CloudSaveConflictResult> ResolveSaveConflict(const SaveFile& local, const SaveFile& remote) override {
    if (Rule) {
      const Completion<CloudSaveConflictResult> result;
      result.Complete(CloudSaveConflictResult{Rule()});
      return result.Task();
    }
    if (!Solver) Solver = Instantiate(CloudSaveConflictScreen).Get<CloudSaveConflictManualSolver>();
    return Solver->RequestSolution(local.Header, remote.Header);
  }

  std::vector<std::filesystem::path> Files;
  std::function<Solution()> Rule;
  Ref<CloudSaveConflictManualSolver> Solver;
};

// The whole framework with a signed-in guest, and the local services behind it.
class CloudSaveTest : public testing::Test {
 protected:
  CloudSaveTest() {
    stage.emplace();
    Launch();
    stage->Await(KvApp::Auth().LoginWithInstallation());
    Enable();
  }

  void Launch() {
    http = &stage->Runtime().Provide<IHttp, InProcessHttp>([this](const HttpRequest& request) {
      return isServerStopped ? NetworkError("Couldn't connect") : services.Handle(request);
    });
    Localization::Init();
    System<Scenes>().Register(
        "Start", [this](Object&) { KvApp::Initialize({.GameFirstScene = "Game", .GameSaveManager = game}); });
    System<Scenes>().Register("Game", [](Object&) {});
    System<Vendors::AnalyticsSinks>().Marketing.Recorded.Listen(
        KvApp::RoutineManager(), [this](const Vendors::AnalyticsRecord& event) { Record(event); });
    KvApp::LaunchApp();
    stage->PassUntil([] { return System<Scenes>().IsLoaded("Game"); });
  }

  void Enable() {
    stage->Pass(0.1);
    Cloud().EnableServices();
    EXPECT_EQ(TakeEvents(), Texts{"kv_cloud_save_enable_status status=true"});
    KvPlayerPrefs::Set("kv_currentSaveId", std::exchange(nextSaveId, "second"));
  }

  // Uploads the state "remote", and continues in another data folder, as the same user, with the state "local".
  void UploadAndChangeDevice() {
    SetState("remote");
    stage->Await(Cloud().Upload(false));
    EXPECT_EQ(TakeEvents(), Texts{"kv_cloud_save cloud_save_id=first trigger=manual"});
    const std::string user = *ReadFile(stage->DataFolder() / "Identity/GameUser.json");
    stage.emplace();
    ASSERT_TRUE(WriteFile(stage->DataFolder() / "Identity/GameUser.json", user));
    Launch();
    Enable();
    SetState("local");
  }

  void Record(const Vendors::AnalyticsRecord& event) {
    if (!event.Name.starts_with("kv_cloud")) return;
    std::string& text = events.emplace_back(event.Name);
    for (const auto& [key, value] : event.Values) text += " " + key + "=" + std::get<std::string>(value);
  }
  Texts TakeEvents() { return std::exchange(events, {}); }

  static ICloudSaveServices& Cloud() { return KvApp::CloudSave(); }
  static std::string StoredPath() { return "cloud-save-engine/" + KvApp::Auth().GetGameUserId(); }
  std::string StoredState() {
    return *stage->Await(Cloud().DownloadFromFolder("cloud-save-engine/")).Header.GameInformationText;
  }
  int Uploads() const { return http->Count("PUT", ""); }

  void SwitchUser() {
    KvApp::Auth().LogoutGameUser();
    stage->Await(KvApp::Auth().LoginWithInstallation());
    stage->Pass(0.5);
  }

  // "STATUS: message"
  template <class T>
  std::string FailureOf(Task<T> task) try {
    stage->Await(task);
    return "no failure";
  } catch (const KvException& error) {
    return Format("{0}: {1}", EnumName(error.ErrorCode()), error.what());
  } catch (const std::exception& error) {
    return error.what();
  }

  void ExpectLogs(int times, const std::string& text) {
    for (int i = 0; i < times; ++i) stage->ExpectLog(text);
  }

  void TapWhenShown(std::string_view button) {
    stage->PassUntil([&] { return stage->Find(button); });
    stage->Pass(0.5);
    stage->Tap(button);
  }

  LocalServices::Services services{{.Now = [] { return System<Clock>().UtcNow(); }}};
  bool isServerStopped = false;
  std::shared_ptr<SaveManager> game = std::make_shared<SaveManager>();
  Texts events;
  std::string nextSaveId = "first";
  InProcessHttp* http = nullptr;
  std::optional<Testing::Stage> stage;
};

// ---- the conflict screen --------------------------------------------------------------------------------------------

TEST_F(CloudSaveTest, ThePlayerRestoresTheOnlineSaveOnASecondDevice) {
  UploadAndChangeDevice();
  SetLocalOffset(TimeSpan::FromHours(1));
  System<Clock>().SetUtcNow(DateTime(2026, 6, 2, 9, 30));
  const auto sync = Cloud().Sync(false);
  stage->PassUntilShown("Two saved games");
  SetLocalOffset({});
  stage->Pass(0.5);
  EXPECT_EQ(stage->TextOf("Local/Information"), "06/02/2026 10:30:00");
  EXPECT_EQ(stage->TextOf("Remote/Information"), "06/01/2026 13:00:00");

  TapWhenShown("Local/Keep");
  EXPECT_TRUE(stage->Has("Keep the save \"Current\"?"));
  TapWhenShown("Back");
  const Rect keep = stage->Find("Remote/Keep")->Bounds();
  TapWhenShown("Remote/Keep");
  EXPECT_TRUE(stage->Has("Keep the save \"Online\"?"));
  const Rect confirm = stage->Find("Confirm")->Bounds();
  EXPECT_LT(confirm.y + confirm.height, keep.y) << "a double tap must not confirm";
  EXPECT_TRUE(sync.IsRunning());
  TapWhenShown("Confirm");
  EXPECT_EQ(stage->Await(sync).ConflictSolution, Solution::Remote);
  EXPECT_FALSE(KvApp::IsInitialized());
  stage->PassUntil(KvApp::IsInitialized);
  EXPECT_EQ(State(), "remote");
  EXPECT_EQ(KvApp::SaveArchive().GetCurrentSaveId(), "second");
  EXPECT_EQ(Uploads(), 0);
  EXPECT_EQ(TakeEvents(),
            Texts{"kv_cloud_restore cloud_save_id=first trigger=manual save_chosen=cloud solution_source=user"});
}

TEST_F(CloudSaveTest, ThePlayerCancelsAndThenKeepsTheCurrentSave) {
  UploadAndChangeDevice();
  const std::function<void()> waysToCancel[] = {[&] { TapWhenShown("Cancel"); },
                                                [&] {
                                                  TapWhenShown("Remote/Keep");
                                                  stage->PressBack();
                                                  EXPECT_TRUE(stage->Has("Which one"));
                                                  stage->PressBack();
                                                }};
  for (const auto& cancel : waysToCancel) {
    const auto sync = Cloud().Sync(false);
    sync.Then([](const auto& ended) { ended.Failure(); });
    cancel();
    EXPECT_EQ(FailureOf(sync), "OPERATION_CANCELLED: User chose to cancel the conflict resolution");
    EXPECT_EQ(TakeEvents(),
              Texts{"kv_cloud_restore cloud_save_id= trigger=manual save_chosen=canceled solution_source=user"});
    EXPECT_EQ(State() + " " + StoredState(), "local remote");
  }

  const auto sync = Cloud().Sync(true);
  TapWhenShown("Local/Keep");
  TapWhenShown("Confirm");
  EXPECT_EQ(stage->Await(sync).ConflictSolution, Solution::Local);
  EXPECT_EQ(State() + " " + StoredState(), "local local");
  EXPECT_EQ(TakeEvents(),
            (Texts{"kv_cloud_save cloud_save_id=second trigger=auto",
                   "kv_cloud_restore cloud_save_id=second trigger=auto save_chosen=local solution_source=user"}));
  EXPECT_TRUE(game->Solver->GetObject().Children().empty());
}

TEST_F(CloudSaveTest, TheSolverServesOneRequestAtATime) {
  auto& solver = *Instantiate(CloudSaveConflictScreen).Get<CloudSaveConflictManualSolver>();
  stage->ExpectLog("Promise was not set.");
  solver.SelectLocal();
  const auto first = solver.RequestSolution({}, {});
  const auto second = solver.RequestSolution({}, {});
  EXPECT_EQ(FailureOf(first), "ERROR_OPERATION: Requested another solution. Previous promise is being rejected.");
  EXPECT_EQ(solver.GetObject().Children().size(), 1u);
  solver.SelectRemote();
  stage->ExpectLog("Cannot resolve the conflict twice.");
  solver.SelectLocal();
  EXPECT_EQ(stage->Await(second).Solution, Solution::Remote);
}

// ---- sync -----------------------------------------------------------------------------------------------------------

TEST_F(CloudSaveTest, ASyncWithNothingStoredOrAnIgnoredConflictChangesNothing) {
  SetState("remote");
  stage->ExpectLog("There is no such file");
  const CloudSaveSyncInfo fresh = stage->Await(Cloud().Sync(true));
  EXPECT_EQ(fresh.ConflictSolution, Solution::Local);
  EXPECT_EQ(fresh.SaveFile.Header.GameInformationText, "remote");
  EXPECT_EQ(Uploads(), 0);
  EXPECT_EQ(TakeEvents(),
            Texts{"kv_cloud_restore cloud_save_id=first trigger=auto save_chosen=local solution_source=game"});

  UploadAndChangeDevice();
  game->Rule = [] { return Solution::Ignore; };
  const CloudSaveSyncInfo ignored = stage->Await(Cloud().Sync(true));
  EXPECT_EQ(ignored.ConflictSolution, Solution::Ignore);
  EXPECT_EQ(ignored.SaveFile.Header.GameInformationText, "local");
  EXPECT_EQ(State() + " " + StoredState(), "local remote");
  EXPECT_EQ(TakeEvents(),
            Texts{"kv_cloud_restore cloud_save_id= trigger=auto save_chosen=equals solution_source=game"});
}

TEST_F(CloudSaveTest, AnUnusableRemoteSaveFailsTheSyncBeforeTheGameIsAsked) {
  stage->Await(KvApp::CloudStorage().UploadFile(StoredPath(), "<html>", {}));
  stage->ExpectLog("Remote save was not in a valid format");
  EXPECT_EQ(FailureOf(Cloud().Sync(false)), "ERROR_OPERATION: Remote save was not in a valid format");
  EXPECT_EQ(TakeEvents(), Texts{"kv_cloud_restore_failed error=Remote save was not in a valid format trigger=manual"});

  SaveFile newer = KvApp::SaveArchive().CreateSave();
  ++newer.Header.GameFixtureVersion;
  stage->Await(KvApp::CloudStorage().UploadFile(StoredPath(), SaveFileEncoder::Encode(newer), {}));
  EXPECT_EQ(FailureOf(Cloud().Sync(false)), "ERROR_OPERATION: Remote save is not compatible with this version");
  EXPECT_EQ(TakeEvents(), Texts{});
}

TEST_F(CloudSaveTest, ASyncEndsWhateverTheGameDoes) {
  UploadAndChangeDevice();
  const auto expectFailure = [&](const std::string& error, Task<CloudSaveSyncInfo> sync) {
    stage->ExpectLog(error);
    EXPECT_TRUE(FailureOf(sync).ends_with(error));
    EXPECT_EQ(TakeEvents(), Texts{"kv_cloud_restore_failed error=" + error + " trigger=auto"});
  };
  const auto abandoned = Cloud().Sync(true);
  stage->PassUntilShown("Two saved games");
  System<Scenes>().Load("Game");
  expectFailure("The conflict was left unresolved", abandoned);
  game->Rule = []() -> Solution { throw std::logic_error("no rule"); };
  expectFailure("no rule", Cloud().Sync(true));
  game->Rule = [] { return Solution{7}; };
  expectFailure("7 is no CloudSaveConflictSolution", Cloud().Sync(true));
}

TEST_F(CloudSaveTest, NoSaveCrossesOverToAnotherUser) {
  UploadAndChangeDevice();
  const std::string changed = "The user has changed since the operation began";
  const auto sync = Cloud().Sync(false);
  TapWhenShown("Remote/Keep");
  SwitchUser();
  stage->ExpectLog(changed);
  sync.Then([](const auto& ended) { ended.Failure(); });
  TapWhenShown("Confirm");
  EXPECT_EQ(FailureOf(sync), "ERROR_OPERATION: " + changed);
  EXPECT_EQ(State(), "local");

  const auto upload = Cloud().Upload(false);
  Cloud().SetUserId("somebody else");
  stage->ExpectLog(changed);
  EXPECT_EQ(FailureOf(upload), "ERROR_OPERATION: " + changed);
  EXPECT_EQ(Uploads(), 0);
}

// ---- failures -------------------------------------------------------------------------------------------------------

TEST_F(CloudSaveTest, NothingIsSentWhileDisabledOrWithoutAUser) {
  http->Requests.clear();
  KvApp::Auth().LogoutGameUser();
  stage->ExpectLog("Cannot upload save files without setting user id.");
  EXPECT_TRUE(FailureOf(Cloud().Upload(false)).starts_with("ERROR_OPERATION: Cannot upload"));
  stage->ExpectLog("Cannot download save files without setting user id.");
  EXPECT_TRUE(FailureOf(Cloud().DownloadFromFolder("x/")).starts_with("ERROR_OPERATION: Cannot download"));
  ExpectLogs(2, "There is no user logged in.");
  EXPECT_EQ(FailureOf(KvApp::CloudStorage().UploadFile("x", "", {})), "ERROR_OPERATION: There is no user logged in.");
  EXPECT_EQ(FailureOf(KvApp::CloudStorage().DownloadFile("x", 1)), "ERROR_OPERATION: There is no user logged in.");

  TakeEvents();
  Cloud().DisableServices();
  EXPECT_TRUE(FailureOf(Cloud().Upload(false)).starts_with("OPERATION_CANCELLED"));
  stage->ExpectLog("disabled");
  EXPECT_TRUE(FailureOf(Cloud().Sync(false)).starts_with("OPERATION_CANCELLED"));
  EXPECT_EQ(TakeEvents(), (Texts{"kv_cloud_save_enable_status status=false",
                                 "kv_cloud_restore_failed error=The cloud saves are disabled trigger=manual"}));
  EXPECT_TRUE(http->Requests.empty());
}

TEST_F(CloudSaveTest, AStoppedServerFailsUploadsAndSyncs) {
  isServerStopped = true;
  const std::string error = "Failed to update the file " + StoredPath() + " through bytes. Error: Couldn't connect";
  ExpectLogs(4, "Couldn't connect");  // by the storage and by the cloud saves
  EXPECT_EQ(FailureOf(Cloud().Upload(false)), "ERROR_OPERATION: " + error);
  EXPECT_EQ(FailureOf(Cloud().Sync(false)), "ERROR_OPERATION: Couldn't connect");
  EXPECT_EQ(TakeEvents(), (Texts{"kv_cloud_save_failed error=" + error + " trigger=manual",
                                 "kv_cloud_restore_failed error=Couldn't connect trigger=manual"}));
}

TEST_F(CloudSaveTest, AProxyCanFakeNeitherAnEmptyStorageNorAnUpload) {
  services.Add({.Path = "/storage/*", .Status = 404, .Body = "<html>"});
  ExpectLogs(2, "404");
  EXPECT_TRUE(FailureOf(Cloud().Sync(false)).starts_with("ERROR_OPERATION"));
  services.Add({.Path = "/storage/*", .Status = 200, .Body = "{}"});
  ExpectLogs(2, "The response doesn't describe the file");
  EXPECT_TRUE(FailureOf(Cloud().Upload(false)).starts_with("ERROR_OPERATION"));
}

TEST_F(CloudSaveTest, ARetriedUploadDoesNotOvertakeANewerOne) {
  services.Add({.Path = "/storage/*", .Status = 503});
  services.Add({.Path = "/storage/*", .Status = 401});
  SetState("older");
  const auto older = Cloud().Upload(false);
  stage->Pass(1);
  SetState("newer");
  stage->Await(Cloud().Upload(false));
  stage->Await(older);
  EXPECT_EQ(StoredState(), "newer");
  EXPECT_EQ(http->Count("POST", "/renew"), 1) << "the rejected token is dropped";
  const JsonDocument sent = JsonDocument::AtStartOf(http->Requests[http->Requests.size() - 2].Body);
  EXPECT_EQ(sent["customMetadata"]["game-metadata"].Text(), "newer");
  EXPECT_TRUE(sent["customMetadata"]["header"].Text().contains(R"("FilesOrder":["KvDatabase.db"])"));
}

// ---- auto-save ------------------------------------------------------------------------------------------------------

TEST_F(CloudSaveTest, AutoSaveCountsFromTheEndOfTheLastUpload) {
  const auto uploadsWithin = [&](double seconds) {
    const int before = Uploads();
    stage->Pass(seconds, 0.1);
    return Uploads() - before;
  };
  Cloud().EnableAutoSave(10);
  EXPECT_EQ(uploadsWithin(29), 2);
  EXPECT_EQ(events.back(), "kv_cloud_save cloud_save_id=first trigger=auto");
  stage->Await(Cloud().Upload(false));
  EXPECT_EQ(uploadsWithin(9), 0);

  Cloud().SetUserId("");
  EXPECT_EQ(uploadsWithin(30), 0);
  Cloud().SetUserId(KvApp::Auth().GetGameUserId());
  EXPECT_EQ(uploadsWithin(11), 1);

  Cloud().DisableServices();
  EXPECT_EQ(uploadsWithin(30), 0);
  Cloud().EnableServices();
  EXPECT_EQ(uploadsWithin(11), 1);

  Cloud().DisableServices();
  Cloud().EnableAutoSave(20);
  EXPECT_EQ(uploadsWithin(19), 0) << "the old timer is gone";
  stage->ExpectLog("requested to re-enable with 5 seconds");
  Cloud().EnableAutoSave(5);
  EXPECT_EQ(uploadsWithin(12), 2);
  Cloud().DisableAutoSave();
  EXPECT_EQ(uploadsWithin(30), 0);
}

TEST_F(CloudSaveTest, NoAutoSaveReplacesTheOnlineSaveWhileThePlayerChooses) {
  UploadAndChangeDevice();
  Cloud().EnableAutoSave(10);
  const auto cancel = [&](const Task<CloudSaveSyncInfo>& sync) {
    sync.Then([](const auto& ended) { ended.Failure(); });
    TapWhenShown("Cancel");
    FailureOf(sync);
  };
  const auto sync = Cloud().Sync(false);
  stage->PassUntilShown("Two saved games");
  stage->Pass(60, 0.1);
  cancel(sync);
  EXPECT_EQ(StoredState(), "remote");

  http->Requests.clear();
  Cloud().Upload(true);
  const auto next = Cloud().Sync(false);
  stage->PassUntilShown("Two saved games");
  EXPECT_EQ(http->Requests.front().Method, "PUT") << "the player would choose between saves that are both gone";
  cancel(next);
}

TEST_F(CloudSaveTest, AutoSaveGoesOnAfterASaveCouldNotBeCreated) {
  game->Files = {stage->DataFolder() / "missing"};
  Cloud().EnableAutoSave(10);
  stage->ExpectLog("can't read");
  stage->Pass(15, 0.1);
  ASSERT_EQ(events.size(), 1u);
  EXPECT_TRUE(events[0].starts_with("kv_cloud_save_failed"));
  game->Files.clear();
  stage->Pass(6, 0.1);
  EXPECT_EQ(Uploads(), 1);

  http->Latency = 5;
  Cloud().Upload(false);  // the game may end during an upload
}

}  // namespace
}  // namespace KvKit
