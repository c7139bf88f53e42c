#pragma once

#include <memory>
#include <string>

#include "engine/core/Component.h"
#include "game/auction/room/IAuctionRoom.h"

namespace Gavelon {

// The open match, as its screens see it: its room, its players, and the pauses that several screens keep. The children
// of its object stay for the whole match; other screens are scenes of their own.
//
//   ShowPrice(Room().GetCurrentBidValue());
//   cancelButton->GetObject().SetActive(!Match::GetInstance()->IsOnboarding());
class Match : public Component {
 public:
  // Empty while no match is open.
  static Ref<Match> GetInstance() { return instance; }

  // In seconds.
  static constexpr double auctionInspectDelay = 2;    // from a lot's opening to its screens
  static constexpr double AuctioneerFinishDelay = 2;  // from a sale to its panel
  static constexpr double LotFinishedDelay = 4;       // the panel stays

  // The room keeps its last state after the match, for the results.
  IAuctionRoom& Room() const { return *room; }

  // Whether it is the tutorial's match.
  virtual bool IsOnboarding() const { return false; }
  bool CanGotoResult = true;  // false: a lot that is collected waits for the tutorial's script

  bool IsLocalPlayer(const PlayerData& player) const;
  // The id for ShowPlayerAvatar.
  std::string GetPlayerAvatarId(const PlayerData& player) const;
  // Finishes when the opponents' pictures have been drawn.
  const Task<>& OpponentAvatars() const { return opponentAvatars; }

 protected:
  // A derived class sets these when it opens the match.
  static inline Ref<Match> instance;
  std::shared_ptr<IAuctionRoom> room;
  Task<> opponentAvatars;
};

// The room of the open match.
inline IAuctionRoom& Room() { return Match::GetInstance()->Room(); }

}  // namespace Gavelon
