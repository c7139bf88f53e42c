/*
 * Runs the debug panel: it turns the log history into label rows and the taps on its controls into
 * changes of LogConfig. A new log record at most marks the panel dirty, and Update redraws the
 * rows once the log view is active. The static setters reach the panel through a shared DebugPanel
 * record, which also keeps the ads texts for a panel that starts later. Created registers the
 * panel there and DestroyDebug unregisters it, so before and after that the setters find nothing
 * to update.
 */
#include "framework/core/debug/KvDebugUI.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/PlatformInfo.h"
#include "engine/core/Runtime.h"
#include "engine/data/Text.h"
#include "framework/core/debug/RequireField.h"
#include "framework/core/logging/BuildConfig.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/logging/LogConfig.h"
#include "framework/core/logging/LogManagement.h"

namespace KvKit {

namespace {

constexpr const char* Source = "KvDebugUI";
constexpr double HidePressTime = 2;

// In the order of their toggles.
constexpr SourceTypes srcTypes[] = {SourceTypes::Undefined, SourceTypes::Build, SourceTypes::Ads,
                                    SourceTypes::External,  SourceTypes::Logs,  SourceTypes::Game,
                                    SourceTypes::TimerAds};

// The pressed state alone differs, so hovering over a level button or disabling it doesn't look
// like a change of level.
constexpr ColorStates Tints(Color color, Color pressed) {
  return {.Normal = color, .Highlighted = color, .Pressed = pressed, .Disabled = color};
}
constexpr ColorStates HiddenLevel = Tints(Theme::Hex(0xA0A0A0), Theme::Hex(0x646464));
constexpr ColorStates ShownLevel = Tints(Theme::Hex(0xFFE455), Theme::Hex(0xCD9E2D));

struct DebugPanel {
  static constexpr bool IsSystem = true;

  // Null until Created has run, and again after DestroyDebug.
  Ref<KvDebugUI> instance;
  std::string adsConfig;
  std::string adsConfigParsed;
};

KvDebugUI* Instance() { return System<DebugPanel>().instance.Get(); }

Vector2 AnchorOf(DebugUiPosition corner) {
  switch (corner) {
    case DebugUiPosition::TopRight:
      return Anchor::UpperRight;
    case DebugUiPosition::BottomLeft:
      return Anchor::LowerLeft;
    case DebugUiPosition::BottomRight:
      return Anchor::LowerRight;
    // A value without a case of its own ends up in the upper left corner.
    default:
      return Anchor::UpperLeft;
  }
}

}  // namespace

void KvDebugUI::Created() {
  SetButtonAnchorPosition(DebugLogConfig::Get().AnchorPosition);
  // These checks must come before CreateLogSlots, which dereferences both the template and the
  // container.
  RequireField(DebugCanvas, "DebugCanvas");
  RequireField(TextContainer, "TextContainer");
  RequireField(TextEntryTemplate, "TextEntryTemplate");
  System<DebugPanel>().instance = this;
  CreateLogSlots();
  CreateSourceTypeToggles();
  LogManagement::Instance().Added.Listen(*this, [](const LogRecord& record) {
    // Without debug logging, a record below Error doesn't cause a redraw.
    if (record.Level >= LogLevel::Error || KvDebug::IsDebug()) RefreshLogs();
  });
}

void KvDebugUI::Started() {
  RefreshLogs();
  SetBuildInfo();
  AdsConfigText->SetText(System<DebugPanel>().adsConfig);
  AdsConfigParsedText->SetText(System<DebugPanel>().adsConfigParsed);
}

void KvDebugUI::Update() {
  if (dirty && LogsScroll->IsActive()) RefreshInstanceLogs();
  // Fills the crash button in proportion to the hold: 1.5 of the 3 seconds gives 0.5.
  if (crashButtonPressTime) CrashButtonFill->SetValue(static_cast<float>(CrashButtonHeldTime() / CRASH_PRESS_TIME));
}

void KvDebugUI::SetButtonAnchorPosition(DebugUiPosition corner) { DebugUiButton->At(AnchorOf(corner)); }

void KvDebugUI::CreateLogSlots() {
  // Counts down so that slot 199 becomes the first child of the container. The newest line goes
  // into the last slot, and so stands at the top.
  for (int slot = LOG_COUNT - 1; slot >= 0; --slot) {
    Object& line = Instantiate(*TextEntryTemplate, &TextContainer->GetObject());
    line.Name = Format("Log{0}", slot);
    debugLogsText[slot] = line.Get<Label>();
  }
}

void KvDebugUI::CreateSourceTypeToggles() {
  for (const SourceTypes type : srcTypes) {
    Object& row = Instantiate(*sourceTypeToggleTemplate, &layout->GetObject());
    row.Name = EnumName(type);
    row.GetInChildren<Label>()->SetText(row.Name);
    // Toggles are added in the order of srcTypes, so an index means the same source in both.
    // OnChangeToggleSrcType relies on that.
    Toggle& toggle = *srcTypesToggles.emplace_back(row.GetInChildren<Toggle>());
    toggle.Changed.Listen(*this, [this] { OnChangeToggleSrcType(); });
  }
}

void KvDebugUI::RefreshLogs() {
  if (KvDebugUI* panel = Instance()) panel->dirty = true;
}

void KvDebugUI::SetBuildInfo() {
  if (KvDebugUI* panel = Instance()) panel->BuildInfoText->SetText(BuildConfig::Get().ToString());
}

void KvDebugUI::SetAdsConfig(std::string text) {
  // The label gets its text first, because the next statement moves the string away.
  if (KvDebugUI* panel = Instance()) panel->AdsConfigText->SetText(text);
  System<DebugPanel>().adsConfig = std::move(text);
}

void KvDebugUI::SetAdsParsedConfig(std::string text) {
  if (KvDebugUI* panel = Instance()) panel->AdsConfigParsedText->SetText(text);
  System<DebugPanel>().adsConfigParsed = std::move(text);
}

// A slot that no line needs keeps its text, and is hidden.
void KvDebugUI::RefreshInstanceLogs() {
  dirty = false;
  const std::vector<std::string> lines = KvDebug::GetLogHistory(LOG_COUNT);
  // The lines come oldest first and fill the slots from the end. With 3 lines this is 197: slot
  // 197 gets lines[0], slot 199 gets lines[2], and slots 0 to 196 are hidden. An empty history
  // gives 200, which hides every slot.
  const std::size_t firstUsed = LOG_COUNT - lines.size();
  for (std::size_t slot = 0; slot < LOG_COUNT; ++slot) {
    debugLogsText[slot]->GetObject().SetActive(slot >= firstUsed);
    if (slot >= firstUsed) debugLogsText[slot]->SetText(Trim(lines[slot - firstUsed]));
  }
}

void KvDebugUI::CleanLogsText() {
  for (const Ref<Label>& slot : debugLogsText) slot->SetText("");
}

void KvDebugUI::OnPressClearLogs() {
  KvDebug::ClearLogHistory();
  CleanLogsText();
  RefreshLogs();
}

// The target has to be one of the five views, or all of them end up hidden.
void KvDebugUI::SwitchActiveLog(const Ref<ScrollView>& target) {
  for (const auto& view : {LogsScroll, LogsConfigScroll, BuildInfoScroll, AdsConfigScroll, AdsConfigParsedScroll})
    view->GetObject().SetActive(view == target);
}

void KvDebugUI::OnPressShowLogs() {
  SwitchActiveLog(LogsScroll);
  RefreshLogs();
}

void KvDebugUI::OnPressConfigLogs() {
  PopulateConfigSettings();
  SwitchActiveLog(LogsConfigScroll);
  RefreshLogs();
}

void KvDebugUI::PopulateConfigSettings() {
  togShouldSendToRemote->SetOn(LogConfig::Instance().ShouldSendToLogIntake);
  // Passing the current level back in recolours the buttons without changing the filter.
  ChangeLogLevel(LogConfig::Instance().LevelOfLog);
}

void KvDebugUI::ChangeLogLevel(LogLevel level) {
  // A button's index is its numeric level. At level 2, buttons 0 and 1 turn grey, and 2 to 4 turn
  // yellow.
  for (std::size_t i = 0; i < logLevelButtons.size(); ++i)
    logLevelButtons[i]->Colors = static_cast<LogLevel>(i) < level ? HiddenLevel : ShownLevel;
  LogConfig::Instance().LevelOfLog = level;
  CleanLogsText();
  // Draws at once, since Update would wait until the log view is active.
  RefreshInstanceLogs();
}

void KvDebugUI::OnChangeShouldLogRemoteToogle() {
  LogConfig::Instance().ShouldSendToLogIntake = togShouldSendToRemote->IsOn();
}

// Switching "All" off leaves the single toggles as they are. It just takes All out of the filter,
// so the log can be empty while they are still on.
void KvDebugUI::OnChangeToggleSrcTypeAll() {
  if (togSrcTypeAll->IsOn())
    SetAllSrcTypeTogglesToOn();
  else
    LogConfig::Instance().RemoveFromSourceTypeFilter({SourceTypes::All});
}

void KvDebugUI::OnChangeToggleSrcType() {
  if (isSettingToggles) return;
  // With every source on, the filter becomes the one entry All instead of a list of seven.
  if (std::ranges::all_of(srcTypesToggles, [](auto& toggle) { return toggle->IsOn(); }))
    return SetAllSrcTypeTogglesToOn();
  togSrcTypeAll->SetOn(false);
  LogConfig& config = LogConfig::Instance();
  // The filter is rebuilt from nothing, so a source that was switched off can't linger. With just
  // Ads and Game on, it ends up as those two.
  config.SetSourceTypeFilter({});
  for (std::size_t i = 0; i < srcTypesToggles.size(); ++i)
    if (srcTypesToggles[i]->IsOn()) config.AddToSourceTypeFilter({srcTypes[i]});
}

// Without the flag, the first toggle's handler would find the second one off, and switch "All" off again.
void KvDebugUI::SetAllSrcTypeTogglesToOn() {
  isSettingToggles = true;
  for (const Ref<Toggle>& toggle : srcTypesToggles) toggle->SetOn(true);
  isSettingToggles = false;
  LogConfig::Instance().SetSourceTypeFilter({SourceTypes::All});
}

void KvDebugUI::OnPressDebugButton() { pressedTime = System<Clock>().RealTime(); }

void KvDebugUI::OnReleaseDebugButton() {
  // A press of exactly 2 seconds or less leaves the panel in place.
  if (System<Clock>().RealTime() - pressedTime > HidePressTime) DestroyDebug();
}

void KvDebugUI::DestroyDebug() {
  DebugCanvas->GetObject().SetActive(false);
  System<DebugPanel>().instance = nullptr;
}

// Returns 0 while the button isn't held, which is how an empty press time is told from a real one.
double KvDebugUI::CrashButtonHeldTime() const {
  return crashButtonPressTime ? System<Clock>().GameTime() - *crashButtonPressTime : 0;
}

void KvDebugUI::OnPressCrashButton() {
  crashButtonPressTime = System<Clock>().GameTime();
  CrashButtonFill->SetValue(0);
}

void KvDebugUI::OnReleaseCrashButton() {
  KvDebug::Log("Crash button released.", Source);
  // Must be read before the reset, after which the held time is 0.
  const double held = CrashButtonHeldTime();
  crashButtonPressTime.reset();
  CrashButtonFill->SetValue(0);
  if (held <= CRASH_PRESS_TIME) return;
  KvDebug::Log("Triggering forced crash.", Source);
  ForceCrash();
}

// Raises a request flag and returns; the caller keeps running.
void KvDebugUI::ForceCrash() { System<PlatformInfo>().WantsToCrash = true; }

}  // namespace KvKit
