#include "game/store/screens/NewProductOfferNotification.h"

#include <algorithm>

#include "engine/core/Waits.h"
#include "engine/motion/Animator.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/onboarding/OnboardingDAO.h"
#include "game/store/StoreController.h"
#include "game/store/StoreSections.h"

namespace Gavelon {

static const AnimatorController DotMotion{.States = {{.Name = "Pulse",
                                                      .Length = 0.7,
                                                      .Moves = {ScaleFrom(0.85f, 1.1f, Ease::InOutSine)},
                                                      .Loop = MoveLoop::BackAndForth}}};

void NewProductOfferNotification::Started() {
  const auto refresh = [this] {
    refreshing.Stop();
    refreshing = Refresh();
  };
  GameServices::GetService<SignalDispatcher>().AddListener<OnProductOfferViewSignal>(*this, refresh);
  refresh();
}

Task<> NewProductOfferNotification::Refresh() {
  co_await NextFrame();  // several offers may be seen in one frame
  const std::vector<StoreItemConfig> listed =
      co_await GameServices::GetService<StoreController>().GetStoreItemConfigs();
  newOfferBadge->GetObject().SetActive(GameServices::GetService<OnboardingDAO>().HasFinishedOnboarding() &&
                                       std::ranges::any_of(SectionsOf(listed), &StoreSection::IsNew));
}

NewProductOfferNotification& AddNewOfferBadge(Button& tab) {
  Box& dot = AddWidget<Box>(tab, "NewOffer").At(Anchor::UpperRight, {-26, -8}).Sized(44, 44);
  dot.Style = Theme::Surface(Theme::Brick, 22, 4);
  dot.Style.borderColor = Theme::Cream;
  dot.GetObject().Add<Animator>(DotMotion);
  dot.GetObject().SetActive(false);
  auto& notification = tab.GetObject().Add<NewProductOfferNotification>();
  notification.newOfferBadge = dot;
  return notification;
}

}  // namespace Gavelon
