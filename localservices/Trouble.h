#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/net/InProcessHttp.h"

// Fault injection: a Trouble is a script that says what goes wrong with the next requests for a path.
//
//   services.Add({.Path = "/me", .Times = 3, .Status = 500});       three requests fail without being processed
//   services.Add({.Path = "/purchases", .Drop = true});             processed, but the response is lost
//   services.Add(ParseTrouble("/configs delay=2.5 times=2"));       a script as text
//   services.Add(ParseTrouble("/cratewyn/* maintenance"));          lasts until ClearTrouble()
//
// The text is a path, followed by any of
//   times=N always status=N delay=SECONDS drop malformed undated maintenance update body=THE REST
//
// A script matches the requests whose path ends with its own; with a trailing star, those whose path begins with it.
// When several scripts match a request, the oldest is used up first.
//
// The room server has scripts of its own, which no request matches:
//
//   services.Add({.Room = RoomTrouble::RefuseJoin, .Times = 2});    as text: /rooms refuse times=2
//   services.Add({.Room = RoomTrouble::Cut});                                /rooms cut
//   services.Add({.Room = RoomTrouble::FailRewards});                        /rooms unrewarded

namespace LocalServices {

enum class RoomTrouble {
  None,
  RefuseJoin,   // a join or rejoin is refused; the seat keeps waiting
  Cut,          // the next step that finds connections cuts them all
  FailRewards,  // a match ends with "REWARDS_ERROR", and nothing is booked
};

struct Trouble {
  static constexpr int Always = -1;

  std::string Path = "*";
  RoomTrouble Room = RoomTrouble::None;
  int Times = 1;
  int Status = 0;  // returned instead of processing the request; 0: process it
  std::string Body;
  double Delay = 0;        // seconds before the response
  bool Drop = false;       // the connection closes without a response
  bool Malformed = false;  // half of the body is missing
  bool Undated = false;    // no header with the server's time

  void ApplyTo(Engine::DelayedResponse& response) const;
};

// Throws std::invalid_argument with the word that isn't understood.
Trouble ParseTrouble(std::string_view words);

class Troubles {
 public:
  void Add(Trouble trouble) { scripts.push_back(std::move(trouble)); }
  void Clear() { scripts.clear(); }
  // Uses up one turn of the first matching script. Without a match the result has no effect.
  Trouble Take(std::string_view path);
  bool Take(RoomTrouble kind);

 private:
  Trouble UseUp(std::vector<Trouble>::iterator script);

  std::vector<Trouble> scripts;
};

}  // namespace LocalServices
