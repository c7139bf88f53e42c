#include "game/progression/gacha/screens/GachaReveal.h"

#include <set>
#include <string>

#include "engine/core/Lock.h"
#include "engine/core/Scenes.h"
#include "engine/core/Waits.h"
#include "engine/data/Format.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/core/analytics/AnalyticsService.h"
#include "game/core/constants/AnalyticsConstants.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/progression/gacha/GachaController.h"
#include "game/progression/gacha/GachaSignals.h"

namespace Gavelon {
namespace {

// The reveals over one screen. They end with it.
class RevealQueue final : public Component {
 public:
  Task<> Play(GachaOpenResponse opened) {
    const Subscription playing = co_await turn;
    if (!revealed.insert(opened.Claim.Key).second) co_return;  // the player has tapped again before the response
    const Ref<Object> scene = co_await System<Scenes>().LoadAdditive(SceneNameConstants::GachaOpen);
    if (!scene) co_return;
    GameServices::GetService<AnalyticsService>().UpdateCurrentScreen(ScreenAnalyticConstants::GachaOpenScreen);
    GameServices::GetService<SignalDispatcher>().Dispatch(
        GachaOpenBoxSignal{opened.Rewards.gachaRewards, opened.Rewards.currencies, opened.Config});
    co_await Until([=] { return !scene; });
    EarnedClaims::Settle(opened.Claim);
  }
  Task<> PlayWhenOpened(Task<std::optional<GachaOpenResponse>> opening, Ref<Owner> popup = nullptr) {
    const auto opened = co_await opening;
    co_await Until([=] { return !popup; });
    if (opened) co_await Play(*opened);
  }

 private:
  Lock turn;
  std::set<std::string> revealed;  // the keys of the claims
};

RevealQueue& Queue() {
  Object& screen = System<Scenes>().ActiveRoot();
  auto* queue = screen.Get<RevealQueue>();
  return queue ? *queue : screen.Add<RevealQueue>();
}

}  // namespace

Task<> RevealChest(GachaOpenResponse opened) { return Queue().Play(std::move(opened)); }

void RevealChestAfter(Ref<Owner> popup, Task<std::optional<GachaOpenResponse>> opening) {
  Queue().PlayWhenOpened(std::move(opening), popup);
}

Task<std::optional<GachaOpenResponse>> RevealChestSoon(Ref<Patience> patience,
                                                       Task<std::optional<GachaOpenResponse>> opening) {
  auto opened = co_await patience->Await(opening);
  if (opened)
    co_await RevealChest(*opened);
  else
    Queue().PlayWhenOpened(opening);
  co_return opened;
}

Task<int> OpenAndRevealChests(Ref<Patience> patience, std::string screen, std::string chestId, int atMost) {
  auto& chests = GameServices::GetService<GachaController>();
  int seen = 0;
  while (seen < atMost && co_await patience->Await(chests.GetGachaAmount(chestId)) > 0) {
    const auto opened = co_await RevealChestSoon(patience, chests.OpenGachaById(chestId));
    if (!opened) break;
    KvDebug::Log(Format("[{0}] OpenChest result={1}", screen, ToJson(opened->Rewards.gachaRewards)));
    ++seen;
  }
  co_return seen;
}

}  // namespace Gavelon
