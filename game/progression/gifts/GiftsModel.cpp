#include "game/progression/gifts/GiftsModel.h"

#include "framework/core/logging/KvDebug.h"
#include "game/core/api/GameApiClient.h"

namespace Gavelon {

static constexpr GameCall<void> NotifyGift = {.Method = "POST", .Path = "/gifts/notify", .Attempts = 3};

Task<std::vector<GiftsResponse>> GiftsModel::GetGifts() {
  const JsonDocument profile = co_await api.GetProfile();
  const JsonNode gifts = profile["gifts"];
  if (gifts.IsArray()) co_return FromJson<std::vector<GiftsResponse>>(gifts);
  KvDebug::LogError("Could not parse storage json");
  co_return {};
}

Task<> GiftsModel::ReportAsNotified(std::string giftId) {
  try {
    co_await api.Call(NotifyGift, JsonObject("id", giftId));
  } catch (const RequestFailureException& failure) {
    KvDebug::Log(failure.Describe("GiftDao"));
  }
}

}  // namespace Gavelon
