#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/core/Component.h"
#include "framework/KvKit.h"

namespace KvKit {

// A string table for scenes that don't use the game's translations (see Localization). The file
// "Strings/<locale>/Strings" maps keys to texts. The most recent KvI18n component serves all scenes.
class KvI18n final : public Component {
 public:
  explicit KvI18n(std::string language) : locale(std::move(language)) {}

  // Returns the key itself when it has no text.
  static std::string GetText(std::string_view localeKey);

  void Created() override;

 private:
  std::string locale;
  std::map<std::string, std::string, std::less<>> strings;
};

// Whenever this component is enabled, it reads the text of its object's label as a key and replaces it with the
// translation.
class KvI18nTextTranslator final : public Component {
 public:
  void Enabled() override;
};

}  // namespace KvKit
