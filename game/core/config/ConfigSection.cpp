/*
 * Walks the document along a section's path and hands the node at its end to the section's reader,
 * unless the section's rules say to skip it.
 */
#include "game/core/config/ConfigSection.h"

#include "engine/core/Console.h"
#include "engine/data/Format.h"
#include "engine/data/Text.h"

namespace Gavelon {

void ReadSection(const ConfigSection& section, const JsonDocument& document) {
  if (section.rules.keepsFirst && section.isFilled()) return;
  const auto names = Split(section.path, '/');
  if (section.rules.isOptional && !document[names.front()]) return;

  JsonNode node = document.Root();
  for (std::string_view name : names) node = node[name];
  // The reader still runs after this, on the absent node, so that the repository decides what
  // absence means.
  if (!node) LogError(Format("Failed to parse {0} config!", section.record));
  section.read(node);
}

}  // namespace Gavelon
