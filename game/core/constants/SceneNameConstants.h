/*
 * Gathers the names of the scenes in one place, so that the code that registers a scene and the
 * code that opens it can share a constant. A mistyped constant fails to compile, whereas a
 * mistyped string would show up only when the scene is looked up. The identifier is for the code
 * alone; the value is the scene's name, and the two often differ in word order or letter case.
 */
#pragma once

#include "game/Gavelon.h"

namespace Gavelon {

// Names of the scenes, by the feature that opens them. Each feature registers its own.
struct SceneNameConstants {
  // Launch and routing
  static constexpr char Lobby[] = "LobbyUI";
  static constexpr char GameMain[] = "GameScene";
  // The offline game has a scene of its own beside "GameScene", so code that handles one by name
  // has to consider the other as well.
  static constexpr char GameMainOffline[] = "GameSceneOffline";
  static constexpr char PopupDownloadContent[] = "PopupDownloadContent";
  static constexpr char GdprPopup[] = "GdprPopup";
  // The identifier has "PopUp" and the value "Popup". Both spellings also occur among the values
  // below, so copy a name exactly.
  static constexpr char PopUpUI[] = "PopupUI";

  // Lobby, leagues and the name panel
  static constexpr char PawnShopLobby[] = "PawnShopLobby";
  static constexpr char CharScreenUI[] = "CharScreenUI";
  static constexpr char CatalogUI[] = "CatalogUI";
  static constexpr char MilestonesScreen[] = "MilestonesScreen";
  static constexpr char StoreUI[] = "StoreUI";
  static constexpr char EventsSelectionUI[] = "EventsScreen";
  // Spelled "PopUp" with a capital U, unlike "PopupLeagueFinished" for the leagues.
  static constexpr char EventsReward[] = "PopUpEventLobbyFinished";
  static constexpr char ProgressionUI[] = "ProgressionUI";
  static constexpr char GachaOpen[] = "GachaOpen";
  static constexpr char LeaveGamePopup[] = "PopupLeaveGame";
  static constexpr char EditPlayerNameUI[] = "EditPlayerNameUI";
  static constexpr char HaulTruckDelivery[] = "HaulTruckDelivery";
  static constexpr char LeagueInfo[] = "LeagueInfo";
  static constexpr char PopupPlayerOffLeague[] = "PopupPlayerOffLeague";
  static constexpr char LeagueOnboardingPopup[] = "LeagueOnboardingPopup";
  static constexpr char LeagueFinishedPopup[] = "PopupLeagueFinished";
  static constexpr char NewsPopup[] = "NewsPopup";
  static constexpr char SurveyScene[] = "SurveyScene";

  // Auction
  static constexpr char AuctionWorld[] = "AuctionWorld";
  static constexpr char AuctionUI[] = "AuctionUI";
  static constexpr char InspectUI[] = "InspectUI";
  static constexpr char AuctioneerUI[] = "AuctioneerUI";
  static constexpr char MatchmakingUI[] = "MatchmakingUI";
  static constexpr char LotFinishedUI[] = "LotFinishedUI";
  // The value is "ResultsScene", without the "UI" that ends the names of the other auction screens
  // around it.
  static constexpr char ResultsSceneUI[] = "ResultsScene";
  static constexpr char CollectUI[] = "CollectUI";

  // Avatars, characters and powers
  static constexpr char CharSelect[] = "CharSelect";
  // The same text as ScreenAnalyticConstants::AvatarCustomization, but with another purpose: this
  // one names a scene, that one a screen in the analytics. Keep using the constant that fits, so
  // that either can change alone.
  static constexpr char AvatarCustomizationScene[] = "AvatarCustomization";
  static constexpr char AvatarOnboardingScene[] = "AvatarOnboardingPopup";
  static constexpr char PopupAvatarQuitConfirmation[] = "PopupAvatarQuitConfirmation";
  static constexpr char CharacterOnboardingPopup[] = "CharacterOnboardingPopup";
  static constexpr char PopupBuyMorePowers[] = "PopupBuyMorePowers";
  static constexpr char PopupPowersInfo[] = "PopupPowersInfo";

  // Haul, pawn shop and catalog
  static constexpr char Haul[] = "HaulWorld";
  static constexpr char HaulConfirmationPopup[] = "PopupConfirmationHaul";
  // The value doesn't mention the haul, although the identifier does.
  static constexpr char HaulNoCurrencyPopup[] = "PopupNoCurrency";
  static constexpr char PopupNoAnswer[] = "PopupNoAnswer";
  static constexpr char HaulSlotBoughtPopup[] = "HaulSlotBoughtPopup";
  static constexpr char PawnShopUI[] = "PawnShopUI";
  static constexpr char PawnShopController[] = "PawnShopController";
  // The counterpart of PawnShopController for offline use, named with the same suffix as the
  // offline game scene.
  static constexpr char PawnShopControllerOffline[] = "PawnShopControllerOffline";
  // This scene and the roulette have an underscore after "PawnShop", unlike the pawn shop scenes
  // above.
  static constexpr char InventoryScene[] = "PawnShop_Inventory";
  // The identifier is spelled "Rolette" but the value "Roulette", so a text search for one doesn't
  // find the other.
  static constexpr char PawnShopRoletteUI[] = "PawnShop_Roulette";
  static constexpr char PopupRentSlotsAdConfirmation[] = "PopupConfirmationRentSlotsAD";
  // The identifier tells the occasion, hurrying, while the value speaks only of a video ad.
  static constexpr char PopupHurryAdConfirmation[] = "PopupConfirmationVideoAD";
  static constexpr char PopupAdFailure[] = "PopupFailVideoAD";
  static constexpr char PopupOverchargeInfo[] = "PopupPawnshopOverchargeInfo";
  static constexpr char SellItemsIAPSceneUI[] = "SellItemsIAPSceneUI";
  static constexpr char CatalogItemUI[] = "CatalogItemUI";
  static constexpr char PopupBuyMoreEnergy[] = "PopupBuyMoreEnergy";

  // Progression, events, gifts and the power tutorials
  static constexpr char MilestoneAchievedPopUp[] = "MilestoneAchievedPopUp";
  static constexpr char PopupGiveGifts[] = "PopUpGiveGifts";
  // One tutorial scene for each of the two powers named in HardcodedContent. Their ids there are
  // in lower case, so these names can't be made by appending an id to "FTUE_Power_".
  static constexpr char FTUE_PowerBidBoom[] = "FTUE_Power_BidBoom";
  static constexpr char FTUE_PowerCalculator[] = "FTUE_Power_Calculator";

  // Gacha
  static constexpr char PopupGachaInfo[] = "PopupGachaInfo";
  // Named after its cause, full slots, while the analytics report "GachaPendingPopup".
  static constexpr char PopupGachaPending[] = "PopupGachaFullSlots";

  // Store
  static constexpr char PopupStoreFail[] = "PopupStoreFail";
  static constexpr char PopupStoreSuccess[] = "PopupStoreSuccess";
  static constexpr char PopupBuyCurrencyPack[] = "PopupBuyCurrencyPack";
  // A scene for testing purchases, listed among the store's real popups.
  static constexpr char TestBuyHC[] = "TestBuyHC";
  static constexpr char PopupStoreRewardDetails[] = "PopupStoreRewardDetails";

  // Settings and QA
  static constexpr char RatingPopup[] = "PopupRating";
  static constexpr char PopupFakeDoor[] = "PopupFakeDoor";
  static constexpr char SettingsUI[] = "SettingsUI";
  static constexpr char QAPanels[] = "QAPanels";
  static constexpr char QAHandle[] = "QAHandle";
  static constexpr char FacebookLoginTest[] = "FacebookLoginTest";

  // Nothing opens these: the photo booth is a service, and the others are reserved
  static constexpr char AvatarPhotoBoothScene[] = "AvatarPhotoBooth";
  static constexpr char Onboarding[] = "PopupOnboarding";
  // Differs from PawnShopUI only in the "Old" at its end, so take care with completion in an
  // editor.
  static constexpr char PawnShopUIOld[] = "PawnShopUIOld";
  static constexpr char PopupPowerUpsUI[] = "PopupPowerUpsUI";
  // The value has a lower-case "s" in "Pawnshop", unlike the identifier and "PawnShopUI".
  static constexpr char PopupPawnShopOnboarding[] = "PopupPawnshopOnboarding";
};

}  // namespace Gavelon
