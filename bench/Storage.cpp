/*
 * Compares reading preferences and writing log records with the bare work beneath them: a direct
 * SQLite query, and a formatted line written to a console. Everything is stored in a temporary
 * folder, which is removed before and after.
 */
#include <filesystem>
#include <fmt/format.h>
#include <source_location>
#include <string>
#include <vector>

#include "bench/Report.h"
#include "engine/core/Console.h"
#include "engine/core/PlatformInfo.h"
#include "engine/core/Runtime.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/persistence/KvPlayerPrefs.h"

using namespace KvKit;

namespace {

// Row i has the key "key" + i and the value i as text, so "key7" exists in the table of 10 rows as
// well as in that of 10,000.
std::vector<KvUserPrefs> Preferences(int count) {
  std::vector<KvUserPrefs> rows;
  for (int i = 0; i < count; ++i) rows.push_back({{"key" + std::to_string(i), std::to_string(i)}, "int"});
  return rows;
}

void Repeat(auto work) {
  for (int i = 0; i < 1000; ++i) work();
}

}  // namespace

void MeasureStorage(Report& report) {
  const auto folder = std::filesystem::temp_directory_path() / "storage-benchmark";
  // A run that was broken off may have left its rows here.
  std::filesystem::remove_all(folder);
  {
    // The block ends the runtime and closes the database objects declared in it before their
    // folder is removed.
    Runtime runtime;
    runtime.Get<Console>().quiet = true;
    runtime.Get<PlatformInfo>().DataFolder = folder;

    LibraryDatabase::Instance().InsertData(Preferences(10'000));
    KvDatabase few("Few");
    few.InsertData(Preferences(10));
    // Opens the file of the small database directly, so the baseline goes around KvPlayerPrefs.
    Sqlite file(few.DBPath());
    const std::string select = "select data from KvUserPrefs where id = ?";
    report.Compare(
        "1,000 preferences, from 10,000 and from 10 rows", 1.5, [&] { Repeat([] { KvPlayerPrefs::Get("key7", 0); }); },
        [&] { Repeat([&] { file.ReadFirst<std::string>(select, "key7"); }); });

    const std::string message = "The offer of Mona has expired";
    const auto where = std::source_location::current();
    Console alone;
    alone.quiet = true;
    report.Compare(
        "1,000 log records, and the same lines printed", 2.0,
        [&] { Repeat([&] { KvDebug::LogInfo(message, "Offers"); }); },
        [&] {
          Repeat([&] {
            // The place is formatted anew for each line, although `where` is taken once, so the
            // baseline also pays for building its text.
            alone.Write(MessageType::Log, "KvLogs:" + message,
                        fmt::format("{} ({}:{})", where.function_name(), where.file_name(), where.line()));
          });
        });
  }
  std::filesystem::remove_all(folder);
}
