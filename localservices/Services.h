#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/DateTime.h"
#include "engine/net/InProcessHttp.h"
#include "localservices/Transaction.h"
#include "localservices/Trouble.h"
#include "localservices/rooms/Connection.h"

// A small local server that stands in for the game's hosted services. README.md explains how a feature adds its routes.
//
//   LocalServices::Services services({.File = folder / "services.db"});
//   const DelayedResponse response = services.Handle({.Method = "GET", .Url = "/remote-values"});
//   services.Add({.Path = "/me", .Times = 3, .Status = 500});  // the next three requests for /me fail
//   services.Transact("a gift", [&](const Transaction& all) { all.Players.Get(id).currencies.energy += 5; });
//
// Rules:
// - Every request goes through Handle(). Tests call it directly, and Loopback.h serves it over sockets.
// - Handle() never throws: every request gets a response.
// - A successful request's changes are in the file before it gets its response; a failed request changes nothing.
// - Matches run over connections (rooms/Connection.h), and move on only in Step(). Handle() steps first.
// - Use an instance from one thread only. It needs no Runtime.

namespace LocalServices {

using namespace Engine;

void PrintToStandardOutput(const std::string& line);
void PrintToStandardError(const std::string& line);
double SystemSteadySeconds();

struct Settings {
  std::filesystem::path File;  // stores players and accounts; without a file they are kept in memory
  std::filesystem::path Content = FindContentFolder();
  std::vector<PlayerUpgrade> Upgrades = PlayerUpgrades();
  bool Admin = false;  // accepts the calls of the testers' tools
  std::function<DateTime()> Now = SystemUtcNow;
  std::function<double()> SteadySeconds = SystemSteadySeconds;  // paces the matches; it never goes back
  // Log receives a line for each request and each changed player, LogFault only those of unscripted 500s, of failed
  // rooms and of a damaged file. Both may be empty. No line contains a secret.
  std::function<void(const std::string& line)> Log;
  std::function<void(const std::string& line)> LogFault = PrintToStandardError;
  // Receives a line for each record that a game posts to the remote log. May be empty.
  std::function<void(const std::string& line)> Print;
};

class Services {
 public:
  // Throws when the file or the content can't be read; the message says what is wrong.
  explicit Services(Settings settings);
  ~Services();

  // The URL may be absolute or just a path. A response with status 0 is a dropped connection.
  DelayedResponse Handle(const HttpRequest& request);

  // The size of the longest body that Handle accepts for this method and URL.
  std::size_t BodyLimit(std::string_view method, std::string_view url) const;

  // Sets the port that matchmaking names for the room server.
  void SetRoomPort(int port);
  // Opens a connection to the room server.
  Connection Connect();
  // Reads the connections' frames, and plays every match up to the steady time, however far that has moved. Call it
  // often. It never throws: a fault ends the room in which it happened.
  void Step();

  // Runs work on any number of players outside a request, in one transaction. An exception rolls it back and reaches
  // the caller. The reason appears in the log. Transactions don't nest: a handler uses its Call instead.
  void Transact(std::string_view reason, const std::function<void(const Transaction&)>& work);

  // Makes the matches, and the draws of Transaction::Random, repeatable.
  void Seed(std::uint64_t seed);

  void Add(Trouble trouble);
  void ClearTrouble();
  // From now on, a repeated request is carried out again, as by a server that doesn't know the keys.
  void IgnoreKeys();

 private:
  struct State;
  std::unique_ptr<State> state;
};

}  // namespace LocalServices
