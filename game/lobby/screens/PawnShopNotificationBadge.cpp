#include "game/lobby/screens/PawnShopNotificationBadge.h"

#include <algorithm>
#include <optional>

#include "engine/core/Waits.h"
#include "engine/motion/Tween.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/core/api/RequestSignals.h"
#include "game/core/api/ServerClock.h"
#include "game/core/constants/ContentConstants.h"
#include "game/core/lobby/LobbySignals.h"
#include "game/pawnshop/shop/IPawnShopModel.h"
#include "game/pawnshop/shop/PawnShopSignals.h"
#include "game/progression/milestones/MilestoneProgressionModel.h"
#include "game/progression/milestones/MilestoneSignals.h"

namespace Gavelon {

static std::optional<DateTime> NextEnd(const std::vector<SellTimerStatus>& timers) {
  std::optional<DateTime> next;
  for (const SellTimerStatus& timer : timers)
    if (!timer.IsFinished(System<ServerClock>().UtcNow()))
      next = std::min(next.value_or(timer.TimerEnd), timer.TimerEnd);
  return next;
}

void PawnShopNotificationBadge::Started() {
  auto& dispatcher = GameServices::GetService<SignalDispatcher>();
  dispatcher.AddListener<OnLobbyPawnShopGainFocus>(*this, [this] {
    pawnShopFocus = true;
    Refresh();
  });
  dispatcher.AddListener<OnLobbyPawnShopLoseFocus>(*this, [this] {
    pawnShopFocus = false;
    Refresh();
  });
  dispatcher.AddListener<OnUpdatePawnShopSignal>(*this, [this] { Refresh(); });
  dispatcher.AddListener<InventoryAndCurrenciesSignal>(*this, [this] { Refresh(); });  // a haul has been unloaded
  dispatcher.AddListener<MilestoneUnlockedSignal>(*this, [this] { Refresh(); });
  Refresh();
}

void PawnShopNotificationBadge::Refresh() {
  following.Stop();
  if (pawnShopFocus || GameServices::GetService<MilestoneProgressionModel>().IsLocked(UnlockId::Pawnshop))
    SetBadge(NotificationBadge::None);
  else
    following = FollowTimers();
}

Task<> PawnShopNotificationBadge::FollowTimers() {
  auto& shop = GameServices::GetService<IPawnShopModel>();
  for (;;) {
    const std::optional<DateTime> nextEnd = NextEnd(co_await shop.GetCurrentSellTimers());
    const bool hasFinished = co_await shop.HasFinishedTimers();
    const bool canSell = co_await shop.CanSellItems();
    SetBadge(!canSell      ? NotificationBadge::None
             : hasFinished ? NotificationBadge::RequireCollect
                           : NotificationBadge::RequireSell);
    if (!nextEnd) co_return;
    co_await Until([nextEnd] { return System<ServerClock>().UtcNow() > *nextEnd; });
  }
}

void PawnShopNotificationBadge::SetBadge(NotificationBadge badge) {
  const auto show = [this](Image& picture, bool isShown) {
    if (picture.GetObject().IsSelfActive() == isShown) return;
    picture.GetObject().SetActive(isShown);
    picture.GetObject().Scale = {0, 0, 1};
    TweenTo(*this, picture.GetObject(), &Object::Scale, {1, 1, 1}, Theme::Smooth).SetEase(Ease::OutBack);
  };
  show(*collectPicture, badge == NotificationBadge::RequireCollect);
  show(*sellPicture, badge == NotificationBadge::RequireSell);
}

PawnShopNotificationBadge& AddPawnShopBadge(Button& tab) {
  auto& badge = tab.GetObject().Add<PawnShopNotificationBadge>();
  const auto addPicture = [&](const char* name, const char* key) -> Image& {
    Image& picture = AddImage(tab, name, key).At(Anchor::UpperRight, {-14, -10}).Sized(68, 68);
    picture.GetObject().SetActive(false);
    return picture;
  };
  badge.collectPicture = addPicture("CollectBadge", "softcurrency");
  badge.sellPicture = addPicture("SellBadge", "Powers/buy_more");
  return badge;
}

}  // namespace Gavelon
