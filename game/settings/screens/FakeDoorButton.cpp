#include "game/settings/screens/FakeDoorButton.h"

#include "framework/core/analytics/KvAnalytics.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalBoard.h"
#include "framework/services/localization/Localize.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/lobby/screens/LobbyWidgets.h"

namespace Gavelon {

static void PlayTap() { KvApp::Audio().PlaySound("sfx_button_select"); }

void FakeDoorButton::Started() {
  if (!door.IsShown()) return GetObject().SetActive(false);
  GetObject().Get<Button>()->Clicked.Listen(*this, [this] { OpenFakeDoorPopup(); });
}

void FakeDoorButton::OpenFakeDoorPopup() {
  PlayTap();
  KvAnalytics::Instance().SendEvent(door.analyticsKey);
  ShowPopup(SceneNameConstants::PopupFakeDoor, door);
  door.Hide();
  GetObject().SetActive(false);
}

void AddClubsButton(WidgetParent column) {
  const FakeDoor clubs{.toggleKey = "bidders_clubs",
                       .pictureKey = "settings/clubs",
                       .analyticsKey = "fake_door_clubs",
                       .descriptionStep1LocalizationKey = "FakeDoorClubsStep1",
                       .descriptionStep2LocalizationKey = "FakeDoorClubsStep2",
                       .analyticsStep1Key = "fake_door_clubs_wanted",
                       .analyticsStep2Key = "fake_door_clubs_with_friends"};
  AddRoundButton(column, "Clubs", clubs.pictureKey).GetObject().Add<FakeDoorButton>().door = clubs;
}

void FakeDoorPopup::ChangeStep() {
  PlayTap();
  KvAnalytics::Instance().SendEvent(door.analyticsStep1Key);
  stepOne->GetObject().SetActive(false);
  stepTwo->GetObject().SetActive(true);
}

void FakeDoorPopup::Finish() {
  PlayTap();
  KvAnalytics::Instance().SendEvent(door.analyticsStep2Key);
  Close();
}

static Stack& AddStep(Stack& panel, FakeDoorPopup& popup, std::string name, std::string_view questionKey,
                      void (FakeDoorPopup::*yes)()) {
  Stack& step = AddColumn(panel, std::move(name), Theme::Margin);
  AddParagraph(step, "Question", Localized(questionKey)).Style.size = Theme::Heading;
  Stack& answers = AddRow(step, "Answers");
  AddButton(answers, "No", Localized("ButtonNo"), ButtonKind::Secondary).Clicked.Listen(popup, [&popup] {
    popup.ClosePopup();
  });
  AddButton(answers, "Yes", Localized("ButtonYes")).Clicked.Listen(popup, [&popup, yes] { (popup.*yes)(); });
  return step;
}

void BuildFakeDoorPopup(Object& root) {
  auto& popup = root.Add<FakeDoorPopup>();
  if (const auto door = GameServices::GetService<SignalBoard>().Consume<FakeDoor>()) popup.door = *door;
  Stack& panel = AddPopup(root, Localized("FakeDoorTitle"));
  AddImage(panel, "Picture", popup.door.pictureKey).Sized(300, 300);
  popup.stepOne =
      AddStep(panel, popup, "StepOne", popup.door.descriptionStep1LocalizationKey, &FakeDoorPopup::ChangeStep);
  popup.stepTwo = AddStep(panel, popup, "StepTwo", popup.door.descriptionStep2LocalizationKey, &FakeDoorPopup::Finish);
  popup.stepTwo->GetObject().SetActive(false);
}

}  // namespace Gavelon
