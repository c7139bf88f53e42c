#include "game/settings/screens/WebViewController.h"

#include "engine/core/Waits.h"
#include "engine/ui/Widgets.h"
#include "framework/core/app/KvApp.h"
#include "framework/services/localization/Localization.h"

namespace Gavelon {

using Vendors::WebViewMargins;

void WebViewController::Created() {
  Vendors::WebView& view = AddWidget<Vendors::WebView>(*this, "WebViewObject");
  view.Failed.Listen(*this, [this](const std::string& url) { OnUrlError(url); });
  view.Started.Listen(*this, [this](const std::string& url) { OnUrlStarted(url); });
  view.Loaded.Listen(*this, [this](const std::string& url) { OnUrlLoaded(url); });
  webViewObject = view;
}

void WebViewController::Started() {
  closeButton->Clicked.Listen(*this, [this] { Close(); });
  KvApp::ScreenSizeChangedEvent().Listen(*this, [this] { PlacePage(); });
  PlacePage();
}

void WebViewController::LoadUrl(std::string url) {
  webViewObject->LoadUrl(std::move(url), Localization::CurrentLanguage());
}

void WebViewController::PlacePage() {
  webViewObject->SetMargins(webViewBody ? MarginsOfBody(webViewBody->Bounds(), System<Display>().Size)
                                        : MarginsBelowHeader(webViewHeader->Height(), GetObject().Scale.y));
}

WebViewMargins WebViewController::MarginsOfBody(const Rect& body, Vector2 screen) {
  return {.Left = static_cast<int>(body.x),
          .Top = static_cast<int>(screen.y - body.Top()),
          .Right = static_cast<int>(screen.x - body.Right()),
          .Bottom = static_cast<int>(body.y)};
}

WebViewMargins WebViewController::MarginsBelowHeader(float headerHeight, float verticalScale) {
  return {.Top = static_cast<int>(headerHeight * verticalScale)};
}

// The popup around the panel plays its exit animation meanwhile.
Task<> WebViewController::Close() {
  OnWebViewClosed();
  co_await Seconds(Theme::PopupExit);
  GetObject().Destroy();
}

}  // namespace Gavelon
