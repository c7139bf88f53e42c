#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "engine/ui/Widgets.h"
#include "game/core/popups/screens/BasicPopup.h"
#include "game/core/screens/BusyFlag.h"
#include "game/core/screens/PriceButton.h"

namespace Gavelon {

// A number of things for a price.
struct Pack {
  std::string PictureKey;
  std::string AmountText;
  Gavelon::Price Price;
  // Starts the purchase, whose result says whether it has succeeded. It must be a task of a service, so that it
  // outlives the popup.
  std::function<Task<bool>()> Buy;
};

// A popup that sells one of its packs and then closes. It can't be closed while the purchase runs. After a failed one,
// a popup that says why takes its place.
//
//   PackPopup& popup = AddPackPopup(root, Localized("TicketsTitle"), Localized("TicketsMessage"));
//   popup.AddPack("Small", {"ticket", "x5", {PriceKind::Gems, 10}, [&tickets] { return tickets.Buy("small"); }});
class PackPopup final : public BasicPopup {
 public:
  Ref<Stack> packRow;
  Ref<BusyFlag> busy;
  std::string boughtSound;  // optional

  // Raised just before the scene unloads, with whether a pack was bought.
  Event<bool> Closed;

  void AddPack(std::string name, Pack pack);

 protected:
  Task<> DoClose() override;

 private:
  Task<> Purchase(Pack pack, Ref<PriceButton> button);

  bool isBought = false;
  std::optional<Price> failed;
};

PackPopup& AddPackPopup(Object& root, const LabelText& title, const LabelText& message);

}  // namespace Gavelon
