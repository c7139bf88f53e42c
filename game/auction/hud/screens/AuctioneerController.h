#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/motion/Animator.h"
#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The root of "AuctioneerUI": the auctioneer of one lot, who calls for bids, counts down and announces the sale.
class AuctioneerController final : public Component {
 public:
  // His figure, his gavel and his bubble move independently. Each gets every trigger, and ignores those it lacks.
  std::vector<Ref<Animator>> animators;
  Ref<Label> valueTxt;

  void Enabled() override;

 private:
  void OnLotStarted();
  void OnPriceChanged();
  void OnCountdown(int dole);
  void OnLotFinished(const std::string& winnerName);
  Task<> FirstBid();
  Task<> PriceUpSound();
  void AskForNextBid();
  void Say(std::string_view key, std::string_view value = {});
  void SetTrigger(std::string_view name);

  bool auctioneerFeverStarted = false;  // he is counting down
  TaskGroup firstBid;
};

void BuildAuctioneerUI(Object& root);

}  // namespace Gavelon
