/*
 * Splits a sheet into records and turns its columns into one table of texts per language.
 * ReadAllCSV takes the languages from the header and pulls records from ReadLineCSV, which gets
 * its lines from ReadLine. All three advance the same offset, so a reader goes through its buffer
 * once.
 */
#include "framework/services/localization/CSVFileReader.h"

#include <algorithm>

#include "engine/data/Text.h"

namespace KvKit {

std::optional<std::string> CSVFileReader::ReadLine(bool skipEmptyLines) {
  while (skipEmptyLines && offset < buffer.size() && static_cast<unsigned char>(buffer[offset]) < 32) ++offset;
  if (offset >= buffer.size()) return std::nullopt;
  // Without another line break the end is the buffer's size; the offset then lands one past it,
  // which the check above accepts.
  const std::size_t end = std::min(buffer.find_first_of("\r\n", offset), buffer.size());
  const std::string_view line = std::string_view(buffer).substr(offset, end - offset);
  offset = end + 1;
  return Replace(line, "\\n", "\n");
}

std::string CSVFileReader::Unquoted(std::string_view text) const {
  return Replace(text, std::string(2, quote), std::string(1, quote));
}

std::optional<std::vector<std::string>> CSVFileReader::ReadLineCSV() {
  std::optional<std::string> line = ReadLine(true);
  if (!line) return std::nullopt;
  std::vector<std::string> fields;
  std::string text = std::move(*line);
  std::size_t start = 0;
  bool isQuoted = false;
  for (std::size_t at = 0;; ++at) {
    if (at == text.size()) {
      if (start == at) return fields;
      if (!isQuoted) {
        fields.push_back(text.substr(start));
        return fields;
      }
      line = ReadLine(false);
      if (!line) return std::nullopt;
      // The loop's ++at steps over the line break added here, and scanning goes on inside the
      // quotes.
      text += "\n" + *line;
    } else if (!isQuoted && text[at] == field) {
      fields.push_back(text.substr(start, at - start));
      start = at + 1;
    } else if (!isQuoted && text[at] == quote) {
      isQuoted = true;
      start = at + 1;
    } else if (isQuoted && text[at] == quote) {
      const char next = at + 1 < text.size() ? text[at + 1] : '\0';
      if (next == quote) {
        // Skips the second quote of a pair; Unquoted later makes one of them, so "a ""b""" yields
        // a "b".
        ++at;
        continue;
      }
      fields.push_back(Unquoted(std::string_view(text).substr(start, at - start)));
      isQuoted = false;
      if (next == field) ++at;
      start = at + 1;
    }
  }
}

LocalizationData CSVFileReader::ReadAllCSV() {
  LocalizationData languages;
  const auto header = ReadLineCSV();
  if (!header) return languages;
  for (std::size_t column = 1; column < header->size(); ++column) languages.push_back({(*header)[column], {}});
  while (const auto record = ReadLineCSV()) {
    if (record->empty()) break;
    const std::size_t columns = std::min(record->size(), header->size());
    // Column 0 is the key, so column 1 fills language 0. Short records leave later languages
    // without the key, and the first of duplicate keys wins.
    for (std::size_t column = 1; column < columns; ++column)
      languages[column - 1].second.try_emplace(record->front(), (*record)[column]);
  }
  return languages;
}

}  // namespace KvKit
