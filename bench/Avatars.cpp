#include "bench/Report.h"
#include "engine/data/Enum.h"
#include "engine/data/Format.h"
#include "game/characters/avatars/AvatarPartCatalog.h"
#include "game/characters/avatars/AvatarPhotoBoothView.h"
#include "game/characters/avatars/AvatarViewer.h"
#include "testing/GameStage.h"

using namespace Gavelon;

void MeasureAvatars(Report& report) {
  constexpr double frame = 1'000'000.0 / 60;
  Testing::GameStage stage;
  auto& avatars = stage.GetService<AvatarController>();
  auto& booth = stage.GetService<AvatarPhotoBoothView>();

  report.Time("avatars: the nine pictures of a match", 9 * frame, [&] {
    stage.Await(booth.TakePhotos(AvatarRequestPhotoSignal().AddRandom("1").AddRandom("2").AddRandom("3")));
  });
  const AvatarDocument& avatar = System<AvatarPartCatalog>().DefaultAvatar();
  for (const AvatarImageSize size : AvatarRequestPhotoSignal::defaultImageSizes) {
    report.Time(Format("avatars: one {0} picture, drawn and saved", EnumName(size)), frame,
                [&] { avatars.Store("1", size, DrawAvatar(avatar, ReferenceCamera(size))); });
  }

  // The file is gone, so a read would return null and throw here.
  const std::string id = "league_4f1c0b7e9a2d4c58b3e6";
  avatars.Store(id, AvatarImageSize::ZOOM, DrawAvatar(avatar, ReferenceCamera(AvatarImageSize::ZOOM)));
  avatars.DeleteFile(id, AvatarImageSize::ZOOM);
  report.AllocatesNothing("avatars: a picture that is requested again, without its file", [&] {
    if (!avatars.GetTexture(id, AvatarImageSize::ZOOM)) throw std::logic_error("The picture was not kept in memory");
  });
}
