#pragma once

#include "game/Gavelon.h"

namespace Gavelon {

// One asset of each remote group: their download sizes tell what is still to be fetched.
struct AddressablesAssets {
  static constexpr char DefaultGroupRemoteGroupAsset[] = "AvatarThumbnails/hair_accessory_short_straight";
  static constexpr char CharactersRemoteGroupAsset[] = "Characters/Portrait/char02";
  static constexpr char CharactersUIRemoteGroupAsset[] = "Grp_Character_Base";
  static constexpr char CityProgressionRemoteGroupAsset[] = "Background/miami";
  static constexpr char LootBoxesRemoteGroupAsset[] = "Gacha/LootBoxes/basic_back";
  static constexpr char StoreItemsRemoteGroupAsset[] = "Store/Textures/bundle_holder";
  static constexpr char ItemsRemoteGroupAsset[] = "Items/Prefabs/stackboxes5";
  static constexpr char EventsRemoteGroupAsset[] = "Background/event01";
  static constexpr char DuplicateRemoteGroupAsset[] = "IMPACT SDF";

  static constexpr const char* All[] = {
      DefaultGroupRemoteGroupAsset,    CharactersRemoteGroupAsset, CharactersUIRemoteGroupAsset,
      CityProgressionRemoteGroupAsset, LootBoxesRemoteGroupAsset,  StoreItemsRemoteGroupAsset,
      ItemsRemoteGroupAsset,           EventsRemoteGroupAsset,     DuplicateRemoteGroupAsset};
};

// Default assets, for a city or an event that has none of its own.
struct DefaultAssets {
  static constexpr char Storage[] = "Storage/default";
  static constexpr char Skybox[] = "Skybox/default";
  static constexpr char LobbyButton[] = "LobbyButton/default";
};

// Music.
struct BGMFiles {
  static constexpr char Lobby[] = "mus_gavelon_menu_loop";
  static constexpr char PawnShop[] = "mus_cratewyn_pawn_loop";
  static constexpr char Auction[] = "mus_gavelon_gameplay_loop";
  static constexpr char Results[] = "mus_cratewyn_results_loop";
  static constexpr char Avatar[] = "mus_gavelon_avatars_loop";
};

// Render layers.
struct GameLayers {
  static constexpr char Inspect[] = "Inspect";  // the thing that the player looks at closely
};

}  // namespace Gavelon
