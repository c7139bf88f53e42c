#pragma once

#include <string>

#include "engine/core/Task.h"
#include "engine/ui/Widget.h"
#include "game/store/StoreItemConfig.h"

namespace Gavelon {

// Takes an offer's new mark once its widget has been in sight for a second without a break.
//
//   if (offer.IsNewProduct) card.GetObject().Add<ProductOfferVisibilityCheck>(offer);
class ProductOfferVisibilityCheck final : public Component {
 public:
  explicit ProductOfferVisibilityCheck(const StoreItemConfig& offer) : id(offer.Id), endDate(offer.EndDate) {}

  double notificationDisableDelay = 1;  // seconds

  void Started() override;

 private:
  void Follow(bool isCulled);
  Task<> RegisterView();

  const std::string id;
  const DateTime endDate;
  Task<> seeing;
};

}  // namespace Gavelon
