#include "game/auction/tutorial/screens/FirstAuctionScript.h"

#include "game/auction/match/screens/HudLayout.h"
#include "game/auction/tutorial/FirstAuction.h"
#include "game/auction/tutorial/screens/AuctionClips.h"
#include "game/core/config/GameConfig.h"

namespace Gavelon {

using enum OnboardingActions;
using enum OnboardingElementType;

namespace {

constexpr int Morton = 0;

// In seconds.
constexpr double Thinking = 1.6;   // before a rival's next bid
constexpr double Frenzy = 0.8;     // the same in the second lot, which the player mostly watches
constexpr double Counting = 2;     // between "going once", "going twice" and the sale
constexpr double Sale = 6;         // the sale and its panel
constexpr double CameraMove = 2;   // to the next lot
constexpr double Remark = 4;       // a line that doesn't wait for a tap
constexpr double HeadStart = 1.8;  // of a remark, so that it is over when the countdown needs its place

TutorialLine Says(std::string key) { return {TutorialSpeaker::Morton, std::move(key), HudLayout::BottomHeight}; }
// While the player looks at the things or collects them, he covers none.
TutorialLine SaysBelow(std::string key) { return {TutorialSpeaker::Morton, std::move(key)}; }

double InspectSeconds() {
  return GameServices::GetService<GameConfigRepository>().GetConfig().InspectDuration / 1000.0;
}

// The player looks at the things of the lot until the countdown ends.
void Inspect(TutorialScript& script, int lotIndex) {
  script.Pass(HeadStart).Do<LotStatusBehaviour>(LotStatus::INSPECT, lotIndex).Pass(InspectSeconds());
}

void Sell(TutorialScript& script, int lotIndex, double pause = Counting) {
  for (const int count : {1, 2}) script.Pass(pause).Do<DoleBehaviour>(count);
  script.Pass(pause).Do<LotStatusBehaviour>(LotStatus::FINISHED, lotIndex);
}

void WaitForBid(TutorialScript& script, std::string key) {
  script.Line(Says(std::move(key))).Add<PlayerBidBehaviour>(PointAt(AUCTION_BID_BUTTON, Unassigned));
}

// Morton bids twice, and then lets the player have it for 300.
void PlayLuckyLot(TutorialScript& script) {
  script.Report(FTUEAuct1_AuctionStart).Line(SaysBelow("Tutorial_Auction_Inspect"), Remark).FreePlay();
  Inspect(script, 0);
  script.EndFreePlay().Report(FTUEAuct1_InspectSwipe);

  script.Do<LotStatusBehaviour>(LotStatus::PLAY, 0).Do<EnemyBidBehaviour>(Morton);
  WaitForBid(script, "Tutorial_Auction_Bid1");
  script.Pass(Thinking).Do<EnemyBidBehaviour>(Morton);
  WaitForBid(script, "Tutorial_Auction_Bid2");

  script.Pass(Thinking).Line(Says("Tutorial_Auction_LetWin"), Remark).Report(FTUEAuct1_MortonLetWin);
  Sell(script, 0);
}

// It begins with the bidding. Six bids, so that the next one is beyond the player's money, whether or not the player
// has bid in between.
void PlayPoorLot(TutorialScript& script) {
  script.Line(Says("Tutorial_Auction_Master"), Remark).FreePlay().Pass(HeadStart);
  script.Do<LotStatusBehaviour>(LotStatus::PLAY, 1).Pass(Thinking);
  for (const int opponent : {1, Morton, 2, Morton, 1, Morton}) script.Do<EnemyBidBehaviour>(opponent).Pass(Frenzy);
  script.Line(Says("Tutorial_Auction_Broke"), Remark);
  Sell(script, 1, Remark / 3);
  script.EndFreePlay();
}

void Collect(TutorialScript& script) {
  OnboardingPlayableAsset things{.showArrow = true,
                                 .enableClick = false,  // all of them can be tapped, so none is lifted
                                 .highlightedElements = {AUCTION_THING_TO_COLLECT},
                                 .analyticsTrigger = FTUEAuct1_GotEpic};
  script.Line(Says("Tutorial_Auction_Tease")).Report(FTUEAuct1_MortonTease).Add<WaitLotCollectStartBehaviour>();
  script.FreePlay().Line(SaysBelow("Tutorial_Auction_Collect")).Add<WaitCollectItemBehaviour>(things, FirstEpicItem);
  script.Say(SaysBelow("Tutorial_Auction_Luck"), FTUEAuct1_MortonLuck);
  script.Say(SaysBelow("Tutorial_Auction_NextTime"), FTUEAuct1_MortonNextTime);

  things.shouldLogAnalytics = false;
  script.Do<AuctionControllerBehaviour>(AuctionControllerActionKind::SET_CAN_GOTO_RESULT_TRUE)
      .Add<WaitLotCollectAllBehaviour>(things)
      .EndFreePlay();
}

}  // namespace

void WriteFirstAuction(TutorialScript& script) {
  script.Say({TutorialSpeaker::MortonStanding, "Tutorial_Auction_Present"}, FTUEAuct1_MortonPresent);
  script.Say({TutorialSpeaker::MortonStanding, "Tutorial_Auction_Boast"}, FTUEAuct1_MortonAnim);
  PlayLuckyLot(script);
  script.Pass(Sale).Do<LotMoveToNextBehaviour>(1).Pass(CameraMove);
  PlayPoorLot(script);
  Collect(script);
}

}  // namespace Gavelon
