#include "bench/Report.h"

void MeasureData(Report& report);

int main() {
  Report report;
  MeasureData(report);
  return report.KeepsAllPromises() ? 0 : 1;
}
