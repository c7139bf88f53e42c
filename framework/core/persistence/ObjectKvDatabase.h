#pragma once

#include <string_view>
#include <vector>

#include "framework/core/persistence/KvDatabase.h"

namespace KvKit {

// A database of any name and path that also runs queries written by hand.
//
//   ObjectKvDatabase scores("Scores", path);
//   auto best = scores.ReadQuery<Score>("select * from Score order by Points desc limit 10");
class ObjectKvDatabase final : public KvDatabase {
 public:
  using KvDatabase::KvDatabase;

  // The query runs as it is, so it must not contain outside data. A failure is logged and gives no rows.
  template <class Row>
  std::vector<Row> ReadQuery(std::string_view query) {
    try {
      return connection.Read<Row>(query);
    } catch (const SqliteError& error) {
      KvDebug::LogError(error.what(), "ObjectKvDatabase");
      return {};
    }
  }
};

}  // namespace KvKit
