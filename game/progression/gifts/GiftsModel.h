#pragma once

#include <boost/describe/class.hpp>
#include <string>
#include <vector>

#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "game/Gavelon.h"

namespace Gavelon {

class GameApiClient;

// A gift that the server has given to the player. Its rewards are in the GiftRepository.
struct GiftsResponse {
  std::string id;
  std::string user;
  bool notified = false;  // the player has seen it
};
BOOST_DESCRIBE_STRUCT(GiftsResponse, (), (id, user, notified))

// The gifts of the player. The server has granted their rewards; the game only shows each gift once.
class GiftsModel : public Owner {
 public:
  explicit GiftsModel(GameApiClient& client) : api(client) {}

  // Throws as GameApiClient does. A profile without a list of gifts is logged and gives none.
  Task<std::vector<GiftsResponse>> GetGifts();
  // Returns at once. A report that fails for good is logged, and the gift shows again next time.
  void MarkGiftAsNotified(std::string giftId) { ReportAsNotified(std::move(giftId)); }

 private:
  Task<> ReportAsNotified(std::string giftId);

  GameApiClient& api;
};

}  // namespace Gavelon
