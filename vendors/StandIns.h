#pragma once

#include "engine/core/PlatformInfo.h"
#include "engine/core/Runtime.h"
#include "vendors/ads/ScriptedAdNetwork.h"
#include "vendors/apple/AppleSignIn.h"
#include "vendors/backend/HttpRemoteValues.h"
#include "vendors/billing/ScriptedBilling.h"
#include "vendors/facebook/ScriptedFacebook.h"
#include "vendors/notifications/LocalNotifications.h"

namespace Vendors {

// Provides the running game with stand-ins for the services of a phone.
inline void ProvideStandIns() {
  auto& runtime = Engine::Runtime::Current();
  runtime.Provide<IAdNetwork, ScriptedAdNetwork>();
  runtime.Provide<IFacebook, ScriptedFacebook>();
  runtime.Provide<IAppleSignIn, ScriptedAppleSignIn>();
  runtime.Provide<IBilling, ScriptedBilling>(runtime.Get<Engine::PlatformInfo>().DataFolder / "AppStorePayments.db");
  runtime.Provide<IRemoteValues, HttpRemoteValues>(runtime.Get<Engine::PlatformInfo>().DataFolder /
                                                   "RemoteValues.json");
  runtime.Provide<ILocalNotifications, RecordedNotifications>();
}

}  // namespace Vendors
