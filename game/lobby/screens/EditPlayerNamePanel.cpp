#include "game/lobby/screens/EditPlayerNamePanel.h"

#include "engine/ui/Widgets.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/services/localization/Localize.h"
#include "game/core/analytics/AnalyticsService.h"
#include "game/core/constants/AnalyticsConstants.h"
#include "game/core/profile/PlayerProfile.h"
#include "game/core/profile/ProfileSignals.h"
#include "game/core/router/RouterService.h"

namespace Gavelon {

void EditPlayerNamePanel::Started() {
  BasicPopup::Started();
  GameServices::GetService<PlayerProfile>().OnRequestFailure.Listen(
      *this, [] { GameServices::GetService<RouterService>().OpenRouter(RoutingSource::Disconnected); });
  busy->Changed.Listen(*this, [this](bool isBusy) { editPlayerNameField->Interactable = !isBusy; });
  busy->LockChanged.Listen(*this, [this](bool isLocked) { button->Interactable = !isLocked; });
  button->Clicked.Listen(*this, [this] { CheckPlayerName(); });
  ShowCurrentName();
}

Task<> EditPlayerNamePanel::ShowCurrentName() {
  const Subscription reading = busy->Hold();
  const std::string name = co_await GameServices::GetService<PlayerProfile>().GetPlayerName();
  editPlayerNameField->SetText(name);
  currentPlayerName = editPlayerNameField->Text();  // a longer name has been cut, which is no change
  editPlayerNameField->SelectAll();
  GameServices::GetService<AnalyticsService>().UpdateCurrentScreen(ScreenAnalyticConstants::PlayerSettingsScreen);
}

Task<> EditPlayerNamePanel::CheckPlayerName() {
  KvApp::Audio().PlaySound("sfx_button_select");
  if (busy->IsSet()) co_return Close();  // the server has been silent for long
  System<Input>().SetFocus(nullptr);
  const std::string newName = editPlayerNameField->Text();
  alertText->GetObject().SetActive(newName.empty());
  if (newName.empty()) {  // the next confirmation leaves without a new name
    editPlayerNameField->SetText(currentPlayerName);
    co_return editPlayerNameField->SelectAll();
  }
  if (newName != currentPlayerName && !co_await Save(newName)) co_return;
  Close();
  GameServices::GetService<AnalyticsService>().UpdateCurrentScreen(ScreenAnalyticConstants::LobbyScreen);
  GameServices::GetService<SignalDispatcher>().Dispatch(PlayerNameChangedSignal{newName});
}

Task<bool> EditPlayerNamePanel::Save(std::string newName) {
  const Subscription saving = busy->Hold();
  try {
    co_await GameServices::GetService<PlayerProfile>().SetPlayerName(newName);
  } catch (const RequestFailureException& failure) {
    KvDebug::LogError(failure.Describe("EditPlayerNamePanel"));
    co_return false;
  }
  co_return true;
}

void BuildEditPlayerNamePanel(Object& root) {
  auto& popup = root.Add<EditPlayerNamePanel>();
  popup.busy = root.Add<BusyFlag>();
  Stack& panel = AddPopup(root, Localized("EditNameTitle"));
  panel.GetObject().Position.y = 240;  // above the keyboard
  AddParagraph(panel, "Description", Localized("EditNameDescription"));
  popup.editPlayerNameField = AddTextInput(panel, "NameField", "", EditPlayerNamePanel::MaxLength);
  popup.editPlayerNameField->Style.size = Theme::Heading;
  popup.alertText = AddParagraph(panel, "Alert", Localized("EditNameInvalid"), Theme::Bad);
  popup.alertText->GetObject().SetActive(false);
  popup.button = AddButton(panel, "Confirm", Localized("ButtonOk"));
}

}  // namespace Gavelon
