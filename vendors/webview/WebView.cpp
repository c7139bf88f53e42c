/*
 * Fetches a page and shows it as a column of labels. LoadUrl replaces the running load with a new
 * one, which raises Started and then, unless it is stopped, either Loaded or Failed. The old
 * labels go only when a new page has arrived, so a failed load leaves them in place.
 */
#include "vendors/webview/WebView.h"

#include <utility>

#include "engine/core/Console.h"
#include "engine/core/Runtime.h"
#include "engine/core/Waits.h"
#include "engine/net/Http.h"
#include "engine/ui/Widgets.h"

namespace Vendors {

using namespace Engine;

static constexpr Color Ink = Theme::Hex(0x2A2C30);
static constexpr float TitleSize = 56, HeadingSize = 44, TextSize = 36;

WebView::WebView() {
  IgnoresLayout = true;
  Spacing = Theme::Gap;
  Padding = Theme::Margin;
}

// Relative to the parent, so that the page moves with the panel's animations.
void WebView::SetMargins(const WebViewMargins& margins) {
  // The view needs a parent by now. On a screen 2000 high, Top 200 and Bottom 100 leave a height
  // of 1700; if the parent starts at y 50, the view sits 50 above the parent's lower edge.
  const Vector2 screen = System<Display>().Size;
  const Rect parent = GetObject().Parent()->GetWidget()->Bounds();
  const auto left = static_cast<float>(margins.Left), bottom = static_cast<float>(margins.Bottom);
  At(Anchor::LowerLeft, {left - parent.x, bottom - parent.y});
  Sized(screen.x - left - static_cast<float>(margins.Right), screen.y - bottom - static_cast<float>(margins.Top));
}

void WebView::LoadUrl(std::string address, std::string language) {
  // Stopped first, so that a late response can't replace the page of the newer call.
  loading.Stop();
  loading = Load(std::move(address), std::move(language));
}

// Sends none of the game's headers: the page may be anybody's.
Task<> WebView::Load(std::string address, std::string language) {
  // Gives the caller time to add listeners after LoadUrl and still hear Started.
  co_await NextFrame();
  Started(address);
  const HttpResponse response =
      co_await System<IHttp>().Send({.Url = address, .Headers = {{"Accept-Language", language}}, .Timeout = Timeout});
  if (!response.HasSucceeded()) {
    LogWarning("The web view can't load a page: " + response.Error);
    co_return Failed(address);
  }
  // Shown before Loaded is raised, so listeners find the labels in place.
  ShowPage(WebPage::Read(response.Body));
  Loaded(address);
}

static void AddLine(Widget& view, std::string name, std::string_view text, float size, bool isBold) {
  Label& line = AddParagraph(view, std::move(name), "", Ink);
  // Switched off before the text is set, because a page may contain "<b>" as plain text, which has
  // to appear as written.
  line.Style.hasTags = false;
  line.Style.size = size;
  line.Style.horizontal = Align::Start;
  if (isBold) line.Style.weight = FontWeight::Bold;
  line.SetText(text);
}

void WebView::ShowPage(const WebPage& page) {
  GetObject().DestroyChildren();
  // Otherwise a new page could open at the place where the last one was left.
  ScrollToStart();
  if (!page.Title.empty()) AddLine(*this, "PageTitle", page.Title, TitleSize, true);
  for (const WebPage::Block& block : page.Blocks)
    AddLine(*this, "PageText", block.Text, block.IsHeading ? HeadingSize : TextSize, block.IsHeading);
}

}  // namespace Vendors
