/*
 * Checks that screens left alone stop allocating. For each wanted row of a table, a fresh stage
 * gets a well-equipped player, the row's function brings up the screen, and after a warm-up the
 * allocations of five seconds of frames are reported against a promise of none. Each screen has
 * its own stage, so no row depends on what another one left behind.
 */
#include <functional>
#include <string>
#include <vector>

#include "bench/Report.h"
#include "engine/screen/Screen.h"
#include "engine/ui/Label.h"
#include "engine/ui/WidgetTree.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "game/characters/powers/PowerSignals.h"
#include "game/core/config/GameConfig.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/popups/PopupWaitSignal.h"
#include "game/core/popups/screens/BasicPopup.h"
#include "game/pawnshop/catalog/CatalogModel.h"
#include "game/pawnshop/haul/screens/HaulPopups.h"
#include "game/pawnshop/shop/PawnShopSignals.h"
#include "game/progression/cities/screens/InitNewLevelAnimationController.h"
#include "game/progression/events/EventsConfig.h"
#include "game/progression/events/screens/EventPopups.h"
#include "game/progression/gacha/screens/GachaReveal.h"
#include "game/progression/gifts/screens/GiveGiftsPopup.h"
#include "game/progression/milestones/screens/MilestoneAchievedUI.h"
#include "game/startup/screens/PopUpUI.h"
#include "game/store/StoreSignals.h"
#include "localservices/Balances.h"
#include "localservices/league/League.h"
#include "testing/MatchStage.h"

using namespace Gavelon;

namespace {

using Stage = Testing::MatchStage;
using Names = SceneNameConstants;
using Kind = Stage::MatchKind;

// A player of a high level, with something on every screen.
void Equip(Stage& stage) {
  // A scene whose builder adds nothing. MeasureResting opens it before it calls the row's
  // function, so a popup is measured without the lobby beneath it.
  System<Scenes>().Register("Empty", [](Object&) {});
  stage.Credit("trophies", 3000);
  stage.ChangePlayer([now = System<Clock>().UtcNow()](LocalServices::Player& player) {
    player.currencies.softCurrency = 50'000;
    player.currencies.hardCurrency = 500;
    player.chests.clear();  // the lobby would open them first
    // An hour is far longer than the measurement, so what ends at this time stays pending while
    // the screen rests.
    const DateTime soon = now + TimeSpan::FromHours(1);
    player.chestSlots = {{"1", player.id, "wooden", "OPENING", soon}, {"2", player.id, "basic", "LOCKED", soon}};
    player.pawned = {{"1", "item102", 2, "WORN", "permanent", now, "customer01", 125},
                     {"2", "item103", 1, "NEW", "permanent", soon, "customer02", 125}};
    // From here the storage holds just what the loop adds: 11 items in two states make 22 stacks
    // of 7.
    player.storage.clear();
    for (const char* item : {"item101", "item105", "item106", "item107", "item108", "item109", "item113", "item117",
                             "item121", "item122", "item123"}) {
      for (const char* state : {"WORN", "NEW"})
        player.storage.push_back({.itemId = item, .quantity = 7, .state = state});
      LocalServices::Collect(player, item, "WORN");
    }
  });
  const std::string id = stage.StoredPlayer().id;
  stage.Services.Transact("a match", [&](const LocalServices::Transaction& all) {
    LocalServices::ScoreInLeague(all.Players.Get(id), 300, all);
  });
  // The balances were changed behind the model's back, so what it has cached is dropped.
  stage.GetService<CurrencyModel>().InvalidateCache();
  stage.Await(stage.GetService<CatalogModel>().FetchCatalog());
  stage.RemoteValues["CurrentNews"] = R"({"URL": "https://gavelon.example/news", "version": 1})";
  for (const char* introduction :
       {PlayerPrefsConstants::HAS_SHOWN_CHAR_ONBOARDING, PlayerPrefsConstants::HAS_SHOWN_AVATAR_ONBOARDING})
    KvPlayerPrefs::Set(introduction, true);
}

// Waits until the button exists and can be used, with a limit of 30, and passes another 0.6 before
// the tap. Find is asked first because the button may not be there yet.
void TapWhenReady(Stage& stage, const char* button) {
  const auto isReady = [&] { return stage.Find(button) && stage.Find(button)->IsInteractable(); };
  stage.PassUntil(isReady, 30);
  stage.Pass(0.6);
  stage.Tap(button);
}

// Returns a function that opens the lobby and taps the buttons in turn, each once it is ready. The
// list is captured by value because the function stays in Screens long after the argument is gone.
auto InLobby(std::vector<const char*> taps) {
  return [taps](Stage& stage) {
    stage.Open(Names::Lobby);
    stage.Pass(3, 0.05);  // padlocks burst
    for (const char* button : taps) TapWhenReady(stage, button);
  };
}

// Copies the records into the function, since it runs long after the row was built. Without
// records, ShowPopup gets the scene alone.
template <class... Record>
auto Popup(const char* scene, Record... record) {
  return [=](Stage&) { ShowPopup(scene, record...); };
}

void Bid(Stage& stage) {
  Testing::ScriptedRoom& room = stage.OpenScriptedMatch();
  room.OpenLot(0);
  stage.Pass(4);
  room.StartBidding();
  room.Bid("ada");
}

// Cuts the match down to one lot before it opens, so that the sale of lot 0 is the last one and
// the rewards can follow.
void WinTheOnlyLot(Stage& stage) {
  stage.Script->State().lots.resize(1);
  stage.OpenScriptedMatch().SellLot(0, "me");
  stage.Script->SendRewards();
}

// A row of the table: Name completes the line after "at rest: ", and Open brings a prepared stage
// to the screen.
struct RestingScreen {
  std::string_view Name;
  std::function<void(Stage&)> Open;
};

// Building the table only makes functions; a stage is touched when MeasureResting calls one. In
// the lobby rows the taps form a path: "Catalog", "kitchen", "item101" goes through two screens to
// reach the third.
const std::vector<RestingScreen> Screens = {
    {"lobby", InLobby({})},
    {"chest", InLobby({"Slot2"})},
    {"energy", InLobby({"BuyEnergy"})},
    {"settings", InLobby({"Settings"})},
    {"news", InLobby({"News"})},
    {"milestones", InLobby({"Milestones"})},
    {"cities", InLobby({"Play"})},
    {"powers", InLobby({"Play", "PowersInfo"})},
    {"events", InLobby({"Events"})},
    {"league", InLobby({"OpenLeague"})},
    {"store", InLobby({"Store"})},
    {"offer", InLobby({"Store", "bundle-starter/Info"})},
    {"catalog", InLobby({"Catalog"})},
    {"catalog's category", InLobby({"Catalog", "kitchen"})},
    {"catalog's item", InLobby({"Catalog", "kitchen", "item101"})},
    {"characters", InLobby({"Characters"})},
    {"character", InLobby({"Characters", "char1"})},
    {"avatar", InLobby({"EditAvatar"})},
    {"pawn shop", InLobby({"PawnShop"})},
    {"customer", InLobby({"PawnShop", "Customer"})},
    {"wheel", InLobby({"PawnShop", "Customer", "Haggle"})},
    {"shelves", InLobby({"PawnShop", "Buttons/Shelves"})},
    {"picker", InLobby({"PawnShop", "Buttons/Shelves", "Slot 4"})},
    {"quick sale", InLobby({"PawnShop", "DirectSale"})},
    {"testers' panel", [](Stage&) { System<Scenes>().LoadAdditive(Names::QAPanels); }},

    {"player's name", Popup(Names::EditPlayerNameUI)},
    {"leaving the game", Popup(Names::LeaveGamePopup)},
    {"privacy", Popup(Names::GdprPopup)},
    {"rating", Popup(Names::RatingPopup)},
    {"too few coins", Popup(Names::HaulNoCurrencyPopup)},
    {"ad failure", Popup(Names::PopupAdFailure)},
    {"rented shelves", Popup(Names::PopupRentSlotsAdConfirmation)},
    {"hurried customers", Popup(Names::PopupHurryAdConfirmation, OnHurryConfirmationOpenedSignal{"Pawnshop2Ad4", 300})},
    {"overcharging", Popup(Names::PopupOverchargeInfo)},
    {"bought haul slots", Popup(Names::HaulSlotBoughtPopup)},
    {"unloaded goods", Popup(Names::HaulConfirmationPopup, OnHaulConfirmationOpenedSignal{2})},
    {"introduction of avatars", Popup(Names::AvatarOnboardingScene)},
    {"introduction of characters", Popup(Names::CharacterOnboardingPopup)},
    {"introduction of the league", Popup(Names::LeagueOnboardingPopup)},
    {"introduction of the pawn shop", Popup(Names::PopupPawnShopOnboarding)},
    {"introduction of a power",
     [](Stage& stage) {
       // The wait for "PlayAgain" makes the measurement start after the introduction has played.
       ShowPopup(Names::FTUE_PowerBidBoom);
       stage.PassUntil([&] { return stage.Find("PlayAgain"); }, 15);
     }},
    {"introduction of a city", Popup(InitNewLevelAnimationController::SceneName, TriggerNewLevelUnlockDialogSignal{})},
    {"unsaved avatar", Popup(Names::PopupAvatarQuitConfirmation)},
    {"power's price", Popup(Names::PopupBuyMorePowers, PowerPurchasePopupOpenSignal{"calculator"})},
    {"purchase", Popup(Names::PopupStoreSuccess, StorePurchaseResultSignal{"bundle-starter"})},
    {"failed purchase", Popup(Names::PopupStoreFail, StorePurchaseResultSignal{"bundle-starter"})},
    {"gift", Popup(Names::PopupGiveGifts, OnGiveGiftsOpenedSignal{{"small", {{"hardCurrency", "currency", 5}}}})},
    {"event's prize", Popup(Names::EventsReward, EventPrizeSignal{0, {"hardCurrency", "currency", 5}})},
    {"event",
     [](Stage& stage) {
       ShowPopup(PopUpEventUI::SceneName, *stage.GetService<EventsRepository>().GetConfig("event02"));
     }},
    {"level-up",
     [](Stage& stage) {
       ShowPopup(Names::MilestoneAchievedPopUp,
                 MilestoneAchievedUIOpenSignal{stage.GetService<MilestoneRepository>().GetConfig("5")});
     }},
    {"lost connection", [](Stage&) { OpenConnectionErrorPopup("0001"); }},
    {"maintenance", [](Stage&) { OpenServerMaintenancePopup(); }},
    {"required update", [](Stage&) { OpenRequiredUpdatePopup(); }},

    {"waiting room", [](Stage& stage) { stage.OpenScriptedMatch(Kind::Online); }},
    {"inspection",
     [](Stage& stage) {
       // Works on a copy and adds it back before the match opens, so the long duration is in place
       // when the lot is inspected.
       GameConfig config = stage.GetService<GameConfigRepository>().GetConfig();
       config.InspectDuration = 1'000'000'000;  // its bar stands still
       stage.GetService<GameConfigRepository>().AddConfig(config);
       stage.OpenScriptedMatch().OpenLot(0);
       stage.Pass(5);
     }},
    {"bidding", Bid},
    {"bidding, going twice",
     [](Stage& stage) {
       Bid(stage);
       stage.Script->CountDown();
       stage.Script->CountDown();
     }},
    {"collecting",
     [](Stage& stage) {
       WinTheOnlyLot(stage);
       stage.PassUntil([] { return System<Scenes>().IsLoaded(Names::CollectUI); }, 30);
     }},
    {"results",
     [](Stage& stage) {
       // Goes one step past the row above: it skips the collecting and waits for the results.
       WinTheOnlyLot(stage);
       TapWhenReady(stage, "Collect/Skip");
       stage.PassUntil([] { return System<Scenes>().IsLoaded(Names::ResultsSceneUI); }, 30);
     }},
    {"haul",
     [](Stage& stage) {
       // front() needs a stack in the storage, which Equip has put there.
       stage.ChangePlayer([](LocalServices::Player& player) { player.storage.front().haulQuantity = 5; });
       System<Scenes>().LoadAdditive(Names::Haul);
     }},
    {"chest's contents",
     [](Stage& stage) {
       RevealChest(
           {{{{"softCurrency", "currency", "375"}}, {}}, *stage.GetService<GachaRepository>().GetConfig("wooden")});
     }},
    {"please wait", [](Stage& stage) { stage.GetService<SignalBoard>().Publish(PopupWaitSignal{}); }},
};

// Folds the texts of the labels into one number. Multiplying by 31 makes the order count: texts
// that hash to 2 and 3 give 65, swapped 95. Without labels the result is 0.
std::size_t HashOfTexts() {
  std::size_t hash = 0;
  for (const Label* label : System<Scenes>().FindAll<Label>())
    hash = hash * 31 + std::hash<std::string>()(label->Text());
  return hash;
}

// Counts the allocations of five seconds without input. Those of a frame in which a countdown shows another text are
// left out.
std::size_t Rest(Screen& screen) {
  constexpr int fiveSeconds = 150;
  const auto frame = [&] {
    Runtime::Current().Frame(1.0 / 30);
    screen.Draw(DrawScenes);
  };
  for (int i = 0; i < fiveSeconds; ++i) frame();  // fills the caches of textures
  std::size_t allocations = 0;
  for (int i = 0; i < fiveSeconds; ++i) {
    // Taken outside AllocationsOf, so what the search for labels allocates isn't counted.
    const std::size_t before = HashOfTexts();
    const std::size_t made = Report::AllocationsOf(frame);
    // A frame with a changed text is dropped whole. A clock that shows seconds changes in about 5
    // of the 150 frames, and the others still count.
    if (HashOfTexts() == before) allocations += made;
  }
  return allocations;
}

}  // namespace

void MeasureResting(Report& report) {
  for (const auto& [name, open] : Screens) {
    const std::string line = "at rest: " + std::string(name);
    // Asked before the stage is built, so rows that the filter leaves out cost next to nothing.
    if (!report.IsWanted(line)) continue;
    Stage stage;
    Equip(stage);
    stage.Open("Empty");
    open(stage);
    stage.Pass(1, 0.05);
    Screen screen({.HasWindow = false});
    // Rest returns std::size_t, which picks the overload for a finished count. With another
    // integer type the template would be chosen and would try to call the number.
    report.AllocatesNothing(line, Rest(screen));
  }
}
