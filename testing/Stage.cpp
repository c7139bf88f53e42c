/*
 * Runs the game inside a test and plays it through the Input system as a user would, passing
 * frames as it goes. Start builds a runtime, on which everything that asks for a System depends;
 * Restart and Kill replace it with a new one on the same device. Widgets are found by name among
 * the active objects, and FindTapPoint checks that a touch would reach them before Hold or Drag
 * sends it. Failures carry the location of the test's own call, and errors in the game's log fail
 * the test too.
 */
#include "testing/Stage.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>
#include <fmt/ranges.h>
#include <gtest/gtest.h>

#include "engine/core/AppEvents.h"
#include "engine/screen/Screen.h"
#include "engine/screen/Texts.h"
#include "engine/ui/Label.h"
#include "engine/ui/RichText.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/WidgetTree.h"
#include "testing/VisibleTexts.h"
#include "vendors/StandIns.h"

namespace Testing {

using namespace Engine;

namespace {

// Whether the object has the last name of the path, and its ancestors have the others.
bool MatchesPath(const Object& object, std::string_view path) {
  // Without a slash this is npos, and npos + 1 wraps to 0, so the whole path is compared as a
  // name.
  const size_t slash = path.rfind('/');
  if (object.Name != path.substr(slash + 1)) return false;
  if (slash == std::string_view::npos) return true;
  // Levels may be skipped: "Popup/Close" matches a Close at any depth below a Popup. Every
  // ancestor is tried, since a nearer one of the right name may lack the rest of the path above
  // it.
  for (const Object* above = object.Parent(); above; above = above->Parent())
    if (MatchesPath(*above, path.substr(0, slash))) return true;
  return false;
}

template <class Visit>
void ForEachActive(const Object& object, Visit visit) {
  // An inactive object hides its whole subtree, even children that are active themselves.
  if (!object.IsActive()) return;
  if (Widget* widget = object.GetWidget()) visit(*widget);
  for (auto& child : object.Children()) ForEachActive(*child, visit);
}

template <class Visit>
void ForEachActive(Visit visit) {
  for (auto& root : System<Scenes>().Roots()) ForEachActive(*root, visit);
}

void ScrollTo(const Widget& widget) {
  // Goes from the innermost view outwards, so that nested views each bring the widget into sight.
  for (const Object* above = widget.GetObject().Parent(); above; above = above->Parent()) {
    auto* view = above->Get<ScrollView>();
    if (view && view->CanDrag) view->Show(widget);
  }
}

void Fail(const std::source_location& where, const std::string& message) {
  ADD_FAILURE_AT(where.file_name(), static_cast<int>(where.line())) << message;
}

}  // namespace

Stage::Stage() {
  PlatformInfo device;
  device.DataFolder = folder.Path();
  device.DeviceId = "test-device";
  Start(std::move(device));
}

void Stage::Start(PlatformInfo device) {
  runtime.emplace();
  auto& console = System<Console>();
  console.quiet = true;
  Observe(console.Written.Listen([this](const ConsoleMessage& message) { OnConsoleMessage(message); }));
  if (pictures) Observe(pictures->Watch());
  ProvidePlatform(std::move(device));
  Vendors::ProvideStandIns();
  runtime->Provide<ITextMeasurer, Engine::Texts>();
}

void Stage::Stop() {
  // The runtime goes first, while the observers still listen, so errors logged during the teardown
  // count.
  runtime.reset();
  observers.clear();
}

// Carries the device, display and time over to a new run. They are copied before the stop, which
// destroys the systems that hold them, and put back before Launch, so that the game starts with
// them.
void Stage::StartAgainAfter(const std::function<void()>& stop) {
  PlatformInfo device = System<PlatformInfo>();
  // Otherwise the new run would begin with the old one's request to quit.
  device.WantsToQuit = false;
  const DateTime now = System<Clock>().UtcNow();
  const Display display = System<Display>();
  stop();
  Start(std::move(device));
  System<Display>() = display;
  System<Clock>().SetUtcNow(now);
  Launch();
}

void Stage::Restart() {
  StartAgainAfter([this] {
    // Lets the game react to an orderly end, for example by saving. Kill leaves this out.
    System<AppEvents>().Quit();
    Stop();
  });
}

// The game's destructors must run to free its memory, so the data folder is copied before them and restored after.
void Stage::Kill() {
  StartAgainAfter([this] {
    const FolderSnapshot snapshot(DataFolder());
    // A killed process would log nothing more, so what the destructors write is not heard. Stop
    // alone would drop the observers too late.
    observers.clear();
    Stop();
    snapshot.Restore();
  });
}

Stage::~Stage() {
  // Comes before the check, because an expected message may be logged during the teardown.
  Stop();
  if (!expected.empty())
    ADD_FAILURE() << "These log messages were expected and never came: " << fmt::format("{}", expected);
}

// An expected text is used up by the first error that contains it, while an allowed one excuses
// any number. With "timeout" expected once, a second such error fails the test unless it is also
// allowed. Plain logs and warnings are kept in the log but never use up an expectation.
void Stage::OnConsoleMessage(const ConsoleMessage& message) {
  log.emplace_back(message.text);
  if (message.type == MessageType::Log || message.type == MessageType::Warning) return;
  const auto matches = [&](const std::string& text) { return message.text.contains(text); };
  if (const auto found = std::ranges::find_if(expected, matches); found != expected.end())
    expected.erase(found);
  else if (std::ranges::none_of(allowed, matches))
    ADD_FAILURE() << "The game has logged an error: " << message.text << "\n" << message.stack;
}

void Stage::Open(std::string scene, std::source_location where) {
  if (!System<Scenes>().IsRegistered(scene)) return Fail(where, fmt::format("No scene \"{}\" is registered.", scene));
  System<Scenes>().Load(std::move(scene));
  Pass(2.0 / 60);
}

Widget* Stage::Find(std::string_view widget) const {
  Widget* found = nullptr;
  ForEachActive([&](Widget& candidate) {
    if (!MatchesPath(candidate.GetObject(), widget)) return;
    // Among several matches the greatest depth wins, and on a tie the one visited last.
    if (!found || DepthOf(candidate.GetObject()) >= DepthOf(found->GetObject())) found = &candidate;
  });
  return found;
}

std::expected<Vector2, std::string> Stage::FindTapPoint(std::string_view name) const {
  const Widget* widget = Find(name);
  if (!widget) return std::unexpected(fmt::format("There is no \"{}\" on the screen.", name));
  // Must precede the measuring of the bounds, which scrolling moves. So even a mere query such as
  // CanTap can scroll the screen.
  ScrollTo(*widget);
  const Vector2 point = widget->ScreenBounds().Center();
  std::string obstacle = WhyUntappable(name, *widget, point);
  if (!obstacle.empty()) return std::unexpected(std::move(obstacle));
  return point;
}

// Returns the first reason why a touch at the point would not work, or an empty text if it would.
std::string Stage::WhyUntappable(std::string_view name, const Widget& widget, Vector2 point) const {
  const Vector2 screen = System<Display>().Size;
  if (!Rect{0, 0, screen.x, screen.y}.Contains(point))
    return fmt::format("\"{}\" lies outside the screen, at {:.0f}, {:.0f}.", name, point.x, point.y);
  for (const Object* above = &widget.GetObject(); above; above = above->Parent())
    if (above->Motion.Opacity <= 0 || (above->GetWidget() && above->GetWidget()->Alpha <= 0))
      return fmt::format("\"{}\" can't be seen: \"{}\" has no opacity.", name, above->Name);
  const Widget* hit = TopmostAt(point);
  if (!hit) return fmt::format("\"{}\" catches no taps, and nothing around it does.", name);
  // The hit may be a part of the widget, such as the label on a button, or something that contains
  // it.
  const bool isIt = hit->GetObject().IsWithin(widget.GetObject()) || widget.GetObject().IsWithin(hit->GetObject());
  if (!isIt) return fmt::format("\"{}\" is covered by \"{}\".", name, hit->GetObject().Name);
  const bool reacts = hit->GetObject().GetInParents<ITapTarget>() || hit->GetObject().GetInParents<IDragTarget>();
  if (!reacts) return fmt::format("\"{}\" doesn't react to taps.", name);
  if (!hit->IsInteractable()) return fmt::format("\"{}\" is not interactable.", name);
  return {};
}

std::string Stage::DescribeScreen() const {
  std::string names;
  ForEachActive([&](Widget& widget) {
    if (!widget.GetObject().Get<ITapTarget>()) return;
    names += fmt::format("  {}{}\n", widget.GetObject().Name, widget.IsInteractable() ? "" : " (not interactable)");
  });
  return fmt::format("What reacts to taps:\n{}What can be read: {}", names, Texts());
}

// Throws instead of noting a failure, because the caller has no label to go on with.
void Stage::ThrowMissing(std::string_view kind, std::string_view widget, const std::source_location& where) const {
  std::string names;
  ForEachActive([&](Widget& there) { names += " " + there.GetObject().Name; });
  throw std::runtime_error(fmt::format("{}:{}: There is no {} \"{}\" on the screen. What is there:{}",
                                       where.file_name(), where.line(), kind, widget, names));
}

bool Stage::CanTap(std::string_view widget) const {
  const auto point = FindTapPoint(widget);
  // FindTapPoint doesn't look at timing, so a tap that the input would discard as accidental is
  // ruled out here.
  return point && !System<Input>().IsAccidental(*point);
}

void Stage::Tap(std::string_view widget, std::source_location where) { Hold(widget, 1.0 / 60, where); }

void Stage::Hold(std::string_view widget, double seconds, std::source_location where) {
  const auto point = FindTapPoint(widget);
  if (!point) return Fail(where, point.error() + "\n" + DescribeScreen());
  if (System<Input>().IsAccidental(*point))
    return Fail(where, fmt::format("\"{}\" takes a tap at this moment for an accident: pass a second.", widget));
  HoldAt(*point, seconds);
}

void Stage::TapAt(Vector2 point, std::source_location where) {
  if (!System<Display>().Bounds().Contains(point))
    return Fail(where, fmt::format("{:.0f}, {:.0f} lies outside the screen.", point.x, point.y));
  HoldAt(point, 1.0 / 60);
}

void Stage::HoldAt(Vector2 point, double seconds) {
  auto& input = System<Input>();
  input.PointerDown(point);
  Pass(seconds);
  input.PointerUp(point);
  // Gives the game a frame to react to the release before the test looks at the result.
  Pass(1.0 / 60);
}

void Stage::Drag(std::string_view widget, Vector2 by, std::source_location where) {
  const auto point = FindTapPoint(widget);
  if (!point) return Fail(where, point.error() + "\n" + DescribeScreen());
  auto& input = System<Input>();
  input.PointerDown(*point);
  constexpr int steps = 10;
  for (int i = 1; i <= steps; ++i) {
    Pass(1.0 / 60);
    // Spreads the way over ten frames, as a finger would: for a drag by 200, the third step lies
    // 60 from the start.
    input.PointerMove(*point + by * (static_cast<float>(i) / steps));
  }
  input.PointerUp(*point + by);
  Pass(1.0 / 60);
}

// Replaces the text instead of adding to it: the tap gives the input the focus, backspace is
// pressed until nothing is left, and then the new text is entered.
void Stage::Type(std::string_view textInput, std::string_view text, std::source_location where) {
  Tap(textInput, where);
  auto& input = System<Input>();
  if (!input.Focus()) return Fail(where, fmt::format("\"{}\" takes no text.", textInput));
  while (!input.Focus()->Text().empty()) input.KeyDown(Key::Backspace);
  input.KeyUp(Key::Backspace);
  input.EnterText(text);
  Pass(1.0 / 60);
}

void Stage::PressBack() {
  auto& input = System<Input>();
  input.KeyDown(Key::Back);
  // Press and release get a frame each, so the game sees the key held down.
  Pass(1.0 / 60);
  input.KeyUp(Key::Back);
  Pass(1.0 / 60);
}

void Stage::ResizeScreen(int width, int height) {
  System<Display>().FitToWindow({static_cast<float>(width), static_cast<float>(height)});
  Pass(1.0 / 60);
}

void Stage::Frame(double seconds) {
  // The checks and pictures follow the frame, so they see what it has left on the screen.
  RunFrame(seconds);
  CheckTextsFit();
  if (pictures) pictures->SaveNewScenes(*this);
}

void Stage::CheckTextsFit() const {
  ForEachActive([&](Widget& widget) { textFit.Check(widget); });
}

void Stage::Pass(double seconds, double frame) {
  // The last frame is slightly longer, so that a wait of exactly this length has ended.
  for (; seconds > frame; seconds -= frame) Frame(frame);
  Frame(seconds + 1e-6);
}

void Stage::PassUntil(const std::function<bool()>& condition, double limit, std::source_location where) {
  // The condition is tested before each frame, so no time passes if it already holds, and once
  // more after the last frame before the limit fails the test.
  for (double passed = 0; !condition(); passed += WaitingFrame) {
    if (passed >= limit)
      return Fail(where, fmt::format("It didn't happen within {} seconds.\n{}", limit, DescribeScreen()));
    Frame(WaitingFrame);
  }
}

void Stage::PassUntilShown(std::string_view text, double limit, std::source_location where) {
  PassUntil([&] { return Has(text); }, limit, where);
}

std::vector<std::string> Stage::Texts() const {
  CheckTextsFit();
  return VisibleTexts([](const TextStyle&) { return true; });
}

std::string Stage::TextOf(std::string_view widget, std::source_location where) const {
  const Widget* found = Find(widget);
  const Label* label = found ? found->GetObject().GetInChildren<Label>() : nullptr;
  if (!label) ThrowMissing("Label", widget, where);
  CheckTextsFit();
  std::string text = PlainText(label->Style);
  // The label's style is recognised by its address, so another label with the same text can't pass
  // for it. An empty text has nothing to show and isn't checked.
  if (!text.empty() && VisibleTexts([&](const TextStyle& style) { return &style == &label->Style; }).empty())
    Fail(where, fmt::format("The text of \"{}\" can't be seen.\n{}", widget, DescribeScreen()));
  return text;
}

void Stage::SaveScreenshot(const std::filesystem::path& png, int width) const {
  const Vector2 size = System<Display>().Size;
  // Keeps the proportions of the display: a width of 540 for a screen of 1080 by 1920 gives a
  // height of 960.
  const auto height = static_cast<int>(std::lround(static_cast<float>(width) * size.y / size.x));
  Screen screen({.Width = width, .Height = height, .HasWindow = false});
  screen.Draw(DrawScenes);
  screen.Save(png);
}

bool Stage::Has(std::string_view text) const {
  CheckTextsFit();
  // The text must lie within a single visible text; one that is split between two labels isn't
  // found.
  return !VisibleTexts([&](const TextStyle& style) { return PlainText(style).contains(text); }).empty();
}

}  // namespace Testing
