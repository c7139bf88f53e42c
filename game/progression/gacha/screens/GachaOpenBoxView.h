#pragma once

#include <vector>

#include "engine/motion/Timeline.h"
#include "engine/ui/Widgets.h"
#include "game/core/config/RewardConfig.h"
#include "game/progression/gacha/GachaSignals.h"
#include "game/progression/gacha/screens/GachaRewardCard.h"
#include "game/progression/gacha/screens/LootBox.h"

namespace Gavelon {

// The reveal of a chest, which begins with a GachaOpenBoxSignal: see RevealChest. The chest falls; a tap opens it, and
// its first card rises; each further tap brings the next one, and the last taps show all cards in a grid and close it.
//
// - It consists of three timelines: `begin`, `middle` for each card after the first, and `end`.
// - A pause of a timeline waits for a tap or a key. In between, the back key skips to the end.
// - The balances on the screen change only at the end, so that no card is given away.
class GachaOpenBoxView final : public Component {
 public:
  Ref<Widget> darkness;
  Ref<Widget> stage;  // all that an impact shakes
  Ref<LootBox> chest;
  Ref<Image> rays;
  Ref<Image> beam;       // the light from the open chest
  Ref<Label> cardsLeft;  // in the chest
  Ref<Widget> earningGrid;
  Ref<Label> title;  // of the grid
  Ref<Label> hint;

  void Created() override;
  void Destroyed() override;

  void SetWaiting(bool isWaiting);  // for a tap

 private:
  Task<> OpenBox(GachaOpenBoxSignal signal);
  Task<> PlaySequence(GachaOpenBoxSignal signal);
  Task<> Play(Ref<Timeline> timeline);
  void HandleBackKey();

  // Steps of the timelines
  void Fall();
  void Open();
  void ShineLight();
  void ShowNextCard();
  void FlipCard();
  void CountCardsLeft();
  void RemoveCard();
  void RemoveChest();
  void DealCards();
  void Leave();

  std::string asset;
  std::vector<RewardConfig> rewards;
  size_t nextReward = 0;
  Ref<GachaRewardCard> card;
  std::vector<Ref<GachaRewardCard>> dealt;  // one for each reward

  Ref<Timeline> begin, middle, end;
  Ref<Timeline> current;
  bool isWaiting = true;  // until the chest is opened, the back key does nothing
  bool skipsToEnd = false;
};

void BuildGachaOpen(Object& root);

}  // namespace Gavelon
