#pragma once

#include <functional>
#include <memory>
#include <string>

#include "localservices/Services.h"
#include "localservices/Trouble.h"

// The services over HTTP, for this machine only: they run on a thread of their own until the object is gone.
//
//   LocalServices::Loopback loopback({.File = folder / "services.db"});
//   settings.ApiAddress = loopback.Address();  // http://127.0.0.1:41873
//
// A client that is slow, hostile or gone costs the others nothing: bodies end at 1 MB, silence ends a connection.

namespace LocalServices {

struct LoopbackSettings {
  int Port = 0;  // 0: any free one
  int MaxConnections = 64;
  double Silence = 30;  // seconds that a client may take for its request, or to read the answer
};

class Loopback {
 public:
  // Throws when the services can't start or the port is taken. The log is written on their thread.
  explicit Loopback(Settings settings, LoopbackSettings network = {});
  ~Loopback();

  int Port() const;
  std::string Address() const { return "http://127.0.0.1:" + std::to_string(Port()); }

  // Runs the work on the services' thread, between two requests, and waits for it. Its exception reaches the caller.
  void Run(const std::function<void(Services&)>& work);
  void Add(Trouble trouble);
  void ClearTrouble();

 private:
  struct Network;
  std::unique_ptr<Network> network;
};

}  // namespace LocalServices
