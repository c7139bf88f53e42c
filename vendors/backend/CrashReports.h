#pragma once

#include <deque>
#include <string>

namespace Vendors {

struct CrashReport {
  std::string Message;
  std::string Stack;  // one frame a line, the innermost first
};

// A stand-in for the hosted backend's reporter of non-fatal errors. It keeps the reports in memory.
class CrashReports {
 public:
  static constexpr bool IsSystem = true;

  virtual ~CrashReports() = default;

  virtual void RecordException(CrashReport report) {
    if (reports.size() == Capacity) reports.pop_front();
    reports.push_back(std::move(report));
  }

  // The latest, oldest first.
  const std::deque<CrashReport>& Recorded() const { return reports; }

 private:
  static constexpr std::size_t Capacity = 100;
  std::deque<CrashReport> reports;
};

}  // namespace Vendors
