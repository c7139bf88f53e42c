#pragma once

#include <vector>

#include "engine/ui/Widgets.h"
#include "game/core/screens/BusyFlag.h"
#include "game/store/StoreSections.h"
#include "game/store/screens/StoreItemUI.h"

namespace Gavelon {

// The store, a sub-screen of the lobby: the listed offers on one long page, section by section. It builds the page anew
// when an offer ends, when a bidder has been sold, and at local midnight. It buys one offer at a time, and shows the
// result itself.
class StoreUI final : public Component {
 public:
  Ref<ScrollView> storeRoot;
  Ref<BusyFlag> busy;

  void Started() override;

 private:
  Task<> PopulateStore();
  void RemoveBidder(const std::string& product);
  void ShowSections(DateTime rebuild);
  void AddSection(Stack& page, const StoreSection& section, DateTime rebuild);
  void AddItem(StoreItemUI& item, DateTime rebuild);
  void RefreshStore();
  Task<> RefreshDaily();

  Task<> Buy(Ref<StoreItemUI> item);

  std::vector<StoreItemConfig> listed;
  std::vector<Ref<StoreItemUI>> storeItems;
};

void BuildStore(Object& root);

}  // namespace Gavelon
