#include "game/characters/roster/screens/CharacterImage.h"

#include "engine/assets/Assets.h"
#include "engine/core/Runtime.h"
#include "engine/data/Format.h"
#include "framework/core/signals/GameServices.h"
#include "game/characters/roster/CharacterModel.h"

namespace Gavelon {

void CharacterImage::Enabled() {
  GameServices::GetService<SignalDispatcher>().AddListener<OnUpdateCharacterSignal>(
      whileEnabled, [this](const OnUpdateCharacterSignal& signal) { UpdateCharacter(signal.name); });
  UpdateCharacter(GameServices::GetService<CharacterModel>().GetSelectedCharacter());
}

void CharacterImage::UpdateCharacter(const std::string& characterId) {
  const CharacterConfig* config = GameServices::GetService<CharacterRepository>().FindConfig(characterId);
  const std::string key = !config ? "" : type == ImageType::PORTRAIT ? config->PortraitPhoto : config->FullPhoto;
  if (std::exchange(shownKey, key) == key) return;
  characterImage->SetPicture(nullptr);  // the previous character isn't shown during the load
  if (!key.empty()) characterImage->Load(key);
}

void LoadCharacterPicture(Image& image, const std::string& key, const std::string& characterId) {
  if (!System<Assets>().HasPicture(key)) LogError(Format("Failed to load character portrait! {0} ", characterId));
  image.Load(key);
}

Image& AddCharacterImage(WidgetParent parent, std::string name, CharacterImage::ImageType type) {
  Image& image = AddImage(parent, std::move(name));
  image.Style.keepsAspect = type == CharacterImage::ImageType::PORTRAIT;  // a figure is drawn to fill a tall image
  image.GetObject().Add<CharacterImage>(image, type);
  return image;
}

}  // namespace Gavelon
