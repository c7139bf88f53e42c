#include "engine/data/SqliteLog.h"

#include <array>
#include <fmt/format.h>
#include <fstream>
#include <limits>
#include <sqlite3.h>

#include "engine/data/Random.h"

namespace Engine {

namespace {

// The numbers are in the database's first page, where SQLite has two fields for the application.
constexpr std::streamoff Number = 60, PreviousNumber = 68;
constexpr char SetNumbers[] = "begin immediate; pragma user_version = {}; pragma application_id = {}; commit";

// Positions in a log: the number of its first page, which is 1 in each of ours, and that page itself.
constexpr std::streamoff FirstPageNumber = 32, FirstPage = 56;
constexpr std::uintmax_t SizeOfPage = 24 + 4096;  // with its header

using Field = std::array<char, 4>;

Field ReadField(std::ifstream& file, std::streamoff place) {
  Field field{};
  file.seekg(place).read(field.data(), field.size());
  return field;
}

int ReadNumber(sqlite3* connection) {
  int number = 0;
  const auto read = [](void* result, int, char** row, char**) {
    *static_cast<int*>(result) = std::atoi(row[0]);
    return 0;
  };
  sqlite3_exec(connection, "pragma user_version", read, &number, nullptr);
  return number;
}

}  // namespace

int SqliteLog::Pages() const {
  std::error_code missing;
  const std::uintmax_t size = std::filesystem::file_size(log, missing);
  return missing ? 0 : static_cast<int>(size / SizeOfPage);
}

bool SqliteLog::BelongsToAnotherFile() const {
  std::ifstream logged(log, std::ios::binary);
  if (ReadField(logged, FirstPageNumber) != Field{0, 0, 0, 1}) return false;
  std::ifstream pages(file, std::ios::binary);
  if (ReadField(pages, 0) != Field{'S', 'Q', 'L', 'i'}) return false;  // damaged: the log may have this page
  const Field number = ReadField(pages, Number);
  return pages && number != ReadField(logged, FirstPage + Number) &&
         number != ReadField(logged, FirstPage + PreviousNumber);
}

void SqliteLog::Begin(sqlite3* connection) const {
  const int next = Random().Int(1, std::numeric_limits<int>::max());
  const std::string numbers = fmt::format(SetNumbers, next, ReadNumber(connection));
  if (sqlite3_exec(connection, numbers.c_str(), nullptr, nullptr, nullptr) != SQLITE_OK)
    sqlite3_exec(connection, "rollback", nullptr, nullptr, nullptr);
}

}  // namespace Engine
