#include "game/pawnshop/haul/screens/HaulSlotPurchaseUI.h"

#include "engine/data/Format.h"
#include "framework/services/localization/Localize.h"

namespace Gavelon {

static const AnimatorController OfferMotion{
    .States = {{.Name = "Hidden", .Moves = {FadeTo(0)}},
               {.Name = "Hide", .Length = 0.2, .Moves = {FadeTo(0), ScaleTo(0.6f, Ease::InBack)}},
               {.Name = "Show", .Length = 0.35, .Moves = {FadeTo(1), ScaleFrom(0.6f)}}}};

HaulSlotPurchaseUI& AddHaulSlotPurchase(WidgetParent parent, int slots) {
  Box& card = AddWidget<Box>(parent, "MoreSlots").Sized(440, 112);
  card.Style = Theme::Surface(Theme::Night, Theme::CardRadius, 4);
  AddIconLabel(card, "Slots", "truck", Format("+{0}", slots), Theme::Heading, Theme::Gold)
      .At(Anchor::UpperLeft, {Theme::Tight, -4})
      .Sized(200, 68);
  AddText(card, "ForTrip", Localized("HaulSlotsForTrip"), 28, Theme::Cream)
      .At(Anchor::LowerLeft, {Theme::Tight, 8})
      .Sized(200, 40);
  auto& offer = card.GetObject().Add<HaulSlotPurchaseUI>();
  offer.purchaseButton = AddPriceButton(card, "BuySlots").At(Anchor::Right, {-Theme::Tight, 4}).Sized(208, 84);
  offer.animator = card.GetObject().Add<Animator>(OfferMotion);
  return offer;
}

}  // namespace Gavelon
