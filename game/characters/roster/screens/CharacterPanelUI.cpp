#include "game/characters/roster/screens/CharacterPanelUI.h"

#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/signals/GameServices.h"
#include "framework/services/localization/Localize.h"
#include "game/characters/roster/SkillConfig.h"
#include "game/characters/roster/screens/CharacterImage.h"
#include "game/characters/roster/screens/CharacterSelectionIndicator.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/popups/screens/BasicPopup.h"
#include "game/core/screens/RarityBadge.h"

namespace Gavelon {
namespace {

using namespace Theme;

constexpr float CardHeight = 260, PhotoSize = 212;
constexpr float TextLeft = PhotoSize + 2 * Gap;

// To the right of the photo.
template <class W>
W& PlaceText(W& widget, float top, float height) {
  widget.Across(Anchor::Top, height, 0, -top);
  widget.Size.x = -TextLeft - Gap;
  widget.GetObject().Position.x = (TextLeft - Gap) / 2;
  return widget;
}

std::string SkillNamesOf(const CharacterConfig& config) {
  std::string names;
  for (const std::string& id : config.Skills)
    if (const SkillConfig* skill = GameServices::GetService<SkillRepository>().GetConfig(id))
      names += (names.empty() ? "" : "\n") + Localization::Get(skill->Name);
  return names;
}

void AddSelectedFrame(CharacterPanelUI& panel) {
  Box& frame = AddWidget<Box>(panel, "Selected").Filling(-6);
  frame.Style = {.top = {0, 0, 0, 0}, .bottom = {0, 0, 0, 0}, .radius = CardRadius + 6, .border = 12};
  frame.Style.borderColor = Gold;
  AddImage(frame, "Tick", "ok").At(Anchor::UpperRight, {14, 14}).Sized(92, 92);
  panel.GetObject().Add<CharacterSelectionIndicator>(panel.config.Id, frame.GetObject());
}

}  // namespace

void CharacterPanelUI::Init(const CharacterResponse& status, int coins) {
  const bool isOwned = status.level > 0;
  const Shade& rarity = RarityStyleOf(config.Rarity).Shade;
  Face = Surface(isOwned ? rarity : Shade{Night.Top, Night.Bottom, rarity.Bottom}, CardRadius, 5);
  characterPortrait->Style.greyness = isOwned ? 0 : 1;
  characterLevel->SetText(Format("{0} {1}", Localization::Get("CharacterLevel"), status.level));
  characterDescription->SetText(SkillNamesOf(config));
  for (const Ref<Label>& shown : {characterLevel, characterDescription}) shown->GetObject().SetActive(isOwned);
  const bool canPay = CanAffordNextLevel(config, status, coins);
  const bool lacksOnlyCoins = isOwned && !canPay && HasTokensForNextLevel(config, status);
  canLevelUp->GetObject().SetActive(isOwned && canPay);
  nextLevelPrice->GetObject().SetActive(lacksOnlyCoins);
  if (lacksOnlyCoins)
    nextLevelPrice->Text->SetText(std::to_string(config.GetLevelProgression(status.level + 1)->softCurrency));
  padlock->GetObject().SetActive(!isOwned);
  tokens->GetObject().SetActive(!isOwned);
  if (!isOwned) tokens->Show(config, status);
}

CharacterPanelUI& AddCharacterPanel(WidgetParent list, const CharacterConfig& config) {
  auto& panel = AddWidget<CharacterPanelUI>(list, config.Id).Across(Anchor::Top, CardHeight);
  panel.config = config;
  panel.Depth = 10;
  Box& photo = AddWidget<Box>(panel, "Photo").At(Anchor::Left, {Gap - 4, 0}).Sized(PhotoSize, PhotoSize);
  photo.Style = Inset(Cardboard, CardRadius - Tight, 4);
  panel.characterPortrait = AddImage(photo, "Portrait").Filling(Tight);
  LoadCharacterPicture(*panel.characterPortrait, config.PortraitPhoto, config.Id);
  AddRarityEmblem(photo, config.Rarity).At(Anchor::UpperLeft, {-16, 16}).Sized(76, 76);
  panel.padlock = AddImage(photo, "Padlock", "lock").At(Anchor::LowerRight, {8, -8}).Sized(84, 84);

  panel.characterName = PlaceText(AddOutlinedText(panel, "Name", Localized(config.Name), Heading), 20, 72);
  panel.characterLevel = AddOutlinedText(panel, "Level", "", Body).At(Anchor::LowerRight, {-Gap, 20}).Sized(260, 60);
  panel.characterLevel->Style.horizontal = Align::End;
  panel.canLevelUp = AddImage(panel, "CanLevelUp", "League/up").At(Anchor::Right, {-Gap, 10}).Sized(76, 76);
  panel.nextLevelPrice = AddIconLabel(panel, "NextLevelPrice", "coin", "", Body, Cream).At(Anchor::Right, {-Gap, 10});
  panel.characterDescription = PlaceText(AddText(panel, "Skills", "", Small, Cream), 96, CardHeight - 96 - 20);
  for (const Ref<Label>& text : {panel.characterName, panel.characterDescription})
    text->Style.horizontal = Align::Start;
  panel.tokens = PlaceText(AddTokenBar(panel, "Tokens"), 112, 96);
  AddSelectedFrame(panel);

  panel.Clicked.Listen(panel, [&panel] {
    KvApp::Audio().PlaySound("sfx_generic_button");
    ShowPopup(SceneNameConstants::CharSelect, panel.config);
  });
  return panel;
}

}  // namespace Gavelon
