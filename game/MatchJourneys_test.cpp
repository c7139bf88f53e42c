#include <algorithm>
#include <fmt/ranges.h>
#include <gtest/gtest.h>
#include <list>
#include <map>
#include <ranges>
#include <set>

#include "engine/data/Format.h"
#include "engine/ui/WidgetTree.h"
#include "framework/core/signals/SignalBoard.h"
#include "game/auction/lots/screens/LotController.h"
#include "game/auction/phases/screens/AuctionController.h"
#include "game/auction/room/AuctionConnectionService.h"
#include "game/characters/powers/screens/PowerSelection.h"
#include "game/core/items/ItemConfig.h"
#include "game/onboarding/OnboardingDAO.h"
#include "localservices/TestPlayer.h"
#include "localservices/rooms/TestBidder.h"
#include "testing/ChestReveal.h"
#include "testing/MatchStage.h"

namespace Gavelon {
namespace {

using LocalServices::RoomTrouble;
using LocalServices::TestBidder;
using LocalServices::TestPlayer;
using LocalServices::Trouble;
using Names = std::multiset<std::string>;

constexpr int Fee = 30;  // of City01

bool IsOpen(std::string_view scene) { return System<Scenes>().IsLoaded(scene); }

Names Screens() {
  Names names;
  for (const auto& root : System<Scenes>().Roots())
    if (root->Name != "Kept" && root->Name != SceneNameConstants::QAHandle) names.insert(root->Name);
  return names;
}

Names MatchWith(Names screens) {
  screens.insert({"GameScene", "AuctionWorld"});
  return screens;
}

LotController& Lots() { return *System<Scenes>().FindFirst<LotController>(); }

// Taps the prop from its top downwards, since others may stand before it.
void TapProp(Testing::Stage& stage, const LotProp& prop) {
  const Rect bounds = prop.picture->ScreenBounds();
  for (float height = 0.85f; height > 0; height -= 0.05f) {
    const Vector2 point{bounds.Center().x, bounds.y + height * bounds.height};
    const auto hits = Lots().view->Raycast(point);
    if (!hits.empty() && hits.front() == &*prop.card) return stage.TapAt(point);
  }
}

void CollectByTaps(Testing::Stage& stage, int lot) {
  stage.PassUntil([&] { return Lots().currentCollecting == lot && IsOpen("CollectUI"); }, 30);
  stage.Pass(1.5, 0.25);  // the door rises
  const StorageDisplay& display = *Lots().DisplayOf(lot);
  stage.PassUntil([&] {
    if (!display.Items().empty()) TapProp(stage, *display.Items().front());
    if (!display.Boxes().empty()) TapProp(stage, *display.Boxes().front());
    return display.IsEmpty();
  });
}

// Plays matches by taps against the bots of the local services, from the game's first frame. The frames are long, and
// the server's clock leaps wherever the player only waits.
class MatchJourney : public testing::Test {
 protected:
  MatchJourney() {
    stage.WaitingFrame = 0.25;
    before = stage.StoredPlayer();
    // Between the tutorial's introduction and its pawn shop, the haul sells everything.
    OnboardingDAO().SetCurrentStep(OnboardingSteps::Finished);
    KvPlayerPrefs::Set(PlayerPrefsConstants::HAS_SHOWN_TUTORIAL, false);
  }

  void Pass(double seconds) { stage.Pass(seconds, stage.WaitingFrame); }
  // Also ends a journey that has failed, since nothing after that can be trusted.
  void PassUntil(const std::function<bool()>& condition, std::source_location where = std::source_location::current()) {
    const auto noteAndTest = [&] {
      NoteWonLots();
      return condition();
    };
    stage.PassUntil(noteAndTest, 120, where);
    if (HasFailure()) throw std::runtime_error(fmt::format("The journey ends here, with {}", Screens()));
  }
  bool CanTap(std::string_view button) const { return stage.CanTap(button); }
  void TapWhenReady(std::string_view button, std::source_location where = std::source_location::current()) {
    PassUntil([&] { return CanTap(button); }, where);
    Pass(0.5);  // until it stands still
    stage.Tap(button, where);
  }

  // ---- the match ----

  static bool IsInMatch() { return bool(AuctionController::GetInstance()); }
  IAuctionRoom& Room() const { return stage.Room(); }
  bool IsLotIn(int lot, LotStatus status) const {
    return IsInMatch() && Room().GetCurrentLotIndex() == lot && Room().GetCurrentLotStatus() == status;
  }
  bool Leads(int lot) const {
    const auto owner = Room().GetLotOwner(lot);
    return owner && owner->PlayerId == Room().GetSessionId();
  }

  void EnterWaitingRoom() {
    stage.Tap("Play");
    TapWhenReady("City01/Play");
    PassUntil([&] { return CanTap("WaitingRoom/Cancel"); });
  }

  // The server runs several times as fast as the game meanwhile.
  void HurryUntil(const std::function<bool()>& condition,
                  std::source_location where = std::source_location::current()) {
    const auto testOrLeap = [&] {
      if (condition()) return true;
      stage.MatchClock += 1.5;
      return false;
    };
    PassUntil(testOrLeap, where);
  }

  // Outbids everybody until the lot is sold.
  void FightFor(int lot) {
    HurryUntil([&] {
      if (IsLotIn(lot, LotStatus::PLAY) && CanTap("BidButton") && !Leads(lot)) stage.Tap("BidButton");
      return Room().GetCurrentLotIndex() > lot || IsLotIn(lot, LotStatus::FINISHED);
    });
  }

  // Sells what is on the truck, or what it has left behind.
  void SellHaul() {
    settled = stage.StoredPlayer();
    const std::string offer = stage.TextOf("Haul/Sell");  // "Sell for $120"
    haulSale = std::stoi(offer.substr(offer.find('$') + 1));
    stage.Tap("Haul/Sell");
  }

  // Skips the collecting, and accepts whatever else stands between the end of a match and this button of the lobby.
  void GoOnToLobby(std::string_view buttonOfLobby = "Play") {
    PassUntil([&] {
      for (const char* button : {"Collect/Skip", "Results/Ok", "CloseAd", "Haul/Collect", "PopupConfirmationHaul/Yes"})
        if (CanTap(button)) stage.Tap(button);
      if (CanTap("Haul/Sell")) SellHaul();
      return IsOpen("LobbyUI") && CanTap(buttonOfLobby);
    });
    Pass(1);
  }

  // ---- the network ----

  void GoOffline() {
    for (const char* error : {"refuses the join", "can't be reached", "Request Failure!"}) stage.AllowLog(error);
    stage.Services.Add({.Room = RoomTrouble::Cut, .Times = Trouble::Always});
    stage.Services.Add({.Room = RoomTrouble::RefuseJoin, .Times = Trouble::Always});
    stage.Services.Add({.Times = Trouble::Always, .Status = 502});
    Pass(0.5);
  }
  void GoOnline() { stage.Services.ClearTrouble(); }

  // ---- the accounts ----

  struct WonLot {
    int Price = 0;
    std::vector<std::string> Things;
  };

  void NoteWonLots() {
    if (!IsInMatch()) return;
    const int soldLots = Room().GetCurrentLotIndex() + (Room().GetCurrentLotStatus() == LotStatus::FINISHED);
    for (int lot = 0; lot < soldLots; ++lot) {
      if (won.contains(lot) || !Leads(lot)) continue;
      won[lot].Price = Room().GetLotBidValue(lot);
      for (const auto& item : Room().GetItemIds(lot)) won[lot].Things.push_back(item.Id);
      for (const auto& box : Room().GetBoxes(lot))
        if (!box.Item.Id.empty()) won[lot].Things.push_back(box.Item.Id);
    }
  }

  static Names StorageOf(const LocalServices::Player& player) {
    Names things;
    for (const auto& item : player.storage)
      for (int i = 0; i < item.quantity; ++i) things.insert(item.itemId);
    return things;
  }

  // The player has paid the fee and the lots that they were seen to win, and got their contents, which came home on the
  // truck.
  void ExpectSettledOnce(int levelReward = 0) {
    int coins = before.currencies.softCurrency - Fee + levelReward;
    Names things = StorageOf(before);
    for (const auto& [index, lot] : won) {
      coins -= lot.Price;
      for (const std::string& id : lot.Things) {
        const ItemConfig& item = *stage.GetService<ItemRepository>().GetConfig(id);
        if (item.Category == "junk")
          coins += item.Price;
        else
          things.insert(id);
      }
    }
    const LocalServices::Player booked = settled.value_or(stage.StoredPlayer());
    EXPECT_EQ(booked.currencies.softCurrency, coins);
    EXPECT_EQ(StorageOf(booked), things);
    EXPECT_TRUE(std::set({20, 12, 6, 2}).contains(booked.currencies.trophies - before.currencies.trophies));
  }

  // The truck is empty, and the player got what the button said.
  void ExpectHaulSold() {
    if (!settled) return;  // nothing but junk was won
    const LocalServices::Player now = stage.StoredPlayer();
    EXPECT_EQ(now.currencies.softCurrency, settled->currencies.softCurrency + haulSale);
    for (const auto& item : now.storage) EXPECT_EQ(item.haulQuantity, 0);
  }

  void ExpectNothingBooked() { EXPECT_EQ(ToJson(stage.StoredPlayer()), ToJson(before)); }

  void ExpectLobby() {
    const auto balances = stage.StoredPlayer().currencies;
    EXPECT_EQ(Screens(), Names{"LobbyUI"});
    EXPECT_EQ(stage.TextOf("SoftCurrency"), std::to_string(balances.softCurrency));
    EXPECT_EQ(stage.TextOf("Player/LevelStar"), std::to_string(balances.rank + 1));
    EXPECT_TRUE(stage.TextOf("Player/TrophyBar").starts_with(Format("{0} / ", balances.trophies)));
    EXPECT_TRUE(CanTap("Play"));
    EXPECT_FALSE(stage.GetService<AuctionConnectionService>().HasActiveAuction());
  }

  // The analytics events of this name, each with a space at its end.
  std::vector<std::string> EventsNamed(const std::string& name) const {
    std::vector<std::string> found;
    for (const std::string& event : stage.Events)
      if ((event + " ").starts_with(name + " ")) found.push_back(event + " ");
    return found;
  }

  Testing::MatchStage stage{Testing::StartAt::FirstFrame};
  LocalServices::Player before;
  std::map<int, WonLot> won;
  std::optional<LocalServices::Player> settled;  // before the haul's sale
  int haulSale = 0;
};

// ---- a whole match ----

class WholeMatch : public MatchJourney {
 protected:
  // Bids for every lot, up to its fair price.
  void BidOnAllLots() {
    HurryUntil([&] {
      const int lot = Room().GetCurrentLotIndex();
      if (IsLotIn(lot, LotStatus::PLAY) && CanTap("BidButton") && !Leads(lot) &&
          Room().GetNextBidValue() < FairPriceOf(lot))
        stage.Tap("BidButton");
      return IsLotIn(4, LotStatus::FINISHED);
    });
  }
  // Returns the item's id.
  std::string InspectAnItem(int lot) {
    PassUntil([&] { return IsLotIn(lot, LotStatus::INSPECT) && IsOpen("InspectUI"); });
    Pass(1);
    EXPECT_EQ(Screens(), MatchWith({"InspectUI", "AuctionUI", "AuctioneerUI"}));
    const LotItem& item = *Lots().DisplayOf(lot)->Items().front();
    TapProp(stage, item);
    Pass(4);
    return item.Item.Id;
  }

  // What a careful player pays for a lot: what can be seen, and a quarter more for what is in the boxes.
  int FairPriceOf(int lot) const {
    int total = 0;
    for (const auto& item : Room().GetItemIds(lot))
      total += stage.GetService<ItemRepository>().GetConfig(item.Id)->Price;
    return total * 5 / 4;
  }

  void ExpectEvent(const std::string& name, std::initializer_list<std::string> values) {
    const auto events = EventsNamed(name);
    ASSERT_EQ(events.size(), 1) << name;
    for (const std::string& value : values) EXPECT_TRUE(events[0].contains(" " + value + " ")) << value << events[0];
  }
};

TEST_F(WholeMatch, LeadsFromTheLobbyToTheLobbyWithANewLevel) {
  stage.Credit("trophies", 149);  // the calculator is unlocked, and the next level is one trophy away
  stage.ChangePlayer([](auto& player) { player.chests.clear(); });
  stage.GetService<OnboardingDAO>().FinishOnboarding();
  stage.Restart();
  stage.PlayToLobby();
  before = stage.StoredPlayer();

  TapWhenReady("Play");
  Pass(5);  // a new city and a new power burst their locks
  stage.Drag("Pages", {600, 0});
  Pass(1);
  if (stage.Get<PowerSelection>("City01/calculator").State() != PowerSelectorState::Selected)
    stage.Tap("City01/calculator");
  stage.Tap("City01/Play");
  PassUntil([&] { return CanTap("WaitingRoom/Cancel"); });
  PassUntil([] { return IsOpen("MatchmakingUI"); });
  Pass(3.5);
  ASSERT_EQ(Room().GetEnemiesData().size(), 3);
  for (const PlayerData& rival : Room().GetEnemiesData()) EXPECT_TRUE(stage.Has(rival.PlayerName));

  std::vector<std::string> inspected;
  for (int lot = 0; lot < 5; ++lot) {
    const std::string item = InspectAnItem(lot);
    if (!std::ranges::count(inspected, item)) inspected.push_back(item);
    HurryUntil([&] { return IsLotIn(lot, LotStatus::PLAY); });
    if (lot == 1) stage.Tap("PowerButton");
    FightFor(lot);
  }
  ASSERT_FALSE(won.empty());
  for (const int lot : won | std::views::keys | std::views::reverse) CollectByTaps(stage, lot);
  const std::string room = "room_id=" + Room().GetRoomId();

  PassUntil([] { return IsOpen("MilestoneAchievedPopUp"); });
  ExpectSettledOnce(430);  // the reward of the new level; its chest is opened next
  TapWhenReady("MilestoneAchievedPopUp/Collect");
  Testing::TapThroughReveal(stage);
  EXPECT_EQ(stage.TextOf("Results/Ok"), "To your winnings!");
  TapWhenReady("Results/Ok");
  PassUntil([&] { return CanTap("Haul/Collect"); });
  stage.Tap("Item 0");
  stage.Tap("Haul/Collect");
  TapWhenReady("PopupConfirmationHaul/Yes");
  PassUntil([&] { return CanTap("Haul/Sell"); });
  SellHaul();

  PassUntil([] { return IsOpen("LobbyUI"); });
  EXPECT_TRUE(stage.Has("Placeholder ad"));
  Pass(2);
  EXPECT_FALSE(IsOpen("HaulTruckDelivery")) << "the player couldn't see it yet";
  TapWhenReady("CloseAd");
  PassUntil([] { return IsOpen("HaulTruckDelivery"); });
  PassUntil([] { return !IsOpen("HaulTruckDelivery"); });
  ExpectLobby();
  ExpectHaulSold();
  for (size_t slot = 1; slot <= 4; ++slot)
    EXPECT_EQ(stage.Find(Format("Slot{0}/UnlockTime", slot)) != nullptr, slot <= stage.StoredPlayer().chestSlots.size())
        << slot;
  const auto balances = stage.StoredPlayer().currencies;
  EXPECT_EQ(balances.rank, before.currencies.rank + 1);
  EXPECT_EQ(balances.calculatorPower, before.currencies.calculatorPower - 1);

  int paid = 0;
  for (const auto& [index, lot] : won) paid += lot.Price;
  ExpectEvent("match_request", {"arena=City01"});
  ExpectEvent("powerup_select", {room, "power_up_1=calculator"});
  ExpectEvent("match_started", {room, "arena=City01", "number_of_lockers=5"});
  ExpectEvent("auction_inspect", {room, fmt::format("items_id_inspected={}", fmt::join(inspected, ","))});
  ExpectEvent("powerup_used", {room, "unit1_player_powerup=", "unit2_player_powerup=calculator"});
  ExpectEvent("match_finished", {room, Format("lockers_purchased={0}", won.size()), Format("total_cash_paid={0}", paid),
                                 Format("base_xp_amount={0}", balances.trophies - before.currencies.trophies)});
}

TEST_F(WholeMatch, CelebratesItsLevelAlsoWhenItEndsWithoutThePlayer) {
  stage.Credit("trophies", 79);
  stage.ChangePlayer([](auto& player) { player.chests.clear(); });
  stage.GetService<OnboardingDAO>().FinishOnboarding();
  stage.Restart();
  stage.PlayToLobby();
  EnterWaitingRoom();
  HurryUntil([&] { return IsLotIn(4, LotStatus::FINISHED); });
  stage.Kill();
  stage.MatchClock += 600;
  GoOnToLobby("MilestoneAchievedPopUp/Collect");
}

TEST_F(WholeMatch, BringsTheWinnerAChest) {
  EnterWaitingRoom();
  std::list<TestBidder> rivals;  // they never bid, so the player wins whatever is in the lots
  for (int seat = 1; seat < 4; ++seat)
    rivals.emplace_back(stage.Services, LocalServices::JoinFrame(TestPlayer(stage.Services).RequestRoom()));
  BidOnAllLots();
  GoOnToLobby();
  ExpectLobby();
  ASSERT_EQ(stage.StoredPlayer().chestSlots.size(), 2);
  EXPECT_EQ(stage.TextOf("Slot2/UnlockTime"), " 8m");
  stage.Tap("Slot1");
  TapWhenReady("Unlock");
  Pass(1);
  stage.Tap("Slot2");
  PassUntil([&] { return CanTap("OpenNow"); });
  EXPECT_EQ(stage.TextOf("OpenNow/Price"), "1") << "while another chest is being unlocked";
}

TEST_F(WholeMatch, BringsAPlayerOfLevelSixIntoTheLeague) {
  stage.Credit("trophies", 260);
  stage.ChangePlayer([](auto& player) { player.chests.clear(); });
  stage.GetService<OnboardingDAO>().FinishOnboarding();
  KvPlayerPrefs::DeleteValue(PlayerPrefsConstants::HAS_SHOWN_LEAGUE_ONBOARDING);
  stage.Restart();
  stage.PlayToLobby();
  for (int page = 0; page < 3; ++page) TapWhenReady("LeagueOnboardingPopup/Next");
  TapWhenReady("OpenLeague");
  stage.PassUntilShown("Finish one auction and you're in.");
  TapWhenReady("PopupPlayerOffLeague/Ok");

  stage.Services.Seed(4);  // a match in which prudence pays
  TapWhenReady("Play");
  TapWhenReady("City03/Play");
  PassUntil([] { return IsInMatch(); });
  BidOnAllLots();
  PassUntil([&] {
    if (CanTap("Collect/Skip")) stage.Tap("Collect/Skip");
    return CanTap("Results/Ok");
  });
  const auto isOwn = [&](int place) { return stage.TextOf(Format("Place{0}/Name", place)) == before.profile.alias; };
  const int place = *std::ranges::find_if(std::views::iota(1, 5), isOwn);
  const std::string points = stage.TextOf(Format("Place{0}/LeaguePoints", place));
  EXPECT_NE(points, "0") << "the player has to make a profit: bid otherwise";

  GoOnToLobby();
  TapWhenReady("OpenLeague");
  PassUntil([&] { return CanTap("Footer/Play"); });
  const auto isOwnRow = [&](int row) {
    return stage.Get<Label>(Format("Row{0}/Name", row)).Text() == before.profile.alias;
  };
  const int row = *std::ranges::find_if(std::views::iota(1, 21), isOwnRow);
  std::string score = stage.TextOf(Format("Row{0}/Score", row));
  std::erase(score, ',');
  EXPECT_EQ(score, points);
  stage.Tap("Footer/Play");
  PassUntil([&] { return stage.Find("City03/LeagueTag"); });
  EXPECT_EQ(stage.Get<Image>("City03/LeagueTag").Style.picture->Key, "League/Icons/Wood");
}

// ---- events ----

using EventMatch = MatchJourney;

TEST_F(EventMatch, EndsWithAPrizeInTheLobbyForTheFirstButNotForTheThird) {
  // Each of the players buys one lot, with this profit.
  const auto finish = [&](const std::vector<std::pair<std::string, int>>& profits) {
    stage.GetService<SignalBoard>().Publish(AuctionArenaParams{"event01", true});
    stage.Script = std::make_shared<Testing::ScriptedRoom>();
    stage.Script->State().lots.clear();
    for (const auto& [buyer, profit] : profits)
      stage.Script->State().lots.push_back({.nextBidValue = 400, .lotItemsPrice = 400 + profit});
    Testing::ScriptedRoom& room = stage.OpenScriptedMatch();
    for (int lot = 0; lot < std::ssize(profits); ++lot) room.SellLot(lot, profits[lot].first);
    room.SendRewards();
  };
  for (const bool isKilled : {false, true}) {
    finish({{"me", 100}});
    PassUntil([&] { return CanTap("Collect/Skip"); });
    if (isKilled) {
      stage.Kill();
      GoOnToLobby("Claim");
      stage.Kill();
    }
    GoOnToLobby("Claim");
    EXPECT_TRUE(stage.Has("First place!"));
    EXPECT_EQ(stage.TextOf("PopUpEventLobbyFinished/Amount"), "150x");
    stage.Tap("Claim");
    GoOnToLobby();
  }

  finish({{"me", 100}, {"ada", 300}, {"bo", 200}});
  GoOnToLobby();  // no popup covers its buttons
}

TEST_F(EventMatch, IsStillOneAfterAKill) {
  stage.Credit("softCurrency", 5000);
  stage.JoinMatch("event01");
  stage.Kill();
  PassUntil([] { return IsInMatch(); });
  const auto arena = stage.GetService<SignalBoard>().Look<AuctionArenaParams>();
  ASSERT_TRUE(arena);
  EXPECT_EQ(arena->CityId, "event01");
  EXPECT_TRUE(arena->IsEvent);
}

// ---- ways out ----

using LeftMatch = MatchJourney;

TEST_F(LeftMatch, CancelAndTheBackKeyCostNothingAndNoRejoinFollows) {
  for (const bool isOffline : {false, true}) {
    for (const bool byKey : {false, true}) {
      SCOPED_TRACE(Format("offline: {0}, by the back key: {1}", isOffline, byKey));
      EnterWaitingRoom();
      Pass(2.5);  // a rival has come
      if (isOffline) GoOffline();
      byKey ? stage.PressBack() : stage.Tap("WaitingRoom/Cancel");
      Pass(1);
      GoOnline();
      GoOnToLobby();
      stage.MatchClock += 900;
      Pass(0.5);
      ExpectLobby();
      ExpectNothingBooked();
    }
  }
  EXPECT_TRUE(EventsNamed("match_successfully_reconnected").empty());
  EXPECT_TRUE(EventsNamed("match_failed_to_reconnect").empty());
}

TEST_F(LeftMatch, WithoutTheRoomServerTheRouterShowsItsCodeAndLeadsToTheLobby) {
  EnterWaitingRoom();
  HurryUntil([&] { return IsLotIn(0, LotStatus::PLAY); });
  stage.AllowLog("refuses the join");
  stage.Services.Add({.Room = RoomTrouble::Cut});
  stage.Services.Add({.Room = RoomTrouble::RefuseJoin, .Times = Trouble::Always});
  PassUntil([&] { return stage.Has("Cod.0001:DisconnectedFail - "); });
  GoOnToLobby();
  EXPECT_EQ(Screens(), Names{"LobbyUI"});
  EXPECT_EQ(EventsNamed("match_failed_to_reconnect").size(), 1);

  GoOnline();  // and the next match takes the place of the stored one
  EnterWaitingRoom();
  EXPECT_FALSE(Room().Reconnected());
}

TEST_F(LeftMatch, FailedRewardsLeadToTheLobby) {
  stage.Services.Add({.Room = RoomTrouble::FailRewards});
  stage.ExpectLog("Failed to Send Rewards!");
  EnterWaitingRoom();
  FightFor(0);
  stage.MatchClock += 600;
  GoOnToLobby();
  ExpectLobby();
  ExpectNothingBooked();
}

// ---- without a server ----

TEST(OfflineMatch, NeedsNoConnectionNoLotsAtFirstAndNoRecordOfItsCity) {
  Testing::MatchStage stage;
  stage.WaitingFrame = 0.25;
  Testing::ScriptedRoom& room = *stage.Script;
  const LotState lot = std::exchange(room.State().lots, {}).front();
  room.City = "Nowhere";
  stage.OpenScriptedMatch(Testing::MatchStage::MatchKind::Tutorial);
  stage.Pass(1, 0.25);

  room.State().lots = {lot};
  room.OpenLot(0);
  stage.PassUntil([] { return IsOpen("InspectUI"); });
  room.StartBidding();
  stage.Pass(1, 0.25);
  stage.Tap("BidButton");
  EXPECT_EQ(room.Sent, std::vector<std::string>{"bid"});
  room.Bid("me");
  room.Sell();
  room.SendRewards();

  AuctionController::GetInstance()->CanGotoResult = true;
  CollectByTaps(stage, 0);
  stage.PassUntil([&] { return stage.Find("Results/Ok") && stage.Find("Results/Ok")->IsInteractable(); }, 30);
  EXPECT_TRUE(stage.Has("Me") && stage.Has("Ada"));
}

// ---- interruptions ----

enum class Phase { Waiting, Cards, Inspecting, Bidding, BetweenLots, LastLot, AfterTheLast, Collecting, Results };

// Each phase is a suite, so that they run in parallel.
class InterruptedMatch : public MatchJourney, public testing::WithParamInterface<Phase> {
 protected:
  InterruptedMatch() { PlayUpTo(GetParam()); }

  // The player wins the first lot. The phases of a lot are those of the second.
  void PlayUpTo(Phase phase) {
    EnterWaitingRoom();
    if (phase == Phase::Waiting) return;
    HurryUntil([&] { return Room().GetAuctionStatus() == AuctionStatus::PLAY; });
    PassUntil([] { return IsOpen("MatchmakingUI"); });
    if (phase == Phase::Cards) return;
    stage.Pass(AuctionController::matchmakingTime, 1);
    FightFor(0);
    ASSERT_TRUE(won.contains(0));
    if (phase == Phase::BetweenLots) return PassUntil([] { return IsOpen("LotFinishedUI"); });
    HurryUntil([&] { return IsLotIn(1, LotStatus::INSPECT); });
    if (phase == Phase::Inspecting) return PassUntil([] { return IsOpen("InspectUI"); });
    HurryUntil([&] { return IsLotIn(1, LotStatus::PLAY); });
    if (phase == Phase::Bidding) return Pass(1);
    if (phase == Phase::LastLot) return HurryUntil([&] { return IsLotIn(4, LotStatus::PLAY); });
    stage.MatchClock += 600;
    Pass(0.5);
    if (phase == Phase::AfterTheLast) return;
    PassUntil([&] { return CanTap("Collect/Skip"); });
    if (phase == Phase::Collecting) return;
    TapWhenReady("Collect/Skip");
    PassUntil([] { return IsOpen("ResultsScene"); });
  }

  void MissALot() {
    stage.MatchClock += 70;
    Pass(0.25);
    isBiddingOver = GetParam() >= Phase::LastLot;
  }

  // The player bids for the next lot that allows it, and sees that lot and nothing else.
  void BidOn() {
    PassUntil(
        [&] { return IsInMatch() && !IsOpen("MatchmakingUI") && Room().GetCurrentLotStatus() == LotStatus::PLAY; });
    const int lot = Room().GetCurrentLotIndex();
    Pass(3.5);
    if (!IsLotIn(lot, LotStatus::PLAY)) return BidOn();  // it was sold meanwhile
    EXPECT_EQ(Screens(), MatchWith({"AuctionUI", "AuctioneerUI"}));
    EXPECT_FALSE(stage.Find("WaitingRoom"));
    EXPECT_EQ(Lots().cameraMover->CM_CameraControls->Position.x, LotController::lotWidth * float(lot));
    for (int index = 0; index < Room().GetLotCount(); ++index)
      EXPECT_EQ(Lots().DisplayOf(index)->animator->State() == "Open", index == lot) << "the door of lot " << index;
    for (const PlayerData& rival : Room().GetEnemiesData()) EXPECT_TRUE(stage.Has(rival.PlayerName));
    EXPECT_EQ(stage.TextOf("LotCounter"), Format("UNIT {0}/5", lot + 1));
    EXPECT_EQ(stage.TextOf("Own panel/Money"), std::to_string(Room().GetLocalPlayerData().Money));
    EXPECT_EQ(stage.TextOf("BidButton/NextBid"), std::to_string(Room().GetNextBidValue()));
    stage.Tap("BidButton");
    stage.Pass(0.1);
    if (!IsLotIn(lot, LotStatus::PLAY)) return BidOn();  // it was sold at that moment
    EXPECT_GT(Room().GetLocalPlayerData().LastBid, 0);
  }

  void ExpectAGoodEnd() {
    if (!isBiddingOver) {
      BidOn();
      stage.MatchClock += 600;
    }
    GoOnToLobby();
    ExpectLobby();
    ExpectSettledOnce();
    ExpectHaulSold();
    EXPECT_LE(EventsNamed("match_finished").size(), 1);
  }

  bool isBiddingOver = GetParam() >= Phase::AfterTheLast;
};

TEST_P(InterruptedMatch, ByThreeSecondsOffline) {
  GoOffline();
  Pass(2.5);
  if (GetParam() == Phase::Bidding) EXPECT_TRUE(stage.Has("Bad connection"));
  GoOnline();
  if (GetParam() == Phase::Bidding) PassUntil([&] { return !stage.Has("Bad connection"); });
  ExpectAGoodEnd();
  EXPECT_EQ(EventsNamed("match_finished").size(), 1);
}

// The game rejoins within its scene, and learns all that it has missed at once.
TEST_P(InterruptedMatch, ByALotThatPassesBeforeTheRejoin) {
  GoOffline();
  MissALot();
  GoOnline();
  Pass(2);
  ExpectAGoodEnd();
  EXPECT_EQ(EventsNamed("match_finished").size(), 1);
}

// The game gives up, and rejoins from the router.
TEST_P(InterruptedMatch, ByAWholeLotOffline) {
  GoOffline();
  Pass(10);
  MissALot();
  GoOnline();
  ExpectAGoodEnd();
}

TEST_P(InterruptedMatch, ByAKill) {
  stage.Kill();
  ExpectAGoodEnd();
}

TEST_P(InterruptedMatch, ByAKillAndAStartALotLater) {
  stage.Kill();
  MissALot();
  ExpectAGoodEnd();
}

INSTANTIATE_TEST_SUITE_P(Waiting, InterruptedMatch, testing::Values(Phase::Waiting));
INSTANTIATE_TEST_SUITE_P(Cards, InterruptedMatch, testing::Values(Phase::Cards));
INSTANTIATE_TEST_SUITE_P(Inspecting, InterruptedMatch, testing::Values(Phase::Inspecting));
INSTANTIATE_TEST_SUITE_P(Bidding, InterruptedMatch, testing::Values(Phase::Bidding));
INSTANTIATE_TEST_SUITE_P(BetweenLots, InterruptedMatch, testing::Values(Phase::BetweenLots));
INSTANTIATE_TEST_SUITE_P(LastLot, InterruptedMatch, testing::Values(Phase::LastLot));
INSTANTIATE_TEST_SUITE_P(AfterTheLast, InterruptedMatch, testing::Values(Phase::AfterTheLast));
INSTANTIATE_TEST_SUITE_P(Collecting, InterruptedMatch, testing::Values(Phase::Collecting));
INSTANTIATE_TEST_SUITE_P(Results, InterruptedMatch, testing::Values(Phase::Results));

}  // namespace
}  // namespace Gavelon
