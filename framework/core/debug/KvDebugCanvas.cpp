/*
 * Builds the debug button and its panel as a tree of widgets, and hands the parts that change
 * later to KvDebugUI. Build creates the canvas and the closed panel first, then fills the panel
 * from top to bottom with the performance row, the tabs, the views and the actions. Widget events
 * go to methods of KvDebugUI, except that opening and closing the panel is done here. The views
 * start hidden, and a tab that is switched on calls the KvDebugUI method for its view.
 */
#include "framework/core/debug/KvDebugCanvas.h"

#include "framework/core/debug/KvDebugUI.h"
#include "framework/core/debug/KvDebugUILogs.h"
#include "framework/core/debug/PerformanceDebugUI.h"
#include "framework/core/ui/KvBackKeyManager.h"
#include "framework/core/ui/KvSafeArea.h"

// Only developers and testers see the panel, so its texts are not translated.

namespace KvKit {

namespace {

using namespace Theme;

constexpr float ControlHeight = 104;

// Any text from outside: as high as it needs, and never shrunk.
void StyleAsListing(Label& label) {
  label.Across(Anchor::Top, 0).GrowsWithText = true;
  label.Style = {.size = Small, .color = Cream, .horizontal = Align::Start, .shrinksTo = 1};
}

// A line starts inactive, so whoever creates one from the template has to activate it once its
// text is set.
void BuildLogLine(Object& root) {
  StyleAsListing(root.Add<Label>());
  root.SetActive(false);
}

// Shared by AddSwitchRow, which makes a new child for the row, and the SourceType template, which
// uses its own root, so that both kinds of row look alike.
Toggle& FillSwitchRow(Widget& row, std::string_view caption) {
  row.Across(Anchor::Top, ControlHeight - Tight);
  AddText(row, "Caption", caption, Body, Cream).Filling().Style.horizontal = Align::Start;
  return AddSwitch(row, "Switch").At(Anchor::Right);
}

Toggle& AddSwitchRow(WidgetParent parent, std::string name, std::string_view caption) {
  return FillSwitchRow(AddWidget<Widget>(parent, std::move(name)), caption);
}

const Template LogLine{"Log", BuildLogLine};
const Template SourceTypeToggle{"SourceType", [](Object& root) { FillSwitchRow(root.Add<Widget>(), "").SetOn(true); }};

ScrollView& AddView(Widget& views, std::string name) {
  ScrollView& view = AddScrollView(views, std::move(name));
  view.Spacing = Tight;
  view.GetObject().SetActive(false);
  return view;
}

Label& AddListing(ScrollView& view) {
  Label& label = AddWidget<Label>(view, "Text");
  StyleAsListing(label);
  // StyleAsListing replaces the whole Style, so this has to come after it.
  label.Style.hasTags = false;
  return label;
}

void AddHeading(ScrollView& view, std::string_view text) {
  Label& heading = AddText(view, "Heading", text, Body, Gold).Across(Anchor::Top, ControlHeight - Gap);
  heading.Style.weight = FontWeight::Bold;
  heading.Style.horizontal = Align::Start;
  heading.Style.vertical = Align::End;
}

Button& AddSmallButton(Stack& row, std::string name, std::string_view caption, ButtonKind kind) {
  Button& button = AddButton(row, std::move(name), caption, kind).Across(Anchor::Top, ControlHeight);
  CaptionOf(button).Filling(Tight).Style.size = Body;
  return button;
}

void AddLevelButtons(KvDebugUI& ui, ScrollView& view) {
  Stack& row = AddRow(view, "Levels", ControlHeight);
  row.Spacing = Tight;
  for (std::size_t i = 0; i < ui.logLevelButtons.size(); ++i) {
    // The index is the level: button i stands for the LogLevel with value i. The levels therefore
    // have to count up from 0 without gaps, and the array needs one place for each button.
    const auto level = static_cast<LogLevel>(i);
    Button& button = AddSmallButton(row, std::string(EnumName(level)), EnumName(level), ButtonKind::Primary);
    button.Face = Surface({Color{}, Color{}, Faded}, CardRadius, 4);  // white, so that the tint is its colour
    // Captures the level by value, since the listener runs long after this pass of the loop.
    button.Clicked.Listen(ui, [&ui, level] { ui.ChangeLogLevel(level); });
    ui.logLevelButtons[i] = button;
  }
}

void FillLogSettings(KvDebugUI& ui, ScrollView& view) {
  ui.togShouldSendToRemote = AddSwitchRow(view, "Remote", "Send records to the remote log");
  ui.togShouldSendToRemote->Changed.Listen(ui, [&ui] { ui.OnChangeShouldLogRemoteToogle(); });
  AddHeading(view, "Lowest level shown");
  AddLevelButtons(ui, view);
  AddHeading(view, "Sources shown");
  ui.togSrcTypeAll = AddSwitchRow(view, "All", "All");
  // Switched on before the listener is attached, so that this first value doesn't reach
  // OnChangeToggleSrcTypeAll while the rest of the panel is still being built.
  ui.togSrcTypeAll->SetOn(true);
  ui.togSrcTypeAll->Changed.Listen(ui, [&ui] { ui.OnChangeToggleSrcTypeAll(); });
  ui.layout = AddColumn(view, "SourceTypes", Tight);
  // KvDebugUI keeps only a pointer, which stays valid because the template is a constant of this
  // namespace and not a local.
  ui.sourceTypeToggleTemplate = &SourceTypeToggle;
}

void AddViews(KvDebugUI& ui, Stack& panel) {
  Box& views = AddWidget<Box>(panel, "Views").Filling();
  views.Style = Inset({Night.Edge, Night.Edge, Night.Edge}, CardRadius);
  // One scroll view takes both roles, as the container of the log lines and as the view that the
  // Log tab shows. It is assigned before the lines below use it.
  ui.TextContainer = ui.LogsScroll = AddView(views, "LogsScroll");
  ui.TextEntryTemplate = &LogLine;
  ui.LogsScroll->GetObject().Add<KvDebugUILogs>();
  ui.LogsConfigScroll = AddView(views, "LogsConfigScroll");
  FillLogSettings(ui, *ui.LogsConfigScroll);
  ui.BuildInfoScroll = AddView(views, "BuildInfoScroll");
  ui.BuildInfoText = AddListing(*ui.BuildInfoScroll);
  ui.AdsConfigScroll = AddView(views, "AdsConfigScroll");
  ui.AdsConfigText = AddListing(*ui.AdsConfigScroll);
  ui.AdsConfigParsedScroll = AddView(views, "AdsConfigParsedScroll");
  ui.AdsConfigParsedText = AddListing(*ui.AdsConfigParsedScroll);
}

// Returns the tab of the log.
Toggle& AddTabs(KvDebugUI& ui, Stack& panel) {
  Stack& row = AddRow(panel, "Tabs", ControlHeight);
  row.Spacing = Tight;
  auto& group = row.GetObject().Add<ToggleGroup>();
  // Pairs a tab with the KvDebugUI method that shows its view. The method pointer is captured by
  // value, because the listener outlives this call.
  const auto add = [&](const char* name, const char* caption, void (KvDebugUI::*show)()) -> Toggle& {
    Toggle& tab = AddTab(row, name, caption, group).Across(Anchor::Top, ControlHeight);
    tab.Changed.Listen(ui, [&ui, show](bool isOn) {
      // Choosing a tab also changes the one that was on before; only the tab that goes on may show
      // its view.
      if (isOn) (ui.*show)();
    });
    return tab;
  };
  Toggle& logs = add("ShowLogs", "Log", &KvDebugUI::OnPressShowLogs);
  add("ConfigLogs", "Settings", &KvDebugUI::OnPressConfigLogs);
  add("ShowBuildInfo", "Build", &KvDebugUI::OnPressShowBuildInfo);
  add("ShowAdsConfig", "Ads", &KvDebugUI::OnPressShowAdsConfig);
  add("ShowAdsConfigParsed", "Parsed ads", &KvDebugUI::OnPressShowAdsConfigParsed);
  return logs;
}

void AddPerformance(Stack& panel) {
  Stack& row = AddRow(panel, "Performance", Title);
  AddText(row, "Title", "Debug", Heading, Gold).Style.weight = FontWeight::Bold;
  auto& performance = row.GetObject().Add<PerformanceDebugUI>();
  performance.FpsText = AddText(row, "Fps", "", Small, Cream);
  performance.MemoryText = AddText(row, "Memory", "", Small, Cream);
}

void AddCrashButton(KvDebugUI& ui, Stack& row) {
  Button& crash = AddSmallButton(row, "Crash", "Hold to crash", ButtonKind::Danger);
  // Listens to press and release and not to Clicked, so that KvDebugUI can tell a hold from a tap.
  crash.Pressed.Listen(ui, [&ui] { ui.OnPressCrashButton(); });
  crash.Released.Listen(ui, [&ui] { ui.OnReleaseCrashButton(); });
  Slider& fill = AddProgressBar(crash, "Fill").Filling();
  // The bar covers the whole button, so its track copies the button's face and the button looks
  // the same while the bar is empty.
  fill.Track = crash.Face;
  fill.Fill.radius = CardRadius;
  fill.GetObject().SetSiblingIndex(0);  // behind the caption
  ui.CrashButtonFill = fill;
}

void AddActions(KvDebugUI& ui, Stack& panel) {
  Stack& row = AddRow(panel, "Actions", ControlHeight);
  AddCrashButton(ui, row);
  AddSmallButton(row, "ClearLogs", "Clear log", ButtonKind::Secondary).Clicked.Listen(ui, [&ui] {
    ui.OnPressClearLogs();
  });
  AddSmallButton(row, "CloseDebugPanel", "Close", ButtonKind::Primary).Clicked.Listen(ui, [&panel] {
    panel.GetObject().SetActive(false);
  });
}

// As small as the margin that the game's screens keep free of controls.
Button& AddDebugButton(KvDebugUI& ui, Widget& canvas) {
  Button& button = AddWidget<Button>(canvas, "DebugButton").Sized(Margin, Margin);
  button.Face = Surface(Teal, Tight, 3);
  Stack& lines = AddColumn(button, "Icon", 5).At(Anchor::Center).Sized(Margin / 2, 0);
  for (int i = 0; i < 3; ++i)
    AddWidget<Box>(lines, "Line").Across(Anchor::Top, 4).Style = {.top = Cream, .bottom = Cream};
  // Clicked is left to Build, which knows the panel and the log tab; the returned button serves
  // for that.
  button.Pressed.Listen(ui, [&ui] { ui.OnPressDebugButton(); });
  button.Released.Listen(ui, [&ui] { ui.OnReleaseDebugButton(); });
  ui.DebugUiButton = button;
  return button;
}

// The back key closes the panel, and does nothing behind it.
class DebugPanel final : public Component {
 public:
  void Enabled() override {
    // Locked anew each time the panel opens. The callback only hides the panel, which in turn runs
    // Disabled and gives the lock back.
    backKey = KvBackKeyManager::Instance().LockBackKey(*this, [this] { GetObject().SetActive(false); });
  }
  // Runs however the panel was closed, by the back key, the Close button or the debug button.
  // Without it a hidden panel would go on taking the back key.
  void Disabled() override { backKey.Cancel(); }

 private:
  Subscription backKey;
};

Stack& AddClosedPanel(Widget& canvas) {
  Stack& panel = AddWidget<Stack>(canvas, "DebugPanel").Filling();
  panel.Surface = Inset(Dusk, 0);
  panel.Padding = panel.Spacing = Gap;
  panel.CatchesTaps = true;
  panel.GetObject().Add<DebugPanel>();
  panel.GetObject().SetActive(false);
  return panel;
}

void Build(Object& root) {
  auto& ui = root.Add<KvDebugUI>();
  Widget& canvas = root.Add<Widget>().Filling();
  canvas.LiftedTo = Layer::System;
  root.Add<KvSafeArea>();
  ui.DebugCanvas = canvas;

  Stack& panel = AddClosedPanel(canvas);
  AddPerformance(panel);
  Toggle& logTab = AddTabs(ui, panel);
  AddViews(ui, panel);
  AddActions(ui, panel);
  // Added after the panel, the button lies in front of it and can be clicked while the panel is
  // open, so a second click closes it.
  AddDebugButton(ui, canvas).Clicked.Listen(ui, [&panel, &logTab] {
    // Each click selects the log, so the panel opens there whichever tab was used last.
    // RefreshLogs is called separately, as the tab may already be on.
    logTab.SetOn(true);
    KvDebugUI::RefreshLogs();
    panel.GetObject().SetActive(!panel.GetObject().IsSelfActive());
  });
}

}  // namespace

// The extern declaration in the header gives this constant external linkage; without that include
// it would be private to this source.
const Template KvDebugCanvas{"KvDebugCanvas", Build};

}  // namespace KvKit
