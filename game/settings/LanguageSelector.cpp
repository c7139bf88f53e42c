#include "game/settings/LanguageSelector.h"

#include <algorithm>

namespace Gavelon {

std::string NextLanguage(const std::vector<std::string>& languages, std::string_view current, int increment) {
  if (languages.empty()) return std::string(current);
  const auto found = std::ranges::find(languages, current);
  const int last = static_cast<int>(languages.size()) - 1;
  const int index = (found == languages.end() ? -1 : static_cast<int>(found - languages.begin())) + increment;
  return languages[index > last ? 0 : index < 0 ? last : index];
}

}  // namespace Gavelon
