#pragma once

#include <string>

#include "engine/ui/Widgets.h"
#include "game/core/popups/screens/BasicPopup.h"
#include "game/settings/screens/WebViewController.h"

namespace Gavelon {

// A popup with a title over a web page. It shows a spinner until the page has loaded, and says so when that fails.
class WebPagePopup final : public BasicPopup {
 public:
  std::string address;
  Ref<WebViewController> webView;
  Ref<Widget> loadingOverlay;
  Ref<Widget> failure;

  void Started() override;
};

WebPagePopup& AddWebPagePopup(Object& root, const LabelText& title, std::string address);

}  // namespace Gavelon
