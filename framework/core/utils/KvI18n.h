#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/core/Component.h"
#include "framework/KvKit.h"

namespace KvKit {

// Texts for scenes that bring their own, apart from the game's translations (see Localization): the file
// "Strings/<locale>/Strings" gives a text for each key. The component that came last speaks for all scenes.
class KvI18n final : public Component {
 public:
  explicit KvI18n(std::string language) : locale(std::move(language)) {}

  // The key itself when there is no text for it.
  static std::string GetText(std::string_view localeKey);

  void Created() override;

 private:
  std::string locale;
  std::map<std::string, std::string, std::less<>> strings;
};

// Each time it is enabled, the label beside it shows the text of the key that it shows.
class KvI18nTextTranslator final : public Component {
 public:
  void Enabled() override;
};

}  // namespace KvKit
