#pragma once

#include <string>
#include <string_view>

#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

// The button that buys something. It shows the price, and by its icon and colour how that is paid.
//
//   popup.buy = AddPriceButton(panel, "Buy", {PriceKind::Gems, 25});
//   buy->SetPrice(Price::FromConfig(offer.PriceType, offer.Price, offer.IapPrice));
//   buy->Interactable = offer.IsAvailable;       // false: grey, with its icon
//
//   const Subscription buying = busy->Hold();          // the screen's BusyFlag: locks the back key
//   const Subscription waiting = buy->ShowWaiting();   // a spinner until the function ends, in whatever way
//   co_await store.Purchase(offer.Id);

namespace Gavelon {

enum class PriceKind { Unknown, Free, Coins, Gems, Energy, Video, RealMoney };

struct Price {
  PriceKind Kind = PriceKind::Unknown;  // an unknown price leaves the button blank
  int Amount = 0;                       // for a single video, the button says "Watch" instead
  std::string StoreText{};              // real money, as the app store writes it: "$0.99"

  // From a "priceType" of the configuration, or a currency's id.
  static Price FromConfig(std::string_view priceType, int amount, std::string storeText = {});
};

class PriceButton : public Button {
 public:
  PriceButton() { IsCostly = true; }

  Ref<IconLabel> label;
  Ref<Spinner> spinner;

  void SetPrice(const Price& price);
  // Until the subscription ends, a spinner replaces the price and the button ignores taps.
  [[nodiscard]] Subscription ShowWaiting();

  void PointerUp(Vector2 point, bool isTap) override { Button::PointerUp(point, isTap && waits == 0); }
  void Draw(Canvas& canvas, const Rect& bounds) override;

 private:
  void AddWaits(int count);

  int waits = 0;
};

// As large as AddButton's. For a tile, make it lower with Sized or Across; the price shrinks with it.
PriceButton& AddPriceButton(WidgetParent parent, std::string name, const Price& price = {});

}  // namespace Gavelon
