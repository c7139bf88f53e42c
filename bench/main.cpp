#include "bench/Report.h"

void MeasureData(Report& report);
void MeasureStorage(Report& report);

int main() {
  Report report;
  MeasureData(report);
  MeasureStorage(report);
  return report.KeepsAllPromises() ? 0 : 1;
}
