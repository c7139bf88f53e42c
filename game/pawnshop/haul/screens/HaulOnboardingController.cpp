#include "game/pawnshop/haul/screens/HaulOnboardingController.h"

#include "engine/data/Rounding.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/currencies/CurrencySignals.h"
#include "game/onboarding/screens/TutorialScript.h"
#include "game/pawnshop/haul/HaulRules.h"
#include "game/pawnshop/haul/HaulSignals.h"
#include "game/pawnshop/tutorial/OfflineInventoryModel.h"
#include "game/pawnshop/tutorial/screens/PawnShopClips.h"

namespace Gavelon {
namespace {

using enum OnboardingActions;

using ClickOnSellBehaviour = TakingStep<OnHaulOnboardingCollectSignal>;

SignalDispatcher& Signals() { return GameServices::GetService<SignalDispatcher>(); }

void WriteFastSellScript(TutorialScript& script) {
  script.Pass(0.5);  // the haul slides in
  script.Say({TutorialSpeaker::Assistant, "Tutorial_Haul1"}, FTUEAuct1_DialogSell);
  OnboardingPlayableAsset bonus = PointAt(OnboardingElementType::HAUL_SELL_BUTTON, FTUEAuct1_DialogPawn);
  bonus.showArrow = bonus.enableClick = false;
  script.Line({TutorialSpeaker::Assistant, "Tutorial_Haul2"}).Add<WaitForClickPlayableBehaviour>(bonus);
  // The sale reports this one.
  script.Add<ClickOnSellBehaviour>(PointAt(OnboardingElementType::HAUL_SELL_BUTTON, Unassigned));
}

void WriteTruckScript(TutorialScript& script) {
  script.Say({TutorialSpeaker::Assistant, "Tutorial_Haul3"}, FTUEHaul_Pawn);
  script.Say({TutorialSpeaker::Assistant, "Tutorial_Haul4"}, FTUEHaul_Sell);
}

}  // namespace

void HaulOnboardingController::RunFastSellOnboarding() {
  Signals().Dispatch(
      OnCurrencyOfflineSetValuesSignal{{{.id = CurrencyAmounts::SoftCurrencyString, .quantity = haulBeginSc}}});
  GameServices::GetService<CurrencyModel>().SwitchToOfflineDao();  // the top bar reads the balances now
  fastSellTimeline->Play();
}

void HaulOnboardingController::RunHaulTruckOnboarding() {
  if (KvPlayerPrefs::GetOrDefault(PlayerPrefsConstants::HAS_SHOWN_HAUL_TRUCK_ONBOARDING, false)) return;
  KvPlayerPrefs::Set(PlayerPrefsConstants::HAS_SHOWN_HAUL_TRUCK_ONBOARDING, true);
  onboardingTimeline->Play();
}

Task<std::vector<ItemData>> HaulOnboardingController::FetchInventory() {
  co_return PiecesOf({{.itemId = "item817", .quantity = 1},
                      {.itemId = "item104", .quantity = 1},
                      {.itemId = "item811", .quantity = 1},
                      {.itemId = "item102", .quantity = 1}});
}

Task<std::optional<HaulSale>> HaulOnboardingController::MoveItemsAndSellExcess(std::vector<ItemData>,
                                                                               std::vector<ItemData> sold, bool isAd) {
  const HaulSale sale{.Amount = Truncate(SellModifier(isAd) * CalculatePrice(sold)), .Multiplier = SellModifier(isAd)};
  Signals().Dispatch(
      OnCurrencyOfflineChangeValueSignal{{.id = CurrencyAmounts::SoftCurrencyString, .quantity = sale.Amount}});
  OnboardingAnalytics::TriggerAction(FTUEAuct1_SellAD);
  co_return sale;
}

HaulOnboardingController& AddHaulTutorial(Object& haul) {
  auto& tutorial = haul.Add<HaulOnboardingController>();
  tutorial.fastSellTimeline = AddTutorialScript(haul, "FastSellTutorial", WriteFastSellScript);
  tutorial.onboardingTimeline = AddTutorialScript(haul, "TruckTutorial", WriteTruckScript);
  return tutorial;
}

}  // namespace Gavelon
