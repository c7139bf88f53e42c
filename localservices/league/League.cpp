/*
 * Runs a weekly league in which one player competes with computed rivals. What is stored is the
 * player's league entry; the season, the group and its ranking are worked out from that entry, the
 * content and the clock at each request. ScoreInLeague joins the player to the current season and
 * adds up profits, GetPlayerLeague shows the standing, and ClaimReward pays the prize once the
 * season has ended. The prize must be claimed before the next season can be joined, because
 * joining overwrites the entry that the old standing is computed from.
 */
#include "localservices/league/League.h"

#include <algorithm>

#include "engine/data/Format.h"
#include "engine/data/Rounding.h"
#include "engine/data/Text.h"
#include "localservices/Balances.h"
#include "localservices/Features.h"
#include "localservices/avatars/RandomAvatar.h"
#include "localservices/chests/Chests.h"
#include "localservices/league/Rivals.h"

namespace LocalServices {
namespace {

// ---- The league of the content ----

struct Prize {
  std::string groupRangeId;
  // Places count from 1, and both ends belong to the range.
  int positionStart = 0;
  int positionEnd = 0;
  std::vector<Reward> rewards;
};
BOOST_DESCRIBE_STRUCT(Prize, (), (groupRangeId, positionStart, positionEnd, rewards))

struct Division {
  std::string id;
  std::string Name;
  int groupSize = 0;
  // How many places at the top move up, and at the bottom down. The first division must demote
  // nobody and the last promote nobody, since NextDivision doesn't clamp its result to the
  // divisions that exist.
  int promotes = 0;
  int demotes = 0;
  int order = 0;
  std::vector<Prize> prizes;
};
BOOST_DESCRIBE_STRUCT(Division, (), (id, Name, groupSize, promotes, demotes, order, prizes))

struct Config {
  std::string name;
  double activeTimeHours = 0;
  double downTimeHours = 0;
  double lateRegisterUntilHours = 0;
  std::string measure;
  std::vector<Division> divisions;
};
BOOST_DESCRIBE_STRUCT(Config, (), (name, activeTimeHours, downTimeHours, lateRegisterUntilHours, measure, divisions))

void FitToCity(Reward& reward, const std::string& city, const Content& content) {
  if (reward.rewardType == "gacha") reward.rewardId = ChestOfCity(reward.rewardId, city, content);
  if (reward.rewardId == "softCurrency") reward.amount *= CoinFactorOf(city, content);
}

// The league, with the prizes of players who join it while this is their newest city.
Config ConfigOf(const std::string& city, const Transaction& all) {
  Config config = FromJson<Config>(all.Content["league"]);
  for (Division& division : config.divisions)
    for (Prize& prize : division.prizes)
      for (Reward& reward : prize.rewards) FitToCity(reward, city, all.Content);
  return config;
}

// The league, with the prizes as this player would receive them.
Config ConfigFor(const Player& player, const Transaction& all) {
  // A prize still to come belongs to the city in which the player joined. With no season yet, or
  // with the prize claimed, the next join will use the newest city.
  const bool hasPrizeToCome = player.league.season && !player.league.rewarded;
  Config config = ConfigOf(hasPrizeToCome ? player.league.city : player.NewestCity(), all);
  for (Division& division : config.divisions)
    for (Prize& prize : division.prizes)
      for (Reward& reward : prize.rewards) reward = UsefulReward(player, reward, all.Content);
  return config;
}

Division DivisionOf(const LeagueEntry& entry, const Transaction& all) {
  return ConfigOf(entry.city, all).divisions[static_cast<std::size_t>(entry.division)];
}

// ---- Seasons: one starts every Monday, and the next Monday follows after a day or so without a league ----

struct Season {
  std::string id;  // of a fixed width, because the game looks for it inside a group's id
  std::string name;
  int season = 0;
  DateTime startDate;
  DateTime endDate;
  std::string status;
  std::string config = {};  // a JSON document

  bool IsActive() const { return status == "ACTIVE"; }
  bool HasEnded() const { return status == "ENDED"; }
};
BOOST_DESCRIBE_STRUCT(Season, (), (id, name, season, startDate, endDate, status, config))

const DateTime FirstMonday(2024, 1, 1, 0, 0, 0, DateTimeKind::Utc);

// Seasons count from 1, the week of FirstMonday, so number 127 starts 126 weeks later, on
// 2026-06-01, as "season000127". The start belongs to the season and the end doesn't.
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
                                    : "ENDED"};
}

// Between two seasons, the current one is the next.
Season CurrentSeason(const Transaction& all) {
  // For example, 888.4 days after FirstMonday are 126.9 weeks, which gives season 127. If that one
  // has ended, season 128 is returned as SCHEDULED.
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

std::string GroupId(const Player& player, const Season& season) { return season.id + "-" + player.id; }

// From the first place down. Of equal scores, the player's is ahead.
std::vector<Score> Ranking(const Player& player, const Season& season, const Transaction& all) {
  const LeagueEntry& entry = player.league;
  // The share of the season gone by: 0.5 halfway, and more than 1 after the end.
  const double passed =
      (all.Now - season.startDate).TotalSeconds() / (season.endDate - season.startDate).TotalSeconds();
  const int rivals = DivisionOf(entry, all).groupSize - 1;
  std::vector<Score> scores = {{.userId = player.id, .name = player.profile.alias, .score = entry.score}};
  // The player's row is already in the list, so the rivals' ids are numbered from 1.
  for (const Rival& rival : RivalsOf(entry, rivals, passed, all.Content))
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
  // The rows must be ranked already, as the first ones get the avatars. A count beyond the list
  // takes them all, but it must not be negative.
  for (Score& score : scores | std::views::take(count)) {
    Random random(std::hash<std::string>()(score.userId));
    score.avatar.data = score.userId == player.id ? player.avatar : RandomAvatar(random, all.Content);
  }
}

// Describes the season that the player last joined, which may be over, and not the current one.
// Without one it is empty and not ended, so ClaimReward refuses.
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

// The search has to succeed, so an empty standing mustn't be passed. NextDivision returns early
// without a season, and ClaimReward refuses a standing that hasn't ended.
int PositionIn(const PlayerLeague& standing) {
  return std::ranges::find(standing.scores, standing.id, &Score::userId)->position;
}

// ---- The next season, and the prize of the last one ----

int NextDivision(const Player& player, const Transaction& all) {
  // A season of 0 means that the player has never joined, and they start in the first division.
  if (!player.league.season) return 0;
  const Division division = DivisionOf(player.league, all);
  const int position = PositionIn(StandingOf(player, all));
  if (position <= division.promotes) return player.league.division + 1;
  // With a group of 20 and 5 to demote, the places from 16 on are demoted. The bool is subtracted
  // as 1.
  const bool isDemoted = position > division.groupSize - division.demotes;
  return player.league.division - isDemoted;
}

// The rank comes from the first milestone that unlocks the league. If none does, nobody reaches
// it.
bool HasReachedLeague(const Player& player, const Transaction& all) {
  for (const JsonNode milestone : all.Content["milestonesV2"].Items())
    for (const JsonNode unlock : milestone["unlocks"].Items())
      if (unlock.Text() == "league") return player.currencies.rank >= milestone["rank"].Int();
  return false;
}

// The prizes are those of the city stored in the entry, so a repeated claim finds the same ones
// even after a newer city is opened. A place outside all ranges wins nothing.
std::vector<Reward> PrizeOf(const Player& player, int position, const Transaction& all) {
  for (const Prize& prize : DivisionOf(player.league, all).prizes)
    if (prize.positionStart <= position && position <= prize.positionEnd) return prize.rewards;
  return {};
}

// A reward as the claim's reply has it, with the amount as text: 30 is sent as "30". ClaimReward
// converts by writing JSON and reading it back into this type.
struct PaidReward {
  std::string rewardId;
  std::string rewardType;
  std::string amount;
};
BOOST_DESCRIBE_STRUCT(PaidReward, (), (rewardId, rewardType, amount))

// ---- Requests ----

std::string GetPlayerLeague(Player& player, const Call& call) {
  PlayerLeague standing = StandingOf(player, call);
  // A missing, unreadable or negative number means no avatars.
  AddAvatars(standing.scores, std::max(ParseInt(call.QueryValue("topAvatars")).value_or(0), 0), player, call);
  Season season = CurrentSeason(call);
  season.config = ToJson(ConfigFor(player, call));
  return JsonObject("league", season, "playerLeague", standing);
}

// Repeating it grants nothing, and returns the same rewards.
std::string ClaimReward(Player& player, const Call& call) {
  PlayerLeague standing = StandingOf(player, call);
  if (!standing.ended) throw Refusal(40900, "The player has no prize to claim");
  const std::vector<Reward> prize = PrizeOf(player, PositionIn(standing), call);
  // The exchange sets the mark and returns its old value, so the grants run at the first claim and
  // a repeat skips them.
  if (!std::exchange(player.league.rewarded, true))
    for (const Reward& reward : prize) Grant(player, reward, call);
  // The standing was built before the mark was set.
  standing.rewarded = true;
  return JsonObject("playerLeague", standing, "rewards",
                    FromJson<std::vector<PaidReward>>(std::string_view(ToJson(prize))));
}

}  // namespace

void ScoreInLeague(Player& player, int profit, const Transaction& transaction) {
  const Season season = CurrentSeason(transaction);
  LeagueEntry& entry = player.league;
  if (!season.IsActive() || !HasReachedLeague(player, transaction)) return;
  if (entry.season != season.season) {
    // Joining would overwrite the entry and with it the unclaimed prize, so the match isn't
    // counted.
    if (entry.season && !entry.rewarded) return;
    // NextDivision still reads the old entry, because the new one is built in full before it is
    // assigned. Fields not named here, such as the score, start from their defaults.
    entry = {.season = season.season,
             .division = NextDivision(player, transaction),
             .rivals = transaction.Random.Int(0, 1'000'000),
             .city = player.NewestCity()};
  }
  // A loss counts as 0, so it never lowers the score.
  entry.score += std::max(profit, 0);
}

std::vector<Route> LeagueRoutes() {
  return {
      {"GET", "/league/player", GetPlayerLeague, {.Path = "/league/player?topAvatars=20"}},
      {"GET", "/league/reward", ClaimReward},
  };
}

}  // namespace LocalServices
