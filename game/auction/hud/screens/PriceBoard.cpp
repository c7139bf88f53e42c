#include "game/auction/hud/screens/PriceBoard.h"

#include "engine/ui/ParticleBurst.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "framework/services/localization/Localize.h"
#include "game/auction/match/screens/HudLayout.h"
#include "game/auction/room/AuctionSignals.h"

namespace Gavelon {
namespace {

constexpr float BoardHeight = 196;
constexpr float PriceSize = 136;

constexpr BurstStyle BidCoins{
    .count = 7, .size = 64, .speed = 1300, .spread = 150, .gravity = 3600, .drag = 1, .flips = 2, .lifetime = 0.55f};

const AnimatorController PriceMotion{
    .States = {{.Name = "Rest"},
               {.Name = "Pop",
                .Length = 0.35,
                .Next = "Rest",
                .Moves = {ScaleFrom(1.45f).Of("Price"), Flash(Theme::Amber.Bottom, 0.7f)}}}};

const AnimatorController CountdownMotion{
    .States = {
        {.Name = "Hidden", .Moves = {FadeTo(0)}},
        {.Name = "Count", .Length = Theme::Smooth, .Next = "Throb", .Moves = {FadeFrom(1), ScaleFrom(2.2f)}},
        {.Name = "Throb",
         .Length = 0.25,
         .Moves = {ScaleFrom(1, 1.14f, Ease::InOutSine)},
         .Loop = MoveLoop::BackAndForth},
        {.Name = "Hide", .Length = Theme::Quick, .Moves = {FadeTo(0), ScaleTo(0.4f)}},
    }};

void AddPrice(Box& board) {
  Widget& inside = AddWidget<Widget>(board, "Inside").Filling(Theme::Gap);
  IconLabel& price = AddIconLabel(inside, "Price", "coin", "", PriceSize, Theme::Gold).Sized(0, 104);
  price.GetObject().Position.y = -6;
  price.Text->Style.outline = Theme::TextOutline;
  price.Text->Style.outlineColor = Theme::Night.Edge;
  auto& value = board.GetObject().Add<BidValueUI>();
  value.bidValueTxt = price.Text;
  value.animator = board.GetObject().Add<Animator>(PriceMotion);
}

void AddCountdown(Box& board) {
  Box& badge = AddWidget<Box>(board, "Countdown").Sized(116, 116).At(Anchor::UpperRight, {-12, -6});
  badge.Pivot = Anchor::Center;
  badge.Style = Theme::Surface(Theme::Brick, 58, 7, 8);
  badge.Style.borderColor = Theme::Cream;
  auto& countdown = badge.GetObject().Add<CountdownPanelUI>();
  countdown.CountdownTxt = AddOutlinedText(badge, "Text", "", 80).Filling();
  countdown.animator = badge.GetObject().Add<Animator>(CountdownMotion);
}

void AddLotCounter(Box& board) {
  Box& tab = AddWidget<Box>(board, "LotCounter").Sized(240, 58).At(Anchor::Top, {0, 34});
  tab.Style = Theme::Surface(Theme::Teal, 29, 4);
  tab.GetObject().Add<CurrentLotTextUI>().text = AddOutlinedText(tab, "Text", "", 34).Filling();
}

}  // namespace

void BidValueUI::Enabled() {
  auto& signals = GameServices::GetService<SignalDispatcher>();
  signals.AddListener<OnChangeBidValueSignal>(whileEnabled, [this](auto& bid) { OnBid(bid.BidValue); });
  signals.AddListener<OnLotStartedSignal>(whileEnabled, [this](auto& lot) { SetBidValue(lot.InitialBid); });
}

void BidValueUI::OnBid(int value) {
  SetBidValue(value);
  animator->SetTrigger("Pop");
  PlayBurst(*this, "coin", BidCoins).GetObject().SetSiblingIndex(0);
}

void CountdownPanelUI::Enabled() {
  auto& signals = GameServices::GetService<SignalDispatcher>();
  signals.AddListener<OnChangeCountdownSignal>(whileEnabled, [this](auto& countdown) { Show(countdown.Dole); });
  signals.AddListener<OnLotFinishedSignal>(whileEnabled, [this] { Show(0); });
}

void CountdownPanelUI::Show(int dole) {
  CountdownTxt->SetText(dole > 0 ? std::to_string(dole) : "");
  animator->SetTrigger(dole > 0 ? "Count" : "Hide");
}

void CurrentLotTextUI::Created() {
  GameServices::GetService<SignalDispatcher>().AddListener<OnLotStartedSignal>(
      *this, [this](auto& lot) { UpdateLotCounter(lot.LotIndex, lot.LotCount); });
}

void CurrentLotTextUI::UpdateLotCounter(int lotIndex, int lotCount) {
  Localize(*text, "HudLotCounter", lotIndex + 1, lotCount);
}

Widget& AddPriceBoard(WidgetParent parent) {
  Box& board = AddWidget<Box>(parent, "PriceBoard").Sized(HudLayout::MiddleWidth, BoardHeight);
  board.Style = Theme::Surface(Theme::Night, Theme::PanelRadius, 6, 12);
  board.Style.borderColor = Theme::Gold;
  AddLotCounter(board);
  AddPrice(board);
  AddCountdown(board);
  return board;
}

}  // namespace Gavelon
