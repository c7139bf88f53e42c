#include "game/auction/phases/screens/WaitingRoom.h"

#include "engine/core/Waits.h"
#include "engine/ui/Widgets.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/logging/BuildConfig.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/WaitForSignal.h"
#include "framework/core/ui/KvBackKeyManager.h"
#include "framework/services/localization/Localize.h"
#include "game/auction/match/screens/Match.h"
#include "game/auction/room/AuctionConnectionService.h"
#include "game/auction/room/AuctionSignals.h"
#include "game/core/router/RouterService.h"

namespace Gavelon {

namespace {

const AnimatorController GateMotion{
    .States = {
        {.Name = "Waiting"},
        {.Name = "Arriving", .Length = 0.8, .Next = "Ready"},  // the last truck parks
        {.Name = "Ready",
         .Length = 1.1,
         .Moves = {SlideXTo(-400, Ease::InOutQuad).Of("LeftGate"), SlideXTo(400, Ease::InOutQuad).Of("RightGate"),
                   FadeTo(0, Ease::OutQuad).Of("Padlock"), SlideYTo(260).Of("Padlock"), RotateTo(70).Of("Padlock")}}}};

// The truck of the opponent with this number, counted from 1.
AnimatorController TruckMotion(float number, float fromX) {
  using enum Transition::Test;
  return {.States = {{.Name = "Away", .Moves = {SlideXFrom(fromX, fromX)}},
                     {.Name = "Arrive", .Length = 0.8, .Next = "Idle", .Moves = {SlideXTo(0, Ease::OutBack)}},
                     {.Name = "Idle", .Length = 0.14, .Moves = {SlideYFrom(0, 4)}, .Loop = MoveLoop::BackAndForth},
                     {.Name = "Leave", .Length = 0.6, .Next = "Away", .Moves = {SlideXTo(fromX, Ease::InQuad)}}},
          .Transitions = {{"Trucks", "Arrive", "Away", AtLeast, number}, {"Trucks", "Leave", "Idle", Below, number}}};
}

struct Truck {
  const char* Picture;
  Vector2 Place;
  float Size;
  AnimatorController Motion;
};
const Truck Trucks[] = {{"waiting/truck1", {-270, -300}, 440, TruckMotion(1, -800)},
                        {"waiting/truck2", {270, -370}, 480, TruckMotion(2, 800)},
                        {"waiting/truck3", {-170, -540}, 520, TruckMotion(3, -900)}};

// Shows the room's id in its object's label.
class RoomIdText final : public Component {
 public:
  void Created() override { GetObject().Get<Label>()->SetText("RoomId: " + Room().GetRoomId()); }
};

void AddRoomId(Widget& screen) {
  Label& text = AddText(screen, "RoomId", "", Theme::Small, Theme::Cream).Across(Anchor::Bottom, 56, Theme::Gap);
  text.Style.horizontal = Align::Start;  // beside the road's centre line
  text.GetObject().Add<RoomIdText>();
}

}  // namespace

void WaitingForOtherPlayersUI::Created() {
  if (Room().GetAuctionStatus() == AuctionStatus::WAITING)
    OpenAndLeave();
  else
    GetObject().Destroy();
}

Task<> WaitingForOtherPlayersUI::Opened() { return opened.Task(); }

Task<> WaitingForOtherPlayersUI::OpenAndLeave() {
  co_await WaitForSignal<OnAuctionStartedSignal>(GameServices::GetService<SignalDispatcher>());
  anim->SetTrigger("Arriving");
  co_await anim->Reaching("Ready");
  Localize(*message, "MatchmakingReady");
  co_await anim->Finishing("Ready");
  opened.Complete();
  co_await Seconds(Theme::Smooth);  // the next screen fades in over the yard
  GetObject().Destroy();
}

void WaitingPlayersController::Created() {
  cancelButton->GetObject().SetActive(!Match::GetInstance()->IsOnboarding());
  cancelButton->Clicked.Listen(*this, [this] { Cancel(); });
  KvBackKeyManager::Instance().RegisterRecurringBackKeyEvent(*this, [this] { Cancel(); });
}

void WaitingPlayersController::Update() {
  const auto opponents = static_cast<float>(Room().GetPlayersCount() - 1);
  for (const Ref<Animator>& truck : trucks) truck->SetFloat("Trucks", opponents);
  if (Room().GetAuctionStatus() == AuctionStatus::WAITING) return;
  cancelButton->GetObject().SetActive(false);
  DestroyComponent();  // and with it the back key's action
}

void WaitingPlayersController::Cancel() {
  if (Room().GetAuctionStatus() != AuctionStatus::WAITING) return;  // it has started in this very frame
  KvApp::Audio().PlaySound("sfx_button_back");
  Room().LeaveRoom();
  GameServices::GetService<AuctionConnectionService>().DisposeCurrentRoom();
  GameServices::GetService<RouterService>().OpenRouter(RoutingSource::Initialization);
}

WaitingForOtherPlayersUI& AddWaitingRoom(Object& parent) {
  Widget& screen = AddWidget<Widget>(parent, "WaitingRoom").Filling();
  screen.CatchesTaps = true;
  auto& panel = screen.GetObject().Add<WaitingForOtherPlayersUI>();
  auto& controller = screen.GetObject().Add<WaitingPlayersController>();

  AddBackground(screen, "waiting/yard");
  Widget& gate = AddWidget<Widget>(screen, "Gate").At(Anchor::Center, {0, 40}).Sized(760, 380);
  gate.ClipsChildren = true;
  AddImage(gate, "LeftGate", "waiting/gate").At(Anchor::Left).Sized(380, 380);
  AddImage(gate, "RightGate", "waiting/gate").At(Anchor::Right).Sized(380, 380);
  AddImage(screen, "Padlock", "scenery/padlock").At(Anchor::Center, {0, 30}).Sized(150, 150);
  for (const Truck& truck : Trucks) {
    Image& image =
        AddImage(screen, "Truck", truck.Picture).At(Anchor::Center, truck.Place).Sized(truck.Size, truck.Size);
    controller.trucks.emplace_back(image.GetObject().Add<Animator>(truck.Motion));
  }
  panel.message = AddOutlinedText(screen, "Message", Localized("MatchmakingWaiting"), Theme::Title)
                      .Across(Anchor::Top, 200, Theme::Margin, -130);
  controller.cancelButton = AddButton(screen, "Cancel", Localized("ButtonCancel"), ButtonKind::Danger)
                                .At(Anchor::Bottom, {0, 90})
                                .Sized(440, Theme::ButtonHeight);
  if (BuildConfig::Get().debugTools) AddRoomId(screen);
  panel.anim = screen.GetObject().Add<Animator>(GateMotion);
  return panel;
}

}  // namespace Gavelon
