#include <boost/json.hpp>
#include <string>

#include "bench/Report.h"
#include "engine/core/Runtime.h"
#include "game/config.h"
#include "localservices/configuration/Content.h"

using namespace Gavelon;

// Reading the whole configuration, which happens at each pass through the router.
void MeasureConfiguration(Report& report) {
  LocalServices::Content content("localservices/content");
  content.MoveTo(SystemUtcNow());
  const std::string& text = content.Document();

  const auto fill = [&] {
    const Runtime runtime;
    RegisterConfigRepositories();
    const JsonDocument document(text);
    for (const ConfigSection& section : ConfigSections()) ReadSection(section, document);
  };
  report.Compare("The configuration, from bytes to filled repositories", 2.0, fill, [&] { boost::json::parse(text); });
  report.PeakMemory("The configuration, tree and repositories together", 1000, fill);
}
