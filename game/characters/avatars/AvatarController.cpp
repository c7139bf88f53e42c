#include "game/characters/avatars/AvatarController.h"

#include <utility>

#include "engine/assets/PictureFile.h"
#include "engine/core/PlatformInfo.h"
#include "engine/data/Encoding.h"
#include "engine/data/Enum.h"
#include "engine/data/Files.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/core/api/RequestSignals.h"

namespace Gavelon {

namespace fs = std::filesystem;

namespace {

void Warn(std::string_view text) { KvDebug::LogWarning(text, "AvatarController", SourceTypes::Game); }

void DeleteFilesContaining(const fs::path& directory, std::string_view text) {
  if (!fs::exists(directory)) return;
  for (const fs::directory_entry& file : fs::directory_iterator(directory))
    if (file.is_regular_file() && file.path().filename().string().contains(text)) fs::remove(file);
}

}  // namespace

AvatarController::AvatarController(GameApiClient& client, CurrencyModel& balances, SignalDispatcher& signals)
    : Model(client, balances, signals) {
  signals.AddListener<GameUserChangedSignal>(*this, [this] { DeleteCachedFiles(MySelfId); });
}

fs::path AvatarController::GetImageDirectory() { return System<PlatformInfo>().DataFolder / "AvatarCache"; }

fs::path AvatarController::GetImagePath(std::string_view id, AvatarImageSize size) {
  return GetImageDirectory() / Format("{0}_{1}.png", PercentEncode(id), EnumName(size));
}

std::string AvatarController::GetEnemyJsonAssetPath(int index) { return Format("RandomAvatars/{0}", index); }

PicturePtr AvatarController::GetTexture(std::string_view id, AvatarImageSize size) {
  const auto known = pictures.find(id);
  return known != pictures.end() && known->second.contains(size) ? known->second[size] : ReadPicture(id, size);
}

PicturePtr AvatarController::ReadPicture(std::string_view id, AvatarImageSize size) {
  if (ignoresFiles) return nullptr;
  const auto bytes = ReadFile(GetImagePath(id, size));
  if (!bytes) return nullptr;
  auto picture = DecodePicture(*bytes);
  if (picture) return Remember(id, size, std::move(*picture));
  Warn(Format("The picture of the avatar {0} is deleted. {1}", id, picture.error()));
  DeleteFile(id, size);
  return nullptr;
}

PicturePtr AvatarController::Remember(std::string_view id, AvatarImageSize size, Picture picture) {
  return pictures[std::string(id)][size] = std::make_shared<const Picture>(std::move(picture));
}

bool AvatarController::Exists(std::string_view id, AvatarImageSize size) const {
  std::error_code ignored;
  return !ignoresFiles && fs::is_regular_file(GetImagePath(id, size), ignored);
}

void AvatarController::Store(std::string_view id, AvatarImageSize size, Picture picture) {
  if (const auto written = WriteCacheFile(GetImagePath(id, size), EncodePng(picture)); !written) {
    Warn(written.error().Text);
    DeleteFile(id, size);  // the next start would show the old picture
  }
  Remember(id, size, std::move(picture));
}

void AvatarController::DeleteFile(std::string_view id, AvatarImageSize size) {
  std::error_code ignored;
  fs::remove(GetImagePath(id, size), ignored);
}

void AvatarController::InvalidateCachedAvatarImages(std::string_view prefix) {
  std::erase_if(pictures, [&](const auto& entry) { return entry.first.contains(prefix); });
}

void AvatarController::DeleteCachedFiles(std::string_view prefix) try {
  InvalidateCachedAvatarImages(prefix);
  if (prefix.empty())
    fs::remove_all(GetImageDirectory());
  else
    DeleteFilesContaining(GetImageDirectory(), PercentEncode(prefix));
} catch (const fs::filesystem_error&) {
  ignoresFiles = true;
  Warn("Could not delete cached avatar files.");
}

}  // namespace Gavelon
