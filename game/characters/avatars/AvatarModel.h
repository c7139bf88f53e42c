#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Lock.h"
#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "game/characters/avatars/AvatarDocument.h"
#include "game/characters/avatars/AvatarItem.h"

namespace KvKit {
class SignalDispatcher;
}

namespace Gavelon {

class CurrencyModel;
class GameApiClient;

enum class AvatarItemPurchaseError { NoError, NotEnoughCurrency, Unknown };

// What the player has done with one slot in the customisation screen.
struct AvatarAnalyticsInfo {
  std::string ItemIdSelected;  // the name of the part
  int HasItemChanged = 0;
  std::string PriceType;
  Engine::Color Color;
  int HasColorChanged = 0;
};

// The local player's avatar document, and the items that it can wear. AvatarController owns the model.
//
//   const std::optional<std::string> json = co_await model.LoadAvatarData();
//   if (!json) co_return;                     // unknown: don't replace the player's avatar
//   if (json->empty()) CreateFirstAvatar();   // the player has none yet
//
// The document is loaded at its first use and kept until another game user logs in.
class AvatarModel : public Owner {
 public:
  AvatarModel(GameApiClient& client, CurrencyModel& balances, SignalDispatcher& signals);

  // The document as JSON text, or an empty text if the player has none yet. Nothing if the request has failed or the
  // stored document can't be read; the next call then sends a new request.
  Task<std::optional<std::string>> LoadAvatarData();
  // Returns whether the server has stored the document. The model keeps it also after a failure, and across a restart,
  // unless the server has refused it.
  Task<bool> SaveAvatarData(std::string avatarJson);
  // Sends the player's last document again if the server doesn't have it.
  Task<> SendUnsentAvatar();
  // Replaces the model's document and sends nothing. A text that is no document is logged and ignored.
  void UpdateCachedAvatar(std::string json);

  // These read the model's document. An empty slot has an empty name, and black as its colour if it has no entry.
  std::string GetCurrentPart(AvatarSlotCategory category) const;
  Color GetCurrentColor(AvatarSlotCategory category) const;
  std::vector<std::string> GetEquippedItems() const;  // all slots but the skin

  // These read the catalogue.
  bool CanBeEmpty(AvatarSlotCategory category) const;
  const std::vector<Color>& GetCategoryColor(AvatarSlotCategory category) const;
  const std::vector<std::string>& GetCategoryParts(AvatarSlotCategory category) const;

  // Items are listed in the order of the configuration. If the balances can't be loaded, those of a new player apply.
  Task<std::vector<AvatarItem>> GetAllAvatarItems();
  Task<std::vector<AvatarItem>> GetCategoryItems(AvatarSlotCategory category);
  Task<std::vector<std::string>> GetOwnedCategoryItems(AvatarSlotCategory category);  // the names of their parts
  Task<std::optional<AvatarItem>> GetAvatarConfigFromId(std::string itemId);
  Task<std::optional<AvatarItem>> GetAvatarConfigFromAssetName(std::string assetName);
  static std::string GetAvatarItemCurrencyType(std::string_view partName);  // empty for an unknown part
  static bool HasUnlockedAvatarNewItem(int rank);                           // whether exactly this rank unlocks one

  Task<AvatarItemPurchaseError> PurchaseAvatarItem(std::string itemId);

  // The customisation screen sets up an entry for each slot when it opens, updates them, and reports them on saving.
  void SetupAvatarAnalyticsInfo();
  // An empty price type keeps the previous one.
  void UpdateAvatarAnalyticsCache(AvatarSlotCategory category, std::string partName, std::string priceType,
                                  bool hasItemEquippedChanged, Color color, bool hasColorChanged);
  const std::map<AvatarSlotCategory, AvatarAnalyticsInfo>& GetColorCache() const { return analyticsCache; }

  // Identifies the player that a task works for. A task that finds another one after an await must drop its result.
  // The id changes at a login, and `resets` later, when GameUserChangedSignal drops the previous player's data.
  struct User {
    std::string id;
    int resets = 0;
    bool operator==(const User&) const = default;
  };
  User CurrentUser() const;

 private:
  Task<std::optional<std::string>> FetchAvatar();
  Task<bool> SendAvatar(std::string json);
  Task<std::optional<AvatarItem>> FindItem(std::string AvatarItemConfig::* member, std::string value);
  void Reset();

  GameApiClient& api;
  CurrencyModel& currencyModel;
  std::string cachedAvatarJson;  // empty until it is loaded
  AvatarDocument cachedAvatarData;
  std::map<AvatarSlotCategory, AvatarAnalyticsInfo> analyticsCache;
  Lock saving;  // so that a retry can't overwrite a later save
  int resets = 0;
};

}  // namespace Gavelon
