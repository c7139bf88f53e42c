#include "framework/services/remoteconfig/RemoteConfigFallbackStrategy.h"

#include "engine/data/Format.h"
#include "engine/data/Json.h"
#include "engine/data/JsonWriter.h"
#include "framework/core/logging/KvDebug.h"

namespace KvKit {

namespace {

constexpr JsonStyle Quoted{.Layout = JsonLayout::Quoted};

void LogMismatch(std::string_view remote, std::string_view shipped) {
  KvDebug::LogError(
      Format("Type mismatch between remote ({0}) and default ({1}) values. Using default value.", remote, shipped),
      "RemoteConfigFallbackStrategy");
}

bool HaveSameType(JsonNode a, JsonNode b) { return a.IsObject() == b.IsObject() && a.IsArray() == b.IsArray(); }

bool Has(JsonNode object, std::string_view member) { return object[member] || object[member].IsNull(); }

void ComplementObjects(JsonWriter& writer, JsonNode remote, JsonNode shipped) {
  if (!HaveSameType(remote, shipped)) {
    LogMismatch(ToJson(remote), ToJson(shipped));
    return writer.Node(shipped);
  }
  if (!remote.IsObject()) return writer.Node(remote);

  writer.BeginObject();
  for (const auto& [name, value] : remote.Members()) {
    writer.Name(name);
    Has(shipped, name) ? ComplementObjects(writer, value, shipped[name]) : writer.Node(value);
  }
  for (const auto& [name, value] : shipped.Members()) {
    if (Has(remote, name)) continue;
    writer.Name(name);
    writer.Node(value);
  }
  writer.EndObject();
}

// Whether the text starts like an object or an array. Any other text is a scalar, quoted or not.
bool BeginsContainer(std::string_view text) {
  const std::size_t start = text.find_first_not_of(" \t\r\n");
  return start != std::string_view::npos && (text[start] == '{' || text[start] == '[');
}

}  // namespace

std::string RemoteConfigFallbackStrategy::Complement(const std::string& remoteValue, const std::string& defaultValue) {
  if (remoteValue.empty() || defaultValue.empty()) return remoteValue;
  const JsonDocument remote(remoteValue);
  const JsonDocument shipped(defaultValue);
  if (BeginsContainer(remoteValue) && !remote) {
    KvDebug::LogError("A remote value is broken. Using default value. " + remote.Error(),
                      "RemoteConfigFallbackStrategy");
    return defaultValue;
  }
  if (!remote && !shipped) return remoteValue;
  if (!remote || !shipped) {
    LogMismatch(remoteValue, defaultValue);
    return defaultValue;
  }
  JsonWriter writer(Quoted);
  ComplementObjects(writer, remote.Root(), shipped.Root());
  return writer.Take();
}

}  // namespace KvKit
