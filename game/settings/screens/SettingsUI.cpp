#include "game/settings/screens/SettingsUI.h"

#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/signals/GameServices.h"
#include "framework/services/localization/Localize.h"
#include "framework/services/notifications/KvNotificationSystem.h"
#include "game/core/audio/AudioSettingsService.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/lobby/screens/LobbyWidgets.h"
#include "game/settings/LanguageSelector.h"
#include "game/settings/UserSupportTools.h"

namespace Gavelon {

static AudioSettingsService& Music() { return GameServices::GetService<AudioSettingsService>(); }
static KvNotificationSystem& Notifications() { return KvNotificationSystem::Instance(); }
static void PlayTap() { KvApp::Audio().PlaySound("sfx_button_select"); }

static void SelectLanguage(int increment) {
  PlayTap();
  Localization::SetCurrentLanguage(NextLanguage(Localization::Languages(), Localization::CurrentLanguage(), increment));
}

void SettingsUI::Started() {
  BasicPopup::Started();
  nextLanguageButton->Clicked.Listen(*this, [] { SelectLanguage(1); });
  previousLanguageButton->Clicked.Listen(*this, [] { SelectLanguage(-1); });

  musicToggleButton->SetOn(!Music().GetAudioState());
  musicToggleButton->Changed.Listen(*this, [](bool) {
    Music().ToggleAudio();
    PlayTap();
  });
  notificationsToggleButton->SetOn(!Notifications().IsNotificationAllowed());
  notificationsToggleButton->Changed.Listen(*this, [](bool isOff) {
    isOff ? Notifications().DisableNotifications() : Notifications().EnableNotifications();
    PlayTap();
  });

  privacyPolicyTextButton->Clicked.Listen(*this, [] {
    PlayTap();
    ShowPopup(SceneNameConstants::GdprPopup);
  });
  contactButton->Clicked.Listen(*this, [] {
    PlayTap();
    UserSupportTools::GoToEmailSupport();
  });
}

static void AddLanguageRow(Stack& panel, SettingsUI& settings) {
  Stack& row = AddRow(panel, "Language", Theme::ButtonHeight);
  const auto addArrow = [&row](std::string name, std::string_view picture) -> Button& {
    return AddIconButton(row, std::move(name), picture);
  };
  settings.previousLanguageButton = addArrow("PreviousLanguage", "settings/previous");
  Box& name = AddWidget<Box>(row, "Selected").Filling();
  name.Style = Theme::Inset(Theme::Kraft, Theme::CardRadius, 4);
  AddText(name, "Name", Localized("Language"), Theme::Heading).Filling(Theme::Tight).Style.weight = FontWeight::Bold;
  settings.nextLanguageButton = addArrow("NextLanguage", "settings/next");
}

// A bright tile, which turns grey and struck out when it is switched on.
static Toggle& AddOffSwitch(Stack& row, std::string name, std::string_view picture, std::string_view captionKey) {
  Toggle& tile = AddWidget<Toggle>(row, std::move(name)).Across(Anchor::Top, 300);
  tile.HasKnob = false;
  tile.Off = Theme::Surface(Theme::Leaf, Theme::CardRadius, 5);
  tile.On = Theme::Inset({Theme::Faded, Theme::Faded, Theme::Faded}, Theme::CardRadius, 5);
  AddImage(tile, "Icon", picture).At(Anchor::Top, {0, -Theme::Gap}).Sized(168, 168);
  Image& strike = AddImage(tile, "Off", "settings/off").At(Anchor::Top, {0, -Theme::Gap}).Sized(168, 168);
  strike.GetObject().SetActive(false);
  tile.Mark = strike;
  AddOutlinedText(tile, "Caption", Localized(captionKey), Theme::Body)
      .Across(Anchor::Bottom, 64, Theme::Tight, Theme::Gap);
  return tile;
}

void BuildSettings(Object& root) {
  auto& settings = root.Add<SettingsUI>();
  Stack& panel = AddPopup(root, Localized("SettingsTitle"));
  panel.Spacing = Theme::Gap;
  AddLanguageRow(panel, settings);
  Stack& switches = AddRow(panel, "Switches", 300);
  settings.musicToggleButton = AddOffSwitch(switches, "Sound", "settings/sound", "SettingsSound");
  settings.notificationsToggleButton = AddOffSwitch(switches, "Notifications", "bell", "SettingsNotifications");
  settings.privacyPolicyTextButton = AddButton(panel, "Privacy", Localized("SettingsPrivacy"), ButtonKind::Secondary);
  settings.contactButton = AddButton(panel, "Support", Localized("SettingsSupport"), ButtonKind::Secondary);
  settings.okButton = AddCloseButton(panel);
}

void AddSettingsButton(WidgetParent column) {
  Button& button = AddRoundButton(column, "Settings", "gear");
  button.Clicked.Listen(button, [] {
    PlayTap();
    ShowPopup(SceneNameConstants::SettingsUI);
  });
}

}  // namespace Gavelon
