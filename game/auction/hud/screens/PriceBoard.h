#pragma once

#include "engine/motion/Animator.h"
#include "engine/ui/Widgets.h"
#include "game/auction/match/screens/Match.h"

// The board over the bid button: the lot's price, the count of "going once, going twice", and the lot's number.

namespace Gavelon {

// The standing price. It pops at each bid.
class BidValueUI final : public Component {
 public:
  Ref<Label> bidValueTxt;
  Ref<Animator> animator;

  void Enabled() override;
  void Started() override { ResetBidValueText(); }

 private:
  void SetBidValue(int value) { bidValueTxt->SetText(std::to_string(value)); }
  void ResetBidValueText() { SetBidValue(Room().GetCurrentBidValue()); }
  void OnBid(int value);
};

// Shows 1 at "going once" and 2 at "going twice". A bid and the sale hide it.
class CountdownPanelUI final : public Component {
 public:
  Ref<Label> CountdownTxt;
  Ref<Animator> animator;

  void Enabled() override;

 private:
  void Show(int dole);
};

class CurrentLotTextUI final : public Component {
 public:
  Ref<Label> text;

  void Created() override;
  void Started() override { UpdateLotCounter(Room().GetCurrentLotIndex(), Room().GetLotCount()); }

 private:
  void UpdateLotCounter(int lotIndex, int lotCount);
};

Widget& AddPriceBoard(WidgetParent parent);

}  // namespace Gavelon
