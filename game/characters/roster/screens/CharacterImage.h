#pragma once

#include <string>

#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Shows the selected character, and follows the selection. It shows nothing for an unknown character.
//
//   AddCharacterImage(root, "Character", CharacterImage::ImageType::FULL).Sized(420, 630);
class CharacterImage final : public Component {
 public:
  enum class ImageType { FULL, PORTRAIT };

  CharacterImage(Image& image, ImageType shown) : characterImage(image), type(shown) {}

  void Enabled() override;

 private:
  void UpdateCharacter(const std::string& characterId);

  Ref<Image> characterImage;
  ImageType type;
  std::string shownKey;
};

// Shows a picture of a character, or a placeholder when there is none, which is logged.
void LoadCharacterPicture(Image& image, const std::string& key, const std::string& characterId);

Image& AddCharacterImage(WidgetParent parent, std::string name, CharacterImage::ImageType type);

}  // namespace Gavelon
