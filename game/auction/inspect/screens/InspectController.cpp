/*
 * Turns a touch into a timed look at a thing and into figures for the match. The touch is raycast
 * to a prop; one task then enlarges and scans it, waits, and shows the price tag before both are
 * undone together. A guard object in that task's frame restores the prop if the task is dropped
 * midway. The statistics live on the signal board, so they outlast this controller and gather over
 * the lots.
 */
#include "game/auction/inspect/screens/InspectController.h"

#include "engine/core/Scenes.h"
#include "engine/core/Waits.h"
#include "engine/data/Random.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalBoard.h"
#include "framework/services/localization/Localization.h"
#include "framework/services/remoteconfig/IRemoteConfig.h"
#include "game/auction/lots/screens/ScanEffect.h"
#include "game/auction/match/InspectAnalyticsSignal.h"
#include "game/auction/match/screens/Match.h"
#include "game/onboarding/OnboardingAnalytics.h"

namespace Gavelon::Auction::Inspect {

namespace {

constexpr double TipSeconds = 1;
constexpr int ItemTipCount = 7;

std::string LocalizeItemPrice(int price) {
  return Localization::GetAndFormat(Format("InspectDefaultItemTip{0}", Random().Int(1, ItemTipCount + 1)), price);
}

std::string LocalizeBoxPrice() { return Localization::Get("InspectBoxItemTip1"); }

// Changes the match's statistics, which the first inspect phase puts on the board.
void UpdateStatistics(const auto& change) {
  auto& board = GameServices::GetService<SignalBoard>();
  const auto known = board.Look<InspectAnalyticsSignal>();
  InspectAnalyticsSignal statistics = known ? *known : InspectAnalyticsSignal();
  change(statistics);
  board.Publish(std::move(statistics));
}

// Enlarges and scans a prop. However the inspection ends, the prop returns to its normal look.
class ItemInspect {
 public:
  explicit ItemInspect(LotProp& prop) : animator(prop.animator), scan(AddScanEffect(*prop.picture)) {}
  ItemInspect(const ItemInspect&) = delete;
  // After a full inspection isEnlarged is already false, so no second InspectOut is sent. It is
  // sent when the task ends between EnlargeItem and ReduceItem.
  ~ItemInspect() {
    if (scan) scan->GetObject().Destroy();
    if (animator && isEnlarged) animator->SetTrigger("InspectOut");
  }

  void EnlargeItem() {
    scan->EnableScanEffect();
    Resize(true);
  }
  // Not a coroutine: the shrinking starts at the call, and the returned task is that of the scan's
  // end.
  Task<> ReduceItem() {
    Resize(false);
    return scan->StopScanEffect();
  }

 private:
  void Resize(bool enlarge) {
    isEnlarged = enlarge;
    animator->SetTrigger(enlarge ? "InspectIn" : "InspectOut");
    KvApp::Audio().PlaySound("sfx_pre_game_scan_iten");
  }

  Ref<Animator> animator;
  Ref<ScanEffect> scan;
  bool isEnlarged = false;
};

}  // namespace

void InspectController::Started() {
  lotIndex = Room().GetCurrentLotIndex();
  times.emplace(GameServices::GetService<RarityRepository>(), KvApp::RemoteConfig().GetValue("InspectRemoteConfig"));
  // Adding 0 gives the lot its entry at once, so a lot in which nothing gets inspected still has
  // one.
  UpdateStatistics([&](InspectAnalyticsSignal& statistics) { statistics.AddInspectByRarity(lotIndex, "", 0); });
}

void InspectController::PointerDown(Vector2 point) {
  for (const Card* hit : System<Scenes>().FindFirst<WorldView>()->Raycast(point)) {
    LotProp* prop = hit->GetObject().Get<LotProp>();
    // The first hit that has a prop answers, even if it just refuses, so things behind it get
    // nothing.
    if (!prop) continue;
    if (inspection.IsRunning()) return prop->Refuse();
    LotItem* item = hit->GetObject().Get<LotItem>();
    // A box has no inspect time and bypasses InspectItem, so it isn't counted.
    inspection = item ? InspectItem(*item) : Inspect(*prop, 0, LocalizeBoxPrice());
    return;
  }
}

Task<> InspectController::InspectItem(Ref<LotItem> item) {
  const ItemConfig* config = GameServices::GetService<ItemRepository>().GetConfig(item->Item.Id);
  // An id without a config ends here, before the prop is enlarged.
  if (!config) co_return;
  const bool isRepeated = itemsInspected.contains(config->Id);
  co_await Inspect(item, isRepeated ? 0 : times->GetItemInspectTime(*config), LocalizeItemPrice(config->Price));
  CountInspection(*config, isRepeated);
}

// The prop and the tip are taken by value, since the coroutine outlives its caller's temporaries.
Task<> InspectController::Inspect(Ref<LotProp> prop, float inspectTime, std::string tip) {
  ItemInspect look(*prop);
  look.EnlargeItem();
  co_await Seconds(inspectTime);
  price->Show(*prop->body, tip);
  co_await Seconds(TipSeconds);
  // Starting Hide before waiting for the scan lets the tag and the prop go back at the same time.
  // Until both are done, other touches are refused.
  const Task<> hiding = price->Hide();
  co_await look.ReduceItem();
  co_await hiding;
}

// Two looks at one item give one item and one repeat: the first adds the id and a count for its
// rarity, the second raises repeatedInspects alone. The onboarding event also goes with first
// looks only.
void InspectController::CountInspection(const ItemConfig& item, bool isRepeated) {
  if (isRepeated) return UpdateStatistics([](InspectAnalyticsSignal& statistics) { ++statistics.repeatedInspects; });
  itemsInspected.insert(item.Id);
  UpdateStatistics([&](InspectAnalyticsSignal& statistics) {
    statistics.AddInspectedItemId(item.Id);
    statistics.AddInspectByRarity(lotIndex, item.Rarity, 1);
  });
  if (Match::GetInstance()->IsOnboarding())
    OnboardingAnalytics::TriggerOptionalAction(OnboardingActions::FTUEAuct1_InspectTap);
}

}  // namespace Gavelon::Auction::Inspect
