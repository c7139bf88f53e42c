#include "testing/ThriftyPlayer.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <optional>
#include <ranges>
#include <stdexcept>

#include "engine/data/Record.h"
#include "localservices/Items.h"
#include "localservices/TestPlayer.h"
#include "localservices/rooms/Lots.h"

using namespace LocalServices;
using namespace std::chrono_literals;

namespace Testing {
namespace {

constexpr double ShareOfGuess = 0.9;
constexpr double SecondsBetweenMatches = 45;  // for the results, the truck and the shop
constexpr double SecondsOfSession = 30 * 60;
constexpr double SecondsBetweenSessions = 4 * 3600;
constexpr double SecondsOfMatch = 4 * 60;  // with less time left in a session, its last match is over
constexpr int MatchesForEachEvent = 4;
constexpr double LongestWait = 3600;  // for a customer or a chest, without the coins for a match

struct ShelvedStack : Stack {
  std::string slotType;
};
BOOST_DESCRIBE_STRUCT(ShelvedStack, (Stack), (slotType))

// What the players share. Each begins on the same morning.
struct World {
  World() {
    Services.Seed(1);
    MoveTo(Start);
  }
  const Venue& City(const std::string& id) { return cities.try_emplace(id, Content, id).first->second; }
  void MoveTo(DateTime now) {
    Now = now;
    Content.MoveTo(now);
  }

  const DateTime Start{2026, 6, 3, 8, 0, 0, DateTimeKind::Utc};
  DateTime Now;
  Engine::Random Random{1};
  LocalServices::Content Content{FindContentFolder()};
  LocalServices::Services Services{{.Now = [this] { return Now; }}};

 private:
  std::map<std::string, Venue> cities;
};

class ThriftyPlayer {
 public:
  explicit ThriftyPlayer(World& shared) : world(shared) {
    me = Stored();
    NoteProgress();
  }

  Journey PlayTo(int lastRank) {
    while (me.currencies.rank < lastRank && !journey.IsStranded) {
      Do("chests", [&] { OpenChests(); });
      const bool hasShop = IsUnlocked("pawnshop");
      if (hasShop) Do("pawn shop", [&] { TendShop(); });
      Do("upgrades", [&] { UpgradeCharacters(); });
      Do("league", [&] { ClaimLeaguePrize(); });
      if (const auto city = ChooseCity()) {
        const auto event = matches % MatchesForEachEvent == 0 ? ChooseEvent(*city) : std::nullopt;
        if (event)
          Do("events", [&] { Play(Venue(world.Content, *event)); });  // with the dates of the day
        else
          Do("matches", [&] { Play(world.City(*city)); });
        Do("truck", [&] { Unload(hasShop); });
      } else if (!Wait()) {
        Do("gems", [&] { journey.IsStranded = !BuyCoins(); });
      }
    }
    return journey;
  }

 private:
  Player Stored() {
    Player stored;
    world.Services.Transact("a look", [&](const Transaction& all) { stored = all.Players.Get(client.Id); });
    return stored;
  }

  void Post(const std::string& path, std::string body) {
    client.Post(path, std::move(body));
    if (client.Status != 200) throw std::runtime_error("The services refuse " + path);
  }

  // Notes the coins that the action brings or costs. Those of a new rank are counted apart.
  void Do(const std::string& source, const std::function<void()>& action) {
    const Currencies before = me.currencies;
    action();
    me = Stored();
    int ofRanks = 0;
    for (const JsonNode milestone : world.Content["milestonesV2"].Items())
      if (const int rank = milestone["rank"].Int(); rank > before.rank && rank <= me.currencies.rank)
        for (const JsonNode reward : milestone["rewards"].Items())
          if (reward["rewardId"].Text() == "softCurrency") ofRanks += reward["amount"].Int();
    journey.Coins["ranks"] += ofRanks;
    journey.Coins[source] += me.currencies.softCurrency - before.softCurrency - ofRanks;
    NoteProgress();
  }

  void NoteProgress() {
    progress.Hours = secondsPlayed / 3600;
    progress.Matches = matches;
    progress.Coins = me.currencies.softCurrency;
    progress.Stakes = 1.0 * progress.Coins / world.City(me.NewestCity()).MinimumMoney;
    progress.Gems = me.currencies.hardCurrency;
    progress.Upgrades = 0;
    for (const auto& [id, character] : me.characters) {
      progress.Upgrades += std::max(character.level - 1, 0);
      progress.BestLevel = std::max(progress.BestLevel, character.level);
    }
    journey.Ranks.resize(static_cast<std::size_t>(me.currencies.rank) + 1, progress);
    for (const std::string& city : me.currencies.cities) unlocked.try_emplace(city, matches);
  }

  bool IsUnlocked(std::string_view feature) const {
    for (const JsonNode milestone : world.Content["milestonesV2"].Items())
      for (const JsonNode unlock : milestone["unlocks"].Items())
        if (unlock.Text() == feature) return me.currencies.rank >= milestone["rank"].Int();
    return true;
  }

  // ---- matches ----

  int PriceOf(const std::string& city) {
    return world.City(city).MinimumMoney + EntryCost(world.City(city), "softCurrency");
  }
  // The coins with which the player enters a city.
  int Reserve(const std::string& city) {
    const std::string& first = me.currencies.cities.front();
    return city == first ? PriceOf(first) : PriceOf(city) + PriceOf(first);
  }

  std::optional<std::string> ChooseCity() {
    for (const std::string& city : me.currencies.cities | std::views::reverse)
      if (me.currencies.softCurrency >= Reserve(city)) return city;
    return std::nullopt;
  }

  // The dearest one within reach, unless the city is dearer by far.
  std::optional<std::string> ChooseEvent(const std::string& city) {
    std::optional<std::string> best;
    int stake = world.City(city).MinimumMoney / 3;
    for (const JsonNode event : world.Content["events"].Items()) {
      const int money = event["minimumMoney"].Int();
      const int reserve = money + event["entryCost"].Int() + PriceOf(me.currencies.cities.front());
      const bool isOver = FromJson<DateTime>(event["endDate"]) <= world.Now;
      if (isOver || money <= stake || me.currencies.softCurrency < reserve) continue;
      stake = money;
      best = event["id"].Text();
    }
    return best;
  }

  void Play(const Venue& venue) {
    Match match(venue, Engine::Random(static_cast<std::uint64_t>(world.Random.Int(0, 1 << 30))), 0s);
    const std::string id = match.Reserve(Admit(me, {.Character = me.profile.selectedCharacter}, venue, world.Now));
    match.Join(id);
    PlayMatch(match, id, venue, ShareOfGuess);
    const std::vector<Result> results = match.Results();
    const Result& own = *std::ranges::find(results, id, &Result::SessionId);
    NoteResult(own, venue);
    world.Services.Transact("a match", [&](const Transaction& all) { Settle(own, venue, all); });
    if (!venue.IsEvent) journey.Delay.try_emplace(venue.Id, matches - unlocked[venue.Id]);
    PassTime(std::chrono::duration<double>(match.Now()).count() + SecondsBetweenMatches);
  }

  void NoteResult(const Result& own, const Venue& venue) {
    ++matches;
    int profit = -EntryCost(venue, "softCurrency");
    for (const WonLot& lot : own.Lots) profit += lot.Value - lot.Price;
    for (const JsonNode reward : venue.Config["prizes"][static_cast<std::size_t>(own.Place)]["rewards"].Items())
      if (reward["rewardId"].Text() == "softCurrency") profit += reward["amount"].Int();
    journey.Profits[venue.Id].push_back(profit);
    if (own.Place != 0) return;
    ++progress.Wins;
    progress.LostChests += me.pendingChest >= 0;  // the new one takes its place
    progress.WaitingChests += std::ssize(me.chestSlots) == world.Content["game"]["gachaSlots"].Int();
  }

  void PassTime(double seconds) {
    const bool endsSession = std::fmod(secondsPlayed, SecondsOfSession) + seconds >= SecondsOfSession;
    secondsPlayed += seconds;
    world.MoveTo(world.Now + TimeSpan::FromSeconds(seconds + (endsSession ? SecondsBetweenSessions : 0)));
    if (endsSession) client.Renew();
  }

  // ---- things ----

  // The most valuable stacks, as many as there are places for.
  std::vector<Stack> BestStacks(int places, TakeFrom source) const {
    std::multimap<int, Stack, std::greater<>> byValue;
    for (const StoredItem& item : me.storage) {
      const int size = StackSizeOf(item.itemId, world.Content);
      int left = source == TakeFrom::Truck ? item.haulQuantity : item.quantity - item.haulQuantity;
      for (; left > 0; left -= size) {
        const Stack stack{item.itemId, std::min(left, size), item.state};
        byValue.emplace(ValueOf(stack, world.Content), stack);
      }
    }
    std::vector<Stack> best;
    std::ranges::copy(byValue | std::views::values | std::views::take(places), std::back_inserter(best));
    return best;
  }

  // Whoever hasn't been in the pawn shop yet sells everything.
  void Unload(bool hasShop) {
    const int slots = hasShop ? world.Content["haul"]["slotsAmount"].Int() : 0;
    Post("/haul/move-and-sell-excess-v2", JsonObject("items", BestStacks(slots, TakeFrom::Truck), "ads", false));
  }

  void TendShop() {
    while (ServeCustomers()) {
    }
    std::vector<ShelvedStack> stacks;
    const int shelves = me.currencies.storageSlots - static_cast<int>(me.pawned.size());
    for (const Stack& stack : BestStacks(shelves, TakeFrom::Storage)) stacks.push_back({stack, "permanent"});
    if (!stacks.empty()) Post("/pawn/multiple-v2", ToJson(stacks));
  }

  // Returns whether anybody stood at the counter.
  bool ServeCustomers() {
    me = Stored();
    const JsonDocument shop = client.Get("/pawnshop");
    const JsonNode queue = shop["pawnShop"]["currentQueueCustomers"];
    for (const JsonNode id : queue.Items()) Haggle(*std::ranges::find(me.pawned, id.Text(), &PawnedStack::id));
    if (queue.Size() > 0) Post("/pawn/actions/claim-all", "{}");
    return queue.Size() > 0;
  }

  // The wheel is worth its energy when the customer offers less than the value.
  void Haggle(const PawnedStack& stack) {
    const int energy = world.Content["pawnShop"]["negotiationOvertaxRouletteEnergy"].Int();
    const int value = ValueOf(Stack{stack.itemId, stack.quantity, stack.state}, world.Content);
    if (stack.offer >= value || me.currencies.energy < energy) return;
    Post("/pawnshop/" + stack.id + "/actions/renewOffer", "{}");
    me.currencies.energy -= energy;
  }

  // ---- chests and characters ----

  void OpenChests() {
    for (const auto& [chest, count] : me.chests)
      for (int i = 0; i < count; ++i) Post("/gacha/" + chest + "/actions/open", "{}");
    for (const TimedChest& chest : me.chestSlots)
      if (chest.state == "OPENING" && chest.expiration <= world.Now)
        Post("/gacha-timer/" + chest.id + "/actions/open", R"({"paying":false})");
    me = Stored();
    if (!me.chestSlots.empty() && !std::ranges::count(me.chestSlots, "OPENING", &TimedChest::state)) UnlockChest();
  }

  // The quickest one, and before a break the slowest.
  void UnlockChest() {
    const auto seconds = [&](const TimedChest& chest) {
      return Find(world.Content["gacha"]["gachaChest"], chest.chest)["openTimeSeconds"].Int();
    };
    const auto [quickest, slowest] = std::ranges::minmax_element(me.chestSlots, {}, seconds);
    const bool isLeaving = std::fmod(secondsPlayed, SecondsOfSession) > SecondsOfSession - SecondsOfMatch;
    Post("/gacha-timer/" + (isLeaving ? slowest : quickest)->id + "/actions/unlock", "{}");
  }

  void ClaimLeaguePrize() {
    const JsonDocument league = client.Get("/league/player");
    if (league["playerLeague"]["ended"].Bool() && !league["playerLeague"]["rewarded"].Bool())
      client.Get("/league/reward");
  }

  void UpgradeCharacters() {
    for (const auto& [id, character] : me.characters) {
      const JsonNode levels = Find(world.Content["characters"], id)["levelProgression"];
      const JsonNode next = levels[static_cast<std::size_t>(character.level)];
      const int coins = next["softCurrency"].Int();
      if (!next || character.tokens < next["tokens"].Int()) continue;
      if (me.currencies.softCurrency - coins < Reserve(me.currencies.cities.back())) continue;
      Post("/characters/" + id + "/actions/level-up", "{}");
      me.currencies.softCurrency -= coins;
    }
  }

  // ---- without coins ----

  // Lets time pass until the next customer comes or a chest opens. Returns false when that takes too long.
  bool Wait() {
    const DateTime latest = world.Now + TimeSpan::FromSeconds(LongestWait);
    DateTime next = DateTime::Maximum();
    const auto consider = [&](DateTime time) {
      if (time > world.Now) next = std::min(next, time);
    };
    for (const PawnedStack& stack : me.pawned) consider(stack.ends);
    for (const TimedChest& chest : me.chestSlots) consider(chest.expiration);
    if (next > latest) return false;
    world.MoveTo(next);
    client.Renew();
    return true;
  }

  // The smallest pack. Returns false without the gems for it.
  bool BuyCoins() {
    if (me.currencies.hardCurrency < Find(world.Content["storeItems"], "coins1")["price"].Int()) return false;
    Post("/purchases", R"({"store":"google","storeItemId":"coins1"})");
    return true;
  }

  World& world;
  TestPlayer client{world.Services};
  Player me;
  int matches = 0;
  Progress progress;
  double secondsPlayed = 0;
  std::map<std::string, int> unlocked;  // by city: after how many matches
  Journey journey;
};

}  // namespace

void PlayMatch(Match& match, const std::string& sessionId, const Venue& venue, double share) {
  while (!match.AwaitsSettlement()) {
    if (match.Advance(match.Now() + 1s) || match.IsWaiting()) continue;
    match.Ready(sessionId);
    const LotState& lot = match.CurrentLot();
    if (lot.status == "PLAY" && lot.nextBidValue <= share * FairGuess(lot, venue)) match.Bid(sessionId);
  }
}

std::vector<Journey> PlayThriftily(int players, int lastRank) {
  World world;
  std::vector<Journey> journeys;
  while (std::ssize(journeys) < players) {
    world.MoveTo(world.Start);
    journeys.push_back(ThriftyPlayer(world).PlayTo(lastRank));
  }
  return journeys;
}

}  // namespace Testing
