#include "localservices/Services.h"

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/data/Files.h"
#include "engine/data/Random.h"
#include "engine/data/Text.h"
#include "localservices/Route.h"
#include "localservices/TestPlayer.h"
#include "testing/Folders.h"
#include "testing/Mutated.h"

namespace LocalServices {

struct ServicesTest : testing::Test {
  DateTime now = DateTime(2026, 6, 3, 10, 0, 0, DateTimeKind::Utc);  // a Wednesday
  std::vector<std::string> log;
  Services services{{.Now = [this] { return now; }, .Log = [this](const std::string& line) { log.push_back(line); }}};

  DelayedResponse Call(std::string method, std::string url, std::string body = {},
                       std::vector<HttpHeader> headers = {}) {
    return services.Handle(
        {.Method = std::move(method), .Url = std::move(url), .Headers = std::move(headers), .Body = std::move(body)});
  }
};

TEST_F(ServicesTest, APlayerComesInAndTheirNameStays) {
  TestPlayer player(services);
  player.Post("/profile", R"({"alias":"Bob","picture":"default","avatarFrame":""})");
  const JsonDocument& me = player.Get("/me");
  EXPECT_EQ(me["profile"]["alias"].Text(), "Bob");
  EXPECT_EQ(me["profile"]["selectedCharacter"].Text(), "char1");
  EXPECT_EQ(me["currencies"]["cities"][0].Text(), "City01");
  EXPECT_TRUE(me["storage"].IsArray());

  player.Post("/profile", R"({"alias":"Eve","avatarFrame":"","picture":"","selectedCharacter":"nobody"})");
  EXPECT_EQ(player.Status, 400);
  EXPECT_EQ(player.Get("/profile")["alias"].Text(), "Bob") << "a refused call changes nothing";
  player.Post("/profile", JsonObject("picture", std::string(2049, 'x')));
  EXPECT_EQ(player.Get("/profile")["picture"].Text(), "default") << "rivals would have to load it";
}

// A game that has lost a response sends the request again with the same key.
TEST_F(ServicesTest, ARequestThatIsRepeatedWithItsKeyGetsTheFirstResponse) {
  const Testing::TemporaryFolder folder;
  const auto open = [&] { return Settings{.File = folder.Path() / "services.db", .Now = [this] { return now; }}; };
  constexpr char energy[] = "/energySystem/purchase-energy", pack[] = R"({"id":"energy01"})";
  std::string gold, first;
  {
    Services stored(open());
    TestPlayer player(stored);
    gold = player.Token;
    player.Key = "\"a\"";
    stored.Add({.Path = "/purchase-energy", .Status = 503});
    player.Post(energy, pack);
    EXPECT_EQ(player.Status, 503) << "a failure isn't stored";
    first = ToJson(player.Post(energy, pack).Root());
    EXPECT_EQ(ToJson(player.Post(energy, pack).Root()), first);
    player.Post(energy, R"({"id":"energy02"})");
    EXPECT_EQ(player.Status, 422) << "another request";
    player.Post("/powers/purchase-power", pack);
    EXPECT_EQ(player.Status, 422) << "another path";
  }
  Services restarted(open());
  const auto repeat = [&](const char* path, const char* body, const char* key) {
    return restarted
        .Handle({.Method = "POST",
                 .Url = std::string("http://127.0.0.1:81/cratewyn/v1") + path,
                 .Headers = {{"X-Corvane-Game-User-Id-Token", gold}, {"idempotency-key", key}},
                 .Body = body})
        .Body;
  };
  EXPECT_EQ(repeat(energy, pack, "\"a\""), first) << "after a restart";
  EXPECT_NE(repeat(energy, pack, "\"b\""), first) << "another purchase";
}

TEST_F(ServicesTest, OnlyThePaymentsKeysAreKnownAfterAWeek) {
  TestPlayer player(services);
  const auto gems = [&] { return player.Get("/me")["currencies"]["hardCurrency"].Int(); };
  const auto buy = [&](const char* key, const char* path, const char* body) {
    player.Key = key;
    player.Post(path, body);
    EXPECT_EQ(player.Status, 200);
    return gems();
  };
  const auto buyGems = [&] { return buy("1", "/purchases", R"({"store":"google","storeItemId":"gems1"})"); };
  const auto buyEnergy = [&] { return buy("2", "/energySystem/purchase-energy", R"({"id":"energy01"})"); };
  buyGems();
  const int before = buyEnergy();
  EXPECT_EQ(buyEnergy(), before);
  now += TimeSpan::FromDays(8);
  player.Renew();
  EXPECT_EQ(buyGems(), before);
  EXPECT_LT(buyEnergy(), before);
}

TEST_F(ServicesTest, ErrorsAreWhatTheGameLooksFor) {
  TestPlayer player(services);
  const HttpHeader token{"x-corvane-game-user-id-token", player.Token};
  EXPECT_EQ(Call("GET", "/cratewyn/v1/me", "", {token}).Status, 200) << "headers have no letter case";
  EXPECT_EQ(Call("GET", "https://host.example/cratewyn/v1/me?x=1", "", {token}).Status, 200);
  EXPECT_EQ(Call("GET", "/cratewyn/v1/me").Status, 401);
  EXPECT_EQ(Call("GET", "/cratewyn/v1/nothing", "", {token}).Status, 404);
  EXPECT_EQ(Call("POST", "/cratewyn/v1/profile", "{\"alias\":", {token}).Status, 400);
  for (const char* body : {"{}", R"({"token":null})", R"({"token":[]})"})
    EXPECT_EQ(Call("POST", "/identity/default/custom", body).Status, 400) << body;
  EXPECT_EQ(Call("POST", "/cratewyn/v1/profile", std::string(2 << 20, ' '), {token}).Status, 413);

  const JsonDocument guest(Call("POST", "/identity/default/anonymous").Body);
  const DelayedResponse nobody =
      Call("GET", "/cratewyn/v1/me", "", {{"X-Corvane-Game-User-Id-Token", guest["idToken"].Text()}});
  EXPECT_EQ(nobody.Status, 404) << "the game reacts to this by creating the profile";
  EXPECT_EQ(nobody.Header("X-Corvane-ISO-Date"), "2026-06-03T10:00:00Z");
}

TEST_F(ServicesTest, TokensExpireAndAreRenewed) {
  const JsonDocument user(Call("POST", "/identity/default/anonymous").Body);
  const auto renew = [&](std::string project) {
    return Call("POST", "/identity/" + project + "/renew", JsonObject("refreshToken", user["refreshToken"].Text()));
  };
  const auto push = [&](const std::string& token) {
    return Call("POST", "/push/v2/user/me/register-token", R"({"firebase_token":""})",
                {{"X-Corvane-Game-User-Id-Token", token}})
        .Status;
  };
  EXPECT_EQ(push(user["idToken"].Text()), 200);
  now += TimeSpan::FromSeconds(user["expiresIn"].Int());
  EXPECT_EQ(push(user["idToken"].Text()), 401);
  EXPECT_EQ(push(user["refreshToken"].Text()), 401) << "a refresh token is no ID token";
  EXPECT_EQ(renew("authServer").Status, 410);

  const JsonDocument renewed(renew("default").Body);
  EXPECT_EQ(renewed["userId"].Text(), user["userId"].Text());
  EXPECT_EQ(push(renewed["idToken"].Text()), 200);
}

// Logs in through a social provider, as the game does, and returns the user of the game.
static JsonDocument LogInSocially(ServicesTest& test, const std::string& provider, const std::string& accessToken,
                                  std::vector<HttpHeader> headers = {}) {
  const auto signIn = [&](std::string project, const std::string& text) {
    const JsonDocument response(text);
    const std::string body = JsonObject("token", response["token"].Text());
    return JsonDocument(test.Call("POST", "/identity/" + project + "/custom", body).Body);
  };
  const std::string login = "/auth/v3/users/actions/" + provider + "/login";
  const JsonDocument person = signIn("authServer", test.Call("POST", login, JsonObject("token", accessToken)).Body);
  headers.push_back({"X-Corvane-Cross-App-User-Id-Token", person["idToken"].Text()});
  const std::string game = "/auth/v3/users/" + person["userId"].Text() + "/actions/game-login";
  return signIn("default", test.Call("POST", game, "{}", headers).Body);
}

TEST_F(ServicesTest, ASocialLoginBringsTheGameToAnotherPhone) {
  EXPECT_EQ(Call("GET", "/auth/v3/users?fb_ids=77").Body, "{}");
  const TestPlayer guest(services);
  const JsonDocument first = LogInSocially(*this, "facebook", "77.a", {{"X-Corvane-Game-User-Id-Token", guest.Token}});
  EXPECT_EQ(first["userId"].Text(), guest.Id) << "a guest keeps their game";
  EXPECT_FALSE(first["isAnonymous"].Bool(true));
  EXPECT_EQ(Call("GET", "/auth/v3/users?fb_ids=77").Body,
            JsonObject("77", std::map<std::string, std::string>{{"gameId", guest.Id}}));

  const TestPlayer other(services);
  const HttpHeader otherToken{"X-Corvane-Game-User-Id-Token", other.Token};
  const JsonDocument again = LogInSocially(*this, "facebook", "77.b", {otherToken});
  EXPECT_EQ(again["userId"].Text(), guest.Id);
  const JsonDocument apple = LogInSocially(*this, "apple", "77.c", {{"X-Corvane-Game-User-Id-Token", guest.Token}});
  EXPECT_NE(apple["userId"].Text(), guest.Id) << "a game has one owner";
}

TEST_F(ServicesTest, NobodyLogsIntoTheGameOfSomebodyElse) {
  const JsonDocument token(Call("POST", "/auth/v3/users/actions/apple/login", R"({"token":"5.x"})").Body);
  const JsonDocument person(
      Call("POST", "/identity/authServer/custom", JsonObject("token", token["token"].Text())).Body);
  const HttpHeader header{"X-Corvane-Cross-App-User-Id-Token", person["idToken"].Text()};
  EXPECT_EQ(Call("POST", "/auth/v3/users/somebody/actions/game-login", "{}", {header}).Status, 403);
  EXPECT_EQ(Call("POST", "/identity/default/custom", JsonObject("token", token["token"].Text())).Status, 401);
}

TEST_F(ServicesTest, VideosAreRewarded) {
  now = DateTime(2026, 6, 3, 23, 50, 0, DateTimeKind::Utc);
  TestPlayer player(services);
  const int coins = player.Get("/me")["currencies"]["softCurrency"].Int();
  EXPECT_GT(player.Post("/ads/rewarded", "{}")["currencies"]["softCurrency"].Int(), coins);
  const int gems = player.Post("/ads/daily-rewarded", "{}")["currencies"]["hardCurrency"].Int();
  EXPECT_EQ(player.Post("/ads/daily-rewarded", "{}")["currencies"]["hardCurrency"].Int(), gems) << "once a day";
  now += TimeSpan::FromMinutes(20);
  EXPECT_GT(player.Post("/ads/daily-rewarded", "{}")["currencies"]["hardCurrency"].Int(), gems);
}

TEST_F(ServicesTest, AVideoPaysTheHighestFeeAndAtLeastTheWayIntoTheFirstCity) {
  TestPlayer player(services);
  const std::tuple<int, std::vector<std::string>, int> cases[] = {
      {0, {"City01"}, 630},
      {629, {"City01"}, 659},
      {100, {"City01", "City02"}, 630},
      {1000, {"City01", "City03", "City02"}, 1140},
  };
  for (const auto& [before, cities, after] : cases) {
    services.Transact("a test", [&](const Transaction& transaction) {
      Currencies& currencies = transaction.Players.Get(player.Id).currencies;
      currencies.softCurrency = before;
      currencies.cities = cities;
    });
    EXPECT_EQ(player.Post("/ads/rewarded", "{}")["currencies"]["softCurrency"].Int(), after);
  }
}

TEST_F(ServicesTest, TroubleFollowsItsScript) {
  TestPlayer player(services);
  const HttpHeader token{"X-Corvane-Game-User-Id-Token", player.Token};
  const auto me = [&] { return Call("GET", "/cratewyn/v1/me", "", {token}); };

  services.Add({.Path = "/me", .Times = 2, .Status = 500});
  services.Add(ParseTrouble("/me malformed undated delay=1.5"));
  EXPECT_EQ(me().Status, 500);
  EXPECT_EQ(Call("GET", "/cratewyn/v1/profile", "", {token}).Status, 200);
  EXPECT_EQ(me().Status, 500);
  const DelayedResponse malformed = me();
  EXPECT_EQ(malformed.Delay, 1.5);
  EXPECT_FALSE(JsonDocument(malformed.Body));
  EXPECT_FALSE(malformed.Header("X-Corvane-ISO-Date"));
  EXPECT_EQ(me().Status, 200);

  services.Add(ParseTrouble("/profile drop"));
  EXPECT_TRUE(Call("POST", "/cratewyn/v1/profile", R"({"alias":"Unheard"})", {token}).IsNetworkError());
  EXPECT_EQ(player.Get("/profile")["alias"].Text(), "Unheard") << "the request was processed all the same";

  services.Add(ParseTrouble("/cratewyn/* maintenance"));
  for (int i = 0; i < 3; ++i) EXPECT_NE(me().Body.find("errors/40099"), std::string::npos);
  EXPECT_EQ(Call("POST", "/identity/default/anonymous").Status, 200);
  services.ClearTrouble();
  services.Add(ParseTrouble("/configs status=200 body={\"maintenance\": true}"));
  EXPECT_EQ(Call("GET", "/cratewyn/v1/configs").Body, R"({"maintenance": true})");

  for (const char* words : {"", "/me times=x", "/me delay=-1", "/me status=99", "/me explode"}) {
    EXPECT_THROW(ParseTrouble(words), std::invalid_argument) << words;
  }
}

TEST_F(ServicesTest, TheLogShowsWhatChangedAndKeepsSecrets) {
  TestPlayer player(services);
  player.Post("/ads/rewarded", "{}");
  EXPECT_EQ(log.back(), "10:00:00  " + player.Id.substr(0, 6) +
                            "  POST /cratewyn/v1/ads/rewarded  200  currencies.softCurrency 2000 -> 2030");
  player.Post("/profile", R"({"alias":"Private"})");
  Call("GET", "/auth/v3/users?fb_ids=4711");
  Call("GET", "/x\ny");
  EXPECT_TRUE(log.back().contains("/x?y"));
  for (const std::string& line : log) {
    for (const std::string& secret : {player.Token, std::string("Private"), std::string("4711")}) {
      EXPECT_FALSE(line.contains(secret)) << line;
    }
  }
}

TEST_F(ServicesTest, ANameThatIsTooLongOrHasAControlCharacterIsRefused) {
  const auto repeated = [](int count) { return FromCharacters(std::u32string(count, U'名')); };
  TestPlayer player(services);
  player.Post("/profile", JsonObject("alias", repeated(40)));
  EXPECT_EQ(player.Status, 200);
  for (const std::string& name : {repeated(41), std::string("A\nB"), std::string("A\x7F"), FromCharacters(U"A\x85")}) {
    player.Post("/profile", JsonObject("alias", name));
    EXPECT_EQ(player.Status, 400) << name;
  }
  EXPECT_EQ(player.Get("/profile")["alias"].Text(), repeated(40));
}

TEST_F(ServicesTest, ATransactionChangesAllOfItsPlayersOrNone) {
  TestPlayer seller(services), buyer(services);
  const auto coins = [](TestPlayer& player) { return player.Get("/me")["currencies"]["softCurrency"].Int(); };
  const auto sellTo = [&](const std::string& id) {
    services.Transact("a sale", [&](const Transaction& all) {
      all.Players.Get(seller.Id).currencies.softCurrency += 70;
      all.Players.Get(id).currencies.softCurrency -= 70;
      all.Players.Get(seller.Id).currencies.softCurrency -= 7;  // a second access sees the first change
    });
  };
  const int before = coins(seller);
  EXPECT_THROW(sellTo("nobody"), Refusal);
  EXPECT_EQ(coins(seller), before);

  log.clear();
  sellTo(buyer.Id);
  EXPECT_EQ(std::ranges::count_if(log, [](auto& line) { return line.contains("a sale  -  currencies.soft"); }), 2);
  EXPECT_EQ(coins(seller), before + 63);
  EXPECT_EQ(coins(buyer), before - 70);
}

// As with a computer whose battery is empty: its clock is right only after a while.
TEST_F(ServicesTest, WaitsTakeNoLongerAfterTheClockWasSetBack) {
  const TestPlayer player(services);
  const auto end = [&] { return now + TimeSpan::FromHours(3); };
  services.Transact("a start", [&](const Transaction& all) {
    Player& stored = all.Players.Get(player.Id);
    stored.chestSlots = {{"1", player.Id, "basic", "OPENING", end()}};
    stored.pawned = {{.id = "1", .ends = end()}};
    stored.league.season = 200;
  });
  now = now - TimeSpan::FromDays(700);
  for (int i = 0; i < 2; ++i)
    services.Transact("a look", [&](const Transaction& all) {
      const Player& stored = all.Players.Get(player.Id);
      EXPECT_EQ(stored.chestSlots[0].expiration, end());
      EXPECT_EQ(stored.pawned[0].ends, end());
      EXPECT_EQ(stored.league.season, 100);
    });
}

TEST_F(ServicesTest, ASeedRepeatsTheDrawsOfSuccessiveTransactions) {
  const auto draw = [&] {
    std::string drawn;
    services.Transact("a draw", [&](const Transaction& all) { drawn = all.Random.Guid(); });
    return drawn;
  };
  services.Seed(5);
  const std::vector first = {draw(), draw()};
  EXPECT_NE(first[0], first[1]);
  services.Seed(5);
  EXPECT_EQ((std::vector{draw(), draw()}), first);
}

TEST(Services, FindTheirContentFromAnyWorkingDirectory) {
  const auto before = std::filesystem::current_path();
  std::filesystem::current_path("/");
  EXPECT_NO_THROW(Services({}));
  std::filesystem::current_path(before);
}

// ---- hostile calls -------------------------------------------------------------------------------------------------

TEST_F(ServicesTest, TenThousandBrokenCallsHarmNothing) {
  TestPlayer player(services);
  std::vector<HttpRequest> calls;
  for (const Route& route : AllRoutes()) {
    calls.push_back(
        {route.Method, route.Example.Path, {{"X-Corvane-Game-User-Id-Token", player.Token}}, route.Example.Body});
    const int status = services.Handle(calls.back()).Status;
    EXPECT_TRUE(status != 400 && status != 404) << "The route needs a well-formed example: " << log.back();
  }
  Random random(7);
  for (int i = 0; i < 10'000; ++i) {
    HttpRequest call = random.Pick(calls);
    call.Headers = {
        {"X-Corvane-Game-User-Id-Token", random.Chance(0.1f) ? Testing::Mutated(random, player.Token) : player.Token}};
    if (random.Chance(0.3f)) call.Url = Testing::Mutated(random, call.Url);
    if (random.Chance(0.7f)) call.Body = Testing::Mutated(random, call.Body);
    const DelayedResponse response = services.Handle(call);
    ASSERT_TRUE(response.Status >= 200 && response.Status < 500) << log.back() << "\n" << call.Url << "\n" << call.Body;
    ASSERT_TRUE(response.Header("Content-Type") != "application/json" || JsonDocument(response.Body)) << response.Body;
  }
  player.Get("/me");
  EXPECT_EQ(player.Status, 200);
}

// ---- the file ------------------------------------------------------------------------------------------------------

// A player in a file, on which several builds of the services run one after the other.
struct StoredPlayerTest : testing::Test {
  Settings Build(std::vector<PlayerUpgrade> upgrades = {}) {
    return {.File = file, .Upgrades = std::move(upgrades), .LogFault = [this](auto& line) { faults.push_back(line); }};
  }
  void CreatePlayer(Settings settings) {
    Services services(std::move(settings));
    token = TestPlayer(services).Token;
  }
  DelayedResponse GetMe(Settings settings) {
    return Services(std::move(settings))
        .Handle({.Url = "/cratewyn/v1/me", .Headers = {{std::string(GameTokenHeader), token}}});
  }
  int Trophies(Settings settings) {
    const JsonDocument me(GetMe(std::move(settings)).Body);
    return me["currencies"]["trophies"].Int(-1);
  }

  Testing::TemporaryFolder folder;
  std::filesystem::path file = folder.Path() / "services.db";
  std::string token;
  std::vector<std::string> faults;
};

TEST_F(StoredPlayerTest, GetsEachLaterUpgradeOnceAndInOrder) {
  const PlayerUpgrade add = [](Player& player, const Transaction&) { player.currencies.trophies += 3; };
  const PlayerUpgrade multiply = [](Player& player, const Transaction&) { player.currencies.trophies *= 10; };
  CreatePlayer(Build());
  Sqlite(file).Run("update Player set record = json_set(json_remove(record, '$.version'), '$.currencies.trophies', 1)");
  EXPECT_EQ(Trophies(Build({add, multiply})), 40);
  EXPECT_EQ(Trophies(Build({add, multiply})), 40);
  EXPECT_EQ(GetMe(Build({add})).Status, 500) << "an older build would drop what it doesn't know";
  EXPECT_EQ(Trophies(Build({add, multiply, add})), 43);

  CreatePlayer(Build());
  const int ofNewPlayer = Trophies(Build());
  CreatePlayer(Build({add}));
  EXPECT_EQ(Trophies(Build({add})), ofNewPlayer) << "a new player needs no upgrade";
}

TEST_F(StoredPlayerTest, OfABuildWithoutRanksCatchesUp) {
  CreatePlayer(Build());
  Sqlite(file).Run(R"(update Player set record = json_set(json_remove(record, '$.version', '$.characters'),
    '$.currencies.trophies', 100, '$.currencies.rank', 0, '$.currencies.softCurrency', 0,
    '$.profile.selectedCharacter', 'char9'))");
  for (int start = 0; start < 2; ++start) {
    const JsonDocument me(GetMe(Build(PlayerUpgrades())).Body);
    EXPECT_EQ(me["currencies"]["rank"].Int(), 3);
    EXPECT_EQ(me["currencies"]["softCurrency"].Int(), 700 + 430 + 430);
    EXPECT_EQ(me["profile"]["selectedCharacter"].Text(), "char1") << "they don't own the one that they had chosen";
  }
}

TEST_F(StoredPlayerTest, AFaultOfTheRecordOrTheContentIsALogged500) {
  CreatePlayer(Build());
  const PlayerUpgrade readMissingContent = [](Player&, const Transaction& all) {
    all.Content["game"]["missingPrice"].RequireInt();
  };
  EXPECT_EQ(GetMe(Build({readMissingContent})).Status, 500);
  Sqlite(file).Run("update Player set record = json_set(record, '$.currencies.energy', 'much')");
  EXPECT_EQ(GetMe(Build()).Status, 500);
  ASSERT_EQ(faults.size(), 2);
  EXPECT_TRUE(faults[0].contains("GET /cratewyn/v1/me  500") && faults[0].contains("missingPrice")) << faults[0];
  EXPECT_TRUE(faults[1].contains("energy")) << faults[1];
}

TEST_F(StoredPlayerTest, ADamagedFileIsSetAsideWithALogLine) {
  ASSERT_TRUE(WriteFile(file, std::string(5000, 'x')));
  CreatePlayer(Build());
  EXPECT_EQ(GetMe(Build()).Status, 200);
  ASSERT_EQ(faults.size(), 1);
  EXPECT_TRUE(faults[0].contains("services.db.damaged")) << faults[0];
}

// Renames a player for as long as the process lives, and reports each name once the services have acknowledged it.
[[noreturn]] static void RenameForever(const std::filesystem::path& file, int report) {
  Services services({.File = file});
  TestPlayer player(services);
  [[maybe_unused]] auto written = write(report, player.Token.data(), player.Token.size());
  for (int name = 1;; ++name) {
    player.Post("/profile", JsonObject("alias", std::to_string(name)));
    if (player.Status == 200) written = write(report, &name, sizeof name);
  }
}

TEST(ServicesFile, KeepsEveryAcknowledgedChangeWhenTheProcessIsKilled) {
  const Testing::TemporaryFolder folder;
  const std::filesystem::path file = folder.Path() / "services.db";
  int pipes[2];
  ASSERT_EQ(pipe(pipes), 0);
  const pid_t child = fork();
  if (child == 0) RenameForever(file, pipes[1]);
  close(pipes[1]);

  std::string token(40, ' ');
  ASSERT_EQ(read(pipes[0], token.data(), token.size()), 40);
  int acknowledged = 0;
  while (acknowledged < 100) ASSERT_EQ(read(pipes[0], &acknowledged, sizeof acknowledged), sizeof acknowledged);
  kill(child, SIGKILL);
  waitpid(child, nullptr, 0);
  while (read(pipes[0], &acknowledged, sizeof acknowledged) == sizeof acknowledged) {
  }
  close(pipes[0]);

  Services services({.File = file});
  const DelayedResponse response = services.Handle(
      {.Method = "GET", .Url = "/cratewyn/v1/profile", .Headers = {{"X-Corvane-Game-User-Id-Token", token}}});
  const JsonDocument profile(response.Body);
  const int stored = profile["alias"].Int();
  EXPECT_TRUE(stored == acknowledged || stored == acknowledged + 1) << stored << " of " << acknowledged;
  for (const auto& entry : std::filesystem::directory_iterator(folder.Path()))
    EXPECT_EQ(entry.status().permissions(), std::filesystem::perms(0600)) << entry.path() << " holds tokens";
}

}  // namespace LocalServices
