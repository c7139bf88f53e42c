#include "game/lobby/news/screens/WebPagePopup.h"

#include "framework/services/localization/Localize.h"

namespace Gavelon {

static constexpr Color Paper{1, 1, 1, 1};

void WebPagePopup::Started() {
  BasicPopup::Started();
  const auto showResult = [this](bool hasLoaded) {
    loadingOverlay->GetObject().SetActive(false);
    failure->GetObject().SetActive(!hasLoaded);
  };
  webView->OnUrlLoaded.Listen(*this, [showResult](const std::string&) { showResult(true); });
  webView->OnUrlError.Listen(*this, [showResult](const std::string&) { showResult(false); });
  webView->OnWebViewClosed.Listen(*this, [this] { ClosePopup(); });
  webView->LoadUrl(address);
}

WebPagePopup& AddWebPagePopup(Object& root, const LabelText& title, std::string address) {
  auto& popup = root.Add<WebPagePopup>();
  popup.address = std::move(address);
  Stack& panel = AddPopup(root, title);
  panel.FitsContent = false;
  panel.Filling(Theme::Margin).Size.y -= 2 * Theme::HeaderHeight;

  Box& page = AddWidget<Box>(panel, "Page").Filling();
  page.Style = {.top = Paper, .bottom = Paper, .radius = Theme::CardRadius, .borderColor = {}};
  popup.loadingOverlay = AddSpinner(page);
  Stack& failure = AddColumn(page, "Failure").Across(Anchor::Center, 0, Theme::Margin);
  AddImage(failure, "Picture", "satellite-dish").Sized(280, 280);
  AddParagraph(failure, "Message", Localized("WebPageFailed"));
  failure.GetObject().SetActive(false);
  popup.failure = failure;

  auto& webView = panel.GetObject().Add<WebViewController>();
  webView.closeButton = AddCloseButton(panel);
  webView.webViewBody = page;
  popup.webView = webView;
  return popup;
}

}  // namespace Gavelon
