#include "game/characters/roster/screens/CharacterSelectUI.h"

#include <algorithm>

#include "engine/core/Waits.h"
#include "engine/ui/ParticleBurst.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalBoard.h"
#include "framework/services/localization/Localize.h"
#include "game/characters/roster/screens/CharacterImage.h"
#include "game/characters/roster/screens/SkillUpgradePanel.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/currencies/VirtualOffersAndTransactionsAnalytics.h"
#include "game/core/screens/RarityBadge.h"
#include "game/settings/RatingController.h"

namespace Gavelon {
namespace {

using namespace Theme;

// Of the figure's stage and the skills below it, so that all characters have a popup of the same height.
constexpr float ShowHeight = 908;
constexpr float SmallestStage = 400;

struct RarityText {
  std::string_view Rarity, TextKey;
};
constexpr RarityText RarityTexts[] = {{"common", "CharacterCommon"},
                                      {"rare", "CharacterRare"},
                                      {"epic", "CharacterEpic"},
                                      {"legendary", "CharacterLegendary"}};

const AnimatorController FigureMotion{
    .States = {{.Name = "Rest"},
               {.Name = "CharLevelUp", .Length = 0.6, .Next = "Rest", .Moves = {ScaleFrom(1.2f), Flash(Cream)}}}};

CharacterModel& Model() { return GameServices::GetService<CharacterModel>(); }

// Reports the level-up when it is requested.
void LogLevelUp(int currentLevel) {
  auto& analytics = GameServices::GetService<VirtualOffersAndTransactionsAnalytics>();
  const std::string source = currentLevel > 0 ? "CharacterLevelUp" : "CharacterUnlock";
  analytics.LogVirtualTransaction(std::to_string(currentLevel), "1", source, source);
  if (currentLevel > 0) analytics.SetLastTransactionSource(source);  // for the coins
}

// Waits until the confetti has fallen, also that of a quick next level, or until the popup has closed.
Task<> AskForRating(Ref<RatingController> rating, Ref<Object> stage, int newLevel) {
  if (newLevel > 1 && newLevel < rating->TriggerCharLevelUp) co_return;
  co_await Until([=] { return !stage || !stage->GetInChildren<ParticleBurst>(); });
  rating->ShowRatingPopup(false);
}

}  // namespace

void CharacterSelectUI::Started() {
  BasicPopup::Started();
  btnLevelUp->Clicked.Listen(*this, [this] { LevelUp(); });
  btnSelect->Clicked.Listen(*this, [this] { Select(); });
  Localization::OnLocalizationLanguageChange().Listen(*this, [this] { InitCharacterData(); });
  busy->Changed.Listen(*this, [this](bool isBusy) {
    btnLevelUp->IsFrozen = isBusy;
    ShowSelection();
  });
  busy->LockChanged.Listen(*this, [this](bool isLocked) { okButton->IsFrozen = isLocked; });
  btnLevelUp->Interactable = btnSelect->Interactable = false;  // until the player's progress is known
  InitCharacterData();
}

// While the roster can't be read, the popup stays as it is and sells nothing.
Task<> CharacterSelectUI::InitCharacterData() {
  const auto roster = co_await Model().GetCharacters();
  const auto balances = co_await GameServices::GetService<CurrencyModel>().Get();
  if (roster) status = StatusOf(config.Id, *roster);
  const bool isOwned = status.level > 0;
  imgCharFull->Style.greyness = isOwned ? 0 : 1;
  txtLevel->SetText(isOwned ? Format("{0} {1}", Localization::Get("CharacterLevel"), status.level) : "");
  ShowSkills();
  ShowNextLevel();
  ShowSelection();
  btnLevelUp->Interactable = roster && balances && CanAffordNextLevel(config, status, balances->SoftCurrency);
}

void CharacterSelectUI::ShowSkills() {
  skillsUpgradeRoot->GetObject().DestroyChildren();
  for (const std::string& id : config.Skills)
    if (const SkillConfig* skill = GameServices::GetService<SkillRepository>().GetConfig(id))
      AddSkillUpgradePanel(*skillsUpgradeRoot, *skill, status.level);
}

void CharacterSelectUI::ShowNextLevel() {
  const CharacterLevelProgression* next = config.GetLevelProgression(status.level + 1);
  Localize(*txtLevelUp, !next ? "CharacterMaxLevel" : status.level > 0 ? "CharacterLevelUp" : "CharacterUnlock");
  upgradeRoot->GetObject().SetActive(next != nullptr);
  tokens->Show(config, status);
  if (next) btnLevelUp->SetPrice({PriceKind::Coins, next->softCurrency});
}

void CharacterSelectUI::ShowSelection() {
  const bool isSelected = Model().GetSelectedCharacter() == config.Id;
  Localize(CaptionOf(*btnSelect), isSelected ? "CharacterSelected" : "CharacterSelect");
  btnSelect->Face = Surface(isSelected ? Leaf : Teal, ButtonRadius, 5);
  btnSelect->IsFrozen = isSelected || busy->IsSet();
  btnSelect->Interactable = status.level > 0;
}

Task<> CharacterSelectUI::LevelUp() {
  KvApp::Audio().PlaySound("sfx_button_select");
  const Subscription buying = busy->Hold();
  const int levelBefore = status.level;
  LogLevelUp(levelBefore);
  {
    const Subscription waiting = btnLevelUp->ShowWaiting();
    co_await Model().RequestCharacterLevelUp(config.Id, levelBefore + 1);
    co_await InitCharacterData();
  }
  if (status.level > levelBefore)
    co_await Celebrate();  // meanwhile, a hasty second tap doesn't pay for the next level
  else
    KvApp::Audio().PlaySound("sfx_generic_locked");
}

Task<> CharacterSelectUI::Celebrate() {
  KvApp::Audio().PlaySound("sfx_level_up");
  charLevelUp->SetTrigger("CharLevelUp");
  Object& stage = *imgCharFull->GetObject().Parent();
  PlayBurst(stage, "Particles/confetti", Bursts::Confetti);
  AskForRating(GameServices::GetService<RatingController>(), stage, status.level);
  co_await Seconds(0.7);
}

void CharacterSelectUI::Select() {
  KvApp::Audio().PlaySound("sfx_button_select");
  Model().SelectCharacterAndSync(config.Id);
  Close();
}

// The configuration writes rarities in lower case. Any other spelling looks common here, and has no badge.
static void ShowRarity(Box& stage, std::string_view rarity) {
  const auto* text = std::ranges::find(RarityTexts, rarity, &RarityText::Rarity);
  const bool isKnown = text != std::end(RarityTexts);
  stage.Style = Surface(RarityStyleOf(isKnown ? rarity : "").Shade, CardRadius, 5);
  if (!isKnown) return;
  RarityBadge& badge = AddRarityBadge(stage, "Rarity", rarity).At(Anchor::UpperLeft, {Gap, -Gap});
  Localize(*badge.text, text->TextKey);
}

static void AddStage(Stack& panel, CharacterSelectUI& popup) {
  const float skills = static_cast<float>(popup.config.Skills.size()) * (SkillRowHeight + Tight);
  const float height = std::max(SmallestStage, ShowHeight - skills);
  const float figureHeight = height - 2 * Tight;
  Box& stage = AddWidget<Box>(panel, "Stage").Across(Anchor::Top, height);
  AddImage(stage, "Glow", "Popups/glow").Filling();
  Image& figure = AddImage(stage, "Figure").At(Anchor::Bottom, {0, Tight}).Sized(figureHeight * 2 / 3, figureHeight);
  figure.Style.keepsAspect = false;
  LoadCharacterPicture(figure, popup.config.FullPhoto, popup.config.Id);
  popup.imgCharFull = figure;
  popup.charLevelUp = figure.GetObject().Add<Animator>(FigureMotion);
  popup.txtLevel = AddOutlinedText(stage, "Level", "", Heading).At(Anchor::LowerLeft, {Gap, Tight}).Sized(260, 80);
  ShowRarity(stage, popup.config.Rarity);
}

static void AddUpgrade(Stack& panel, CharacterSelectUI& popup) {
  Stack& card = AddCard(panel, "Upgrade").Across(Anchor::Top, 0);
  card.FitsContent = true;
  popup.txtLevelUp = AddText(card, "State", "");
  popup.txtLevelUp->Style.weight = FontWeight::Bold;
  Stack& row = AddRow(card, "Price");
  popup.upgradeRoot = row;
  popup.tokens = AddTokenBar(row, "Tokens");
  popup.btnLevelUp = AddPriceButton(row, "LevelUp").At(Anchor::Center).Sized(320, ButtonHeight);
}

void BuildCharacterPopup(Object& root) {
  auto& popup = root.Add<CharacterSelectUI>();
  const auto config = GameServices::GetService<SignalBoard>().Consume<CharacterConfig>();
  if (!config) throw std::logic_error("The character popup needs a CharacterConfig");
  popup.config = *config;
  popup.busy = root.Add<BusyFlag>();
  Stack& panel = AddPopup(root, Localized(config->Name));
  panel.Spacing = Gap;
  AddStage(panel, popup);
  AddParagraph(panel, "Description", Localized(config->Description), Faded);
  popup.skillsUpgradeRoot = AddColumn(panel, "Skills", Tight);
  AddUpgrade(panel, popup);
  popup.btnSelect = AddButton(panel, "Select", Localized("CharacterSelect"), ButtonKind::Secondary);
  popup.okButton = AddCloseButton(panel);
}

}  // namespace Gavelon
