#include "localservices/RequestLog.h"

#include <algorithm>

#include "engine/data/Format.h"
#include "engine/data/JsonWriter.h"

namespace LocalServices {

using namespace Engine;

// Paths are untrusted, so control characters are replaced and the length is limited.
static std::string Sanitized(std::string_view text) {
  std::string shown(text.substr(0, 100));
  std::ranges::replace_if(shown, [](char letter) { return letter < ' ' || letter > '~'; }, '?');
  return shown;
}

std::string LogEntry::Line() const {
  return Format("{0:HH:mm:ss}  {1,-6}  {2}  {3}  {4}", Time, std::string_view(Player).substr(0, 6), Sanitized(Action),
                Status ? std::to_string(Status) : "-", Note);
}

static void AppendChanges(std::string& changes, const std::string& name, JsonNode before, JsonNode after) {
  if (after.IsObject()) {
    for (const auto [member, value] : after.Members()) {
      AppendChanges(changes, name.empty() ? std::string(member) : name + "." + std::string(member), before[member],
                    value);
    }
    return;
  }
  const std::string then = ToJson(before);
  const std::string now = ToJson(after);
  if (then == now) return;
  changes += (changes.empty() ? "" : ", ") + name;
  if (!after.IsText() && !after.IsArray()) changes += " " + then + " -> " + now;
}

std::string Changes(const JsonDocument& before, const JsonDocument& after) {
  std::string changes;
  AppendChanges(changes, {}, before.Root(), after.Root());
  return changes;
}

}  // namespace LocalServices
