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

Image& AddCharacterImage(WidgetParent parent, std::string name, CharacterImage::ImageType type);

}  // namespace Gavelon
