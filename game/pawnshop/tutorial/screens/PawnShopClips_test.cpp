#include "game/pawnshop/tutorial/screens/PawnShopClips.h"

#include <gtest/gtest.h>

#include "testing/GameStage.h"

namespace Gavelon {
namespace {

struct PawnShopClips : testing::Test {
  PawnShopClips() {
    System<Scenes>().Register("Clip", [this](Object& root) { timeline = root.Add<Timeline>(); });
  }

  // Plays one clip, and says after each of the records whether it lets the timeline play on.
  template <class Clip, class Record, class... Settings>
  std::string Play(const std::vector<Record>& records, Settings... settings) {
    stage.Open("Clip");
    timeline->Add<Clip>(0.1, 1, settings...);
    board.Publish(records[0]);  // before the clip begins
    timeline->Play();
    stage.Pass(0.2);
    std::string result = timeline->Speed() > 0 ? "done" : "waits";
    for (std::size_t i = 1; i < records.size(); ++i) {
      board.Publish(records[i]);
      result += timeline->Speed() > 0 ? " done" : " waits";
    }
    return result + (board.HasPublishedSignal<Record>() ? "" : ", taken");
  }

  Testing::GameStage stage;
  SignalBoard& board = stage.GetService<SignalBoard>();
  Ref<Timeline> timeline;
};

TEST_F(PawnShopClips, ASelectionMustBeCompleteAndASaleMustEmptyTheStock) {
  using Selection = OnInventoryItemSelectedSignal;
  const OnboardingPlayableAsset step{.shouldLogAnalytics = false};
  const std::vector<Selection> selections{{}, {.MaxAvailableSelected = true}, {.AllItemsSelected = true}};
  EXPECT_EQ((Play<InventorySelectItemBehaviour>(selections, step, true)), "waits waits done");
  EXPECT_EQ((Play<InventorySelectItemBehaviour>(selections, step, false, true)), "waits done done");
  EXPECT_EQ((Play<InventorySelectItemBehaviour>(selections, step)), "waits done done") << "any change will do";

  using Sale = OnPawnShopSellItemSignal;
  EXPECT_EQ((Play<PlayerSellBehaviour>(std::vector<Sale>{{false}, {false}, {true}}, step, true)),
            "waits waits done, taken");
  EXPECT_EQ((Play<PlayerSellBehaviour>(std::vector<Sale>{{false}}, step)), "done, taken");
  using Claim = OnPawnShopClaimItemSignal;
  EXPECT_EQ((Play<PlayerClaimBehaviour>(std::vector<Claim>{{false}, {true}}, true)), "waits done, taken");
}

}  // namespace
}  // namespace Gavelon
