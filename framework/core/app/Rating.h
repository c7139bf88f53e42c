#pragma once

#include <string>

#include "framework/core/app/AppAnalytics.h"
#include "framework/core/app/IKvAppComponent.h"
#include "framework/core/app/IRatingProvider.h"

namespace KvKit {

class Rating final : public IRatingProvider, public IKvAppComponent {
 public:
  static constexpr const char* DISABLE_RATING_KEY = "kv_rating_disable";

  Rating(std::string storeAddress, IAnalytics& reportsTo)
      : storeUrl(std::move(storeAddress)), appAnalytics(reportsTo) {}

  bool ShowNativePopUp() override { return false; }
  void ShowRatingPopUp(const std::string& screen) override;
  void RateButton() override;
  void LaterButton() override;
  void NeverButton() override;
  void ClearUserRatingHistory() override;

  // The app's page in the store of the device that it runs on.
  static std::string StoreAddress();

 private:
  std::string storeUrl;
  AppAnalytics appAnalytics;
};

}  // namespace KvKit
