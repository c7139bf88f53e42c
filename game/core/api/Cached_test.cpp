/*
 * Checks the rules of the cache with requests that take 0.1 seconds, so that passing 0.05 lets a
 * test act while one is under way. The fixture's cache holds the player's alias and uses a request
 * that only triggers a signal, whose listener puts the value. Other tests build a local cache over
 * GetProfileInfo(), whose response is itself the value.
 */
#include "game/core/api/Cached.h"

#include <gtest/gtest.h>

#include "framework/core/signals/SignalDispatcher.h"
#include "game/core/api/GameApiClient.h"
#include "game/core/api/RequestSignals.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

using Texts = std::vector<std::string>;

class CachedTest : public testing::Test, public Owner {
 protected:
  CachedTest() {
    stage.Http.Latency = 0.1;
    stage.GetService<SignalDispatcher>().AddListener<GetProfileResponseSignal>(
        *this, [this](const GetProfileResponseSignal& response) {
          // Runs for responses to requests from outside the cache as well. The time of sending
          // must go along, because Put() and IsFresh() judge the value by it.
          if (const JsonNode profile = response.message["profile"]) name.Put(profile["alias"].Text(), response.sentAt);
        });
    name.OnRequestFailure.Listen(*this, [this] { ++failures; });
  }

  // Callers drop the task, so the order of the entries in `readers` shows the order in which the
  // waiting readers resumed.
  Task<> Read(std::string reader) {
    const auto value = co_await name.Get();
    readers.push_back(reader + " " + (value ? *value : "nothing"));
  }
  int Requests() const { return stage.Http.Count("GET", "/me"); }

  // Must stand before `api`, which is taken from it: members are initialized in the order of their
  // declaration.
  Testing::GameStage stage;
  GameApiClient& api = stage.GetService<GameApiClient>();
  Cached<std::string> name{[this] { return api.GetProfile(); }};
  Texts readers;
  int failures = 0;
};

TEST_F(CachedTest, SendsOneRequestForAllWhoWait) {
  for (const char* reader : {"a", "b", "c"}) Read(reader);
  stage.Pass(0.2);
  EXPECT_EQ(readers, (Texts{"a Guest", "b Guest", "c Guest"}));
  Read("d");
  EXPECT_EQ(readers.back(), "d Guest") << "goes on in the call";
  EXPECT_EQ(Requests(), 1);
}

TEST_F(CachedTest, AnInvalidationHoldsUntilALaterRequestHasItsResponse) {
  Read("a");
  stage.Pass(0.05);
  // The first request was sent before this, so its response is stored but stale. Both readers then
  // loop in GetFresh() and share a second request.
  name.Invalidate();
  Read("b");
  stage.Pass(0.5);
  EXPECT_EQ(readers, (Texts{"a Guest", "b Guest"}));
  EXPECT_EQ(Requests(), 2);

  const auto somebodyElses = api.GetProfile();
  stage.Pass(0.05);
  name.Invalidate();
  stage.Pass(0.2);
  EXPECT_TRUE(somebodyElses.HasSucceeded());
  EXPECT_FALSE(name.IsFresh());
  stage.Await(api.GetProfile());
  EXPECT_TRUE(name.IsFresh());
}

TEST_F(CachedTest, AnOlderResponseReplacesNoNewerOneAndLeavesTheCacheStale) {
  // Taken before the first Put(), whose default time is later. The second Put() therefore finds a
  // newer value, keeps it and only marks it stale.
  const LogicalTime earlier = LogicalTime::Now();
  name.Put("newer");
  name.Put("older", earlier);
  EXPECT_EQ(*name.LastKnown(), "newer");
  EXPECT_FALSE(name.IsFresh());
  EXPECT_EQ(*stage.Await(name.Get()), "Guest");
}

TEST_F(CachedTest, AValueThatIsPutDuringAFetchStands) {
  Cached<ProfileInfo> profile{[this] { return api.GetProfileInfo(); }};
  const auto reading = profile.Get();
  stage.Pass(0.05);
  // This value's time is later than that of the running fetch, so PutFetched() drops what the
  // server returns.
  profile.Put({.alias = "Newer"});
  EXPECT_EQ(stage.Await(reading)->alias, "Newer");
  EXPECT_EQ(stage.Http.Count("GET", "/profile"), 1);
}

TEST_F(CachedTest, AFailureLeavesWhatWasKnown) {
  const auto fail = [&] {
    // Uses up all five attempts of one fetch, while the log is expected to show four errors, since
    // the loop runs from 1 to 4.
    stage.Services.Add({.Path = "/me", .Times = 5, .Status = 500});
    for (int i = 1; i < 5; ++i) stage.ExpectLog("Error on request");
  };
  fail();
  Read("a");
  Read("b");
  stage.Pass(10);
  stage.Await(name.Get());
  name.Invalidate();
  fail();
  EXPECT_EQ(*stage.Await(name.Get()), "Guest");
  EXPECT_EQ(readers, (Texts{"a nothing", "b nothing"}));
  // One for each failed fetch: the readers a and b shared the first.
  EXPECT_EQ(failures, 2);

  // The request succeeds but its body has no profile, so nothing is put. GetFresh() sees a request
  // sent after the invalidation and still no fresh value, and throws rather than asking again.
  stage.Services.Add({.Path = "/me", .Status = 200, .Body = "{}"});
  stage.ExpectLog("Could not parse storage json");
  EXPECT_THROW(stage.Await(name.GetFresh()), RequestFailureException);
  EXPECT_FALSE(name.IsFresh());

  stage.Services.Add({.Path = "/me", .Status = 400, .Body = std::string(ServerError::Maintenance)});
  // Get() catches only RequestFailureException, so a maintenance reaches the caller even though an
  // old value is known.
  EXPECT_THROW(stage.Await(name.Get()), ServerMaintenanceException);
  EXPECT_EQ(*stage.Await(name.Get()), "Guest");
  EXPECT_TRUE(name.IsFresh());
}

TEST_F(CachedTest, ARequestWhoseResponseIsTheValueSuppliesIt) {
  Cached<ProfileInfo> profile{[this] { return api.GetProfileInfo(); }};
  const auto early = profile.Get();
  stage.Pass(0.05);
  profile.Invalidate();
  EXPECT_EQ(stage.Await(profile.Get())->alias, "Guest");
  EXPECT_EQ(stage.Await(early)->alias, "Guest");
  EXPECT_EQ(stage.Http.Count("GET", "/profile"), 2) << "the first response was old when it came";

  profile.Invalidate();
  // An array can't become a ProfileInfo. Fetch() logs the error, and Get() falls back on the old
  // value, which stays stale.
  stage.Services.Add({.Path = "/profile", .Status = 200, .Body = "[]"});
  stage.ExpectLog("should be an object");
  EXPECT_EQ(stage.Await(profile.Get())->alias, "Guest");
  EXPECT_FALSE(profile.IsFresh());
}

}  // namespace
}  // namespace Gavelon
