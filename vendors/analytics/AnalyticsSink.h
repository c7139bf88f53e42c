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

// An outside analytics service, as far as the app calls it. Nothing leaves this computer: the latest records are kept.
class AnalyticsSink {
 public:
  explicit AnalyticsSink(std::string name) : Name(std::move(name)) {}

  const std::string Name;
  std::string Key;      // what the service knows the app by
  std::string Secret;   // and trusts it by
  std::string Failure;  // when there is one, every record fails with it
  Engine::Event<const AnalyticsRecord&> Recorded;

  void Record(std::string kind, std::string name, AnalyticsValues values = {}) {
    if (!Failure.empty()) throw std::runtime_error(Failure);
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

// Those that the app speaks to.
struct AnalyticsSinks {
  AnalyticsSink Facebook{"Facebook"};
  AnalyticsSink Backend{"Backend"};
  AnalyticsSink Attribution{"Attribution"};
  AnalyticsSink Marketing{"Marketing"};
};

}  // namespace Vendors
