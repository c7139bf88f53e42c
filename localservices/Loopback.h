#pragma once

#include <functional>
#include <memory>
#include <string>

#include "localservices/Services.h"
#include "localservices/Trouble.h"

// Serves the local services to this machine only: HTTP, and on the same port the rooms' WebSockets at /rooms. The
// services run, and are stepped, on their own thread until the object is destroyed.
//
//   LocalServices::Loopback loopback({.File = folder / "services.db"});
//   ConnectTo(loopback.Address());  // http://127.0.0.1:41873
//
// Web pages are refused, so that no site can act as the player from a browser on the same machine. A page of the
// services can still be opened in one.
//
// A slow, hostile or vanished client doesn't affect the others: bodies are limited in size, and connections time out.

namespace LocalServices {

struct LoopbackSettings {
  int Port = 0;  // 0: any free one, and for a file the same each time
  int MaxConnections = 64;
  double Timeout =
      30;  // seconds that a client may take to send its request, to read the response, or to respond to a ping
};

class Loopback {
 public:
  // Throws when the services can't start or the port is taken. The settings' callbacks run on the services' thread.
  explicit Loopback(const Settings& settings, LoopbackSettings network = {});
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
