#pragma once

#include <string>

#include "engine/ui/Button.h"
#include "game/Gavelon.h"
#include "vendors/webview/WebView.h"

namespace Gavelon {

// A panel that shows a web page. The page fills the panel's body, or else the whole screen below the header.
//
//   auto& web = panel.GetObject().Add<WebViewController>();
//   web.closeButton = AddCloseButton(panel);
//   web.webViewBody = AddWidget<Box>(panel, "Body").Filling();
//   web.OnWebViewClosed.Listen(popup, [&popup] { popup.Close(); });
//   web.LoadUrl(address);
class WebViewController final : public Component {
 public:
  // With the address of the page.
  Event<const std::string&> OnUrlError;
  Event<const std::string&> OnUrlStarted;
  Event<const std::string&> OnUrlLoaded;
  Event<> OnWebViewClosed;  // by the close button; the panel is destroyed a moment later

  Ref<Button> closeButton;
  Ref<Widget> webViewHeader;
  Ref<Widget> webViewBody;

  void LoadUrl(std::string url);

  void Created() override;
  void Started() override;

  static Vendors::WebViewMargins MarginsOfBody(const Rect& body, Vector2 screen);
  static Vendors::WebViewMargins MarginsBelowHeader(float headerHeight, float verticalScale);

 private:
  void PlacePage();
  Task<> Close();

  Ref<Vendors::WebView> webViewObject;
};

}  // namespace Gavelon
