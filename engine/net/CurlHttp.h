#pragma once

#include <memory>

#include "engine/net/Http.h"

namespace Engine {

// Requests over real connections, which stay open for the next ones. The frame loop steps them: no thread, no waiting.
class CurlHttp final : public IHttp {
 public:
  CurlHttp();
  ~CurlHttp();

  Task<HttpResponse> Send(HttpRequest request) override;

  // Returns as soon as a connection has something to do, and after so many milliseconds at the latest. For tests over
  // real sockets, between two frames.
  void WaitForActivity(int milliseconds);

 private:
  class Client;
  std::unique_ptr<Client> client;
};

}  // namespace Engine
