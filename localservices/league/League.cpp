#include "engine/data/Format.h"
#include "engine/data/Rounding.h"
#include "localservices/Features.h"

namespace LocalServices {
namespace {

struct Season {
  std::string id;  // of a fixed width, because the game looks for it inside a group's id
  std::string name;
  int season = 0;
  DateTime startDate;
  DateTime endDate;
  std::string status;
  std::string config;  // a JSON document
};
BOOST_DESCRIBE_STRUCT(Season, (), (id, name, season, startDate, endDate, status, config))

// A season starts every Monday. Between its end and the next Monday, the next one is the current one.
Season CurrentSeason(const Transaction& transaction) {
  const DateTime firstMonday(2024, 1, 1, 0, 0, 0, DateTimeKind::Utc);
  const JsonNode config = transaction.Content["league"];
  const TimeSpan length = TimeSpan::FromHours(config["activeTimeHours"].RequireNumber());
  const bool isActive = transaction.Now < RelativeDate("@week", transaction.Now) + length;
  const DateTime start = RelativeDate(isActive ? "@week" : "@week+7d", transaction.Now);
  const int number = Floor((start - firstMonday).TotalDays() / 7) + 1;
  return {.id = Format("season{0:000000}", number),
          .name = config["name"].Text(),
          .season = number,
          .startDate = start,
          .endDate = start + length,
          .status = isActive ? "ACTIVE" : "SCHEDULED",
          .config = ToJson(config)};
}

// The player's place in a group. Without an id they have never been in one.
struct Membership {
  std::string id;
  std::string group;
};
BOOST_DESCRIBE_STRUCT(Membership, (), (id, group))

std::string GetPlayerLeague(Player&, const Call& call) {
  return JsonObject("league", CurrentSeason(call), "playerLeague", Membership());
}

std::string ClaimReward(Player&, const Call&) { throw Refusal(40900, "The player has no prize to claim"); }

}  // namespace

std::vector<Route> LeagueRoutes() {
  return {
      {"GET", "/league/player", GetPlayerLeague, {.Path = "/league/player?topAvatars=20"}},
      {"GET", "/league/reward", ClaimReward},
  };
}

}  // namespace LocalServices
