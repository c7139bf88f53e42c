#pragma once

#include <functional>
#include <string_view>

// What we promise about speed. A measure sets our work beside the bare cost of the same work, in the same run, because
// times alone say more about the machine than about the code.
//
//   report.Compare("1 MB of JSON into 8,000 records", 2.0, [&] { ours(); }, [&] { bare(); });
//
// prints one line: the name, both times, their ratio and the promised one. Add a function for your area to main.cpp.

class Report {
 public:
  void Compare(std::string_view name, double promisedRatio, const std::function<void()>& ours,
               const std::function<void()>& bare);
  bool KeepsAllPromises() const { return kept; }

 private:
  bool kept = true;
};
