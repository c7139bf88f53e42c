#include <gtest/gtest.h>

#include "engine/data/Format.h"
#include "game/characters/roster/CharacterModel.h"
#include "game/characters/roster/screens/CharacterImage.h"
#include "game/characters/roster/screens/CharacterSelectionIndicator.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

// A figure, a portrait, and the card of the second character.
class SelectedCharacterWidgets : public testing::Test {
 protected:
  SelectedCharacterWidgets() {
    stage.LoadConfiguration();
    stage.GetService<CharacterModel>().SetSelectedCharacter("char1");
    System<Scenes>().Register("Screen", [this](Object& root) {
      screen = root.AddChild("Widgets");
      figure = AddCharacterImage(*screen, "Figure", CharacterImage::ImageType::FULL);
      portrait = AddCharacterImage(*screen, "Portrait", CharacterImage::ImageType::PORTRAIT);
      toggle = AddSwitch(*screen, "Card");
      mark = toggle->GetObject().AddChild("Mark");
      card = toggle->GetObject().Add<CharacterSelectionIndicator>("char2", *mark);
    });
    stage.Open("Screen");
  }

  void Select(const std::string& id) {
    stage.GetService<CharacterModel>().SetSelectedCharacter(id);
    stage.GetService<SignalDispatcher>().Dispatch(OnUpdateCharacterSignal{id});
  }

  std::string Shown() {
    stage.Pass(0.1);
    const auto keyOf = [](const Image& image) { return image.Style.picture ? image.Style.picture->Key : "-"; };
    return Format("{0} {1}{2}", keyOf(*figure), keyOf(*portrait), mark->IsActive() ? " marked" : "");
  }

  Testing::GameStage stage;
  Ref<Object> screen, mark;
  Ref<Image> figure, portrait;
  Ref<Toggle> toggle;
  Ref<CharacterSelectionIndicator> card;
};

TEST_F(SelectedCharacterWidgets, FollowTheSelectionAndCatchUpAfterBeingHidden) {
  EXPECT_EQ(Shown(), "Characters/Full/char01 Characters/Portrait/char01");
  Select("char2");
  EXPECT_EQ(Shown(), "Characters/Full/char02 Characters/Portrait/char02 marked");

  screen->SetActive(false);
  Select("char3");
  screen->SetActive(true);
  EXPECT_EQ(Shown(), "Characters/Full/char03 Characters/Portrait/char03");

  Select("char1");
  Select("nobody");
  EXPECT_EQ(Shown(), "- -") << "not even the picture that was still loading";
}

TEST_F(SelectedCharacterWidgets, SelectCallsTheListenersOfTheToggleOnceEachTime) {
  int calls = 0;
  toggle->Changed.Listen(*card, [&](bool isOn) { calls += isOn; });
  card->Select();
  card->Select();
  EXPECT_TRUE(toggle->IsOn());
  EXPECT_EQ(calls, 2);
}

}  // namespace
}  // namespace Gavelon
