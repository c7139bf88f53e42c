#pragma once

#include <memory>

#include "engine/net/Http.h"

namespace Engine {

// Sends requests over real connections, which it reuses. The frame loop polls them, without a thread or blocking.
class CurlHttp final : public IHttp {
 public:
  CurlHttp();
  ~CurlHttp();

  Task<HttpResponse> Send(HttpRequest request) override;

  // Blocks until a connection has activity or the time is up. Tests over real sockets call it between two frames.
  void WaitForActivity(int milliseconds);

 private:
  class Client;
  std::unique_ptr<Client> client;
};

}  // namespace Engine
