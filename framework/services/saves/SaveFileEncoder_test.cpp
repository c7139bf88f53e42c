#include "framework/services/saves/SaveFileEncoder.h"

#include <gtest/gtest.h>

#include "engine/data/Files.h"
#include "testing/Stage.h"

namespace KvKit {
namespace {

using namespace std::string_literals;

class SaveFileEncoderTest : public testing::Test {
 protected:
  std::string PathOf(std::string_view name) const { return stage.DataFolder() / name; }

  SaveFile Build(const std::vector<std::pair<std::string, std::string>>& files) {
    std::vector<std::filesystem::path> paths;
    for (const auto& [name, bytes] : files) EXPECT_TRUE(WriteFile(paths.emplace_back(PathOf(name)), bytes));
    return SaveFileBuilder::CreateSaveFile(paths, 3, 1, "Лот \"7\"", "id");
  }

  static std::string ErrorOf(auto work) try {
    work();
    return "no error";
  } catch (const std::exception& error) {
    return error.what();
  }

  Testing::Stage stage;
};

TEST_F(SaveFileEncoderTest, AnArchiveHasAFixedLayoutAndOpensOnAnotherDevice) {
  System<Clock>().Advance(1.5);
  const std::string binary = " \n}\0\xff{"s;
  SaveFile save = Build({{"z.db", binary}, {"empty", ""}, {"a/b", "text"}});
  const std::string archive = SaveFileEncoder::Encode(save);
  EXPECT_EQ(
      archive,
      R"({"GameEngine":"engine","FilesOrder":["z.db","empty","a/b"],"FileSizes":{"z.db":6,"empty":0,"a/b":4},)"
      R"("ArchiveFixtureVersion":2,"GameFixtureVersion":3,"LibraryFixtureVersion":1,"GameInformationText":"Лот \"7\"",)"
      R"("CloudSaveID":"id","UtcTimestamp":"2026-06-01T12:00:01.5Z"})" +
          binary + "text");
  EXPECT_TRUE(ErrorOf([&] { SaveFileEncoder::Encode(save); }).starts_with("All file paths"))
      << "its paths are relative now";

  System<PlatformInfo>().DataFolder = "/other/device";
  const SaveFile decoded = SaveFileEncoder::Decode(archive);
  const std::map<std::string, std::string> files{
      {"/other/device/z.db", binary}, {"/other/device/empty", ""}, {"/other/device/a/b", "text"}};
  EXPECT_EQ(decoded.FilesInSave, files);
  EXPECT_EQ(decoded.Header.FilesOrder[0], "/other/device/z.db");
  EXPECT_EQ(decoded.Header.UtcTimestamp, save.Header.UtcTimestamp);
}

TEST_F(SaveFileEncoderTest, FilesOrderDecidesTheOrderOfTheBytes) {
  const SaveFile save =
      SaveFileEncoder::Decode(R"({"FilesOrder":["a","b"],"FileSizes":{"b":2,"a":1},"GameInformationText":null}xyz)");
  EXPECT_EQ(save.FilesInSave.at(PathOf("b")), "yz");
  EXPECT_FALSE(save.Header.GameInformationText);
  EXPECT_TRUE(SaveFileEncoder::Decode(R"({"FilesOrder":[],"FileSizes":{}})").FilesInSave.empty());
}

TEST_F(SaveFileEncoderTest, AnIncompleteSaveIsNotEncoded) {
  const std::pair<void (*)(SaveFile&), std::string> cases[] = {
      {[](SaveFile& save) { save.FilesInSave.clear(); }, "Cannot create a save with no files"},
      {[](SaveFile& save) { save.Header.CloudSaveID = ""; }, "Save file must have a CloudSaveId"},
      {[](SaveFile& save) { save.Header.FileSizes.pop_back(); }, "Inconsistent files lists"},
      {[](SaveFile& save) { save.Header.FilesOrder[1] = save.Header.FilesOrder[0]; }, "Inconsistent files lists"},
      {[](SaveFile&) { System<PlatformInfo>().DataFolder = "/elsewhere"; },
       "All file paths must be under application directory: /elsewhere"},
      {[](SaveFile& save) { save.Header.GameEngine = ""; }, "Engine provided is null"},
  };
  for (const auto& [spoil, error] : cases) {
    SaveFile save = Build({{"a", "1"}, {"b", "2"}});
    spoil(save);
    EXPECT_EQ(ErrorOf([&] { SaveFileEncoder::Encode(save); }), error);
    EXPECT_EQ(save.Header.FilesOrder[0], PathOf("a"));
    System<PlatformInfo>().DataFolder = stage.DataFolder();
  }
  EXPECT_EQ(ErrorOf([&] { Build({}); }), "The list of paths is empty.");
  EXPECT_THROW(Build({{"a", ""}, {"a", ""}}), std::invalid_argument);
  EXPECT_THROW(SaveFileBuilder::CreateSaveFile({PathOf("missing")}, 0, 0, "", "id"), std::runtime_error);
}

TEST_F(SaveFileEncoderTest, ADamagedOrHostileArchiveIsRefused) {
  const auto naming = [](const std::string& path) {
    return R"({"FilesOrder":[")" + path + R"("],"FileSizes":{")" + path + R"(":1}}x)";
  };
  const std::string outside = "All file paths must be under application directory: " + stage.DataFolder().string();
  const std::string wrongLength = "Save file ended unexpectedly";
  const std::string noJson = "The header is not in a valid json format";
  const std::pair<std::string, std::string> cases[] = {
      {"", noJson},
      {"[1]", noJson},
      {R"({"FilesOrder":["a"],"FileSi)", noJson},
      {R"({"FilesOrder":["a"],"FileSizes":{"a":4294967297}}x)", noJson},
      {R"({"FileSizes":{}})", "fileHeader.FilesOrder is missing"},
      {R"({"FilesOrder":[]})", "fileHeader.FileSizes is missing"},
      {R"({"FilesOrder":["a"],"FileSizes":{}})", "Inconsistent sizes in file lists"},
      {R"({"FilesOrder":["a"],"FileSizes":{"b":0}})", "Inconsistent files in lists"},
      {R"({"FilesOrder":["a","b"],"FileSizes":{"a":2,"b":-1}}x)", "A file has a negative size"},
      {R"({"FilesOrder":["a"],"FileSizes":{"a":3}}xy)", wrongLength},
      {R"({"FilesOrder":["a"],"FileSizes":{"a":1}}xy)", wrongLength},
      {R"({"FilesOrder":["a","b","c"],"FileSizes":{"a":2147483647,"b":2147483647,"c":3}}x)", wrongLength},
      {R"({"FilesOrder":["a","./a"],"FileSizes":{"a":1,"./a":1}}xy)", "A file is listed twice: " + PathOf("a")},
      {naming("../x"), outside},
      {naming("/etc/x"), outside},
      {naming("."), outside},
      {naming(R"(..\u0000/x)"), outside},
  };
  for (const auto& [archive, error] : cases)
    EXPECT_EQ(ErrorOf([&] { SaveFileEncoder::Decode(archive); }), error) << archive;
}

}  // namespace
}  // namespace KvKit
