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

constexpr PriceStyle styles[] = {
    {PriceKind::Unknown, "", "", Theme::Leaf},
    {PriceKind::Free, "", "", Theme::Leaf},
    {PriceKind::Coins, CurrencyAmounts::SoftCurrencyString, "softcurrency", Theme::Leaf},
    {PriceKind::Gems, CurrencyAmounts::HardCurrencyString, "hardcurrency", Theme::Leaf},
    {PriceKind::Energy, CurrencyAmounts::EnergyString, "energy", Theme::Leaf},
    {PriceKind::Video, "ads", "video", Theme::Teal},
    {PriceKind::RealMoney, "iap", "", Theme::Amber},
};

std::string TextOf(const Price& price) {
  if (price.Kind == PriceKind::RealMoney) return price.StoreText;
  if (price.Kind == PriceKind::Unknown || (price.Kind == PriceKind::Video && price.Amount <= 1)) return {};
  return std::to_string(price.Amount);
}

}  // namespace

Price Price::FromConfig(std::string_view priceType, int amount, std::string storeText) {
  const auto* style = std::ranges::find(styles, priceType, &PriceStyle::priceType);
  const PriceKind kind = style == std::end(styles) ? PriceKind::Unknown : style->kind;
  // An offer's "price" is not a number of videos.
  return {kind, kind == PriceKind::Video ? 1 : amount, std::move(storeText)};
}

void PriceButton::SetPrice(const Price& price) {
  const PriceStyle& style = *std::ranges::find(styles, price.Kind, &PriceStyle::kind);
  Face = Theme::Surface(style.shade, Theme::ButtonRadius, 5);
  const bool isBright = price.Kind == PriceKind::RealMoney;
  label->Text->Style.color = isBright ? Theme::Ink : Theme::Cream;
  label->Text->Style.outline = isBright ? 0 : Theme::TextOutline / 2;
  label->Icon->SetPicture(style.pictureKey.empty() ? nullptr : System<Assets>().ReadPicture(style.pictureKey));
  if (price.Kind == PriceKind::Free)
    Localize(*label->Text, "PriceFree");
  else
    label->Text->SetText(TextOf(price));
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

// Any ancestor can disable the button, so the look of its children is decided here, just before they are drawn.
void PriceButton::Draw(Canvas& canvas, const Rect& bounds) {
  Button::Draw(canvas, bounds);
  const bool isEnabled = LooksInteractable();
  label->Icon->Style.greyness = isEnabled ? 0 : 1;
  label->Text->Style.outlineColor = isEnabled ? Face.borderColor : Theme::Ink;
  label->Alpha = isEnabled ? 1 : 0.7f;
}

PriceButton& AddPriceButton(WidgetParent parent, std::string name, const Price& price) {
  using namespace Theme;
  auto& button = AddWidget<PriceButton>(parent, std::move(name)).Across(Anchor::Top, ButtonHeight + ButtonDepth);
  button.Depth = ButtonDepth;
  Widget& inside = AddWidget<Widget>(button, "Inside").Filling().Sized(-Margin, 0);
  inside.AnchorMin.y = 0.18f;
  inside.AnchorMax.y = 0.82f;
  button.label = AddIconLabel(inside, "Price", {}, "", Heading, Cream).Filling();
  button.spinner = AddSpinner(button).Sized(72, 72);
  button.spinner->Dots = Cream;
  button.spinner->GetObject().SetActive(false);
  button.SetPrice(price);
  return button;
}

}  // namespace Gavelon
