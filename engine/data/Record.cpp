/*
 * Reads and writes the values whose conversion needs no template, and parses whole texts. The
 * templates of Record.h call these overloads when they meet such a type, and a value that doesn't
 * fit ends the read with a JsonError.
 */
#include "engine/data/Record.h"

#include <cmath>

namespace Engine::Detail {

void ReadValue(JsonNode node, std::string& value) {
  if (node.IsNull()) {
    value.clear();
  } else {
    value = node.RequireText();
  }
}

void ReadValue(JsonNode node, DateTime& value) {
  const auto date = DateTime::Parse(node.RequireText());
  if (!date) node.Refuse("a date");
  value = *date;
}

void ReadValue(JsonNode node, TimeSpan& value) {
  const auto span = TimeSpan::Parse(node.RequireText());
  if (!span) node.Refuse("a time span");
  value = *span;
}

// The caller passes in its member's current value, so returning early keeps it: "NaN" leaves a
// price of 5 at 5. Any other text must hold a number, such as "1.5".
void ReadFloat(JsonNode node, double& value) {
  if (node.IsText()) {
    const std::string text = node.Text();
    if (text == "NaN" || text == "Infinity" || text == "-Infinity") return;
  }
  value = node.RequireNumber();
}

void WriteValue(JsonWriter& writer, const DateTime& value) { writer.Text(value.ToIso()); }
void WriteValue(JsonWriter& writer, const TimeSpan& value) { writer.Text(value.ToText()); }

JsonDocument ParseOrThrow(std::string_view text) {
  JsonDocument document(text);
  if (const std::string error = document.Error(); !error.empty()) throw JsonError("The text isn't JSON: " + error);
  return document;
}

}  // namespace Engine::Detail
