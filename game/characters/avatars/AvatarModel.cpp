#include "game/characters/avatars/AvatarModel.h"

#include <algorithm>
#include <utility>

#include "engine/data/Text.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/characters/avatars/AvatarCustomizationResponse.h"
#include "game/characters/avatars/AvatarPartCatalog.h"
#include "game/core/api/GameApiClient.h"
#include "game/core/api/RequestSignals.h"
#include "game/core/constants/AnalyticsConstants.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/currencies/CurrencyModel.h"

namespace Gavelon {

namespace {

constexpr GameCall<> GetAvatar = {.Path = "/avatar/customization", .Attempts = 3};
constexpr GameCall<void> PostAvatar = {.Method = "PUT", .Path = "/avatar/customization", .Attempts = 3};
constexpr GameCall<> PurchaseItem = {.Method = "POST", .Path = "/avatar/purchase-avatar-item", .Attempts = 3};

const AvatarPartCatalog& Catalog() { return System<AvatarPartCatalog>(); }
const auto& ItemConfigs() { return GameServices::GetService<AvatarRepository>().GetAllConfigs(); }

// Unlike another player's avatar, the player's own doesn't count as none when it is unreadable: it would be replaced.
std::optional<std::string> Decode(JsonNode data) {
  std::optional<std::string> json = data.IsText() ? FromBase64(data.Text()) : std::nullopt;
  if (json && (json->empty() || AvatarDocument::Parse(*json))) return json;
  KvDebug::LogError("[AvatarModel] The stored avatar can't be read");
  return std::nullopt;
}

// An avatar that the server hasn't confirmed yet.
struct UnsentAvatar {
  std::string GameUserId;
  std::string Json;
};
BOOST_DESCRIBE_STRUCT(UnsentAvatar, (), (GameUserId, Json))

std::string LoadUnsent(const std::string& user) {
  const auto unsent = KvPlayerPrefs::GetOrDefault(PlayerPrefsConstants::UNSENT_AVATAR, UnsentAvatar());
  return unsent.GameUserId == user ? unsent.Json : "";
}

// Keeps a newer avatar, which still waits to be sent.
void ForgetUnsent(const std::string& json) {
  if (LoadUnsent(GameApiClient::SignedInUser()) == json)
    KvPlayerPrefs::DeleteValue(PlayerPrefsConstants::UNSENT_AVATAR);
}

}  // namespace

AvatarModel::AvatarModel(GameApiClient& client, CurrencyModel& balances, SignalDispatcher& signals)
    : api(client), currencyModel(balances) {
  signals.AddListener<GameUserChangedSignal>(*this, [this] { Reset(); });
}

AvatarModel::User AvatarModel::CurrentUser() const { return {GameApiClient::SignedInUser(), resets}; }

void AvatarModel::Reset() {
  ++resets;
  cachedAvatarJson.clear();
  cachedAvatarData = {};
  analyticsCache.clear();
}

Task<std::optional<std::string>> AvatarModel::LoadAvatarData() {
  const User user = CurrentUser();
  if (const std::string unsent = LoadUnsent(user.id); !unsent.empty()) co_return unsent;
  if (!cachedAvatarJson.empty()) co_return cachedAvatarJson;
  std::optional<std::string> json = co_await FetchAvatar();
  if (user != CurrentUser()) co_return std::nullopt;
  if (!cachedAvatarJson.empty()) co_return cachedAvatarJson;  // set meanwhile, and so newer than the response
  if (json && !json->empty()) UpdateCachedAvatar(*json);
  co_return json;
}

Task<std::optional<std::string>> AvatarModel::FetchAvatar() {
  try {
    const JsonDocument response = co_await api.Call(GetAvatar);
    co_return Decode(response["data"]);
  } catch (const RequestFailureException& failure) {
    KvDebug::Log(failure.Describe("AvatarModel"));
    if (failure.StatusCode == 404 && failure.IsRefusal()) co_return "";
    co_return std::nullopt;
  }
}

Task<bool> AvatarModel::SaveAvatarData(std::string avatarJson) {
  const User user = CurrentUser();
  KvPlayerPrefs::Set(PlayerPrefsConstants::UNSENT_AVATAR, UnsentAvatar{user.id, avatarJson});
  const Subscription held = co_await saving;
  const bool isStored = user == CurrentUser() && co_await SendAvatar(avatarJson);
  if (user != CurrentUser()) co_return false;
  const bool isRefused = !isStored && LoadUnsent(user.id).empty();
  isRefused ? cachedAvatarJson.clear() : UpdateCachedAvatar(std::move(avatarJson));
  co_return isStored;
}

Task<> AvatarModel::SendUnsentAvatar() {
  const User user = CurrentUser();
  const std::string unsent = LoadUnsent(user.id);
  if (unsent.empty()) co_return;
  const auto stored = co_await FetchAvatar();
  if (user != CurrentUser() || LoadUnsent(user.id) != unsent) co_return;  // a newer avatar is on its way
  if (stored != unsent) co_return void(co_await SaveAvatarData(unsent));
  ForgetUnsent(unsent);  // only the response was lost
}

Task<bool> AvatarModel::SendAvatar(std::string json) {
  try {
    co_await api.Call(PostAvatar, ToJson(AvatarCustomizationResponse{"1.0.0", "base64", ToBase64(json)}));
    ForgetUnsent(json);
    co_return true;
  } catch (const RequestFailureException& failure) {
    if (failure.IsRefusal()) ForgetUnsent(json);
    KvDebug::LogError(failure.Describe("AvatarModel"));
    co_return false;
  }
}

void AvatarModel::UpdateCachedAvatar(std::string json) {
  std::optional<AvatarDocument> document = AvatarDocument::Parse(json);
  if (!document) return KvDebug::LogError("[AvatarModel] The new avatar is not a document");
  cachedAvatarJson = std::move(json);
  cachedAvatarData = std::move(*document);
}

std::string AvatarModel::GetCurrentPart(AvatarSlotCategory category) const {
  return cachedAvatarData.GetPart(category);
}

Color AvatarModel::GetCurrentColor(AvatarSlotCategory category) const {
  return cachedAvatarData.GetColor(category).value_or(Color{0, 0, 0, 1});
}

std::vector<std::string> AvatarModel::GetEquippedItems() const {
  using enum AvatarSlotCategory;
  std::vector<std::string> parts;
  for (const auto slot : {Head, Face, Tattoo, Hair, FacialHair, Armor, FaceAccessory, BodyAccessory})
    parts.push_back(GetCurrentPart(slot));
  return parts;
}

bool AvatarModel::CanBeEmpty(AvatarSlotCategory category) const { return Catalog().Pack(category).canBeEmpty; }

const std::vector<Color>& AvatarModel::GetCategoryColor(AvatarSlotCategory category) const {
  return Catalog().Pack(category).palette;
}

const std::vector<std::string>& AvatarModel::GetCategoryParts(AvatarSlotCategory category) const {
  return Catalog().Pack(category).parts;
}

Task<std::vector<AvatarItem>> AvatarModel::GetAllAvatarItems() {
  auto balances = co_await currencyModel.Get();
  if (!balances) balances = std::make_shared<const CurrencyAmounts>();
  std::vector<AvatarItem> items;
  for (const AvatarItemConfig& config : ItemConfigs()) items.emplace_back(config, *balances);
  co_return items;
}

Task<std::vector<AvatarItem>> AvatarModel::GetCategoryItems(AvatarSlotCategory category) {
  std::vector<AvatarItem> items = co_await GetAllAvatarItems();
  std::erase_if(items,
                [&](const AvatarItem& item) { return !EqualsIgnoreCase(item.Config.Category, EnumName(category)); });
  co_return items;
}

Task<std::vector<std::string>> AvatarModel::GetOwnedCategoryItems(AvatarSlotCategory category) {
  const std::vector<AvatarItem> items = co_await GetAllAvatarItems();
  std::vector<std::string> parts = GetCategoryParts(category);
  std::erase_if(parts, [&](const std::string& part) {
    return std::ranges::none_of(items, [&](const AvatarItem& item) { return item.Owned && item.Config.Asset == part; });
  });
  co_return parts;
}

Task<std::optional<AvatarItem>> AvatarModel::GetAvatarConfigFromId(std::string itemId) {
  return FindItem(&AvatarItemConfig::Id, std::move(itemId));
}

Task<std::optional<AvatarItem>> AvatarModel::GetAvatarConfigFromAssetName(std::string assetName) {
  return FindItem(&AvatarItemConfig::Asset, std::move(assetName));
}

Task<std::optional<AvatarItem>> AvatarModel::FindItem(std::string AvatarItemConfig::* member, std::string value) {
  for (const AvatarItem& item : co_await GetAllAvatarItems())
    if (item.Config.*member == value) co_return item;
  co_return std::nullopt;
}

std::string AvatarModel::GetAvatarItemCurrencyType(std::string_view partName) {
  for (const AvatarItemConfig& config : ItemConfigs())
    if (config.Asset == partName) return config.PriceType;
  return "";
}

bool AvatarModel::HasUnlockedAvatarNewItem(int rank) {
  return std::ranges::count(ItemConfigs(), rank, &AvatarItemConfig::MinimumRank) > 0;
}

Task<AvatarItemPurchaseError> AvatarModel::PurchaseAvatarItem(std::string itemId) {
  using enum AvatarItemPurchaseError;
  const auto result = co_await currencyModel.Buy(
      ScreenAnalyticConstants::AvatarPurchase, PurchaseItem, JsonObject("id", itemId),
      [itemId](const auto&, const auto& now) { return std::ranges::count(now.AvatarItems, itemId) > 0; });
  if (result) {
    currencyModel.DispatchBalances();
    co_return NoError;
  }
  KvDebug::Log(result.error().Describe("AvatarModel"));
  co_return result.error().HasErrorCode(ServerError::NotEnoughCurrency) ? NotEnoughCurrency : Unknown;
}

void AvatarModel::SetupAvatarAnalyticsInfo() {
  for (const auto& [category, pack] : Catalog().Packs()) {
    const std::string part = GetCurrentPart(category);
    analyticsCache[category] = {
        .ItemIdSelected = part, .PriceType = GetAvatarItemCurrencyType(part), .Color = GetCurrentColor(category)};
  }
}

void AvatarModel::UpdateAvatarAnalyticsCache(AvatarSlotCategory category, std::string partName, std::string priceType,
                                             bool hasItemEquippedChanged, Color color, bool hasColorChanged) {
  AvatarAnalyticsInfo& info = analyticsCache[category];
  if (priceType.empty()) priceType = info.PriceType;
  info = {std::move(partName), hasItemEquippedChanged, std::move(priceType), color, hasColorChanged};
}

}  // namespace Gavelon
