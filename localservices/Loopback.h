#pragma once

#include <functional>
#include <memory>
#include <string>

#include "localservices/Services.h"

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
  double Silence = 30;  // seconds that a client may take for a request, or to read its answer
};

class Loopback {
 public:
  // Throws when the services can't start or the port is taken.
  explicit Loopback(Settings settings, LoopbackSettings network = {});
  ~Loopback();

  int Port() const;
  std::string Address() const { return "http://127.0.0.1:" + std::to_string(Port()); }

  // Runs the work on the thread of the services, after the call that they are at.
  void Post(std::function<void(Services&)> work);

 private:
  struct Network;
  std::unique_ptr<Network> network;
};

}  // namespace LocalServices
