/*
 * Plays the game with random actions drawn from a seed and checks at intervals that device, server
 * and payments still agree. Play is the loop: Act draws one habit at a time, then GoHome leads
 * back to the lobby, where the Check methods compare what is there with what was recorded on the
 * way. The records come from the listeners that Connect attaches and from WatchedNetwork, and they
 * outlast a restart of the game. The listeners don't, so Connect has to follow each start. Time is
 * counted in `played`, which also decides how long errors after a trouble are excused.
 */
#include "testing/Monkey.h"

#include <algorithm>
#include <cstdio>
#include <fmt/format.h>
#include <fmt/ranges.h>
#include <gtest/gtest.h>

#include "engine/assets/RemoteContent.h"
#include "engine/core/AppEvents.h"
#include "engine/data/Text.h"
#include "engine/ui/Input.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextInput.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/logging/BuildConfig.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/core/persistence/SQLDatabase.h"
#include "framework/services/identity/IAuthProvider.h"
#include "game/characters/roster/CharacterModel.h"
#include "game/core/api/EarnedClaims.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/items/IInventoryModel.h"
#include "game/onboarding/OnboardingDAO.h"
#include "game/pawnshop/shop/IPawnShopModel.h"
#include "game/progression/gacha/GachaController.h"
#include "game/progression/milestones/MilestoneProgressionModel.h"
#include "game/store/StoreController.h"
#include "localservices/chests/Chests.h"
#include "localservices/league/League.h"
#include "testing/TapTargets.h"
#include "testing/TutorialTap.h"
#include "vendors/ads/ScriptedAdNetwork.h"
#include "vendors/billing/ScriptedBilling.h"

namespace Testing {

using namespace Gavelon;

namespace {

// GoHome ends a running trouble and the use of the debug tools, so a smaller number finds a fault
// sooner but also cuts these short more often.
constexpr int ActionsBetweenChecks = 100;
constexpr double LongestTimeout = 90;  // seconds after the end of a trouble, until its last request has failed

// What goes wrong, in the words of localservices/Trouble.h; several scripts are separated by commas.
constexpr const char* Troubles[] = {
    "* drop always,/rooms cut times=99,/rooms refuse always",
    "* drop times=1",
    "* drop times=3",
    "* status=503 times=2",
    "* status=500 times=8",
    "* status=502 always",
    "* status=429 times=5",
    "* malformed times=2",
    "* undated times=5",
    // A proxy or a network's login page responds in the server's place.
    "* status=401 times=6",
    "* status=403 times=4 body=<html>Forbidden</html>",
    "* status=404 times=4 body=<html>Not found</html>",
    "* status=200 times=6 body=<html>Please log in</html>",
    "* delay=3 always",
    "* delay=20 times=4",
    "/rooms cut",
    "/rooms cut times=50",
    "/rooms refuse times=3",
    "/rooms unrewarded",
    "/cratewyn/* maintenance",
    "/cratewyn/* update",
};

// What the game logs as an error although it has no fault: a match has ended in the player's absence, a payment was
// cancelled, the app store or the ad network doesn't work, the response of an earlier purchase was lost, what a late
// payment was to sell has been sold meanwhile, the chest of a payment that never arrived has taken a slot, or the very
// first start was interrupted.
constexpr const char* OrdinaryErrors[] = {"There is no such seat",         "This user has no profile yet",
                                          "Purchase of product",           "Failed to display",
                                          "The player has too few pieces", "Could not purchase IAP product",
                                          "No chest is pending",           "The offer's daily limit is reached"};

// The exceptions of a failed request, and of a login that another one has overtaken.
constexpr const char* RequestFailures[] = {"Request Failure!", "Required Update!", "Server is in Maintenance Mode!",
                                           "The identity service refuses", "Somebody else has signed in meanwhile"};

// Passes on the requests, and notes the purchases that the server has confirmed.
class WatchedNetwork final : public IHttp, public Owner {
 public:
  // Holds references only. The record belongs to the Monkey, so each start's new WatchedNetwork
  // adds to the same one.
  WatchedNetwork(IHttp& itsNetwork, std::map<std::string, std::set<std::string>>& itsDelivered)
      : network(itsNetwork), delivered(itsDelivered) {}

  Task<HttpResponse> Send(HttpRequest request) override {
    // The URL must end with the path itself; a purchase with a query behind it would pass without
    // being noted.
    if (request.Method != "POST" || !request.Url.ends_with("/purchases")) return network.Send(std::move(request));
    return Purchase(std::move(request));
  }

 private:
  Task<HttpResponse> Purchase(HttpRequest request) {
    // Relies on the sender adding the purchase's key as the last header. Key and order are read
    // here because the request is moved away by the next call.
    const std::string key = request.Headers.back().Value;
    const JsonDocument order(request.Body);
    const HttpResponse response = co_await network.Send(std::move(request));
    const JsonDocument goods(response.Body);
    // The status alone proves nothing, as one of the Troubles answers 200 with a login page. The
    // keys form a set, so a purchase that is sent again with the same key counts once.
    if (response.Status == 200 && goods["rewards"]) delivered[std::string(order["storeItemId"].Text())].insert(key);
    co_return response;
  }

  IHttp& network;
  std::map<std::string, std::set<std::string>>& delivered;
};

// "LobbyUI/Tabs/Home": its scene, its parent and itself.
std::string DescribeTarget(const Widget& widget) {
  const Object* parent = widget.GetObject().Parent();
  const Object* scene = &widget.GetObject();
  while (scene->Parent()) scene = scene->Parent();
  std::string name = widget.GetObject().Name;
  // A direct child of the scene gets two parts, as in "LobbyUI/Play", because the scene's name is
  // put in front anyway. Levels between scene and parent are left out, so widgets may share a name
  // and then also share their count in `taps`.
  if (parent && parent != scene) name = parent->Name + "/" + name;
  return scene->Name + "/" + name;
}

std::vector<std::string> DescribeBalances(const CurrencyAmounts& balances) {
  std::vector<std::string> lines;
  // The difference from empty amounts lists the balances themselves. Known and Stored both come
  // through here, which keeps their lines comparable.
  for (const BalanceChange& balance : balances.GetDelta({}))
    lines.push_back(fmt::format("{} {}", balance.current, balance.key));
  for (const std::string& city : balances.Cities) lines.push_back("city " + city);
  for (const std::string& item : balances.AvatarItems) lines.push_back("avatar item " + item);
  return lines;
}

void AddCharacter(const std::string& id, int level, int tokens, std::vector<std::string>& lines) {
  // A character with neither level nor tokens gives no line, so it doesn't matter whether only one
  // side lists it.
  if (level > 0 || tokens > 0) lines.push_back(fmt::format("{} with level {} and {} tokens", id, level, tokens));
}

// The server has never received the payment for this chest, which is left to the player.
bool IsStillClosed(const EarnedClaim& claim, const LocalServices::Player& player) {
  if (claim.Path.contains("/pending/")) return player.pendingChest >= 0;
  // The slashes around the id keep slot "1" from matching a path with "/12/".
  return std::ranges::any_of(player.chestSlots,
                             [&](const auto& slot) { return claim.Path.contains("/" + slot.id + "/"); });
}

std::string Sorted(std::vector<std::string> lines) {
  // Device and server may list the same things in different orders, which must not count as a
  // difference.
  std::ranges::sort(lines);
  return fmt::format("{}", fmt::join(lines, "\n"));
}

}  // namespace

Monkey::Monkey(std::uint64_t itsSeed) : seed(itsSeed), random(itsSeed) {
  // The services draw from the same seed as the monkey, so the seed named in a failure sets up
  // both again.
  stage.Services.Seed(seed);
  stage.WaitingFrame = 0.1;
  stage.AllowAnyLog();  // OnConsoleMessage decides
  Connect();
  // The seed's remainder by 4 picks the kind of run: 0 plays from the first start under random
  // circumstances, 1 lets Play go to the lobby first, and 2 and 3 begin with BecomeExperienced.
  if (seed % 4 == 0) ChooseCircumstances();
}

// Once for each start of the game, before its first frame.
void Monkey::Connect() {
  if (hasDebugTools) BuildConfig::EnableDebugging();
  // Provided anew for each start, and around stage.Http, so what the monkey reads from stage.Http
  // is still the inner network.
  stage.Runtime().Provide<IHttp, WatchedNetwork>(stage.Http, delivered);
  // After Restart the subscriptions of the previous start are still held here; Kill has dropped
  // them already.
  listening.clear();
  listening.push_back(
      System<Console>().Written.Listen([this](const ConsoleMessage& message) { OnConsoleMessage(message); }));
  // The level is read from the popup as soon as it has loaded, and is kept with the player's id
  // because a run may have several players. A label that isn't a number is noted as level 0, which
  // CheckNothingIsUnseen doesn't ask for.
  listening.push_back(System<Scenes>().Loaded.Listen([this](const std::string& scene) {
    seenScenes.insert(scene);
    if (scene == SceneNameConstants::MilestoneAchievedPopUp)
      celebrated.emplace(KvApp::Auth().GetGameUserId(), ParseInt(stage.Get<Label>("Popup/Level").Text()).value_or(0));
  }));
  // Keyed by receipt, so a payment that is reported again after a restart isn't owed twice.
  listening.push_back(System<Vendors::IBilling>().Paid.Listen(
      [this](const Vendors::Payment& payment) { paid[payment.Receipt] = payment.ProductId; }));
}

// What is out of the game's hands in this run: the network's latency, the shape and the language of the phone, the app
// store, the ads, and content that has yet to be downloaded.
void Monkey::ChooseCircumstances() {
  // Repeated entries act as weights: two of five picks have no latency. The same goes for the
  // outcomes and delays of the billing below.
  static constexpr double latencies[] = {0, 0, 0.1, 0.4, 1.5};
  static constexpr const char* languages[] = {"en", "ja", "ru", "de"};
  static constexpr Vector2 windows[] = {{540, 960}, {360, 840}, {768, 1024}};
  // All draws come from one sequence. Adding, removing or moving one changes everything that a
  // seed does afterwards.
  stage.Http.Latency = random.Pick(latencies);
  System<PlatformInfo>().Language = random.Pick(languages);
  System<Display>().FitToWindow(random.Pick(windows));

  auto& billing = Vendors::ScriptedBilling::Current();
  using Outcome = Vendors::ScriptedBilling::Outcome;
  static constexpr Outcome outcomes[] = {Outcome::AskPlayer, Outcome::AskPlayer, Outcome::AskPlayer,
                                         Outcome::Pay,       Outcome::Decline,   Outcome::NoResponse};
  static constexpr double delays[] = {0, 0, 3, 70};
  // GoHome sets the outcome and the delay again, so that a purchase on the way to the lobby
  // doesn't hang.
  billing.NextOutcome = random.Pick(outcomes);
  billing.OutcomeDelay = random.Pick(delays);

  auto& ads = Vendors::ScriptedAdNetwork::Current();
  if (random.Chance(0.1f)) ads.LoadError = 204;
  if (random.Chance(0.1f)) ads.Script = Vendors::AdScript{.DisplayError = 3};

  // Nine of ten starts have all their content. The others miss 20 << 20 = 20,971,520 bytes, and
  // half of those are also told to fail.
  if (!random.Chance(0.1f)) return;
  System<RemoteContent>().MissingBytes = 20 << 20;
  if (random.Chance(0.5f)) System<RemoteContent>().FailNext(0.4, "The connection was lost");
}

void Monkey::OnConsoleMessage(const ConsoleMessage& message) {
  if (IsTalkative) fmt::print(stderr, "      {}\n", message.text);
  if (message.type == MessageType::Log || message.type == MessageType::Warning) return;
  const auto isNamed = [&](auto text) { return message.text.contains(text); };
  // These are excused at any time, in trouble or not. The texts are matched as parts of the
  // message, so a short entry excuses a lot.
  if (std::ranges::any_of(OrdinaryErrors, isNamed)) return;
  // Trouble has three sources: the debug tools, a trouble that still runs, and the time after one.
  // If a trouble ends when `played` is 200, errors are excused until 290.
  const bool isInTrouble = hasDebugTools || actionsInTrouble > 0 || played < excusedUntil;
  // In trouble a plain Error passes whatever it says, but a message of another type, such as an
  // exception, must name one of the RequestFailures.
  if (isInTrouble && (message.type == MessageType::Error || std::ranges::any_of(RequestFailures, isNamed))) return;
  // This doesn't throw. The loops of Play and GoHome see the failure through HasFailure and stop.
  ADD_FAILURE() << "The game has logged an error: " << message.text << "\n" << message.stack;
}

void Monkey::BecomeExperienced() {
  // The lobby comes first because the transaction below needs the id of a player who has signed
  // in.
  stage.PlayToLobby();
  // About three in ten players draw from the wide range; the others stay at 400 trophies or fewer.
  stage.Credit("trophies", random.Chance(0.3f) ? random.Int(0, 15'000) : random.Int(0, 400));
  stage.Services.Transact("a monkey", [&](const LocalServices::Transaction& all) {
    LocalServices::Player& player = all.Players.Get(KvApp::Auth().GetGameUserId());
    player.currencies.softCurrency = random.Int(0, 500'000);
    player.currencies.hardCurrency = random.Int(0, 3'000);
    player.currencies.energy = random.Int(0, 30);
    player.currencies.calculatorPower = random.Int(0, 3);
    player.currencies.stopPower = random.Int(0, 3);
    static constexpr float haulShares[] = {0, 0.2f, 1};
    // Drawn once for the whole storage: the truck gets nothing, about a fifth of the items, or all
    // of them.
    const float haulShare = random.Pick(haulShares);
    for (const char* item : {"item101", "item102", "item205", "item206", "item312", "item313", "item403", "item518"}) {
      const int quantity = random.Int(1, 9);
      // A stack is on the truck as a whole or not at all.
      const int onTruck = random.Chance(haulShare) ? quantity : 0;
      player.storage.push_back({.itemId = item, .quantity = quantity, .haulQuantity = onTruck, .state = "WORN"});
    }
    // The number is drawn once, in the loop's initializer, and not again at each turn.
    for (int chests = random.Int(0, 6); chests > 0; --chests) LocalServices::GrantTimedChest(player, all);
    LocalServices::ScoreInLeague(player, random.Int(0, 100'000), all);
  });
  using Keys = PlayerPrefsConstants;
  // Clears about half of these marks, so that the introductions they stand for can come up in the
  // middle of play.
  for (const char* shown :
       {Keys::UNLOCK_LEVEL_DIALOG_ONBOARDING, Keys::HAS_SHOWN_GACHA_INTRO, Keys::HAS_SHOWN_HAUL_TRUCK_ONBOARDING,
        Keys::HAS_SHOWN_LEAGUE_ONBOARDING, Keys::HAS_SHOWN_BIDBOOM_ONBOARDING, Keys::HAS_SHOWN_CALCULATOR_ONBOARDING,
        Keys::HAS_RATED_KEY})
    if (random.Chance(0.5f)) KvPlayerPrefs::Set(shown, false);
  // The changes above went straight to the server and the preferences, behind the back of the
  // running game. A new start makes it load them.
  stage.Restart();
  Connect();
  ChooseCircumstances();
}

void Monkey::Play(int actions) {
  try {
    if (seed % 4 == 1) stage.PlayToLobby();
    if (seed % 4 > 1) BecomeExperienced();
    // `action` is a member because Note and the final report print it.
    for (action = 1; action <= actions && !testing::Test::HasFailure(); ++action) {
      Act();
      // With 250 actions the checks come after 100, 200 and 250.
      if (action % ActionsBetweenChecks != 0 && action != actions) continue;
      // Has to come first: the checks count on the lobby and on a network without trouble.
      GoHome();
      CheckAgreement();
      CheckPayments();
      CheckNothingIsUnseen();
      hasDebugTools = IsTester();  // from the next start on
    }
  } catch (...) {
    // Turned into a failure here so that the report below, with seed and history, is still
    // written.
    ADD_FAILURE() << "The monkey has met an exception: " << Describe(std::current_exception());
  }
  if (testing::Test::HasFailure())
    ADD_FAILURE() << fmt::format("The monkey with the seed {} fails at action {}. It\n  {}", seed, action,
                                 fmt::join(history, "\n  "));
}

void Monkey::Note(std::string text) {
  if (IsTalkative) fmt::print(stderr, "{} {:.1f} s: {}\n", action, played, text);
  history.push_back(std::move(text));
  // The report shows the last 15 notes at most; the sixteenth pushes out the oldest.
  if (history.size() > 15) history.pop_front();
}

void Monkey::Pass(double seconds) {
  // Longer waits are played in coarser steps to save time.
  stage.Pass(seconds, seconds > 2 ? 0.25 : 0.1);
  // Counts only the time that passes through here. The absence in LeaveForAWhile isn't part of it,
  // so it doesn't use up excusedUntil.
  played += seconds;
}

// ---- what it does --------------------------------------------------------------------------------------------------

struct Monkey::Habit {
  // Relative to the sum of all weights, which is 1009 now: Tap is drawn in about 64 of 100 cases,
  // Restart in about 4 of 1000. A new habit makes all others rarer.
  int Weight;
  void (Monkey::*Act)();
};

void Monkey::Act() {
  static constexpr Habit habits[] = {
      {650, &Monkey::Tap},     {80, &Monkey::TapAnywhere},    {20, &Monkey::Hold},
      {50, &Monkey::Drag},     {50, &Monkey::PressBack},      {100, &Monkey::Wait},
      {15, &Monkey::WaitLong}, {10, &Monkey::LeaveForAWhile}, {4, &Monkey::Restart},
      {15, &Monkey::Kill},     {15, &Monkey::GetIntoTrouble},
  };
  // Counts down before the action. A trouble set to 3 is at 2 and 1 for the next two actions and
  // ends before the third one is carried out.
  if (actionsInTrouble > 0 && --actionsInTrouble == 0) EndTrouble();
  // An open text field goes before all habits, since Type is what confirms the entry and lets play
  // go on.
  if (System<Input>().Focus())
    Type();
  else
    (this->*random.PickWeighted(habits, &Habit::Weight).Act)();
  // As the window loop does.
  if (System<PlatformInfo>().WantsToQuit) Restart();
}

// Prefers what it hasn't tapped often.
const Widget* Monkey::PickTarget() {
  struct Choice {
    const Widget* Target;
    double Weight;
  };
  std::vector<Choice> choices;
  // A target that was never tapped weighs 1, one with nine taps 0.1. Nothing falls to zero, so old
  // targets still get their turn.
  for (const Widget* target : TapTargets()) choices.push_back({target, 1.0 / (1 + taps[DescribeTarget(*target)])});
  while (!choices.empty()) {
    const Widget* target = random.PickWeighted(choices, &Choice::Weight).Target;
    // Reach is tested only for the target drawn. One that fails leaves the list, so the loop ends
    // with a hit or with an empty list and a null result.
    if (IsWithinReach(*target)) return target;
    std::erase_if(choices, [&](const Choice& choice) { return choice.Target == target; });
  }
  return nullptr;
}

void Monkey::Tap() {
  const Widget* target = PickTarget();
  if (!target) return TapAnywhere();
  // Name and point are taken before the tap, because the tap may close the screen and destroy the
  // widget.
  const std::string name = DescribeTarget(*target);
  ++taps[name];
  const Vector2 point = target->ScreenBounds().Center();
  const bool isTwice = random.Chance(0.1f);
  Note((isTwice ? "taps twice " : "taps ") + name);
  stage.TapAt(point);
  // Goes to the same point, whatever the first tap has put there, as a hasty finger would.
  if (isTwice) stage.TapAt(point);
  // Often too short for a transition to finish, so the next action may meet a screen that is still
  // changing.
  Pass(random.Float(0, 0.8f));
}

Vector2 Monkey::AnyPoint() {
  const Vector2 size = System<Display>().Size;
  return {random.Float(0, size.x), random.Float(0, size.y)};
}

void Monkey::TapAnywhere() {
  const Vector2 point = AnyPoint();
  Note(fmt::format("taps at {:.0f}, {:.0f}", point.x, point.y));
  stage.TapAt(point);
  Pass(0.1);
}

void Monkey::Hold() {
  const Widget* target = PickTarget();
  if (!target) return Wait();
  Note("holds " + DescribeTarget(*target));
  // Kept for the release, as the widget may be gone after the 1.5 s.
  const Vector2 point = target->ScreenBounds().Center();
  System<Input>().PointerDown(point);
  Pass(1.5);
  System<Input>().PointerUp(point);
  Pass(0.1);
}

void Monkey::Drag() {
  const Vector2 from = AnyPoint();
  const Vector2 to = AnyPoint();
  Note(fmt::format("drags from {:.0f}, {:.0f} to {:.0f}, {:.0f}", from.x, from.y, to.x, to.y));
  auto& input = System<Input>();
  input.PointerDown(from);
  // Four moves, one per sixtieth of a second. From 0, 0 to 400, 200 they reach 100, 50, then 200,
  // 100, then 300, 150 and at last the end point, where the pointer is released.
  for (int step = 1; step <= 4; ++step) {
    Pass(1.0 / 60);
    input.PointerMove(from + (to - from) * (static_cast<float>(step) / 4));
  }
  input.PointerUp(to);
  Pass(0.5);
}

void Monkey::Type() {
  // Inputs that tend to break things: nothing, a blank, a number too large for 32 bits, markup, a
  // format placeholder, a quote and letters outside ASCII.
  static constexpr const char* texts[] = {"", " ", "7", "Zoë", "999999999999", "<b>x", "{0}", "ボブ", "a'; --"};
  const char* text = random.Pick(texts);
  Note(fmt::format("types \"{}\"", text));
  System<Input>().EnterText(text);
  Pass(0.1);
  System<Input>().KeyDown(Key::Enter);
  System<Input>().KeyUp(Key::Enter);
  Pass(0.1);
}

void Monkey::PressBack() {
  Note("presses back");
  stage.PressBack();
  Pass(random.Float(0, 0.8f));
}

void Monkey::Wait() {
  const float seconds = random.Float(0.5f, 5);
  Note(fmt::format("waits {:.1f} s", seconds));
  Pass(seconds);
}

void Monkey::WaitLong() {
  Note("waits 30 s");
  Pass(30);
}

// The game stands still meanwhile, and the matches go on.
void Monkey::LeaveForAWhile() {
  static constexpr int absences[] = {2, 20, 300, 7200, 90'000, 400'000};
  const int seconds = random.Pick(absences);
  // The maximum keeps a longer excuse: at 100 s played with excusedUntil at 290, it stays 290 and
  // doesn't shrink to 115.
  excusedUntil = std::max(excusedUntil, played + 15);  // requests that are on their way may fail
  Note(fmt::format("leaves the game for {} s", seconds));
  auto& events = System<AppEvents>();
  events.LostFocus();
  // An absence of 2 s only takes the focus, like a system dialog. Longer ones also pause, and the
  // events on return come in the reverse order.
  if (seconds > 2) events.Paused();
  System<Clock>().Sleep(TimeSpan::FromSeconds(seconds));
  // The matches have a clock of their own, which the sleep above doesn't stand for, so it is moved
  // by the same time.
  stage.MatchClock += seconds;
  if (seconds > 2) events.Resumed();
  events.GotFocus();
  if (random.Chance(0.1f)) events.LowMemory();
  Pass(0.5);
}

void Monkey::Restart() {
  Note("quits and starts again");
  stage.Restart();
  Connect();
  ChooseCircumstances();
  Pass(random.Float(0, 10));
}

void Monkey::Kill() {
  Note("kills the game and starts it again");
  // Unlike Restart, which stays subscribed until Connect, this lets go of the game before it ends.
  listening.clear();
  stage.Kill();
  Connect();
  ChooseCircumstances();
  Pass(random.Float(0, 10));
}

void Monkey::GetIntoTrouble() {
  // One trouble at a time; a second would overwrite the count and needsNewVersion of the first.
  if (actionsInTrouble > 0) return Tap();
  // Until a request has been sent, only the fixed scripts will do, because TroubleOfARequest picks
  // from the sent ones.
  const std::string script =
      stage.Http.Requests.empty() || random.Chance(0.5f) ? random.Pick(Troubles) : TroubleOfARequest();
  Note("gets into trouble: " + script);
  // Each part becomes a trouble of its own; the first entry of Troubles gives three.
  for (const std::string_view part : Split(script, ',')) stage.Services.Add(LocalServices::ParseTrouble(part));
  needsNewVersion = script.contains("update");
  actionsInTrouble = random.Int(3, 30);
}

// One kind of request fails, of those that the game has sent.
std::string Monkey::TroubleOfARequest() {
  static constexpr const char* failures[] = {"drop", "drop times=3", "status=500 times=6", "malformed", "delay=10"};
  const std::string& url = random.Pick(stage.Http.Requests).Url;
  // Skips the double slash to find where the path begins. With "host/rooms?x=1" behind it the
  // result is "/rooms". Without a question mark the length below becomes huge, and substr stops at
  // the end of the text.
  const auto path = url.find('/', url.find("//") + 2);
  return fmt::format("{} {}", url.substr(path, url.find('?') - path), random.Pick(failures));
}

void Monkey::EndTrouble() {
  Note("is out of trouble");
  // GoHome also calls this while the count is still running.
  actionsInTrouble = 0;
  excusedUntil = played + LongestTimeout;
  // Must precede the restart below, or the new start would meet the same trouble.
  stage.Services.ClearTrouble();
  if (std::exchange(needsNewVersion, false)) Restart();
}

// ---- what must hold ------------------------------------------------------------------------------------------------

bool Monkey::IsHome() {
  const Object* lobby = System<Scenes>().FindRoot(SceneNameConstants::Lobby);
  const Object* play = lobby ? lobby->FindChild("Play") : nullptr;
  // A loaded lobby isn't enough: its Play button has to be within reach as well.
  return play && IsWithinReach(*play->GetWidget());
}

void Monkey::GoHome() {
  constexpr int limit = 500;
  // Otherwise the trouble could block every way to the lobby.
  if (actionsInTrouble > 0) EndTrouble();
  Note("goes home");
  auto& billing = Vendors::ScriptedBilling::Current();
  billing.NextOutcome = Vendors::ScriptedBilling::Outcome::AskPlayer;
  billing.OutcomeDelay = 0;
  if (std::exchange(hasDebugTools, false)) Restart();  // which also undoes what the tools have set
  // Also ends when a failure has been noted, so callers can't take for granted that the lobby is
  // reached.
  for (int step = 0; step < limit && !testing::Test::HasFailure(); ++step) {
    if (IsHome()) return;
    // The service may be missing early in a start. Where it exists, half of the steps first try
    // the tap that a tutorial is waiting for.
    if (GameServices::FindService<SignalBoard>() && random.Chance(0.5f)) {
      if (const auto point = TutorialTap()) stage.TapAt(*point);
    }
    // Six in ten steps tap, 15 in a hundred go back and the remaining quarter waits.
    const float draw = random.Float();
    if (draw < 0.6f)
      Tap();
    else if (draw < 0.75f)
      PressBack();
    else
      Wait();
    // Runs matches ahead of the time played, by up to 1000 over all 500 steps, so that one in
    // progress doesn't hold up the way home.
    stage.MatchClock += 2;
    if (System<PlatformInfo>().WantsToQuit) Restart();
  }
  if (!testing::Test::HasFailure())
    ADD_FAILURE() << fmt::format("No way leads to the lobby. It says {}", stage.Texts());
}

void Monkey::CheckAgreement() {
  if (testing::Test::HasFailure() || !OnboardingDAO().HasFinishedOnboarding()) return;
  // What the lobby opens, claims and reloads by itself takes a while.
  constexpr int limit = 20;
  // Up to 20 comparisons with at least a second before each; the first match is enough.
  for (int attempt = 0; attempt < limit; ++attempt) {
    Pass(1);
    if (!IsHome()) GoHome();  // a chest of a late purchase is opened, for example
    if (Known() == Stored()) return;
  }
  // Reads both sides once more, so that a failure prints the two lists.
  EXPECT_EQ(Known(), Stored()) << "The device and the server don't agree";
}

// The balances, items, characters and chests that the device knows of, a line for each, and what the top bar shows.
std::string Monkey::Known() {
  // Each line must have exactly the wording that Stored uses for the same thing, for example "3
  // WORN item101, 0 on the truck". A change to one method needs the same change in the other.
  std::vector<std::string> lines;
  if (const auto balances = stage.Await(stage.GetService<CurrencyModel>().Get())) lines = DescribeBalances(*balances);
  // An amount that isn't on the screen gives no line, while Stored always adds all three, so a
  // missing top bar counts as a disagreement.
  for (const char* balance : {"SoftCurrency", "HardCurrency", "Energy"})
    if (const Widget* amount = stage.Find(fmt::format("{}/Amount", balance)))
      lines.push_back(fmt::format("{} shows {}", balance, amount->GetObject().Get<Label>()->Text()));
  for (const auto& [id, amount, haulAmount, state] :
       stage.Await(stage.GetService<IInventoryModel>().GetInventoryItems()))
    lines.push_back(fmt::format("{} {} {}, {} on the truck", amount, EnumName(state), id, haulAmount));
  for (const SellTimerStatus& stack : stage.Await(stage.GetService<IPawnShopModel>().GetCurrentSellTimers()))
    lines.push_back("on sale: " + stack.TimerId);
  if (const auto roster = stage.Await(stage.GetService<CharacterModel>().GetCharacters()))
    for (const auto& [id, level, tokens] : *roster) AddCharacter(id, level, tokens, lines);
  auto& chests = stage.GetService<GachaController>();
  for (const GachaTimer& timer : stage.Await(chests.GetGachaTimers()))
    lines.push_back(fmt::format("{} chest {} {}", EnumName(timer.State), timer.ChestId, timer.Id));
  if (const auto pending = stage.Await(chests.GetPendingChest())) lines.push_back("a pending chest");
  // Goes through all configured chests and skips those with an amount of zero, as Stored does.
  for (const GachaChestConfig& chest : stage.GetService<GachaRepository>().GetAllConfigs())
    if (const int amount = stage.Await(chests.GetGachaAmount(chest.id)))
      lines.push_back(fmt::format("{} chests {}", amount, chest.id));
  return Sorted(std::move(lines));
}

// The same on the server.
std::string Monkey::Stored() {
  const LocalServices::Player player = stage.StoredPlayer();
  // The server's currencies are turned into the game's own type by way of JSON, so that
  // DescribeBalances can write both.
  const CurrencyAmounts balances(FromJson<SerializedCurrencies>(ToJson(player.currencies)));
  std::vector<std::string> lines = DescribeBalances(balances);
  lines.push_back(fmt::format("SoftCurrency shows {}", balances.SoftCurrency));
  lines.push_back(fmt::format("HardCurrency shows {}", balances.HardCurrency));
  lines.push_back(fmt::format("Energy shows {}", balances.Energy));
  // Used-up stacks may remain as rows with quantity 0 and are left out.
  for (const auto& item : player.storage)
    if (item.quantity > 0)
      lines.push_back(
          fmt::format("{} {} {}, {} on the truck", item.quantity, item.state, item.itemId, item.haulQuantity));
  for (const auto& stack : player.pawned) lines.push_back("on sale: " + stack.id);
  for (const auto& [id, character] : player.characters) AddCharacter(id, character.level, character.tokens, lines);
  for (const auto& timer : player.chestSlots)
    lines.push_back(fmt::format("{} chest {} {}", timer.state, timer.chest, timer.id));
  if (player.pendingChest >= 0) lines.push_back("a pending chest");
  for (const auto& [id, amount] : player.chests)
    if (amount > 0) lines.push_back(fmt::format("{} chests {}", amount, id));
  return Sorted(std::move(lines));
}

// Each payment has brought its goods. What is still pending is sent again at the next start, except for the direct
// sale: the player may have to choose another batch first.
void Monkey::CheckPayments() {
  if (testing::Test::HasFailure()) return;
  auto& store = stage.GetService<StoreController>();
  const auto isDue = [](const PendingDelivery& row) { return !StoreDelivery::IsDirectSale(row); };
  // Something is still on its way, so the game gets one more start and 5 s to deliver it. `store`
  // belongs to the start before and isn't used after this.
  if (std::ranges::any_of(store.Pending().OfSignedInPlayer(), isDue) ||
      !System<Vendors::IBilling>().UnfinishedPayments().empty()) {
    Restart();
    GoHome();
    Pass(5);
  }
  // Counts over the whole run, because `paid` and `delivered` are kept across starts.
  std::map<std::string, int> owed;
  for (const auto& [receipt, product] : paid)
    if (!StoreDelivery::IsDirectSale({.ProductId = product})) ++owed[product];
  const std::string user = KvApp::Auth().GetGameUserId();
  // A row of another player can't be delivered while this one is signed in. With three payments
  // for a product and one such row, two confirmed purchases are expected.
  for (const PendingDelivery& row : stage.GetService<SQLDatabase>().GetTable<PendingDelivery>())
    if (row.GameUserId != user) --owed[row.ProductId];
  for (const auto& [product, count] : owed)
    EXPECT_EQ(count, std::ssize(delivered[product])) << "payments for " << product;
}

// What has been earned is shown at the next start, at the latest.
void Monkey::CheckNothingIsUnseen() {
  if (testing::Test::HasFailure() || !OnboardingDAO().HasFinishedOnboarding()) return;
  // Each start may show only some of many chests.
  for (std::string seen; !Unseen().empty() && Unseen() != seen && !testing::Test::HasFailure();) {
    seen = Unseen();
    Restart();
    GoHome();
    Pass(5);
    // Popups may have opened during the 5 s, and the way home leads through them.
    GoHome();
  }
  EXPECT_EQ(Unseen(), "");
  if (IsTester()) return;  // the tools give trophies, too
  const LocalServices::Player stored = stage.StoredPlayer();
  // The stored rank is one below the level shown: rank 2 is level 3.
  const int reached = stored.currencies.rank + 1;
  // A player seen for the first time only has the level recorded. If it was 3 and rank 4 is found
  // later, levels 4 and 5 must both have been celebrated. The reference writes the progress back
  // into the map.
  int& level = levels.try_emplace(stored.id, reached).first->second;
  while (level < reached)
    EXPECT_TRUE(celebrated.contains({stored.id, ++level})) << "Level " << level << " was never celebrated";
}

std::string Monkey::Unseen() {
  const LocalServices::Player stored = stage.StoredPlayer();
  std::vector<std::string> lines;
  if (stage.GetService<MilestoneProgressionModel>().HasNewTrophies()) lines.emplace_back("trophies");
  for (const auto& item : stored.storage)
    if (item.haulQuantity > 0) lines.push_back("on the truck: " + item.itemId);
  // Chests of the type "pawn" may stay in stock without counting as unseen.
  for (const auto& [id, amount] : stored.chests)
    if (amount > 0 && stage.GetService<GachaRepository>().GetConfig(id)->type != "pawn")
      lines.push_back(fmt::format("{} chests {}", amount, id));
  // A claim without a chest counts at once. One with a chest is left out while that chest is still
  // pending or in a slot.
  for (const EarnedClaim& claim : EarnedClaims::OfSignedInPlayer())
    if (claim.Chest.empty() || !IsStillClosed(claim, stored)) lines.push_back("claim " + claim.Path);
  return Sorted(std::move(lines));
}

}  // namespace Testing
