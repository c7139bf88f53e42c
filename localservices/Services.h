#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <string>

#include "engine/data/DateTime.h"
#include "engine/net/InProcessHttp.h"
#include "localservices/Trouble.h"

// The hosted services that the game talks to, played by a small server of our own. README.md says how a feature adds
// its calls.
//
//   LocalServices::Services services({.File = folder / "services.db"});
//   const Answer answer = services.Handle({.Method = "GET", .Url = "/remote-values"});
//   services.Add({.Path = "/me", .Times = 3, .Status = 500});  // the next three calls of it fail
//
// Rules:
// - Handle() is the one door: tests and the game's own process call it, Loopback.h serves it over sockets.
// - It never throws: whatever arrives gets an answer.
// - An answered change is in the file; a refused call has changed nothing.
// - For one thread.

namespace LocalServices {

using namespace Engine;

struct Settings {
  std::filesystem::path File;  // players and their accounts; without one they live in memory
  std::filesystem::path Content = "localservices/content";
  std::function<DateTime()> Now = SystemUtcNow;
  std::function<void(const std::string& line)> Log;  // gets a line for each call, without secrets
};

// With its delay; one with status 0 is a dropped connection.
using Answer = DelayedResponse;

class Services {
 public:
  // Throws when the file or the content can't be read; the text says what is wrong.
  explicit Services(Settings settings);
  ~Services();

  // The address may be a whole one or begin with its path.
  Answer Handle(const HttpRequest& request);

  void Add(Trouble trouble);
  void ClearTrouble();

 private:
  struct State;
  std::unique_ptr<State> state;
};

}  // namespace LocalServices
