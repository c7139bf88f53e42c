/*
 * Turns a column list into the SQL text of one table, and brings a file's schema up to that list.
 * The constructor builds the statements once, with names in the text itself and a ? for each
 * value, which is bound when the statement is run.
 */
#include "framework/core/persistence/Tables.h"

#include <algorithm>
#include <fmt/format.h>
#include <fmt/ranges.h>

namespace KvKit {

Table::Table(std::string_view tableName, std::string_view typeName, std::vector<SqliteColumn> tableColumns,
             std::string_view primaryKey)
    : TypeName(typeName), name(tableName), columns(std::move(tableColumns)) {
  std::vector<std::string> declarations, names;
  for (const SqliteColumn& column : columns) {
    declarations.push_back(fmt::format(R"("{}" {}{})", column.Name, column.DeclaredType,
                                       column.Name == primaryKey ? " primary key not null" : ""));
    names.push_back(fmt::format(R"("{}")", column.Name));
  }
  // One ? for each column, in the order of the names: columns A and B give ("A", "B") values (?,
  // ?).
  const std::vector<std::string_view> places(columns.size(), "?");
  Create = fmt::format(R"(create table if not exists "{}" ({}))", name, fmt::join(declarations, ", "));
  Insert = fmt::format(R"(insert or replace into "{}" ({}) values ({}))", name, fmt::join(names, ", "),
                       fmt::join(places, ", "));
  Delete = fmt::format(R"(delete from "{}" where "{}" = ?)", name, primaryKey);
  SelectAll = fmt::format(R"(select * from "{}")", name);
  SelectByKey = SelectWhere(primaryKey);
  Clear = fmt::format(R"(delete from "{}")", name);
}

void Table::CreateIn(Sqlite& file) const {
  file.Run(Create);
  // Read after Create has run, so a new table lacks nothing and only an older one is altered.
  const auto existing = StoredColumns(file);
  for (const SqliteColumn& column : columns)
    if (std::ranges::find(existing, column.Name) == existing.end())
      file.Run(fmt::format(R"(alter table "{}" add column "{}" {})", name, column.Name, column.DeclaredType));
}

// A missing table gives no rows, which is how ExistsIn tells.
std::vector<std::string> Table::StoredColumns(Sqlite& file) const {
  return file.Read<std::string>("select name from pragma_table_info(?)", name);
}

std::string Table::SelectWhere(std::string_view column) const {
  return fmt::format(R"(select * from "{}" where "{}" = ?)", name, column);
}

}  // namespace KvKit
