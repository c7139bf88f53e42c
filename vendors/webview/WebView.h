#pragma once

#include <string>

#include "engine/core/Event.h"
#include "engine/core/Task.h"
#include "engine/ui/ScrollView.h"
#include "vendors/webview/WebPage.h"

namespace Vendors {

// The distances of a web view from the edges of the screen, in whole units of the screen.
struct WebViewMargins {
  int Left = 0, Top = 0, Right = 0, Bottom = 0;

  bool operator==(const WebViewMargins&) const = default;
};

// The device's web view, which shows a page over the game's screen. This one is a small reader: it shows the title and
// the text of an HTML page, and scrolls. It runs no script and follows no link.
//
//   WebView& view = AddWidget<WebView>(panel, "WebViewObject");
//   view.SetMargins({.Top = 200});
//   view.Loaded.Listen(*this, [this](const std::string& address) { HideSpinner(); });
//   view.LoadUrl("https://...", "en");
//
// It shows nothing until a page has loaded. A later LoadUrl replaces the page, and cancels a load that is under way.
class WebView final : public Engine::ScrollView {
 public:
  static constexpr int Timeout = 20;  // seconds

  // With the address. None of them is raised inside LoadUrl.
  Engine::Event<const std::string&> Started;
  Engine::Event<const std::string&> Loaded;
  Engine::Event<const std::string&> Failed;

  WebView();

  void SetMargins(const WebViewMargins& margins);
  // A site may have its pages in several languages. The code is that of the reader's: "ja".
  void LoadUrl(std::string address, std::string language);

 private:
  Engine::Task<> Load(std::string address, std::string language);
  void ShowPage(const WebPage& page);

  Engine::Task<> loading;
};

}  // namespace Vendors
