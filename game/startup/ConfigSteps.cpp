#include <algorithm>
#include <utility>

#include "engine/core/Clock.h"
#include "engine/data/Text.h"
#include "framework/core/analytics/KvAnalytics.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "framework/services/remoteconfig/IRemoteConfig.h"
#include "game/config.h"
#include "game/core/api/RequestFailure.h"
#include "game/core/config/ConfigDownloader.h"
#include "game/core/router/RouterService.h"
#include "game/startup/LoadingSteps.h"

namespace Gavelon {

namespace {

int LastStep() { return std::max(ConfigSections().back().step, ConfigStepTasks().back().step); }

// Shows each step's loading message, and sends its timing event if the remote configuration enables those.
class StepMessages {
 public:
  explicit StepMessages(Ref<LoadingSequence> sequence) : loading(sequence) {}

  void Send(int step, std::string_view name) {
    if (step == std::exchange(lastSent, step)) return;
    loading->Show(Format("LoadingMessage_Config_{0}", step), static_cast<float>(step - 1) / LastStep());
    if (!mustSendAnalytics) return;
    KvAnalytics::Instance().SendEvent(
        Format("gamecfg_init_{0}", step),
        {{"time", static_cast<float>(System<Clock>().RealTime())}, {"stepName", std::string(name)}});
  }

 private:
  Ref<LoadingSequence> loading;
  bool mustSendAnalytics =
      EqualsIgnoreCase(Replace(KvApp::RemoteConfig().GetValue("EnableLoadStepAnalytics"), "\"", ""), "true");
  int lastSent = 0;
};

}  // namespace

Task<> UpdateConfigs(Ref<LoadingSequence> loading) {
  auto& downloader = GameServices::GetService<ConfigDownloader>();
  StepMessages messages(loading);
  messages.Send(1, "DownloadCurrentConfig");
  co_await downloader.DownloadCurrentConfig();
  if (downloader.IsMaintenanceActive()) {
    GameServices::GetService<SignalDispatcher>().Dispatch<ServerMaintenanceSignal>();
    throw ServerMaintenanceException();
  }
  for (int step = 1; step <= LastStep(); ++step) {
    for (const ConfigSection& section : ConfigSections()) {
      if (section.step != step) continue;
      messages.Send(step, section.stepName);
      downloader.Read(section);
    }
    for (const ConfigStepTask& task : ConfigStepTasks()) {
      if (task.step != step) continue;
      messages.Send(step, task.stepName);
      co_await task.run(loading);
    }
  }
}

}  // namespace Gavelon
