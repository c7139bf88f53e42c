/*
 * Builds the widget tree of the haul screen below a root object and hands its parts to a HaulUI,
 * which is added to the root first. BuildHaul works from the outside in: the full-screen widget,
 * the yard with its truck, then the panel, whose column takes the header, the loading row, the
 * grid and the buttons in the order of the calls. The helpers store what they create in the fields
 * of HaulUI. HaulMotion finds its parts by name, so its strings must stay equal to the names of
 * the widgets.
 */
#include "framework/core/signals/GameServices.h"
#include "framework/services/localization/Localize.h"
#include "game/core/screens/HudController.h"
#include "game/onboarding/screens/TutorialTarget.h"
#include "game/pawnshop/haul/HaulConfig.h"
#include "game/pawnshop/haul/screens/HaulUI.h"

namespace Gavelon {
namespace {

// The part starts off its place by the difference between the two yard heights and ends at 0,
// which is where the layout puts it. The offset follows the constants of HaulUI, so the motion
// still fits when they change.
Move Rising(const char* part) {
  return SlideYFrom(HaulUI::LowYardHeight - HaulUI::YardHeight, 0, Ease::OutCubic).Of(part);
}

// Sell has no fade for the screen as a whole, so it relies on Haul having undone the FadeTo(0) of
// Closed. NoTransitionSell brings that fade and the panel's slide itself, and so can follow Closed
// directly.
const AnimatorController HaulMotion{
    .States = {
        {.Name = "Closed",
         .Moves = {FadeTo(0), SlideYTo(-1900).Of("Panel"), SlideYTo(-600).Of("Sale"), FadeTo(0).Of("Leftovers")}},
        {.Name = "Haul", .Length = 0.5, .Moves = {FadeTo(1, Ease::OutCirc), SlideYTo(0, Ease::OutCubic).Of("Panel")}},
        {.Name = "Sell",
         .Length = 0.45,
         .Moves = {Rising("Yard"), Rising("Panel"), SlideYTo(0, Ease::OutBack).Of("Sale"), FadeTo(1).Of("Leftovers"),
                   SlideYFrom(700, 0, Ease::OutBounce).Of("Leftovers")}},
        {.Name = "NoTransitionSell",
         .Length = 0.5,
         .Moves = {FadeTo(1, Ease::OutCirc), SlideYTo(0, Ease::OutCubic).Of("Panel"),
                   SlideYTo(0, Ease::OutCubic).Of("Sale"), FadeTo(1).Of("Leftovers")}},
        {.Name = "Exit", .Length = HaulUI::ExitSeconds, .Moves = {FadeTo(0)}}}};

constexpr float TruckLength = 610;

void AddYard(HaulUI& haul, Widget& screen) {
  Widget& yard = AddWidget<Widget>(screen, "Yard").Across(Anchor::Top, HaulUI::YardHeight);
  // The truck waits at HaulUI::OffScreen and the leftovers start 700 away from their place.
  // Without clipping, both could be seen outside the yard.
  yard.ClipsChildren = true;
  haul.yard = yard;
  AddImage(yard, "Ground", "haul/yard").Filling().Style.keepsAspect = false;  // a scene fills any shape
  AddImage(yard, "Leftovers", "haul/leftovers").At(Anchor::Bottom, {0, 40}).Sized(300, 300);
  haul.truck = AddHaulTruck(yard, "Truck", TruckLength);
  haul.truck->GetObject().GetWidget()->At(Anchor::Bottom, {HaulUI::OffScreen, 20});
  haul.timeline = haul.truck->GetObject().Add<Timeline>();
}

void AddLoading(HaulUI& haul, Stack& panel) {
  Widget& row = AddWidget<Widget>(panel, "Load").Across(Anchor::Top, 112);
  haul.slotsRow = row.GetObject();
  haul.availableTruckSlotsText = AddText(row, "FreeSlots", "", Theme::Heading).At(Anchor::Left).Sized(440, 90);
  haul.availableTruckSlotsText->Style.horizontal = Align::Start;
  // The configuration is read while the screen is being built, so HaulRepository must be
  // registered and loaded before BuildHaul runs.
  haul.haulSlotPurchase = AddHaulSlotPurchase(row, GameServices::GetService<HaulRepository>().GetConfig().UpgradeSlots);
  haul.haulSlotPurchase->GetObject().GetWidget()->At(Anchor::Right);
}

void AddGrid(HaulUI& haul, Stack& panel) {
  Widget& well = AddWidget<Widget>(panel, "Well").Filling();
  haul.grid = AddInventoryGrid(well, "Items");
  haul.loading = AddSpinner(well, "Loading").GetObject();
}

// Gives both buttons of the sale the same height and caption size. The caption is created empty
// and has to be filled before the button is shown.
Button& AddSum(Stack& sale, std::string name, ButtonKind kind) {
  Button& button = AddButton(sale, std::move(name), "", kind).Across(Anchor::Top, 150);
  CaptionOf(button).Style.size = Theme::Heading;
  button.IsCostly = true;
  return button;
}

void AddSale(HaulUI& haul, Stack& panel) {
  Stack& sale = AddColumn(panel, "Sale", Theme::Gap);
  haul.shareText = AddText(sale, "Share", "").Across(Anchor::Top, 56);
  haul.adButton = AddSum(sale, "SellWithAd", ButtonKind::Primary);
  AddImage(*haul.adButton, "Video", "video").At(Anchor::Left, {Theme::Gap, 0}).Sized(104, 104);
  Label& free = AddBadge(*haul.adButton, "FreeBadge");
  Localize(free, "PriceFree");
  // AddBadge returns the label inside the badge. Its parent is stored, so that size and visibility
  // apply to the badge as a whole and not just to its text.
  haul.freeBadgeAdButton = *free.GetObject().Parent();
  haul.freeBadgeAdButton->GetWidget()->Sized(200, 64);
  haul.sellButton = AddSum(sale, "Sell", ButtonKind::Secondary);
  AddTutorialTarget(*haul.adButton, OnboardingElementType::HAUL_SELL_BUTTON);
  haul.salePanel = sale.GetObject();
  // The states of HaulMotion only slide this part and never activate it. It must be set active as
  // well before Sell or NoTransitionSell can show it.
  sale.GetObject().SetActive(false);
}

}  // namespace

void BuildHaul(Object& root) {
  auto& haul = root.Add<HaulUI>();
  haul.busy = root.Add<BusyFlag>();
  haul.tutorial = AddHaulTutorial(root);
  Widget& screen = AddWidget<Widget>(root, "Haul").Filling();
  screen.CatchesTaps = true;
  AddBackground(screen);
  AddYard(haul, screen);

  Stack& panel = AddPanel(screen).Filling();
  haul.panel = panel;
  // Yard and panel are both stored in haul by now; keep this call behind the two assignments.
  haul.SetYardHeight(HaulUI::YardHeight);
  haul.title = AddHeader(panel, Localized("HaulTitle"));
  AddLoading(haul, panel);
  AddGrid(haul, panel);
  haul.collectButton = AddButton(panel, "Collect", Localized("HaulCollectButton"));
  AddSale(haul, panel);

  // The animator sits on the screen and not on the root, because the parts that HaulMotion names
  // lie below the screen.
  haul.animator = screen.GetObject().Add<Animator>(HaulMotion);
  AddHud(screen);
  haul.scToHudAnimation = AddClaimAnimView(screen);
}

}  // namespace Gavelon
