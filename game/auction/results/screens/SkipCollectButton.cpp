#include "game/auction/results/screens/SkipCollectButton.h"

#include <algorithm>

#include "engine/core/Scenes.h"
#include "engine/core/Waits.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/signals/GameServices.h"
#include "framework/services/localization/Localize.h"
#include "game/auction/lots/screens/LotController.h"
#include "game/auction/match/MatchAnalytics.h"
#include "game/auction/results/CollectedItem.h"

namespace Gavelon {

static constexpr double SecondsBetweenThings = 0.1;

static LotController& Lots() { return *System<Scenes>().FindFirst<LotController>(); }

static std::vector<Ref<LotItem>> JunkFirst(std::vector<Ref<LotItem>> items) {
  std::ranges::stable_partition(items, [](const Ref<LotItem>& item) {
    const ItemConfig* config = GameServices::GetService<ItemRepository>().GetConfig(item->Item.Id);
    return config && IsJunk(*config);
  });
  return items;
}

void SkipCollectButton::Created() {
  GetObject().Get<Button>()->Clicked.Listen(*this, [this] { OnButtonClicked(); });
}

void SkipCollectButton::OnButtonClicked() {
  KvApp::Audio().PlaySound("sfx_button_select");
  ProgressivelyCollectAll();
  GameServices::GetService<MatchAnalytics>().LogSkipCollect(Lots().currentCollecting);
}

// It works on copies of the display's lists, because the player and further passes take things out meanwhile.
Task<> SkipCollectButton::ProgressivelyCollectAll() {
  const Ref<StorageDisplay> display = Lots().DisplayOf(Lots().currentCollecting);
  for (const Ref<LotBox>& box : std::vector(display->Boxes())) {
    if (box->collected) continue;
    box->InvokeOnBoxClicked();
    co_await Seconds(SecondsBetweenThings);
  }
  for (const Ref<LotItem>& item : JunkFirst(display->Items())) {
    if (item->collected) continue;
    item->InvokeOnItemClicked();
    co_await Seconds(SecondsBetweenThings);
  }
}

Button& AddSkipCollectButton(WidgetParent parent, std::string name) {
  Button& button = AddButton(parent, std::move(name), Localized("ButtonSkip"), ButtonKind::Secondary);
  button.GetObject().Add<SkipCollectButton>();
  return button;
}

}  // namespace Gavelon
