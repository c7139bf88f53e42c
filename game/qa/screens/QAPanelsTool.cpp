#include "game/qa/screens/QAPanelsTool.h"

#include "engine/core/Runtime.h"
#include "framework/core/logging/BuildConfig.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/qa/screens/FacebookLoginPopup.h"
#include "game/qa/screens/QATool.h"

// Only testers see the panel, so its texts are not translated.

namespace Gavelon {

namespace {

using namespace Theme;

constexpr int TabsPerRow = 6;
constexpr float TabHeight = 84;
constexpr Vector2 CellSize{328, 92};

void StyleCaption(Label& label) {
  label.Filling(Tight);
  label.Style.size = Small;
}

void AddControl(QAToolView& view, Widget& column, Widget& grid, const QAControl& control) {
  const auto run = [&view, name = control.Name, action = control.Action] { view.Run(name, action); };
  switch (control.Type) {
    case QAControl::Kind::Button: {
      Button& button = AddButton(grid, control.Name, control.Caption, ButtonKind::Secondary);
      StyleCaption(CaptionOf(button));
      button.Clicked.Listen(view, run);
      break;
    }
    case QAControl::Kind::Field:
      AddTextInput(grid, control.Name, control.Caption).Style.size = Small;
      break;
    case QAControl::Kind::Text: {
      Label& label = AddParagraph(column, control.Name, "", Cream);
      label.Style.size = Small;
      label.Style.horizontal = Align::Start;
      break;
    }
    case QAControl::Kind::Slider:
      AddSlider(column, control.Name).Changed.Listen(view, run);
      break;
  }
}

Widget& AddTool(Widget& tools, const QATool& tool) {
  ScrollView& column = AddScrollView(tools, tool.Name);
  column.Spacing = column.Padding = Tight;
  auto& view = column.GetObject().Add<QAToolView>();
  view.tool = tool;
  Stack& grid = AddGrid(column, "Controls", CellSize, Tight);
  for (const QAControl& control : tool.Controls) AddControl(view, column, grid, control);
  if (tool.Created) view.Run("Created", tool.Created);
  return column;
}

void AddToolWithTab(Widget& tabs, ToggleGroup& group, Widget& tools, const QATool& tool) {
  Object& panel = AddTool(tools, tool).GetObject();
  panel.SetActive(false);
  Toggle& tab = AddTab(tabs, tool.Tab, tool.Tab, group).Across(Anchor::Top, TabHeight);
  StyleCaption(*tab.GetObject().GetInChildren<Label>());
  tab.Changed.Listen(panel, [&panel](bool isOn) { panel.SetActive(isOn); });
  if (!group.Current()) tab.SetOn(true);
}

void BuildQAPanels(Object& root) {
  auto& ui = root.Add<QAPanelsTool>();
  Stack& panel = AddWidget<Stack>(root, "QAToolsContainer").Filling();
  panel.AnchorMax.y = 0.5f;
  panel.Surface = Inset(Dusk, 0);
  panel.Padding = panel.Spacing = Tight;
  panel.CatchesTaps = true;
  ui.qaToolsContainer = panel;

  const std::vector<QATool> all = QATools();
  auto& group = panel.GetObject().Add<ToggleGroup>();
  std::vector<Stack*> rows;
  for (std::size_t i = 0; i < all.size(); i += TabsPerRow) {
    rows.push_back(&AddRow(panel, "Tabs", TabHeight));
    rows.back()->Spacing = Tight;
  }
  Box& tools = AddWidget<Box>(panel, "QATools").Filling();
  tools.Style = Inset({Night.Edge, Night.Edge, Night.Edge}, CardRadius);
  for (std::size_t i = 0; i < all.size(); ++i) AddToolWithTab(*rows[i / TabsPerRow], group, tools, all[i]);
}

void TogglePanel() {
  auto& scenes = System<Scenes>();
  auto* panel = scenes.FindFirst<QAPanelsTool>();
  if (!panel) {
    if (!scenes.IsLoadedOrLoading(SceneNameConstants::QAPanels)) scenes.LoadAdditive(SceneNameConstants::QAPanels);
  } else if (panel->qaToolsContainer->IsActive()) {
    panel->HideQAToolsContainer();
  } else {
    panel->ShowQAToolsContainer();
  }
}

// As narrow as the margin that the game's screens keep free of controls, and above the panel.
void BuildQAHandle(Object& root) {
  Button& handle = AddWidget<Button>(root, "QAHandle").At(Anchor::Left, {0, 120}).Sized(Gap, 160);
  handle.Face = Surface(Amber, Tight, 3);
  Stack& dots = AddColumn(handle, "Dots", 10).At(Anchor::Center).Sized(8, 0);
  for (int i = 0; i < 3; ++i) AddWidget<Box>(dots, "Dot").Across(Anchor::Top, 8).Style = {.top = Ink, .bottom = Ink};
  handle.Clicked.Listen(root, TogglePanel);
}

}  // namespace

void QAPanelsTool::OpenHandle() {
  if (BuildConfig::Get().debugTools) System<Scenes>().LoadAdditive(SceneNameConstants::QAHandle);
}

void RegisterQAScenes(Scenes& scenes) {
  scenes.Register(SceneNameConstants::QAPanels, BuildQAPanels, Layer::System);
  scenes.Register(SceneNameConstants::QAHandle, BuildQAHandle, Layer::System, Scenes::Lifetime::Persistent);
  scenes.Register(SceneNameConstants::FacebookLoginTest, BuildFacebookLoginPopup);
}

}  // namespace Gavelon
