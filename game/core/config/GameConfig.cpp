/*
 * Reads the tunables from one JSON object and supplies a fallback for some of them.
 * SingleConfigRepository calls Init on a fresh record, so a value that is left alone here is the
 * member's default, not the one from the previous document.
 */
#include "game/core/config/GameConfig.h"

#include <algorithm>

namespace Gavelon {

// The app store's offer that sells what is in the pawn shop at once.
static constexpr const char* DirectSaleProductId = "pawnshop-sell-items";

void GameConfig::Init(JsonNode node) {
  ReadNumber(node["newItemStatePriceModifier"], NewPriceModifier);
  ReadNumber(node["oldItemStatePriceModifier"], OldPriceModifier);
  ReadNumber(node["pawnTimerReductionMinutes"], PawnTimerReductionMinutes);
  ReadNumber(node["gachaHcPerMinute"], GachaHcPerMinute);
  GachaSlots = node["gachaSlots"].Int();
  EmojiCooldownMs = node["playerEmojiCooldownMs"].Int();
  EmojiExibitionMs = node["emojiExibitionTimerMs"].Int();
  MaxTemporarySlotsAmount = node["maxStorageSlotsTemporary"].Int();
  InspectDuration = node["inspectDuration"].Int();
  // The lower bound of 1 applies to this and the next two values: 0 or a negative number becomes
  // 1, while 25 stays 25.
  PawnDirectSaleMaxAmount = std::max(1, node["pawnDirectSaleMaxAmount"].Int());
  PawnDirectSaleMinAmount = std::max(1, node["pawnDirectSaleMinAmount"].Int());
  PawnDirectSaleCooldownSecs = std::max(1, node["pawnDirectSaleCooldownSecs"].Int());
  PawnDirectSaleModifier = node["pawnDirectSaleModifier"].Number(1);
  PawnDirectSaleProductId = node["pawnDirectSaleProductId"].Text();
  // A missing or empty product id is replaced by the constant above, so the id isn't empty after
  // Init.
  if (PawnDirectSaleProductId.empty()) PawnDirectSaleProductId = DirectSaleProductId;
}

}  // namespace Gavelon
