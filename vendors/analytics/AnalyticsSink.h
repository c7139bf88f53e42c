#pragma once

#include <deque>
#include <stdexcept>
#include <string>
#include <utility>
#include <variant>
#include <vector>

#include "engine/core/Event.h"

namespace Vendors {

using AnalyticsValue = std::variant<std::string, double>;
using AnalyticsValues = std::vector<std::pair<std::string, AnalyticsValue>>;

struct AnalyticsRecord {
  std::string Kind;  // "event", "purchase", "property", "user"
  std::string Name;
  AnalyticsValues Values;
};

// A stand-in for an outside analytics service. It sends nothing, and keeps the latest records in memory.
class AnalyticsSink {
 public:
  explicit AnalyticsSink(std::string name, bool isCollecting = true)
      : Name(std::move(name)), IsCollecting(isCollecting) {}

  const std::string Name;
  bool IsCollecting;  // while false, records are dropped
  bool IsDebug = false;
  std::string AppId;
  std::string Key;      // identifies the app to the service
  std::string Secret;   // authenticates the app
  std::string Failure;  // when set, adding a record fails with this message
  Engine::Event<const AnalyticsRecord&> Recorded;

  void Record(std::string kind, std::string name, AnalyticsValues values = {}) {
    if (!Failure.empty()) throw std::runtime_error(Failure);
    if (!IsCollecting) return;
    if (records.size() == Capacity) records.pop_front();
    records.emplace_back(std::move(kind), std::move(name), std::move(values));
    Recorded(records.back());
  }

  // Oldest first.
  const std::deque<AnalyticsRecord>& Records() const { return records; }
  void Clear() { records.clear(); }

 private:
  static constexpr std::size_t Capacity = 1000;
  std::deque<AnalyticsRecord> records;
};

// The analytics services that the app uses.
struct AnalyticsSinks {
  static constexpr bool IsSystem = true;

  AnalyticsSink Facebook{"Facebook"};
  AnalyticsSink Backend{"Backend", false};  // until the app switches its collection on
  AnalyticsSink Attribution{"Attribution"};
  AnalyticsSink Marketing{"Marketing"};
};

}  // namespace Vendors
