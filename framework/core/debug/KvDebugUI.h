#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Scenes.h"
#include "engine/ui/Widgets.h"
#include "framework/KvKit.h"
#include "framework/core/debug/DebugLogConfig.h"
#include "framework/core/logging/Log.h"

namespace KvKit {

// The debug panel. A small button in a corner of the screen opens it: the latest log lines, their filters, the switch
// of the remote log sink, the build configuration and the ads configuration. KvDebugCanvas.cpp builds its widgets.
//
// - Holding the debug button for 2 seconds hides it for the rest of the run.
// - Holding the crash button for 3 seconds crashes the app.
// - The log is redrawn at most once a frame, and only while it is shown.
class KvDebugUI final : public Component {
 public:
  static constexpr int LOG_COUNT = 200;
  static constexpr double CRASH_PRESS_TIME = 3;

  Ref<Widget> DebugCanvas;  // the button and the panel
  Ref<Widget> DebugUiButton;
  Ref<Widget> TextContainer;
  const Template* TextEntryTemplate = nullptr;  // a label
  Ref<Label> BuildInfoText, AdsConfigText, AdsConfigParsedText;
  Ref<ScrollView> LogsScroll, LogsConfigScroll, BuildInfoScroll, AdsConfigScroll, AdsConfigParsedScroll;
  std::array<Ref<Button>, 5> logLevelButtons;  // by level
  Ref<Toggle> togShouldSendToRemote, togSrcTypeAll;
  const Template* sourceTypeToggleTemplate = nullptr;  // has a label and a toggle
  Ref<Widget> layout;                                  // receives those toggles
  Ref<Slider> CrashButtonFill;

  // These do nothing without a panel, except that a later panel shows the two ads texts.
  static void RefreshLogs();
  static void SetBuildInfo();
  static void SetAdsConfig(std::string text);
  static void SetAdsParsedConfig(std::string text);

  // The handlers of the controls.
  void OnPressShowLogs();
  void OnPressConfigLogs();
  void OnPressShowBuildInfo() { SwitchActiveLog(BuildInfoScroll); }
  void OnPressShowAdsConfig() { SwitchActiveLog(AdsConfigScroll); }
  void OnPressShowAdsConfigParsed() { SwitchActiveLog(AdsConfigParsedScroll); }
  void ChangeLogLevel(LogLevel level);
  void OnChangeShouldLogRemoteToogle();
  void OnChangeToggleSrcTypeAll();
  void OnPressClearLogs();
  void OnPressDebugButton();
  void OnReleaseDebugButton();
  void OnPressCrashButton();
  void OnReleaseCrashButton();
  static void ForceCrash();

  void Created() override;
  void Started() override;
  void Update() override;

 private:
  void SetButtonAnchorPosition(DebugUiPosition corner);
  void CreateLogSlots();
  void CreateSourceTypeToggles();
  void SwitchActiveLog(const Ref<ScrollView>& target);
  void PopulateConfigSettings();
  void OnChangeToggleSrcType();
  void SetAllSrcTypeTogglesToOn();
  void RefreshInstanceLogs();
  void CleanLogsText();
  void DestroyDebug();
  double CrashButtonHeldTime() const;

  std::array<Ref<Label>, LOG_COUNT> debugLogsText;  // the last slot has the newest line, and is shown at the top
  std::vector<Ref<Toggle>> srcTypesToggles;
  bool isSettingToggles = false;
  bool dirty = false;
  double pressedTime = 0;
  std::optional<double> crashButtonPressTime;
};

}  // namespace KvKit
