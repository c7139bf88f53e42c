#include "game/characters/roster/screens/CharacterUI.h"

#include <algorithm>

#include "engine/motion/Animator.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/core/signals/GameServices.h"
#include "framework/services/localization/Localize.h"
#include "game/core/config/RarityConfig.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/lobby/screens/LobbyWidgets.h"
#include "game/core/popups/screens/BasicPopup.h"

namespace Gavelon {
namespace {

const AnimatorController ListMotion{
    .States = {{.Name = "Enter", .Length = 0.35, .Moves = {FadeFrom(0), SlideYFrom(-90, 0, Ease::OutCubic)}}}};

CharacterModel& Model() { return GameServices::GetService<CharacterModel>(); }

void ShowOnboarding() {
  if (KvPlayerPrefs::GetOrDefault(PlayerPrefsConstants::HAS_SHOWN_CHAR_ONBOARDING, false)) return;
  KvPlayerPrefs::Set(PlayerPrefsConstants::HAS_SHOWN_CHAR_ONBOARDING, true);
  ShowPopup(SceneNameConstants::CharacterOnboardingPopup);
}

}  // namespace

void CharacterUI::Started() {
  Model().OnInvalidateCache.Listen(*this, [this] { InitCharacterPanels(); });
  Localization::OnLocalizationLanguageChange().Listen(*this, [this] { InitCharacterPanels(); });
  InitCharacterPanels();
}

// Without a response, a new screen shows every character as locked, and an open one stays as it is.
Task<> CharacterUI::InitCharacterPanels() {
  const auto response = co_await Model().GetCharacters();
  const auto balances = co_await GameServices::GetService<CurrencyModel>().Get();
  if (!response && !panels.empty()) co_return;
  const Roster& roster = response ? *response : Roster();
  const bool isOpening = panels.empty();
  if (isOpening) BuildPanels(roster);
  const int coins = balances ? balances->SoftCurrency : 0;
  for (const Ref<CharacterPanelUI>& panel : panels) panel->Init(StatusOf(panel->config.Id, roster), coins);
  if (isOpening) ScrollToReadyCharacter(roster, coins);
}

void CharacterUI::BuildPanels(const Roster& roster) {
  auto characters = GameServices::GetService<CharacterRepository>().GetAllConfigs();
  std::ranges::stable_sort(characters, std::greater(), [&](const CharacterConfig& character) {
    return RarityTypes::GetPriority(character.Rarity) + (StatusOf(character.Id, roster).level > 0 ? 100 : 0);
  });
  spinner->GetObject().Destroy();
  Stack& list = AddColumn(*scrollRect, "Characters");
  list.GetObject().Add<Animator>(ListMotion);
  for (const CharacterConfig& character : characters) panels.emplace_back(AddCharacterPanel(list, character));
  ShowOnboarding();
}

// Searches from the end of the list, where the locked characters are: the owned ones are easily found.
void CharacterUI::ScrollToReadyCharacter(const Roster& roster, int coins) {
  const auto isReady = [&](const Ref<CharacterPanelUI>& panel) {
    return CanAffordNextLevel(panel->config, StatusOf(panel->config.Id, roster), coins);
  };
  const auto found = std::find_if(panels.rbegin(), panels.rend(), isReady);
  if (found != panels.rend()) scrollRect->Show(**found);
}

void BuildCharacterScreen(Object& root) {
  auto& screen = root.Add<CharacterUI>();
  Widget& room = AddSubScreen(root, "Room");
  AddBackground(room);
  screen.scrollRect = AddScrollView(room, "Scroll");
  AddOutlinedText(*screen.scrollRect, "Title", Localized("LobbyCharacters"), Theme::Title);
  screen.spinner = AddSpinner(room);
}

}  // namespace Gavelon
