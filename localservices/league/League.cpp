#include "localservices/league/League.h"

#include <algorithm>

#include "engine/data/Format.h"
#include "engine/data/Rounding.h"
#include "engine/data/Text.h"
#include "localservices/Balances.h"
#include "localservices/Features.h"
#include "localservices/avatars/RandomAvatar.h"
#include "localservices/league/Rivals.h"

namespace LocalServices {
namespace {

// ---- Seasons: one starts every Monday, and the next Monday follows after a day or so without a league ----

struct Season {
  std::string id;  // of a fixed width, because the game looks for it inside a group's id
  std::string name;
  int season = 0;
  DateTime startDate;
  DateTime endDate;
  std::string status;
  std::string config;  // a JSON document

  bool IsActive() const { return status == "ACTIVE"; }
  bool HasEnded() const { return status == "ENDED"; }
};
BOOST_DESCRIBE_STRUCT(Season, (), (id, name, season, startDate, endDate, status, config))

const DateTime FirstMonday(2024, 1, 1, 0, 0, 0, DateTimeKind::Utc);

Season SeasonOf(int number, const Transaction& all) {
  const JsonNode config = all.Content["league"];
  const DateTime start = FirstMonday + TimeSpan::FromDays(7 * (number - 1));
  const DateTime end = start + TimeSpan::FromHours(config["activeTimeHours"].RequireNumber());
  return {.id = Format("season{0:000000}", number),
          .name = config["name"].Text(),
          .season = number,
          .startDate = start,
          .endDate = end,
          .status = all.Now < start ? "SCHEDULED"
                    : all.Now < end ? "ACTIVE"
                                    : "ENDED",
          .config = ToJson(config)};
}

// Between two seasons, the current one is the next.
Season CurrentSeason(const Transaction& all) {
  const int number = Floor((all.Now - FirstMonday).TotalDays() / 7) + 1;
  const Season season = SeasonOf(number, all);
  return season.HasEnded() ? SeasonOf(number + 1, all) : season;
}

// ---- Groups: the player, and bots who fill the division's group ----

struct Avatar {
  std::string dataVersion = "1.0.0";
  std::string dataEncoding = "base64";
  std::string data;
};
BOOST_DESCRIBE_STRUCT(Avatar, (), (dataVersion, dataEncoding, data))

struct Score {
  std::string userId;
  std::string name;
  Avatar avatar;
  int position = 0;
  int score = 0;
};
BOOST_DESCRIBE_STRUCT(Score, (), (userId, name, avatar, position, score))

struct PlayerLeague {
  std::string id;  // the player's; empty when they have never been in a league
  std::string group;
  std::string league;
  int divisionOrder = 0;
  bool ended = false;
  bool rewarded = false;
  std::vector<Score> scores;
};
BOOST_DESCRIBE_STRUCT(PlayerLeague, (), (id, group, league, divisionOrder, ended, rewarded, scores))

JsonNode DivisionOf(const LeagueEntry& entry, const Transaction& all) {
  return all.Content["league"]["divisions"][static_cast<std::size_t>(entry.division)];
}

std::string GroupId(const Player& player, const Season& season) { return season.id + "-" + player.id; }

// From the first place down. Of equal scores, the player's is ahead.
std::vector<Score> Ranking(const Player& player, const Season& season, const Transaction& all) {
  const LeagueEntry& entry = player.league;
  const double passed =
      (all.Now - season.startDate).TotalSeconds() / (season.endDate - season.startDate).TotalSeconds();
  const int rivals = DivisionOf(entry, all)["groupSize"].RequireInt() - 1;
  std::vector<Score> scores = {{.userId = player.id, .name = player.profile.alias, .score = entry.score}};
  for (const Rival& rival : RivalsOf(entry.rivals, rivals, entry.division, passed, all.Content))
    scores.push_back({.userId = Format("{0}-{1}", GroupId(player, season), scores.size()),
                      .name = rival.Name,
                      .score = rival.Score});
  std::ranges::sort(scores, std::greater(),
                    [&](const Score& score) { return std::pair(score.score, score.userId == player.id); });
  for (int position = 0; Score & score : scores) score.position = ++position;
  return scores;
}

// Each rival has the same avatar at every request.
void AddAvatars(std::vector<Score>& scores, int count, const Player& player, const Transaction& all) {
  for (Score& score : scores | std::views::take(count)) {
    Random random(std::hash<std::string>()(score.userId));
    score.avatar.data = score.userId == player.id ? player.avatar : RandomAvatar(random, all.Content);
  }
}

PlayerLeague StandingOf(const Player& player, const Transaction& all) {
  if (!player.league.season) return {};
  const Season season = SeasonOf(player.league.season, all);
  return {.id = player.id,
          .group = GroupId(player, season),
          .league = season.id,
          .divisionOrder = player.league.division,
          .ended = season.HasEnded(),
          .rewarded = player.league.rewarded,
          .scores = Ranking(player, season, all)};
}

int PositionIn(const PlayerLeague& standing) {
  return std::ranges::find(standing.scores, standing.id, &Score::userId)->position;
}

// ---- The next season, and the prize of the last one ----

int NextDivision(const Player& player, const Transaction& all) {
  if (!player.league.season) return 0;
  const JsonNode division = DivisionOf(player.league, all);
  const int position = PositionIn(StandingOf(player, all));
  if (position <= division["promotes"].Int()) return player.league.division + 1;
  const bool isDemoted = position > division["groupSize"].Int() - division["demotes"].Int();
  return player.league.division - isDemoted;
}

bool HasReachedLeague(const Player& player, const Transaction& all) {
  for (const JsonNode milestone : all.Content["milestonesV2"].Items())
    for (const JsonNode unlock : milestone["unlocks"].Items())
      if (unlock.Text() == "league") return player.currencies.rank >= milestone["rank"].Int();
  return false;
}

JsonNode PrizeOf(const Player& player, int position, const Transaction& all) {
  for (const JsonNode prize : DivisionOf(player.league, all)["prizes"].Items())
    if (prize["positionStart"].Int() <= position && position <= prize["positionEnd"].Int()) return prize["rewards"];
  return {};
}

struct PaidReward {
  std::string rewardId;
  std::string rewardType;
  std::string amount;
};
BOOST_DESCRIBE_STRUCT(PaidReward, (), (rewardId, rewardType, amount))

// ---- Requests ----

std::string GetPlayerLeague(Player& player, const Call& call) {
  PlayerLeague standing = StandingOf(player, call);
  AddAvatars(standing.scores, std::max(ParseInt(call.QueryValue("topAvatars")).value_or(0), 0), player, call);
  return JsonObject("league", CurrentSeason(call), "playerLeague", standing);
}

// Repeating it grants nothing, and returns the same rewards.
std::string ClaimReward(Player& player, const Call& call) {
  PlayerLeague standing = StandingOf(player, call);
  if (!standing.ended) throw Refusal(40900, "The player has no prize to claim");
  const JsonNode prize = PrizeOf(player, PositionIn(standing), call);
  if (!std::exchange(player.league.rewarded, true)) Grant(player, prize, call);
  standing.rewarded = true;
  return JsonObject("playerLeague", standing, "rewards", FromJson<std::vector<PaidReward>>(prize));
}

}  // namespace

void ScoreInLeague(Player& player, int profit, const Transaction& transaction) {
  const Season season = CurrentSeason(transaction);
  LeagueEntry& entry = player.league;
  if (!season.IsActive() || !HasReachedLeague(player, transaction)) return;
  if (entry.season != season.season) {
    if (entry.season && !entry.rewarded) return;
    entry = {.season = season.season,
             .division = NextDivision(player, transaction),
             .rivals = transaction.Random.Int(0, 1'000'000)};
  }
  entry.score += std::max(profit, 0);
}

std::vector<Route> LeagueRoutes() {
  return {
      {"GET", "/league/player", GetPlayerLeague, {.Path = "/league/player?topAvatars=20"}},
      {"GET", "/league/reward", ClaimReward},
  };
}

}  // namespace LocalServices
