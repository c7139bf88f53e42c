#include "framework/services/remoteconfig/BuildInfoUI.h"

#include <stdexcept>

#include "engine/ui/Label.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/async/KvTimer.h"
#include "framework/core/logging/BuildConfig.h"
#include "framework/core/ui/KvInstanceManager.h"
#include "framework/services/remoteconfig/IRemoteConfig.h"

namespace KvKit {

void BuildInfoUI::Created() {
  if (!GetObject().Get<Label>()) throw std::invalid_argument("BuildInfoUI has no label to write its text on");
  SetVerboseMode(VerboseMode);
  if (VerboseMode && VerboseTimeout > 0) KvTimer::RunWithDelay(*this, VerboseTimeout, [this] { TimeOutVerbose(); });
  System<KvInstanceManager>().DontDestroyOnLoad(GetObject());
}

void BuildInfoUI::SetVerboseMode(bool verbose) {
  VerboseMode = verbose;
  GetObject().Get<Label>()->SetText(GetVersionText());
}

std::string BuildInfoUI::GetVersionText() {
  if (!Runtime::Current().Has<IRemoteConfig>()) return "";
  const auto remoteText = KvApp::RemoteConfig().GetValue<std::string>("remoteStringTeste");
  return Format(BUILD_INFO_FORMAT, BuildConfig::Get().buildString, remoteText.value_or(""));
}

}  // namespace KvKit
