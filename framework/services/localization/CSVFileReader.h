#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "framework/KvKit.h"
#include "framework/services/localization/Localization.h"

namespace KvKit {

// Reads texts from a translators' sheet: a header "key,en,ja", then a record for each key.
//
//   Localization::AddLocalizationStrings(CSVFileReader(sheet).ReadAllCSV());
//
// A field in quotes may hold delimiters, line breaks and doubled quotes; a \n written out is a line break everywhere.
class CSVFileReader {
 public:
  explicit CSVFileReader(std::string bytes, char fieldDelimiter = ',', char textDelimiter = '"')
      : buffer(std::move(bytes)), field(fieldDelimiter), quote(textDelimiter) {}

  LocalizationData ReadAllCSV();
  // The fields of the next record, which may span lines. Nullopt at the end, or when a quote stays open.
  std::optional<std::vector<std::string>> ReadLineCSV();
  std::optional<std::string> ReadLine(bool skipEmptyLines);

 private:
  std::string Unquoted(std::string_view text) const;

  std::string buffer;
  char field;
  char quote;
  std::size_t offset = 0;
};

}  // namespace KvKit
