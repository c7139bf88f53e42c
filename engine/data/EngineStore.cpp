/*
 * Loads a JSON object into a map of texts and whole numbers, answers reads from that map, and
 * writes it back as a whole. Setters and Delete touch only memory; Flush does the writing when the
 * changed flag is up. A load failure is kept as a message instead of being thrown, and the store
 * stays usable.
 */
#include "engine/data/EngineStore.h"

#include "engine/data/Json.h"
#include "engine/data/JsonWriter.h"

namespace Engine {

EngineStore::EngineStore(std::filesystem::path path) : file(std::move(path)) {
  const auto text = ReadFile(file);
  if (!text) {
    if (!text.error().IsMissing()) problem = text.error().Text;
    return;
  }
  const JsonDocument document(*text);
  if (!document.Root().IsObject()) problem = "can't read " + file.string() + ": it holds no preferences";
  for (const auto& [key, value] : document.Root().Members()) {
    values.emplace(key, value.IsText() ? Value(value.Text()) : Value(value.Int()));
  }
}

// A destructor can't report a failure; a caller who needs to know the outcome must call Flush()
// first.
EngineStore::~EngineStore() { std::ignore = Flush(); }

std::string EngineStore::Text(std::string_view key, std::string_view fallback) const {
  const auto found = values.find(key);
  // get_if gives null for a value of the other type, so that case ends in the fallback just like a
  // missing key.
  const auto* text = found == values.end() ? nullptr : std::get_if<std::string>(&found->second);
  return text ? *text : std::string(fallback);
}

int EngineStore::Int(std::string_view key, int fallback) const {
  const auto found = values.find(key);
  const auto* number = found == values.end() ? nullptr : std::get_if<int>(&found->second);
  return number ? *number : fallback;
}

void EngineStore::SetText(std::string_view key, std::string_view value) { Set(key, std::string(value)); }
void EngineStore::SetInt(std::string_view key, int value) { Set(key, value); }

void EngineStore::Set(std::string_view key, Value value) {
  Value& stored = values[std::string(key)];
  changed = changed || stored != value;
  stored = std::move(value);
}

void EngineStore::Delete(std::string_view key) {
  const auto found = values.find(key);
  if (found == values.end()) return;
  values.erase(found);
  changed = true;
}

std::expected<void, FileError> EngineStore::Flush() {
  if (!changed) return {};
  JsonWriter writer;
  writer.BeginObject();
  for (const auto& [key, value] : values) {
    writer.Name(key);
    if (const auto* text = std::get_if<std::string>(&value)) {
      writer.Text(*text);
    } else {
      writer.Int(std::get<int>(value));
    }
  }
  writer.EndObject();
  auto written = WriteFile(file, writer.Take());
  // After a failed write the flag stays up, so the next Flush() tries again.
  changed = !written;
  return written;
}

}  // namespace Engine
