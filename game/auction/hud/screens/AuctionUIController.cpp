#include "game/auction/hud/screens/AuctionUIController.h"

#include "engine/core/Scenes.h"
#include "engine/core/Waits.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalBoard.h"
#include "game/auction/hud/SoldLot.h"
#include "game/auction/hud/screens/BidButtonUI.h"
#include "game/auction/hud/screens/EmojiGroupButtonUI.h"
#include "game/auction/hud/screens/PriceBoard.h"
#include "game/auction/hud/screens/ZoomControl.h"
#include "game/auction/match/screens/HudLayout.h"
#include "game/auction/match/screens/Match.h"
#include "game/auction/powers/screens/PowerButtonUI.h"
#include "game/auction/powers/screens/PowerHud.h"
#include "game/auction/room/AuctionSignals.h"
#include "game/onboarding/screens/TutorialTarget.h"

namespace Gavelon {
namespace {

constexpr float BelowScreen = -HudLayout::BottomHeight - Theme::Margin;

const AnimatorController HudMotion{
    .States = {
        {.Name = "ShowOn", .Length = 0.4, .Moves = {SlideYFrom(BelowScreen, 0, Ease::OutBack)}},
        {.Name = "ShowOff", .Length = 0.6, .Moves = {SlideYTo(BelowScreen, Ease::InBack)}},
    }};

// Stands in the middle column, and scales about its centre.
void PlaceInMiddle(Widget& widget, float row) {
  widget.At(Anchor::LowerLeft, Vector2{HudLayout::MiddleColumn, row} + widget.Size * 0.5f).Pivot = Anchor::Center;
}

}  // namespace

void AuctionUIController::Created() {
  auto& signals = GameServices::GetService<SignalDispatcher>();
  signals.AddListener<OnLotStartedSignal>(untilSale, [this] { SetButtonInteractable(true); });
  signals.AddListener<OnLotFinishedSignal>(untilSale, [this] { UnloadUIScene(); });
  KvApp::Audio().PlaySound("sfx_gameplay_swip");
  SetButtonInteractable(!GameServices::GetService<SignalBoard>().HasPublishedSignal<OnLotInspectSignal>());
  if (JustSoldLot(Room())) UnloadUIScene();  // sold while the scene was loading
}

void AuctionUIController::SetButtonInteractable(bool enabled) {
  for (const Ref<Widget>& control : disableInspectButtons) control->Interactable = enabled;
}

Task<> AuctionUIController::UnloadUIScene() {
  untilSale.StopAll();
  controls->BlocksTaps = false;
  animator->SetTrigger("ShowOff");
  co_await Seconds(unloadSceneDelay);
  System<Scenes>().UnloadSceneOf(GetObject());  // not by name: the next lot's HUD may be open already
}

void BuildAuctionUI(Object& root) {
  auto& hud = root.Add<AuctionUIController>();
  Widget& controls = AddWidget<Widget>(root, "Controls").Filling();
  hud.controls = controls;
  hud.animator = controls.GetObject().Add<Animator>(HudMotion);

  AddZoomControl(controls).At(Anchor::LowerLeft, HudLayout::ZoomButton);
  PlaceInMiddle(AddPriceBoard(controls), HudLayout::UpperRow);
  Button& bid = AddBidButton(controls);
  PlaceInMiddle(bid, HudLayout::LowerRow);
  AddTutorialTarget(bid, OnboardingElementType::AUCTION_BID_BUTTON);
  Widget& power = AddPowerButton(controls).At(Anchor::LowerLeft, HudLayout::PowerButton);
  AddPowerView(root, bid);
  hud.disableInspectButtons = {bid, power, AddEmojiPicker(controls).button};
}

}  // namespace Gavelon
