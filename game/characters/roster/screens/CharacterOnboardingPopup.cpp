#include "game/characters/roster/screens/CharacterOnboardingPopup.h"

#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "framework/services/localization/Localize.h"
#include "game/core/popups/screens/PagedPopup.h"

namespace Gavelon {

static void AddTopic(PagedPopup& popup, const char* name, const char* pictureKey, const char* textKey) {
  Stack& page = popup.AddPage(name);
  Image& glow = AddImage(page, "Glow", "Popups/glow").Sized(580, 580);
  AddImage(glow, "Picture", pictureKey).Filling(Theme::Gap);
  AddParagraph(page, "Text", Localized(textKey));
}

void BuildCharacterOnboardingPopup(Object& root) {
  PagedPopup& popup = AddPagedPopup(root, Localized("LobbyCharacters"));
  AddTopic(popup, "Pick", "Roster/introduction", "CharacterOnboarding");
  AddTopic(popup, "Skills", "Roster/introduction-skills", "CharacterOnboardingSkills");
  AddTopic(popup, "Tokens", "Roster/introduction-tokens", "CharacterOnboardingTokens");
  popup.Closed.Listen(
      popup, [] { GameServices::GetService<SignalDispatcher>().Dispatch<OnCharacterOnboardingPopupClosed>(); });
}

}  // namespace Gavelon
