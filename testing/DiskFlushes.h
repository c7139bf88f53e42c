#pragma once

namespace Testing {

// The flushes to the disk (fsync and fdatasync) that this thread has waited for, SQLite's included.
//
//   const int before = DiskFlushes().Count;
//   stage.Tap("Buy");
//   EXPECT_EQ(DiskFlushes().Count - before, 1);
struct FlushRecord {
  int Count = 0;
  double Milliseconds = 0;  // spent waiting
};
const FlushRecord& DiskFlushes();

}  // namespace Testing
