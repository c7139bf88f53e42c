#include "testing/FirstWeek.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <stdexcept>

#include "engine/core/Clock.h"
#include "engine/data/Encoding.h"
#include "engine/data/Format.h"
#include "engine/ui/Label.h"
#include "framework/core/app/KvApp.h"
#include "framework/services/localization/Localization.h"
#include "game/auction/phases/screens/AuctionController.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/items/ItemConfig.h"
#include "game/core/router/RouterService.h"
#include "game/onboarding/OnboardingDAO.h"
#include "game/onboarding/screens/OnboardingHighlightController.h"
#include "game/progression/milestones/MilestoneConfig.h"
#include "game/startup/screens/GameInitialization.h"
#include "testing/TutorialTap.h"

namespace Testing {

using namespace Gavelon;

namespace {

constexpr double Glance = 0.5;  // between two taps, in seconds

// In the order in which a player who sees several taps them.
constexpr const char* OnwardButtons[] = {
    "GdprPopup/Accept",
    "PlayAsGuest",
    "Collect/Skip",
    "Results/Ok",
    "PopupConfirmationHaul/Yes",
    "Haul/Collect",
    "Haul/Sell",
    "MilestoneAchievedPopUp/Collect",
    "UnlockNewCity/Continue",
    "FTUE_Power_Calculator/Skip",
    "FTUE_Power_BidBoom/Skip",
    "PopUpEventLobbyFinished/Claim",
    "PopupLeagueFinished/Claim",
    "PopupStoreSuccess/Ok",
    "PopupGachaFullSlots/Discard",
    "PopupRating/No",
    "Next",  // the button of a popup with several pages
};

bool IsOpen(std::string_view scene) { return System<Scenes>().IsLoaded(scene); }

// What a careful player pays for a lot: what can be seen, and a quarter more for what is in the boxes.
int FairPrice(const IAuctionRoom& room) {
  int total = 0;
  for (const auto& item : room.GetItemIds(room.GetCurrentLotIndex()))
    total += GameServices::GetService<ItemRepository>().GetConfig(item.Id)->Price;
  return total * 5 / 4;
}

void PassHours(double hours) { System<Clock>().Sleep(TimeSpan::FromHours(hours)); }

}  // namespace

bool IsLoading() {
  return !KvApp::IsInitialized() || IsOpen(GameInitialization::SceneName) || IsOpen(RouterService::SceneName);
}

void FirstWeek::Play() {
  ArriveAsGuest();
  FollowTheTutorial();
  while (!OnboardingDAO().HasFinishedOnboarding()) PlayMatch("City01");  // until the pawn shop is open
  OpenAChest();
  while (stage.StoredPlayer().storage.empty()) PlayMatch("City01");
  SellInThePawnShop();
  PayForGems();
  WatchAVideo();
  ReachRank(3);
  UseAPower();
  LevelUpACharacter();
  PlayAnEvent();
  ReachRank(5);
  BuyAHat();
  SeeTheLeaguesEnd();
  ChangeTheLanguage();
}

void FirstWeek::ArriveAsGuest() {
  GoOnUntil("begin the first auction", [] { return IsOpen(SceneNameConstants::GameMainOffline); });
}

void FirstWeek::FollowTheTutorial() {
  const std::string account = ToJson(stage.StoredPlayer().currencies);
  GoOnUntil("finish the tutorial", [] { return OnboardingDAO().GetCurrentStep() == OnboardingSteps::Finished; });
  EXPECT_EQ(ToJson(stage.StoredPlayer().currencies), account) << "the tutorial plays with other coins";
  EXPECT_EQ(stage.TextOf("SoftCurrency"), std::to_string(stage.StoredPlayer().currencies.softCurrency));
  EXPECT_TRUE(IsOpen(SceneNameConstants::ProgressionUI)) << "the next tap begins a real match";
}

void FirstWeek::PlayMatch(const std::string& city) {
  if (!IsOpen(SceneNameConstants::ProgressionUI)) Tap("Play");
  Tap(city + "/Play");
  GoOnUntil("bid for a lot", [] { return IsOpen(SceneNameConstants::GameMain); });
  ReturnToLobby();
}

// Wins some matches as before, and plays the one that brings the rank.
void FirstWeek::ReachRank(int rank) {
  const int needed = stage.GetService<MilestoneRepository>().GetAllConfigs()[static_cast<std::size_t>(rank)].trophies;
  stage.Credit("trophies", std::max(0, needed - 1 - stage.StoredPlayer().currencies.trophies));
  PlayMatch("City01");
  EXPECT_EQ(stage.StoredPlayer().currencies.rank, rank);
}

void FirstWeek::UseAPower() {
  const int before = stage.StoredPlayer().currencies.calculatorPower;
  PlayMatch("City01");
  EXPECT_LT(stage.StoredPlayer().currencies.calculatorPower, before);
}

// The lobby has shown the first chest already.
void FirstWeek::OpenAChest() {
  Tap("Slot1");
  Tap("PopupGachaInfo/Unlock");
  PassHours(2);
  ReturnToLobby();
  Tap("Slot1");
  GoOnUntil("open the chest", [] { return IsOpen(SceneNameConstants::GachaOpen); });
  ReturnToLobby();
}

void FirstWeek::SellInThePawnShop() {
  const auto sold = [this] { return stage.StoredPlayer().pawned.empty(); };
  for (const char* button : {"Tabs/PawnShop", "Buttons/Shelves", "Slot 0", "Item 0", "PawnShop_Inventory/Sell"})
    Tap(button);
  GoOnUntil("fill a shelf", std::not_fn(sold));
  Wait(1);
  stage.PressBack();
  PassHours(8);
  for (const char* button : {"Customer", "Haggle", "Spin"}) Tap(button);
  GoOnUntil("see the wheel stop", [this] { return stage.CanTap("SpinHc"); });
  for (const char* button : {"Panel/Close", "Accept"}) Tap(button);
  GoOnUntil("sell a thing", sold);
  Tap("Tabs/Home");
  ReturnToLobby();
}

void FirstWeek::PayForGems() {
  const int gems = stage.StoredPlayer().currencies.hardCurrency;
  for (const char* button : {"Tabs/Store", "gems1/Buy", "Pay"}) Tap(button);
  GoOnUntil("get the gems", [this] { return stage.Has("It's yours"); });
  EXPECT_GT(stage.StoredPlayer().currencies.hardCurrency, gems);
  Tap("PopupStoreSuccess/Ok");
  Tap("Tabs/Home");
  ReturnToLobby();
}

void FirstWeek::WatchAVideo() {
  const int gems = stage.StoredPlayer().currencies.hardCurrency;
  Tap("VideoForGems");
  GoOnUntil("get the reward", [this] { return stage.Has("It's yours"); });
  EXPECT_GT(stage.StoredPlayer().currencies.hardCurrency, gems);
  ReturnToLobby();
}

// On the next day, with what some more chests have brought.
void FirstWeek::LevelUpACharacter() {
  PassHours(20);
  stage.ChangePlayer([](auto& player) { player.characters["char1"].tokens += 20; });
  stage.Restart();
  ReturnToLobby();
  const auto level = [this] { return stage.StoredPlayer().characters["char1"].level; };
  const int before = level();
  for (const char* button : {"Tabs/Characters", "char1", "LevelUp"}) Tap(button);
  GoOnUntil("have a better character", [&] { return level() > before; });
  Wait(1);
  for (const char* button : {"CharSelect/Close", "Tabs/Home"}) Tap(button);
  ReturnToLobby();
}

void FirstWeek::PlayAnEvent() {
  Tap("Events");
  Tap("event01/Play");
  GoOnUntil("bid at the event", [] { return IsOpen(SceneNameConstants::GameMain); });
  ReturnToLobby();
}

void FirstWeek::BuyAHat() {
  for (const char* button : {"EditAvatar", "head-boater", "head-boater/Buy"}) Tap(button);
  GoOnUntil("own a hat",
            [this] { return std::ranges::count(stage.StoredPlayer().currencies.avatarItems, "head-boater") > 0; });
  Tap("Save");
  ReturnToLobby();
  EXPECT_TRUE(FromBase64(stage.StoredPlayer().avatar)->contains("head-boater"));
}

// The season ends on Saturday.
void FirstWeek::SeeTheLeaguesEnd() {
  PlayMatch("City01");
  Tap("OpenLeague");
  GoOnUntil("see their place", [this] { return stage.CanTap("Footer/Back"); });
  Tap("Footer/Back");
  ReturnToLobby();
  PassHours(24 * 6);
  stage.Restart();
  GoOnUntil("get the league's prize", [] { return IsOpen(SceneNameConstants::LeagueFinishedPopup); });
  ReturnToLobby();
  EXPECT_TRUE(stage.StoredPlayer().league.rewarded);
}

void FirstWeek::ChangeTheLanguage() {
  for (const char* button : {"Settings", "NextLanguage", "SettingsUI/Close"}) Tap(button);
  ReturnToLobby();
  EXPECT_NE(Localization::CurrentLanguage(), "en");
  EXPECT_FALSE(stage.Has("Pawn shop"));
}

// ---- what a player does ----

void FirstWeek::GoOnUntil(std::string_view goal, const std::function<bool()>& condition, double limit) {
  for (double time = 0; !condition(); time += Glance) {
    if (time > limit || testing::Test::HasFailure())
      throw std::runtime_error(
          Format("The player wants to {0}, and is stuck at {1}", goal, testing::PrintToString(stage.Texts())));
    GoOn();
    Wait(Glance);
  }
}

void FirstWeek::GoOn() {
  if (IsOpen(SceneNameConstants::GachaOpen)) return stage.TapAt({540, 1000});
  if (IsOpen(OnboardingHighlightController::SceneName)) {
    if (const auto place = TutorialTap()) stage.TapAt(*place);
    return;
  }
  if (stage.Find("AdSheet/SecondsLeft")) {
    if (stage.Get<Label>("AdSheet/SecondsLeft").Text() == "0") stage.Tap("CloseAd");  // a video has to play to the end
    return;
  }
  if (Bid()) return;
  const auto button = std::ranges::find_if(OnwardButtons, [this](const char* name) { return stage.CanTap(name); });
  if (button == std::end(OnwardButtons)) return;
  if (*button == std::string_view("Haul/Collect") && stage.CanTap("HaulWorld/Item 0")) stage.Tap("HaulWorld/Item 0");
  stage.Tap(*button);
}

// Bids in a match, up to the lot's fair price, and uses a power as soon as there is one. Returns whether a lot is open.
bool FirstWeek::Bid() {
  const auto match = AuctionController::GetInstance();
  if (!match || !IsOpen(SceneNameConstants::GameMain)) return false;
  const IAuctionRoom& room = match->Room();
  const bool isOpen = room.GetCurrentLotStatus() == LotStatus::PLAY;
  if (isOpen && stage.CanTap("PowerButton")) stage.Tap("PowerButton");
  if (stage.Has("Pick a rival!")) stage.Tap("Powers");
  const auto leader = room.GetLotOwner(room.GetCurrentLotIndex());
  const bool isLeading = leader && leader->PlayerId == room.GetSessionId();
  if (isOpen && !isLeading && room.GetNextBidValue() <= FairPrice(room)) {
    if (stage.CanTap("BidButton")) stage.Tap("BidButton");
  } else {
    stage.MatchClock += 3 * Glance;  // the player only watches
  }
  return isOpen;
}

void FirstWeek::Tap(std::string_view button) {
  GoOnUntil(Format("tap \"{0}\"", button), [=, this] { return stage.CanTap(button); });
  Wait(Glance);  // until it stands still
  stage.Tap(button);
}

void FirstWeek::Wait(double seconds) { stage.Pass(seconds, stage.WaitingFrame); }

void FirstWeek::ReturnToLobby() {
  const auto isAtRest = [this] { return IsOpen(SceneNameConstants::Lobby) && stage.CanTap("Play"); };
  do {
    GoOnUntil("return to the lobby", isAtRest);
    Wait(2);
  } while (!isAtRest());
  ExpectServersBalances();
}

void FirstWeek::ExpectServersBalances() {
  const auto shown = [this] {
    const std::string trophies = stage.TextOf("Player/TrophyBar");  // "52 / 100"
    return Format("{0} coins, {1} gems, {2} trophies, level {3}", stage.TextOf("Hud/SoftCurrency"),
                  stage.TextOf("Hud/HardCurrency"), trophies.substr(0, trophies.find(' ')),
                  stage.TextOf("Player/LevelStar"));
  };
  const auto stored = stage.StoredPlayer().currencies;
  const std::string expected = Format("{0} coins, {1} gems, {2} trophies, level {3}", stored.softCurrency,
                                      stored.hardCurrency, stored.trophies, stored.rank + 1);
  for (int second = 0; second < 10 && shown() != expected; ++second) Wait(1);  // new trophies fly in one by one
  EXPECT_EQ(shown(), expected);
}

}  // namespace Testing
