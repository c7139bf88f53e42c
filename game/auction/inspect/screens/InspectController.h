#pragma once

#include <optional>
#include <set>
#include <string>

#include "game/auction/inspect/InspectTimes.h"
#include "game/auction/inspect/screens/InspectPrice.h"
#include "game/auction/lots/screens/LotProps.h"

namespace Gavelon::Auction::Inspect {

// Inspects the thing that the player touches, one at a time: it grows, is scanned, and shows a tip about its worth. An
// item takes its inspect time the first time in a lot, and none after that. Another thing that is touched meanwhile
// shakes. The controller lives for one lot's inspect phase; an inspection that its end cuts short isn't counted.
class InspectController final : public Component, public ITapTarget {
 public:
  Ref<InspectPrice> price;

  void Started() override;
  void PointerDown(Vector2 point) override;

 private:
  Task<> InspectItem(Ref<LotItem> item);
  Task<> Inspect(Ref<LotProp> prop, float inspectTime, std::string tip);
  void CountInspection(const ItemConfig& item, bool isRepeated);

  int lotIndex = 0;
  std::optional<InspectTimes> times;
  std::set<std::string> itemsInspected;
  Task<> inspection;
};

}  // namespace Gavelon::Auction::Inspect
