#include "game/core/screens/PopUpUI.h"

#include <functional>
#include <utility>

#include "engine/core/PlatformInfo.h"
#include "engine/core/Scenes.h"
#include "engine/ui/Shapes.h"
#include "framework/core/app/Rating.h"
#include "framework/core/signals/GameServices.h"
#include "framework/services/localization/Localize.h"
#include "game/core/router/RouterService.h"
#include "game/core/screens/BasicPopup.h"

namespace Gavelon {

namespace {

Stack& AddNotice(Object& root, std::string_view title, std::string_view picture, const LabelText& message) {
  Stack& panel = AddPopup(root, Localized(title));
  AddImage(panel, "Picture", picture).Sized(280, 280);
  AddParagraph(panel, "Message", message);
  return panel;
}

Task<> Open(std::function<void(PopUpUI&)> enable) {
  auto& scenes = System<Scenes>();
  if (scenes.IsLoadedOrLoading(PopUpUI::SceneName)) co_return;
  co_await scenes.LoadAdditive(PopUpUI::SceneName);
  if (auto* popups = scenes.FindFirst<PopUpUI>()) enable(*popups);
}

}  // namespace

void PopUpUI::EnableErrorPopUp(const std::string& errorCode) {
  auto& popup = GetObject().Add<BasicPopup>();
  Stack& panel = AddNotice(GetObject(), "ConnectionErrorPopupTitle", "satellite-dish",
                           errorCode + Localization::Get("ConnectionErrorPopupBody"));
  popup.okButton = AddButton(panel, "Ok", Localized("ButtonOk"));
}

void PopUpUI::EnableUpdatePopUp() {
  Stack& panel = AddNotice(GetObject(), "UpdatePopupTitle", "gift", Localized("UpdatePopupBody"));
  AddButton(panel, "Update", Localized("UpdatePopupButton")).Clicked.Listen(*this, [this] { OnClickUpdate(); });
}

void PopUpUI::EnableServerMaintenancePopup() {
  Stack& panel = AddNotice(GetObject(), "MaintenancePopupTitle", "toolbox", Localized("MaintenancePopupBody"));
  AddButton(panel, "Retry", Localized("ButtonRetry")).Clicked.Listen(*this, [this] { OnClickRetry(); });
}

void PopUpUI::OnClickUpdate() {
  auto& platform = System<PlatformInfo>();
  if (platform.Kind != Platform::Other) platform.OpenAddress(Rating::StoreAddress());
}

void PopUpUI::OnClickRetry() { GameServices::GetService<RouterService>().OpenRouter(RoutingSource::Initialization); }

void BuildPopUpUI(Object& root) { root.Add<PopUpUI>(); }

Task<> OpenConnectionErrorPopup(std::string errorCode) {
  return Open([code = std::move(errorCode)](PopUpUI& popups) { popups.EnableErrorPopUp(code); });
}

Task<> OpenRequiredUpdatePopup() { return Open(&PopUpUI::EnableUpdatePopUp); }
Task<> OpenServerMaintenancePopup() { return Open(&PopUpUI::EnableServerMaintenancePopup); }

}  // namespace Gavelon
