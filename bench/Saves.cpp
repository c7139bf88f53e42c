/*
 * Sets encoding and decoding of a 20 MB save against a plain copy of the finished archive. A
 * single buffer of bytes travels into the save of each encoding run and back out again.
 */
#include <string>

#include "bench/Report.h"
#include "engine/core/PlatformInfo.h"
#include "engine/core/Runtime.h"
#include "framework/services/saves/SaveFileEncoder.h"

using namespace KvKit;

void MeasureSaves(Report& report) {
  Runtime runtime;
  runtime.Get<PlatformInfo>().DataFolder = "/data";
  constexpr int size = 20'000'000;
  const std::string path = "/data/KvDatabase.db";
  const SaveFileHeader header{
      .GameEngine = "engine", .FilesOrder = {path}, .FileSizes = {{path, size}}, .CloudSaveID = "id"};
  std::string bytes(size, 'x');

  // Encode changes its save, so each run builds one around the same bytes.
  const auto encode = [&] {
    SaveFile save{.Header = header};
    save.FilesInSave[path] = std::move(bytes);
    std::string archive = SaveFileEncoder::Encode(save);
    // Takes the buffer back for the next run, which would otherwise encode a moved-from string
    // instead of 20 MB.
    bytes = std::move(save.FilesInSave.begin()->second);
    return archive;
  };
  const std::string archive = encode();
  std::string copy;
  // The swap keeps the new copy beyond the lambda and frees the previous one within the timed
  // work.
  const auto plainCopy = [&] { std::string(archive).swap(copy); };
  report.Compare("a save of 20 MB encoded, and copied", 3, encode, plainCopy);
  report.Compare("a save of 20 MB decoded, and copied", 3, [&] { SaveFileEncoder::Decode(archive); }, plainCopy);
}
