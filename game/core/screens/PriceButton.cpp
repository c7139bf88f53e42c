#include "game/core/screens/PriceButton.h"

#include <algorithm>

#include "engine/assets/Assets.h"
#include "engine/core/Runtime.h"
#include "framework/services/localization/Localize.h"
#include "game/core/currencies/CurrencyAmounts.h"

namespace Gavelon {

namespace {

struct PriceStyle {
  PriceKind kind;
  std::string_view priceType;
  std::string_view pictureKey;
  Theme::Shade shade;
};

constexpr PriceStyle Styles[] = {
    {PriceKind::Unknown, "", "", Theme::Leaf},
    {PriceKind::Free, "", "", Theme::Leaf},
    {PriceKind::Coins, CurrencyAmounts::SoftCurrencyString, "softcurrency", Theme::Leaf},
    {PriceKind::Gems, CurrencyAmounts::HardCurrencyString, "hardcurrency", Theme::Leaf},
    {PriceKind::Energy, CurrencyAmounts::EnergyString, "energy", Theme::Leaf},
    {PriceKind::Video, "ads", "video", Theme::Teal},
    {PriceKind::RealMoney, "iap", "", Theme::Amber},
};

void ShowPrice(Label& label, const Price& price) {
  if (price.Kind == PriceKind::Free)
    Localize(label, "PriceFree");
  else if (price.Kind == PriceKind::Video && price.Amount <= 1)
    Localize(label, "PriceVideo");
  else if (price.Kind == PriceKind::RealMoney)
    label.SetText(price.StoreText);
  else
    label.SetText(price.Kind == PriceKind::Unknown ? "" : std::to_string(price.Amount));
}

}  // namespace

Price Price::FromConfig(std::string_view priceType, int amount, std::string storeText) {
  const auto* style = std::ranges::find(Styles, priceType, &PriceStyle::priceType);
  const PriceKind kind = style == std::end(Styles) ? PriceKind::Unknown : style->kind;
  // An offer's "price" is not a number of videos.
  return {kind, kind == PriceKind::Video ? 1 : amount, std::move(storeText)};
}

void PriceButton::SetPrice(const Price& price) {
  const PriceStyle& style = *std::ranges::find(Styles, price.Kind, &PriceStyle::kind);
  Face = Theme::Surface(style.shade, Theme::ButtonRadius, 5);
  const bool isBright = price.Kind == PriceKind::RealMoney;
  label->Text->Style.color = isBright ? Theme::Ink : Theme::Cream;
  label->Text->Style.outline = isBright ? 0 : Theme::TextOutline / 2;
  label->Text->Style.outlineColor = style.shade.Edge;
  label->Icon->SetPicture(style.pictureKey.empty() ? nullptr : System<Assets>().ReadPicture(style.pictureKey));
  ShowPrice(*label->Text, price);
}

Subscription PriceButton::ShowWaiting() {
  AddWaits(1);
  return Subscription([this] { AddWaits(-1); }, *this);
}

void PriceButton::AddWaits(int count) {
  waits += count;
  label->GetObject().SetActive(waits == 0);
  spinner->GetObject().SetActive(waits > 0);
}

// Any ancestor can disable the button, so the look of its icon is decided here, just before it is drawn.
void PriceButton::Draw(Canvas& canvas, const Rect& bounds) {
  Button::Draw(canvas, bounds);
  label->Icon->Style.greyness = LooksInteractable() ? 0 : 1;
}

PriceButton& AddPriceButton(WidgetParent parent, std::string name, const Price& price) {
  using namespace Theme;
  auto& button = AddWidget<PriceButton>(parent, std::move(name)).Across(Anchor::Top, ButtonHeight + ButtonDepth);
  button.Depth = ButtonDepth;
  Widget& inside = AddWidget<Widget>(button, "Inside").Filling().Sized(-Margin, 0);
  inside.AnchorMin.y = 0.18f;
  inside.AnchorMax.y = 0.82f;
  button.label = AddIconLabel(inside, "Price", {}, "", Heading, Cream).Filling();
  button.label->Text->DisabledColor = Ink;
  button.spinner = AddSpinner(button).Sized(72, 72);
  button.spinner->Dots = Cream;
  button.spinner->GetObject().SetActive(false);
  button.SetPrice(price);
  return button;
}

}  // namespace Gavelon
