#include "game/startup/screens/PopUpUI.h"

#include <string_view>
#include <utility>

#include "engine/core/PlatformInfo.h"
#include "engine/core/Scenes.h"
#include "engine/ui/Widgets.h"
#include "framework/core/app/Rating.h"
#include "framework/services/localization/Localize.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/popups/screens/BasicPopup.h"
#include "game/core/router/RouterService.h"
#include "game/core/screens/TitleScreen.h"

namespace Gavelon {

namespace {

// The record of the popup. Its texts are localization keys.
struct Notice {
  std::string_view Title;
  std::string_view Picture;
  std::string_view Message;
  std::string_view ButtonName;
  std::string_view ButtonCaption;
  void (*OnClick)() = nullptr;  // if null, the button and the back key close the popup
  std::string ErrorCode = {};
};

// Replaces the notice that is open or about to open, if there is one.
void Show(Notice notice) {
  System<Scenes>().Unload(SceneNameConstants::PopUpUI);
  ShowPopup(SceneNameConstants::PopUpUI, std::move(notice));
}

void OnClickUpdate() {
  auto& platform = System<PlatformInfo>();
  if (platform.Kind != Platform::Other) platform.OpenAddress(Rating::StoreAddress());
}

void OnClickRetry() { GameServices::GetService<RouterService>().OpenRouter(RoutingSource::Initialization); }

}  // namespace

void OpenConnectionErrorPopup(std::string errorCode) {
  if (System<Scenes>().IsLoadedOrLoading(SceneNameConstants::PopUpUI)) return;
  Show({.Title = "ConnectionErrorPopupTitle",
        .Picture = "satellite-dish",
        .Message = "ConnectionErrorPopupBody",
        .ButtonName = "Ok",
        .ButtonCaption = "ButtonOk",
        .ErrorCode = std::move(errorCode)});
}

void OpenRequiredUpdatePopup() {
  Show({.Title = "UpdatePopupTitle",
        .Picture = "gift",
        .Message = "UpdatePopupBody",
        .ButtonName = "Update",
        .ButtonCaption = "UpdatePopupButton",
        .OnClick = OnClickUpdate});
}

void OpenServerMaintenancePopup() {
  Show({.Title = "MaintenancePopupTitle",
        .Picture = "toolbox",
        .Message = "MaintenancePopupBody",
        .ButtonName = "Retry",
        .ButtonCaption = "ButtonRetry",
        .OnClick = OnClickRetry});
}

void BuildPopUpUI(Object& root) {
  const auto notice = GameServices::GetService<SignalBoard>().Consume<Notice>();
  if (!notice) return;
  Stack& panel = AddPopupBelowYard(root, Localized(notice->Title));
  AddIllustratedMessage(panel, notice->Picture, notice->ErrorCode + Localization::Get(notice->Message));
  Button& button = AddButton(panel, std::string(notice->ButtonName), Localized(notice->ButtonCaption));

  auto& popup = root.Add<BasicPopup>();
  popup.ShouldHandleBackKey = !notice->OnClick;
  if (notice->OnClick)
    button.Clicked.Listen(popup, notice->OnClick);
  else
    popup.okButton = button;
}

}  // namespace Gavelon
