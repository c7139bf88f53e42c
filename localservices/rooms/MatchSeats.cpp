/*
 * Fills the seats of a match and starts it once they are taken. A reservation lives only in
 * humans; Join() copies its Start into state.players, where bots are entered too. The first join
 * sets off SeatBot(), which then repeats itself. While the match waits, joins and new bots both
 * lead to StartWhenFull().
 */
#include <algorithm>
#include <set>

#include "localservices/rooms/Match.h"

namespace LocalServices {

std::string NewSessionId(Random& random) { return random.Characters(9); }

std::string Match::Reserve(Entrant entrant) {
  const std::string id = entrant.Start.id = NewSessionId(ids);
  humans.emplace(id, Human{std::move(entrant), now + Figures::ReservationLife});
  return id;
}

void Match::Join(const std::string& id) {
  Human& human = humans.at(id);
  human.ReservedUntil = Never;
  human.HasLeft = false;
  human.HasSeenALot |= HasOpenedALot();
  if (!state.players.contains(id)) state.players[id] = human.Start;
  state.players[id].connected = true;
  if (!IsWaiting()) return;
  // Only the first join sets the closing time and the bots' timer; later ones leave both as they
  // are.
  if (!nextPhase) {
    closesAt = now + Figures::TakesNewcomers;
    Schedule(Figures::BotInterval, &Match::SeatBot);
  }
  StartWhenFull();
}

void Match::Disconnect(const std::string& id) {
  if (PlayerState* player = state.players.Find(id)) player->connected = false;
  OpenLotWhenReady();
}

void Match::Leave(const std::string& id) {
  humans.at(id).HasLeft = true;
  Disconnect(id);
  if (!HasOpenedALot()) humans.erase(id);
  if (IsWaiting()) state.players.erase(id);  // later the entry stays: the rivals' screens are built for four
}

void Match::SeatBot() {
  // Scheduled first, so that the timer goes on after the early return and can't overwrite a phase
  // that Start() schedules.
  Schedule(Figures::BotInterval, &Match::SeatBot);
  if (!HasFreeSeat() || humans.empty()) return;
  const PlayerState player = NewBotPlayer(state, humans.begin()->second.Start.trophies, venue, random);
  state.players[player.id] = player;
  bots.emplace_back(player.id, venue, random);
  StartWhenFull();
}

void Match::StartWhenFull() {
  // Counts joined players, so a seat that is only reserved holds up the start.
  if (state.players.size() == Figures::Seats) Start();
}

void Match::EquipBots() {
  std::set<std::string> unlocked;
  for (const auto& [id, human] : humans) unlocked.insert(human.UnlockedPowers.begin(), human.UnlockedPowers.end());
  const std::vector choice(unlocked.begin(), unlocked.end());
  for (Bot& bot : bots) bot.Equip(state.players[bot.Id()], choice);
}

}  // namespace LocalServices
