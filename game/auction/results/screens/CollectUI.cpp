#include "game/auction/results/screens/CollectUI.h"

#include <algorithm>

#include "engine/core/Waits.h"
#include "engine/ui/ParticleBurst.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "framework/services/localization/Localize.h"
#include "game/auction/match/screens/Match.h"
#include "game/auction/results/CollectSignals.h"
#include "game/auction/results/screens/ItemCollectUi.h"
#include "game/auction/results/screens/ProfitCounter.h"
#include "game/auction/results/screens/SkipCollectButton.h"
#include "game/auction/results/screens/TotalValueCollected.h"

namespace Gavelon {
namespace {

constexpr int BoxCount = 4;
constexpr int ReadableCards = 3;    // at a time; a player who skips would pile up more
constexpr float LowestCard = 800;   // its centre: the receipt stays free
constexpr double VerdictDelay = 2;  // about when the profit counter's digits have stopped

std::string BoxName(int number) { return Format("box{0:00}", number); }
std::string Dollars(int amount) { return Format("$ {0}", amount); }

// Each state is as long as the pause between two boxes, so the next one finds this one in its place.
AnimatorState Stacking(int number) {
  const std::string box = BoxName(number);
  return {.Name = box,
          .Length = 0.18,
          .Next = "Landed",
          .Moves = {FadeFrom(0, 1, Ease::OutCirc).Of(box), SlideYFrom(170, 0, Ease::InQuad).Of(box)}};
}

const AnimatorController BoxesMotion{
    .States = {{.Name = "Empty",
                .Moves = {FadeTo(0).Of("box01"), FadeTo(0).Of("box02"), FadeTo(0).Of("box03"), FadeTo(0).Of("box04")}},
               Stacking(1),
               Stacking(2),
               Stacking(3),
               Stacking(4),
               {.Name = "Landed", .Length = 0.3, .Moves = {ShakeY(8)}}}};

const AnimatorController PanelMotion{
    .States = {
        {.Name = "Hidden",
         .Next = "In",
         .Moves = {FadeTo(0).Of("Receipt"), FadeTo(0).Of("Profit"), FadeTo(0).Of("Loss"), FadeTo(0)}},
        {.Name = "In",
         .Length = 0.45,
         .Moves = {FadeTo(1, Ease::OutCirc), SlideYFrom(340, 0, Ease::OutBack).Of("Top"), SlideYFrom(-560).Of("Dock")}},
        {.Name = "results",
         .Length = 0.25,
         .Next = "Receipt",
         .Moves = {SlideYTo(-700, Ease::InQuad).Of("Dock"), FadeTo(0).Of("Banner")}},
        {.Name = "Receipt",
         .Length = 0.35,
         .Moves = {FadeFrom(1, 1).Of("Receipt"), SlideYFrom(-640, 0, Ease::OutBack).Of("Receipt")}},
        {.Name = "profit",
         .Length = 0.5,
         .Moves = {FadeTo(1, Ease::OutCirc).Of("Profit"), ScaleFrom(0.2f).Of("Profit"),
                   Flash(Theme::Leaf.Top).Of("Receipt")}},
        {.Name = "loss",
         .Length = 0.7,
         .Moves = {FadeTo(1, Ease::OutCirc).Of("Loss"), SlideYFrom(320, 0, Ease::OutBounce).Of("Loss"),
                   RotateTo(-7).Of("Loss"), ShakeX(22).Of("Receipt")}},
        {.Name = "Exit",
         .Length = CollectUI::ExitSeconds,
         .Moves = {SlideYTo(340, Ease::InBack).Of("Top"), SlideYTo(-640, Ease::InBack).Of("Receipt"),
                   ScaleTo(0, Ease::InBack).Of("Profit"), ScaleTo(0, Ease::InBack).Of("Loss")}}}};

}  // namespace

void CollectUI::Enabled() {
  auto& dispatcher = GameServices::GetService<SignalDispatcher>();
  dispatcher.AddListener<OnCollectItemSignal>(whileEnabled, [this](const auto& signal) { OnItemCollect(signal); });
  dispatcher.AddListener<OnLotCollectAll>(whileEnabled, [this](const auto& all) { OnCollectFinish(all.LotIndex); });
  // In the tutorial, Morton Quill stands at the lower edge and talks.
  const bool isOnboarding = Match::GetInstance()->IsOnboarding();
  for (const Ref<Object>& part : {topBanner, dock}) part->SetActive(!isOnboarding);
}

void CollectUI::OnItemCollect(const OnCollectItemSignal& signal) {
  const ItemConfig* item = GameServices::GetService<ItemRepository>().GetConfig(signal.Item.Id);
  if (!item) return;
  ++collectedItems;
  ShowCard(signal);
  if (IsJunk(*item)) AddJunk(item->Price);
  if (!playingCollectAnimation.IsRunning()) playingCollectAnimation = PlayCollectAnimations();
}

void CollectUI::ShowCard(const OnCollectItemSignal& signal) {
  const auto item = Appraise(signal.Item);
  if (!item) return;
  ItemCollectUi& card = *Instantiate(ItemCollectCard, &*cards).Get<ItemCollectUi>();
  card.ConfigItem(*item);
  card.Play({signal.ScreenPosition.x, std::max(signal.ScreenPosition.y, LowestCard)}, runningTotal);
  const int covered = card.GetObject().SiblingIndex() - ReadableCards;
  if (covered >= 0) cards->Children()[covered]->Get<ItemCollectUi>()->MakeWay();
}

void CollectUI::AddJunk(int price) {
  totalJunkPrice += price;
  junkSoldText->SetText(Dollars(totalJunkPrice));
}

// One box for each item, however fast the player taps. The top one drops again for every further item.
Task<> CollectUI::PlayCollectAnimations() {
  co_await Seconds(secondsBetweenBoxes);
  while (animatedItems < collectedItems) {
    boxes->SetTrigger(BoxName(std::min(++animatedItems, BoxCount)));
    co_await Seconds(secondsBetweenBoxes);
  }
}

Task<> CollectUI::OnCollectFinish(int lotIndex) {
  const IAuctionRoom& room = Room();
  playingCollectAnimation.Stop();
  animator->SetTrigger("results");
  resultAnimationEstimatedValueText->SetText(Dollars(room.GetLotPrice(lotIndex)));
  resultAnimationPaidText->SetText(Dollars(room.GetLotBidValue(lotIndex)));
  junkSoldValueText->SetText(Dollars(totalJunkPrice));
  co_await Seconds(VerdictDelay);
  if (const int profit = room.GetLotProfit(lotIndex)) profit > 0 ? TriggerProfit() : TriggerLoss();
}

void CollectUI::TriggerProfit() {
  animator->SetTrigger("profit");
  PlayBurst(*cards, "coin", Bursts::Fountain).At(Anchor::Bottom, {0, 700});
  PlayBurst(*cards, "Particles/note", Bursts::Flutter).At(Anchor::Bottom, {0, 700});
  KvApp::Audio().PlaySound("sfx_collect_cash");
}

void CollectUI::TriggerLoss() {
  animator->SetTrigger("loss");
  KvApp::Audio().PlaySound("sfx_results_row");
}

// ---- the scene ----

static void AddTop(CollectUI& panel, Widget& parent) {
  Widget& top = AddWidget<Widget>(parent, "Top").Across(Anchor::Top, 280);
  panel.runningTotal = AddTotalValueCollected(top, "Total").At(Anchor::Top, {0, -40});
  Label& banner = AddOutlinedText(top, "Banner", Localized("CollectBanner"), Theme::Heading);
  panel.topBanner = banner.Across(Anchor::Top, 80, Theme::Margin, -186).GetObject();
}

static Animator& AddHandTruck(Widget& dock) {
  Image& truck = AddImage(dock, "HandTruck", "Collect/handtruck").At(Anchor::LowerRight, {-24, 210}).Sized(300, 300);
  const Vector2 places[BoxCount] = {{-38, -42}, {62, -42}, {-30, 40}, {56, 40}};
  for (int box = 0; box < BoxCount; ++box)
    AddImage(truck, BoxName(box + 1), "Items/BoxPrefabs/cardboard").At(Anchor::Center, places[box]).Sized(124, 124);
  return truck.GetObject().Add<Animator>(BoxesMotion);
}

static Label& AddJunkTotal(Widget& dock) {
  Box& pill = AddWidget<Box>(dock, "JunkTotal").At(Anchor::LowerLeft, {286, 226}).Sized(450, 96);
  pill.Style = Theme::Surface(Theme::Night, Theme::CardRadius, 4, 12);
  AddImage(pill, "Icon", "Collect/junk").At(Anchor::Left, {8, 10}).Sized(108, 108);
  AddText(pill, "Caption", Localized("CollectJunk"), Theme::Small, Theme::Cream)
      .At(Anchor::Left, {116, 0})
      .Sized(150, 80);
  Label& amount = AddOutlinedText(pill, "Amount", Dollars(0), Theme::Body).At(Anchor::Right, {-16, 0}).Sized(166, 70);
  amount.Style.color = Theme::Gold;
  return amount;
}

static void AddDock(CollectUI& panel, Widget& parent) {
  Widget& dock = AddWidget<Widget>(parent, "Dock").Across(Anchor::Bottom, 520);
  panel.dock = dock.GetObject();
  panel.lotOwnerCollectUi = AddLotOwnerPanel(dock, "Owner");
  panel.junkSoldText = AddJunkTotal(dock);
  panel.boxes = AddHandTruck(dock);
  AddSkipCollectButton(dock, "Skip").At(Anchor::LowerRight, {-24, 50}).Sized(296, 150);
}

static Label& AddSum(Stack& sums, std::string name, std::string_view captionKey, Color color) {
  Stack& card = AddCard(sums, std::move(name)).Across(Anchor::Top, 170);
  card.Padding = Theme::Tight;
  card.Spacing = 0;
  AddText(card, "Caption", Localized(captionKey), Theme::Small);
  return AddTitle(card, "Amount", "", color);
}

static void AddReceipt(CollectUI& panel, Widget& parent) {
  Stack& receipt = AddPanel(parent, "Receipt").At(Anchor::Bottom, {0, 56}).Sized(980, 0);
  receipt.FitsContent = true;
  receipt.Padding = 36;
  receipt.Spacing = 16;
  Stack& sums = AddRow(receipt, "Sums", 170);
  sums.Spacing = Theme::Tight;
  panel.resultAnimationEstimatedValueText = AddSum(sums, "Value", "CollectValue", Theme::Good);
  AddTitle(sums, "Minus", "−").At(Anchor::Center).Sized(64, 90);
  panel.resultAnimationPaidText = AddSum(sums, "Paid", "CollectPaid", Theme::Bad);

  Stack& junk = AddRow(receipt, "Junk", 56);
  junk.Spacing = Theme::Tight;
  AddIconLabel(junk, "Caption", "Collect/junk", Localized("CollectJunkShare"), 36, Theme::Faded);
  panel.junkSoldValueText = AddIconLabel(junk, "Amount", "", "", 36).Text;
  AddProfitCounter(receipt, "ProfitCounter");
}

static void AddVerdict(Widget& parent, std::string name, std::string_view textKey, const Theme::Shade& shade) {
  Box& sign = AddWidget<Box>(parent, std::move(name)).At(Anchor::Center, {0, 120}).Sized(720, 190);
  sign.Style = Theme::Surface(shade, Theme::PanelRadius, 8, 24);
  sign.Style.depth = Theme::PanelDepth;
  AddOutlinedText(sign, "Text", Localized(textKey)).Filling(Theme::Gap).Style.outlineColor = shade.Edge;
}

void BuildCollectUI(Object& root) {
  auto& panel = root.Add<CollectUI>();
  Widget& content = AddWidget<Widget>(root, "Collect").Filling();
  AddTop(panel, content);
  AddDock(panel, content);
  panel.cards = AddWidget<Widget>(content, "Cards").Filling().GetObject();
  AddReceipt(panel, content);
  AddVerdict(content, "Profit", "CollectProfit", Theme::Leaf);
  AddVerdict(content, "Loss", "CollectLoss", Theme::Brick);
  panel.animator = content.GetObject().Add<Animator>(PanelMotion);
}

}  // namespace Gavelon
