#include "game/auction/hud/screens/BidButtonUI.h"

#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "framework/services/localization/Localize.h"
#include "game/auction/hud/HudSignals.h"
#include "game/auction/match/screens/HudLayout.h"
#include "game/auction/match/screens/Match.h"
#include "game/auction/room/AuctionSignals.h"

namespace Gavelon {
namespace {

constexpr float Height = 212, Radius = 52, Depth = 20;

// The button throbs while the auctioneer counts down a lot that the player could still take.
const AnimatorController BidButtonMotion{
    .States =
        {{.Name = "Rest", .Length = Theme::Quick, .Moves = {ScaleTo(1)}},
         {.Name = "NotMoney", .Length = 0.4, .Next = "Rest", .Moves = {ShakeX(22), Flash(Theme::Bad, 0.5f)}},
         {.Name = "Winning", .Length = Theme::Smooth, .Next = "Rest", .Moves = {ScaleFrom(1.1f)}},
         {.Name = "Outbid", .Length = Theme::Smooth, .Next = "Rest", .Moves = {ScaleFrom(0.86f), Flash(Theme::Cream)}},
         {.Name = "Throb",
          .Length = 0.25,
          .Moves = {ScaleFrom(1, 1.06f, Ease::InOutSine)},
          .Loop = MoveLoop::BackAndForth}},
    .Transitions = {{.Parameter = "LastChance", .To = "Throb", .From = "Rest", .When = Transition::Test::True},
                    {.Parameter = "LastChance", .To = "Rest", .From = "Throb", .When = Transition::Test::False}}};

// A Button turns grey when it isn't interactable, so the gold is a face of its own.
Widget& AddLeadingFace(Button& button) {
  Box& face = AddWidget<Box>(button, "Leading").Filling();
  face.Style = Theme::Surface(Theme::Amber, Radius, 6);
  face.Style.depth = Depth;
  AddImage(face, "Crown", "crown").At(Anchor::Top, {0, -12}).Sized(84, 84);
  Label& text = AddTitle(face, "Text", Localized("BidLeading")).Across(Anchor::Bottom, 90, Theme::Gap, 14);
  text.Style.wraps = false;
  face.GetObject().SetActive(false);
  return face;
}

}  // namespace

void BidButtonUI::Created() {
  button->Pressed.Listen(*this, [this] { OnPointerDown(); });
  button->Clicked.Listen(*this, [this] { OnClick(); });
}

void BidButtonUI::Enabled() {
  auto& signals = GameServices::GetService<SignalDispatcher>();
  signals.AddListener<OnChangeBidOwnerSignal>(whileEnabled, [this](auto& bid) { UpdateBidButton(bid.BidOwner); });
  signals.AddListener<OnLotFinishedSignal>(whileEnabled, [this] { OnLotFinished(); });
  signals.AddListener<OnChangeBidValueSignal>(whileEnabled, [this] { ShowNextBid(); });
  signals.AddListener<OnLotStartedSignal>(whileEnabled, [this] { ShowNextBid(); });
  signals.AddListener<OnChangeCountdownSignal>(whileEnabled, [this](auto& countdown) {
    auctionUiAnimator->SetBool("LastChance", countdown.Dole > 0 && buttonStatus == ButtonStatus::CanBid);
  });
}

// A player who rejoins may be the leader already.
void BidButtonUI::Started() {
  ShowNextBid();
  if (Room().IsOwnLot(Room().GetCurrentLotIndex())) SetStatus(ButtonStatus::AlreadyOwn);
}

void BidButtonUI::UpdateBidButton(const std::string& bidOwner) {
  const PlayerData player = Room().GetLocalPlayerData();
  if (bidOwner == player.PlayerId) return SetStatus(ButtonStatus::AlreadyOwn);
  SetStatus(player.Money < Room().GetNextBidValue() ? ButtonStatus::NoMoney : ButtonStatus::CanBid);
}

// The winner's button leaves the screen in gold.
void BidButtonUI::OnLotFinished() {
  const bool hasWon = buttonStatus == ButtonStatus::AlreadyOwn;
  UpdateBidButton("");
  leadingFace->GetObject().SetActive(hasWon);
}

void BidButtonUI::SetStatus(ButtonStatus status) {
  const bool leads = status == ButtonStatus::AlreadyOwn;
  if (leads != (buttonStatus == ButtonStatus::AlreadyOwn)) auctionUiAnimator->SetTrigger(leads ? "Winning" : "Outbid");
  buttonStatus = status;
  button->Interactable = status == ButtonStatus::CanBid;
  leadingFace->GetObject().SetActive(leads);
  Localize(*caption, status == ButtonStatus::NoMoney ? "BidNoMoney" : "BidButton");
}

void BidButtonUI::ShowNextBid() { nextBid->Text->SetText(std::to_string(Room().GetNextBidValue())); }

void BidButtonUI::OnPointerDown() {
  if (buttonStatus == ButtonStatus::AlreadyOwn) auctionUiAnimator->SetTrigger("Winning");
  if (buttonStatus != ButtonStatus::NoMoney) return;
  auctionUiAnimator->SetTrigger("NotMoney");
  GameServices::GetService<SignalDispatcher>().Dispatch<OnBidButtonClickedWithoutMoney>();
}

void BidButtonUI::OnClick() {
  KvApp::Audio().PlaySound("sfx_button_select");
  GameServices::GetService<SignalDispatcher>().Dispatch<OnBidButtonClicked>();
}

Button& AddBidButton(WidgetParent parent) {
  Button& button = AddWidget<Button>(parent, "BidButton").Sized(HudLayout::MiddleWidth, Height);
  button.Face = Theme::Surface(Theme::Leaf, Radius, 6);
  button.Depth = Depth;
  auto& bid = button.GetObject().Add<BidButtonUI>();
  bid.button = button;
  bid.caption = AddOutlinedText(button, "Caption", Localized("BidButton"), 80).Across(Anchor::Top, 112, Theme::Gap, -4);
  bid.caption->Style.wraps = false;
  bid.caption->DisabledColor = Theme::Ink;
  bid.nextBid = AddIconLabel(button, "NextBid", "coin", "", Theme::Heading, Theme::Cream).At(Anchor::Bottom, {0, 10});
  bid.nextBid->Text->Style.outline = 5;
  bid.nextBid->Text->Style.outlineColor = Theme::Night.Bottom;
  bid.nextBid->Text->DisabledColor = Theme::Ink;
  bid.leadingFace = AddLeadingFace(button);
  bid.auctionUiAnimator = button.GetObject().Add<Animator>(BidButtonMotion);
  return button;
}

}  // namespace Gavelon
