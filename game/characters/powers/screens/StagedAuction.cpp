#include "game/characters/powers/screens/StagedAuction.h"

#include "engine/core/Waits.h"
#include "engine/motion/Tween.h"
#include "engine/ui/ParticleBurst.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/signals/GameServices.h"
#include "framework/services/localization/Localize.h"
#include "game/characters/avatars/AvatarController.h"
#include "game/characters/powers/screens/PowerImage.h"
#include "game/core/constants/ContentConstants.h"

namespace Gavelon {

namespace {

constexpr float FaceSize = 230;
constexpr float ThingSize = 230;

struct Thing {
  const char* Picture;
  int Value;
};
constexpr Thing Things[] = {{"Items/Prefabs/left-handed-teapot", 75},
                            {"Items/Prefabs/golden-home-run-bat", 360},
                            {"Items/Prefabs/penny-farthing", 45}};

const AnimatorController TitleMotion{
    .States = {{.Name = "In", .Length = 0.6, .Next = "Glow", .Moves = {ScaleFrom(0.2f).Of("Icon")}},
               {.Name = "Glow",
                .Length = 0.7,
                .Moves = {ScaleFrom(1, 1.08f, Ease::InOutSine).Of("Icon")},
                .Loop = MoveLoop::BackAndForth},
               {.Name = "Leave", .Length = Theme::Smooth, .Moves = {FadeTo(0), ScaleTo(1.3f)}}}};

// For all that appears once and disappears when the auction begins again.
const AnimatorController AppearMotion{
    .States = {{.Name = "Hidden", .Moves = {FadeTo(0)}},
               {.Name = "Show", .Length = Theme::Smooth, .Moves = {FadeFrom(1), ScaleFrom(0.4f)}}}};

const AnimatorController PopMotion{
    .States = {{.Name = "Rest"}, {.Name = "Pop", .Length = 0.35, .Next = "Rest", .Moves = {ScaleFrom(1.22f)}}}};

Widget& AddBidder(Widget& stage, const std::string& name, Vector2 corner, const Theme::Shade& shade) {
  constexpr float fromEdge = Theme::Gap + FaceSize / 2;
  Box& frame = AddWidget<Box>(stage, name).Sized(FaceSize, FaceSize);
  frame.At(corner, {corner == Anchor::LowerLeft ? fromEdge : -fromEdge, fromEdge}).Pivot = Anchor::Center;
  frame.Style = Theme::Surface(shade, Theme::CardRadius, 6, 10);
  AddImage(frame, "Face", "person").Filling(8);
  frame.GetObject().Add<Animator>(PopMotion);
  return frame;
}

// The broken look of a bidder whom the bomb has hit.
Animator& AddWreck(Widget& bidder) {
  Box& wreck = AddWidget<Box>(bidder, "Wreck").Filling();
  wreck.Style = Theme::Surface(Theme::Night, Theme::CardRadius, 6);
  wreck.Alpha = 0.9f;
  AddImage(wreck, "Cracks", "Powers/cracks").Filling(6);
  AddOutlinedText(wreck, "Text", Localized("PowerBidButtonBroken"), Theme::Heading).Filling(Theme::Tight);
  return wreck.GetObject().Add<Animator>(AppearMotion);
}

void AddThings(StagedAuction& auction, Widget& stage) {
  float x = -ThingSize - Theme::Tight;
  for (const auto& [picture, value] : Things) {
    Image& thing = AddImage(stage, "Thing", picture).At(Anchor::Center, {x, 80}).Sized(ThingSize, ThingSize);
    Label& price = AddOutlinedText(thing, "Value", Format("${0}", value), Theme::Title).At(Anchor::Bottom, {0, -20});
    price.Sized(ThingSize, 80).GetObject().Add<Animator>(AppearMotion);
    auction.things.emplace_back(thing);
    auction.values.emplace_back(price);
    x += ThingSize + Theme::Tight;
  }
}

Widget& AddPrice(Widget& stage) {
  Box& board = AddWidget<Box>(stage, "Price").At(Anchor::Top, {0, -Theme::Gap}).Sized(340, 116);
  board.Style = Theme::Surface(Theme::Night, Theme::CardRadius, 6, 10);
  board.GetObject().Add<Animator>(PopMotion);
  AddIconLabel(board, "Amount", "coin", "", Theme::Title, Theme::Cream);
  return board;
}

Box& AddSign(Widget& stage, const std::string& name, const LabelText& text, const Theme::Shade& shade) {
  Box& sign = AddWidget<Box>(stage, name).Sized(324, 110);
  sign.Style = Theme::Surface(shade, Theme::CardRadius, 6, 10);
  AddOutlinedText(sign, "Text", text, Theme::Title).Filling(Theme::Tight);
  return sign;
}

// The back wall and the floor of a storage unit.
void AddRoom(Box& stage) {
  stage.Style = Theme::Inset(Theme::Teal, Theme::CardRadius);
  stage.ClipsChildren = true;
  Box& floor = AddWidget<Box>(stage, "Floor").Across(Anchor::Bottom, 470);
  floor.Style = {
      .top = Theme::Kraft.Bottom, .bottom = Theme::Kraft.Top, .radius = Theme::CardRadius, .borderColor = {}};
}

Animator& AddTitleCard(Widget& stage, const std::string& powerId) {
  Box& title = AddWidget<Box>(stage, "TitleCard").Filling();
  title.Style = Theme::Inset(Theme::Dusk, Theme::CardRadius);
  AddImage(title, "Rays", "Powers/flare").At(Anchor::Center, {0, 50}).Sized(760, 760).Style.tint = Theme::Gold;
  AddImage(title, "Icon", PowerIconKey(powerId)).At(Anchor::Center, {0, 60}).Sized(400, 400);
  AddOutlinedText(title, "New", Localized("LevelUpUnlockPower"), Theme::Huge)
      .Across(Anchor::Bottom, 150, Theme::Gap, 50);
  return title.GetObject().Add<Animator>(TitleMotion);
}

}  // namespace

void StagedAuction::SetTrigger(const Ref<Widget>& widget, std::string_view trigger) {
  widget->GetObject().Get<Animator>()->SetTrigger(trigger);
}

void StagedAuction::Begin() {
  performance.StopAll();
  title->SetTrigger("Leave");
  wreck->SetTrigger("Hidden");
  total->SetTrigger("Hidden");
  for (const Ref<Label>& value : values) SetTrigger(value, "Hidden");
  stamp->SetTrigger("Hidden");
  power->GetObject().SetActive(false);
}

void StagedAuction::Bid(Bidder bidder, int value) {
  price->GetObject().GetInChildren<Label>()->SetText(std::to_string(value));
  for (const Ref<Widget>& popping : {price, bidders[bidder]}) SetTrigger(popping, "Pop");
  KvApp::Audio().PlaySound(bidder == Player ? "sfx_player_bid" : "loc_storage_NPC_character02_bid");
  crown->SetScreenPosition(bidders[bidder]->ScreenBounds().Center() + Vector2{0, FaceSize / 2 + 16});
}

void StagedAuction::ThrowBomb() { performance.Add(FlyBomb()); }

Task<> StagedAuction::FlyBomb() {
  constexpr double flight = 0.7;
  power->GetObject().SetActive(true);
  KvApp::Audio().PlaySound("sfx_powers_player_use_bomb");
  const Vector2 from = bidders[Player]->ScreenPosition(), to = bidders[Morton]->ScreenPosition();
  co_await TweenValue(*this, 0.f, 1.f, flight, [=, this](float way) {
    constexpr float height = 420;
    const Vector2 straight = from + (to - from) * way;
    power->SetScreenPosition(straight + Vector2{0, height * 4 * way * (1 - way)});
  });
  power->GetObject().SetActive(false);
  PlayBurst(*bidders[Morton], "Powers/shard", Bursts::Fountain);
  wreck->SetTrigger("Show");
}

void StagedAuction::AddUp() { performance.Add(ShowValues()); }

Task<> StagedAuction::ShowValues() {
  constexpr double step = 0.5;
  for (size_t i = 0; i < things.size(); ++i) {
    SetTrigger(values[i], "Show");
    KvApp::Audio().PlaySound("sfx_prize_drop");
    co_await Seconds(step);
  }
  total->SetTrigger("Show");
}

void StagedAuction::Sell() {
  total->SetTrigger("Hidden");
  stamp->SetTrigger("Show");
  KvApp::Audio().PlaySound("loc_storage_auctioneer_sold");
  PlayBurst(*bidders[Player], "Particles/confetti", Bursts::Confetti);
}

StagedAuction& AddStagedAuction(WidgetParent parent, const std::string& powerId) {
  Box& stage = AddWidget<Box>(parent, "Stage").Across(Anchor::Top, 820);
  AddRoom(stage);
  auto& auction = stage.GetObject().Add<StagedAuction>();

  AddThings(auction, stage);
  auction.price = AddPrice(stage);
  Widget& player = AddBidder(stage, "Player", Anchor::LowerLeft, Theme::Amber);
  Widget& rival = AddBidder(stage, "Rival", Anchor::LowerRight, Theme::Brick);
  auction.bidders = {player, rival};
  rival.GetObject().FindChild("Face")->Get<Image>()->Load(HardcodedContent::MortonPortraitAddressable);
  if (PicturePtr face = GameServices::GetService<AvatarController>().GetMyselfTexture(AvatarImageSize::ZOOM))
    player.GetObject().FindChild("Face")->Get<Image>()->SetPicture(std::move(face));
  auction.wreck = AddWreck(rival);
  auction.crown = AddImage(stage, "Crown", "crown").Sized(110, 110);

  auction.total = AddSign(stage, "Total", Localized("PowerCalculatorState2", 480), Theme::Teal)
                      .At(Anchor::Bottom, {0, 90})
                      .GetObject()
                      .Add<Animator>(AppearMotion);
  Box& stamp = AddSign(stage, "Sold", Localized("LotYours"), Theme::Brick).At(Anchor::Center, {0, 90});
  stamp.GetObject().Rotation = 7;
  auction.stamp = stamp.Sized(560, 150).GetObject().Add<Animator>(AppearMotion);
  auction.power = AddImage(stage, "Power", PowerIconKey(powerId)).Sized(180, 180);
  auction.title = AddTitleCard(stage, powerId);
  return auction;
}

}  // namespace Gavelon
