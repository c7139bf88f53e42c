#include "game/pawnshop/tutorial/screens/OfflinePawnShopController.h"

#include <algorithm>

#include "engine/core/Waits.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "framework/core/ui/KvBackKeyManager.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/currencies/CurrencySignals.h"
#include "game/onboarding/OnboardingSignals.h"
#include "game/onboarding/screens/TutorialScript.h"
#include "game/pawnshop/shop/PawnShopConfig.h"
#include "game/pawnshop/tutorial/screens/PawnShopClips.h"

namespace Gavelon {

static constexpr int FirstSale = 165;  // what the wheel offers

static void ChangeBalances(int coins, int energy) {
  auto& dispatcher = GameServices::GetService<SignalDispatcher>();
  dispatcher.Dispatch(OnCurrencyOfflineChangeValueSignal{{CurrencyAmounts::SoftCurrencyString, coins}});
  dispatcher.Dispatch(OnCurrencyOfflineChangeValueSignal{{CurrencyAmounts::EnergyString, energy}});
}

void OfflinePawnShopController::Created() {
  auto& dispatcher = GameServices::GetService<SignalDispatcher>();
  stock.emplace(std::vector<OfflineInventoryItem>{{.itemId = "item317", .quantity = 1}});
  model.emplace(dispatcher, *stock);
  GameServices::RegisterService<IPawnShopController>(*this);
  dispatcher.AddListener<OnPawnShopOnboardingLastStepSignal>(
      *this, [] { KvPlayerPrefs::Set(PlayerPrefsConstants::HAS_SHOWN_PAWNSHOP_ONBOARDING, true); });
  dispatcher.AddListener<OnPawnShopOnboardingFinish>(*this, [this] { timeline->Stop(); });
  // The top bar counts to the new balances when the tablet has sold.
  dispatcher.AddListener<RouletteAcceptOfferSignal>(*this, [this] { ChangeBalances(unpaidCoins, unpaidEnergy); });
  KvBackKeyManager::Instance().RegisterRecurringBackKeyEvent(*this, [] {});  // the script says how to leave
  TakeFirstSale();
}

// The sale isn't real, so it must end at the player's own balances: while the shop opens, the top bar loses what the
// customer will pay.
Task<> OfflinePawnShopController::TakeFirstSale() {
  auto& currencyModel = GameServices::GetService<CurrencyModel>();
  const auto balances = co_await currencyModel.Get();
  unpaidCoins = std::min(FirstSale, balances->SoftCurrency);
  unpaidEnergy = std::min(GameServices::GetService<PawnShopRepository>().GetConfig().energyEarned, balances->Energy);
  ChangeBalances(-unpaidCoins, -unpaidEnergy);
  currencyModel.SwitchToOfflineDao();  // the top bar shows them at once, without counting
}

Task<> OfflinePawnShopController::Begin() {
  co_await Seconds(0.1);  // the counter opens
  timeline->Play();
}

namespace {

using enum OnboardingElementType;
using enum OnboardingActions;

TutorialLine Vesk(std::string textKey) { return {TutorialSpeaker::Assistant, std::move(textKey)}; }

void WritePawnShopScript(TutorialScript& script) {
  script.Say(Vesk("Tutorial_PawnShop1"), FTUEPawn_MikePresent1);
  script.Say(Vesk("Tutorial_PawnShop2"), FTUEPawn_MikePresent2);

  script.Line(Vesk("Tutorial_PawnShop3"))
      .Add<SeeItemsPlayableBehaviour>(PointAt(PAWN_SHOP_SEE_ITEMS, FTUEPawn_Sellitems));
  script.Line(Vesk("Tutorial_PawnShop4")).Add<InventoryOpenBehaviour>(PointAt(PAWN_SHOP_FIRST_SLOT, FTUEPawn_Slot));
  script.Line(Vesk("Tutorial_PawnShop5"))
      .Add<InventorySelectItemBehaviour>(PointAt(PAWN_SHOP_FIRST_INVENTORY_ITEM, FTUEPawn_Item), true);
  script.Add<PlayerSellBehaviour>(PointAt(PAWN_SHOP_INVENTORY_SELL_BUTTON, FTUEPawn_SellBtn), true);
  script.Line(Vesk("Tutorial_PawnShop6"))
      .Add<PlayerBackToPawnShopBehaviour>(PointAt(PAWN_SHOP_BACK_BUTTON, FTUEPawn_BkBtn));

  script.Line(Vesk("Tutorial_PawnShop7"))
      .Add<PlayerHurryBehaviour>(PointAt(PAWN_SHOP_HURRY_BUTTON, FTUEPawn_MikeWaitClient));
  OnboardingPlayableAsset confirmation = PointAt(PAWN_SHOP_HURRY_CONFIRMATION, FTUEPawn_MikeWaitAD);
  confirmation.showArrow = false;  // it would lie on the message
  script.Add<PlayerHurryPopupBehaviour>(confirmation);

  OnboardingPlayableAsset customer = PointAt(PAWN_SHOP_CUSTOMER, FTUEPawn_Client);
  customer.showHighlight = customer.enableClick = false;  // the customer glows, and any tap will do
  script.Line(Vesk("Tutorial_PawnShop8")).Add<CustomerSelectBehaviour>(customer);
  OnboardingPlayableAsset offer = PointAt(PAWN_SHOP_TABLET, FTUEPawn_MikeClient);
  offer.showArrow = offer.enableClick = false;
  script.Line(Vesk("Tutorial_PawnShop9")).Add<WaitForClickPawnShopBehaviour>(offer);

  script.Add<OpenRouletteBehaviour>(PointAt(PAWN_SHOP_OVERTAX_BUTTON, FTUEPawn_OvertaxBtn));
  script.Add<WaitForOpenRouletteBehavior>(OnboardingPlayableAsset{.shouldLogAnalytics = false});
  script.Add<SpinRouletteBehaviour>(PointAt(PAWN_SHOP_SPIN_ROULETTE_BUTTON, FTUEPawn_WheelSpin));
  script.Add<WaitForRouletteBehavior>(OnboardingPlayableAsset{.analyticsTrigger = FTUEPawn_WheelResult});
  script.Line(Vesk("Tutorial_PawnShop10"))
      .Add<PlayerAcceptOfferBehavior>(PointAt(PAWN_SHOP_ACCEPT_ROULETTE_OFFER_BUTTON, FTUEPawn_MikeDeal));

  script.Pass(2);  // the money is counted
  script.Line(Vesk("Tutorial_PawnShop11"))
      .Add<PawnShopOnboardingFinishedBehaviour>(PointAt(LOBBY_AUCTION_BUTTON, FTUEPawn_MikeNext));
}

}  // namespace

void BuildOfflinePawnShop(Object& root) {
  auto& shop = root.Add<OfflinePawnShopController>();
  shop.timeline = AddTutorialScript(root, "PawnShopTutorial", WritePawnShopScript);
}

}  // namespace Gavelon
