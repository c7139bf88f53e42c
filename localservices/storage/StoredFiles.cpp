/*
 * Keeps each file as one row of a SQLite table that is created on first use. The bytes and the
 * metadata are read separately.
 */
#include "localservices/storage/StoredFiles.h"

namespace LocalServices {

StoredFiles::StoredFiles(Engine::Sqlite& file) : database(file) {
  database.Run("create table if not exists StoredFile (path text primary key, metadata text, bytes blob)");
}

void StoredFiles::Save(std::string_view path, std::string_view metadata, std::string_view bytes) {
  // The path is the primary key, so saving it again replaces the metadata and the bytes together.
  database.Run("insert or replace into StoredFile values (?, ?, cast(? as blob))", path, metadata, bytes);
}

std::optional<std::string> StoredFiles::FindBytes(std::string_view path) {
  return database.ReadFirst<std::string>("select bytes from StoredFile where path = ?", path);
}

std::optional<std::string> StoredFiles::FindMetadata(std::string_view path) {
  return database.ReadFirst<std::string>("select metadata from StoredFile where path = ?", path);
}

}  // namespace LocalServices
