#include "localservices/rooms/Rooms.h"

#include "engine/data/Record.h"

namespace LocalServices {

Rooms::~Rooms() {
  for (const auto& channel : channels) channel->Close(CloseCodes::Cut);
}

Connection Rooms::Connect() { return Connection(channels.emplace_back(std::make_shared<Channel>())); }

void Rooms::Step() {
  const bool cut = !channels.empty() && troubles.Take(RoomTrouble::Cut);
  for (const auto& channel : channels) {
    if (cut) channel->Close(CloseCodes::Cut);
    if (channel->ToServer.empty()) continue;
    channel->Send(Engine::JsonObject("type", "error", "message", "There is no such seat"));
    channel->Close(CloseCodes::Refused);
  }
  std::erase_if(channels, [](const auto& channel) { return !channel->IsOpen(); });
}

}  // namespace LocalServices
