/*
 * Turns requests and record changes into log text that is short, printable and free of secrets.
 * Line combines the cleaning and hiding steps, while Changes walks two JSON records and names what
 * differs.
 */
#include "localservices/RequestLog.h"

#include <algorithm>

#include "engine/data/Format.h"
#include "engine/data/JsonWriter.h"

namespace LocalServices {

using namespace Engine;

std::string Sanitized(std::string_view text, std::size_t maxLength) {
  std::string shown(text.substr(0, maxLength));
  std::ranges::replace_if(shown, [](char letter) { return letter < ' ' || letter > '~'; }, '?');
  return shown;
}

// The path of the remote log ends in a token, which is hidden even if the request matches no route.
static std::string WithoutToken(const std::string& action) {
  constexpr std::string_view beforeToken = "/v1/input/";
  const std::size_t start = action.find(beforeToken);
  return start == std::string::npos ? action : action.substr(0, start + beforeToken.size()) + "***";
}

std::string LogEntry::Line() const {
  // The token is hidden before the text is cut to 100 characters. A status of 0 is shown as "-".
  return Format("{0:HH:mm:ss}  {1,-6}  {2}  {3}  {4}", Time, std::string_view(Player).substr(0, 6),
                Sanitized(WithoutToken(Action), 100), Status ? std::to_string(Status) : "-", Note);
}

// Descends through the objects of the new record and joins names with dots. A member that exists
// only in the old record isn't reported.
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
  // Texts and arrays give just their name; a number gives, for example, "currencies.energy 5 ->
  // 4".
  if (!after.IsText() && !after.IsArray()) changes += " " + then + " -> " + now;
}

std::string Changes(const JsonDocument& before, const JsonDocument& after) {
  std::string changes;
  AppendChanges(changes, {}, before.Root(), after.Root());
  return changes;
}

}  // namespace LocalServices
