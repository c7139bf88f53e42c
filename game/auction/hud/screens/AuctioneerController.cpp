#include "game/auction/hud/screens/AuctioneerController.h"

#include "engine/core/Waits.h"
#include "engine/data/Text.h"
#include "engine/ui/ParticleBurst.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "framework/services/localization/Localization.h"
#include "game/auction/hud/SoldLot.h"
#include "game/auction/match/screens/HudLayout.h"
#include "game/auction/match/screens/Match.h"
#include "game/auction/room/AuctionSignals.h"
#include "game/core/screens/SpeechBubble.h"

namespace Gavelon {
namespace {

constexpr double FirstBidDelay = 2;
constexpr double PriceUpDelay = 0.5;
constexpr float OffScreen = -1100;
constexpr float RestingAngle = 16;

// He has left when his scene is unloaded.
const AnimatorController StageMotion{
    .States = {
        {.Name = "Arrive", .Length = 0.45, .Moves = {SlideXFrom(OffScreen, 0, Ease::OutCubic)}},
        {.Name = "ShowWinner", .Length = 1.7, .Next = "Leave", .Moves = {SlideXFrom(0)}},
        {.Name = "Leave", .Length = Theme::Smooth, .Moves = {SlideXTo(OffScreen, Ease::InCubic)}},
    }};

// He leans in further with each count.
const AnimatorController FigureMotion{
    .States = {{.Name = "AuctioneerIdle", .Length = 0.2, .Moves = {RotateTo(0), ScaleTo(1)}},
               {.Name = "Call", .Length = 0.3, .Next = "AuctioneerIdle", .Moves = {RotateTo(0), ScaleFrom(1.1f)}},
               {.Name = "CountdownOne", .Length = 0.3, .Moves = {RotateTo(-4), ScaleTo(1.04f)}},
               {.Name = "CountdownTwo", .Length = 0.3, .Moves = {RotateTo(-8), ScaleTo(1.08f)}}},
    .Transitions = {{"AuctioneerEnter", "Call"}, {"AuctioneerInput", "Call"}, {"ShowWinner", "Call"}}};

const AnimatorController GavelMotion{
    .States = {
        {.Name = "Rest", .Moves = {RotateTo(RestingAngle)}},
        {.Name = "AuctioneerIdle", .Length = 0.2, .Moves = {RotateTo(RestingAngle)}},
        {.Name = "CountdownOne", .Length = 0.35, .Moves = {RotateTo(40, Ease::OutBack)}},
        {.Name = "CountdownTwo", .Length = 0.35, .Next = "Tremble", .Moves = {RotateTo(62, Ease::OutBack)}},
        {.Name = "Tremble", .Length = 0.07, .Moves = {RotateTo(67)}, .Loop = MoveLoop::BackAndForth},
        {.Name = "ShowWinner", .Length = 0.08, .Next = "Bang", .Moves = {RotateTo(0, Ease::InQuad)}},
        {.Name = "Bang", .Length = 0.35, .Moves = {ShakeY(10)}},
    }};

const AnimatorController BubbleMotion{
    .States = {{.Name = "Shown"},
               {.Name = "Pop", .Length = 0.25, .Next = "Shown", .Moves = {FadeFrom(1), ScaleFrom(0.7f)}},
               {.Name = "InputExit", .Length = Theme::Quick, .Moves = {FadeTo(0), ScaleTo(0.7f)}}},
    .Transitions = {{"InputEnter", "Pop"}, {"AuctioneerInput", "Pop"}, {"CountdownTwo", "Pop"}, {"ShowWinner", "Pop"}}};

constexpr BurstStyle BangSparks{.count = 12, .size = 90, .speed = 1300, .drag = 6, .spin = 160, .lifetime = 0.5f};

Animator& AddFigure(Widget& stage) {
  Image& figure = AddImage(stage, "Figure", "Hud/auctioneer").Sized(216, 216).At(Anchor::LowerLeft, {116, 10});
  figure.Pivot = Anchor::Bottom;
  return figure.GetObject().Add<Animator>(FigureMotion);
}

// The desk, with the block on it and the arm that strikes the block.
Animator& AddGavel(Widget& stage) {
  AddImage(stage, "Desk", "Hud/desk").Sized(440, 440).At(Anchor::LowerLeft, {-50, -204});
  Image& block = AddImage(stage, "Block", "Hud/gavel-block").Sized(84, 84).At(Anchor::LowerLeft, {268, -6});

  Image& arm = AddImage(stage, "Gavel", "Hud/gavel-arm").Sized(170, 170).At(Anchor::LowerLeft, {186, 74});
  arm.Pivot = {0.08f, 0.38f};
  auto& animator = arm.GetObject().Add<Animator>(GavelMotion);
  animator.StateBegan.Listen(block, [&block](const std::string& state) {
    if (state == "Bang") PlayBurst(block, "Particles/spark", BangSparks);
  });
  return animator;
}

Label& AddSpeech(Box& bubble) {
  Label& speech = AddTitle(bubble, "Speech", "").Filling(8);
  speech.Size.x = -2 * Theme::Gap;
  speech.Style.size = 46;
  speech.Style.hasTags = false;  // he says the winner's name
  return speech;
}

}  // namespace

void AuctioneerController::Enabled() {
  Say("AuctioneerStartMessage");
  auto& signals = GameServices::GetService<SignalDispatcher>();
  signals.AddListener<OnChangeBidValueSignal>(whileEnabled, [this] { OnPriceChanged(); });
  signals.AddListener<OnLotStartedSignal>(whileEnabled, [this] { OnLotStarted(); });
  signals.AddListener<OnLotFinishedSignal>(whileEnabled,
                                           [this](auto& lot) { OnLotFinished(lot.WinnerName.value_or("")); });
  signals.AddListener<OnChangeCountdownSignal>(whileEnabled, [this](auto& count) { OnCountdown(count.Dole); });

  if (Room().GetCurrentLotStatus() == LotStatus::PLAY) OnLotStarted();
  if (const auto sold = JustSoldLot(Room())) OnLotFinished(Room().GetLotOwner(*sold).value_or(PlayerData{}).PlayerName);
}

void AuctioneerController::OnLotStarted() {
  SetTrigger("AuctioneerEnter");
  SetTrigger("InputExit");
  firstBid.Add(FirstBid());
  KvApp::Audio().PlaySound("loc_storage_auctioneer_initial_offer");
}

Task<> AuctioneerController::FirstBid() {
  co_await Seconds(FirstBidDelay);
  AskForNextBid();
}

void AuctioneerController::OnPriceChanged() {
  if (std::exchange(auctioneerFeverStarted, false)) SetTrigger("AuctioneerIdle");
  PriceUpSound();
  SetTrigger("InputExit");
  AskForNextBid();
}

Task<> AuctioneerController::PriceUpSound() {
  co_await Seconds(PriceUpDelay);
  KvApp::Audio().PlaySound("loc_storage_auctioneer_priceup");
}

void AuctioneerController::OnCountdown(int dole) {
  auctioneerFeverStarted = dole > 0;
  if (dole != 1 && dole != 2) return;
  firstBid.StopAll();  // it would talk over the count
  KvApp::Audio().PlaySound(dole == 1 ? "loc_storage_auctioneer_once" : "loc_storage_auctioneer_twice");
  Say(dole == 1 ? "AuctioneerGoingOnceMessage" : "AuctioneerGoingTwiceMessage");
  if (dole == 1) SetTrigger("InputEnter");
  SetTrigger(dole == 1 ? "CountdownOne" : "CountdownTwo");
}

void AuctioneerController::OnLotFinished(const std::string& winnerName) {
  firstBid.StopAll();
  whileEnabled.StopAll();  // the next lot has an auctioneer of its own
  KvApp::Audio().PlaySound("loc_storage_auctioneer_sold");
  Say(winnerName.empty() ? "AuctioneerNoBidsMessage" : "AuctioneerLotFinishedMessage", winnerName);
  SetTrigger("ShowWinner");
}

void AuctioneerController::AskForNextBid() {
  Say("AuctioneerTeaseMessage", std::to_string(Room().GetNextBidValue()));
  SetTrigger("AuctioneerInput");
}

void AuctioneerController::Say(std::string_view key, std::string_view value) {
  valueTxt->SetText(Replace(Localization::Get(key), "{VALUE}", value));
}

void AuctioneerController::SetTrigger(std::string_view name) {
  for (const Ref<Animator>& animator : animators) animator->SetTrigger(name);
}

void BuildAuctioneerUI(Object& root) {
  auto& auctioneer = root.Add<AuctioneerController>();
  Widget& stage = AddWidget<Widget>(root, "Auctioneer").Across(Anchor::Center, HudLayout::TopHeight);
  stage.GetObject().Position.y = HudLayout::RoofOverMiddle + HudLayout::TopHeight / 2;
  Animator& figure = AddFigure(stage);
  Animator& gavel = AddGavel(stage);
  // It fits between the rivals' panels and the unit's sign, which the zoom raises.
  Box& bubble = AddSpeechBubble(stage, "Bubble").Sized(640, 104).At(Anchor::LowerLeft, {424, 163});
  bubble.Pivot = Anchor::Left;
  auctioneer.valueTxt = AddSpeech(bubble);
  auctioneer.animators = {stage.GetObject().Add<Animator>(StageMotion), figure, gavel,
                          bubble.GetObject().Add<Animator>(BubbleMotion)};
}

}  // namespace Gavelon
