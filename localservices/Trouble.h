#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/net/InProcessHttp.h"

// Scripts for bad days: what goes wrong with the next calls of a path.
//
//   services.Add({.Path = "/me", .Times = 3, .Status = 500});       three calls fail unprocessed
//   services.Add({.Path = "/purchases", .Drop = true});             processed, but no answer comes
//   services.Add(ParseTrouble("/configs delay=2.5 times=2"));       the same in words
//   services.Add(ParseTrouble("/cratewyn/* maintenance"));          until ClearTrouble()
//
// In words: a path, then any of
//   times=N always status=N delay=SECONDS drop malformed undated maintenance update body=THE REST
//
// A path meets the calls whose own ends with it; one with a star at its end, those that begin so. Of several scripts
// for a call the first is used up before the next has its turn.

namespace LocalServices {

struct Trouble {
  static constexpr int Always = -1;

  std::string Path = "*";
  int Times = 1;
  int Status = 0;  // answered instead of processing the call; 0: it is processed
  std::string Body;
  double Delay = 0;        // seconds before the answer
  bool Drop = false;       // the connection ends without an answer
  bool Malformed = false;  // half of the body is missing
  bool Undated = false;    // no header with the server's time

  // What the answer becomes.
  void ApplyTo(Engine::DelayedResponse& answer) const;
};

// Throws std::invalid_argument with the word that isn't understood.
Trouble ParseTrouble(std::string_view words);

class Troubles {
 public:
  void Add(Trouble trouble) { scripts.push_back(std::move(trouble)); }
  void Clear() { scripts.clear(); }
  // What happens to this call: nothing, mostly.
  Trouble Take(std::string_view path);

 private:
  std::vector<Trouble> scripts;
};

}  // namespace LocalServices
