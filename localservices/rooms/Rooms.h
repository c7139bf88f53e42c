#pragma once

#include <memory>
#include <vector>

#include "localservices/Trouble.h"
#include "localservices/rooms/Connection.h"

namespace LocalServices {

// The room server.
class Rooms {
 public:
  explicit Rooms(Troubles& scripts) : troubles(scripts) {}
  ~Rooms();

  Connection Connect();
  void Step();

 private:
  Troubles& troubles;
  std::vector<std::shared_ptr<Channel>> channels;
};

}  // namespace LocalServices
