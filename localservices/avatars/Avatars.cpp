#include <algorithm>

#include "engine/data/Encoding.h"
#include "engine/data/Record.h"
#include "localservices/Balances.h"
#include "localservices/Features.h"

namespace LocalServices {

static constexpr std::size_t MaxDocumentBytes = 64 << 10;

static bool IsUnlocked(const Player& player, JsonNode item) {
  return player.currencies.rank >= item["minimumRank"].Int();
}

static bool Owns(const Player& player, JsonNode item) {
  if (item["price"].Int() == 0 && IsUnlocked(player, item)) return true;
  return std::ranges::count(player.currencies.avatarItems, item["id"].Text()) > 0;
}

static bool OwnsPart(const Player& player, std::string_view part, const Call& call) {
  for (const JsonNode item : call.Content["avatarItems"].Items())
    if (item["asset"].Text() == part && Owns(player, item)) return true;
  return false;
}

static JsonDocument DecodeDocument(std::string_view data) {
  const std::optional<std::string> text = FromBase64(data);
  if (!text) throw Refusal(40000, "The avatar is not in Base64");
  if (text->size() > MaxDocumentBytes) throw Refusal(41300, "The avatar is too large");
  const JsonDocument document(*text);
  if (!document["slotData"].IsArray()) throw Refusal(40000, "The avatar is not a document");
  return document;
}

static std::string GetAvatar(Player& player, const Call&) {
  return JsonObject("dataVersion", "1.0.0", "dataEncoding", "base64", "data", player.avatar);
}

// Repeating it changes nothing.
static std::string PutAvatar(Player& player, const Call& call) {
  player.avatar = call.Require<std::string>("data");
  const JsonDocument document = DecodeDocument(player.avatar);
  for (const JsonNode slot : document["slotData"].Items()) {
    const std::string part = slot["partName"].Text();
    if (!part.empty() && !OwnsPart(player, part, call)) throw Refusal(40300, "The player doesn't own a part");
  }
  return JsonObject();
}

static void Buy(Player& player, JsonNode item, const Call& call) {
  const std::string currency = item["priceType"].Text();
  if (!IsUnlocked(player, item)) throw Refusal(40300, "The item is locked");
  if (currency != "softCurrency" && currency != "hardCurrency") throw Refusal(40300, "The item is not for sale");
  Pay(player, currency, item["price"].Int());
  Grant(player, Reward{item["id"].Text(), "avatarItem", 1}, call);
}

// An item that is owned costs nothing again.
static std::string PurchaseItem(Player& player, const Call& call) {
  const JsonNode item = Find(call.Content["avatarItems"], call.Require<std::string>("id"));
  if (!item) throw Refusal(40400, "There is no such avatar item");
  if (!Owns(player, item)) Buy(player, item, call);
  return JsonObject("currencies", player.currencies);
}

std::vector<Route> AvatarRoutes() {
  const std::string data = ToBase64(R"({"slotData":[{"category":7,"partName":"hair-bun"}]})");
  return {
      {"GET", "/avatar/customization", GetAvatar},
      {"PUT", "/avatar/customization", PutAvatar, {.Body = JsonObject("data", data)}},
      {"POST", "/avatar/purchase-avatar-item", PurchaseItem, {.Body = R"({"id":"body-tie"})"}},
  };
}

}  // namespace LocalServices
