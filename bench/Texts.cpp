/*
 * Compares looking up localized texts with finding the same texts in a plain hash map, which is
 * filled from Localization beforehand.
 */
#include <string>
#include <unordered_map>
#include <vector>

#include "bench/Report.h"
#include "framework/services/localization/Localization.h"
#include "testing/Stage.h"

void MeasureTexts(Report& report) {
  const Testing::Stage stage;
  KvKit::Localization::Init();
  const std::vector<std::string> keys = KvKit::Localization::Keys();
  std::unordered_map<std::string, std::string> bare;
  for (const auto& key : keys) bare[key] = KvKit::Localization::Get(key);

  constexpr std::size_t lookups = 100'000;
  // Both sides add the length of what they find, so that the lookups have a result that is used.
  std::size_t length = 0;
  const auto ours = [&] {
    // The index wraps around, so there must be at least one key. With 3 keys, lookup 4 reads key
    // 1.
    for (std::size_t i = 0; i < lookups; ++i) length += KvKit::Localization::Get(keys[i % keys.size()]).size();
  };
  report.Compare("100,000 texts, beside a hash map", 3.0, ours, [&] {
    for (std::size_t i = 0; i < lookups; ++i) length += bare.find(keys[i % keys.size()])->second.size();
  });
  report.AllocatesNothing("100,000 texts", ours);
}
