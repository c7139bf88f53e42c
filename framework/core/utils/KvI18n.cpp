/*
 * Loads a table of texts from JSON and looks labels up in it. Created registers the component in
 * the Speaker system and fills its table, and the static GetText reaches that table through
 * Speaker. A table therefore has to be created before a translator is enabled, or the label keeps
 * its key.
 */
#include "framework/core/utils/KvI18n.h"

#include "engine/assets/Assets.h"
#include "engine/core/Runtime.h"
#include "engine/data/Record.h"
#include "engine/ui/Label.h"
#include "framework/core/logging/KvDebug.h"

namespace KvKit {

namespace {

struct Speaker {
  static constexpr bool IsSystem = true;

  Ref<KvI18n> instance;
};

}  // namespace

void KvI18n::Created() {
  System<Speaker>().instance = *this;
  const std::string path = "Strings/" + locale + "/Strings";
  const JsonDocument texts(System<Assets>().ReadText(path).value_or(""));
  if (!texts) KvDebug::LogError("There are no texts in " + path, "KvI18n");
  for (const auto& [key, text] : texts.Root().Members()) strings.emplace(key, text.Text());
}

std::string KvI18n::GetText(std::string_view localeKey) {
  const Ref<KvI18n> speaker = System<Speaker>().instance;
  if (speaker)
    if (const auto found = speaker->strings.find(localeKey); found != speaker->strings.end()) return found->second;
  return std::string(localeKey);
}

void KvI18nTextTranslator::Enabled() {
  // The label now holds the translation, so enabling it again looks that up as a key. "Bonjour"
  // stays as it is unless the table has such a key.
  if (Label* label = GetObject().Get<Label>()) label->SetText(KvI18n::GetText(label->Text()));
}

}  // namespace KvKit
