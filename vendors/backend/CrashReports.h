#pragma once

#include <deque>
#include <string>

namespace Vendors {

struct CrashReport {
  std::string Message;
  std::string Stack;  // one frame a line, the innermost first
};

// The hosted backend's crash reporter, as far as the app calls it: errors that didn't end it. Here they are kept.
class CrashReports {
 public:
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
