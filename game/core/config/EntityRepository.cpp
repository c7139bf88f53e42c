/*
 * Helpers for the repositories and for the Init methods of records: they log bad records and read
 * numbers and lists of texts.
 */
#include "game/core/config/EntityRepository.h"

#include "engine/data/Format.h"
#include "framework/core/logging/KvDebug.h"

namespace Gavelon {

void LogInvalidId(std::string_view repository, std::string_view record, std::string_view id) {
  KvDebug::LogError(Format("[{0}]Invalid {1} Id={2}", repository, record, id));
}

void LogMalformed(std::string_view record, std::string_view id, const JsonError& error) {
  KvDebug::LogError(Format("Left out the {0} \"{1}\" of the configuration: {2}", record, id, error.what()));
}

// The caller's value is also the fallback. RequireNumber throws before the assignment happens, so
// a value of 1 stays 1, and the log names that 1 as what the game goes on with.
void ReadNumber(JsonNode node, double& value) {
  try {
    value = node.RequireNumber();
  } catch (const JsonError& error) {
    KvDebug::LogError(Format("The configuration goes on with {0}: {1}", value, error.what()));
  }
}

std::vector<std::string> TextsOf(JsonNode list) {
  std::vector<std::string> texts;
  texts.reserve(list.Size());
  for (JsonNode text : list.Items()) texts.push_back(text.Text());
  return texts;
}

}  // namespace Gavelon
