#pragma once

#include <map>
#include <string>

#include "engine/core/Event.h"
#include "framework/KvKit.h"

namespace KvKit {

// The service that delivers push messages. It identifies the device by a token, which may change at any time.
class IPushNotificationsProvider {
 public:
  virtual ~IPushNotificationsProvider() = default;
  virtual void Initialize() = 0;

  Event<const std::string&> TokenReceived;
  Event<const std::map<std::string, std::string>&> MessageReceived;
};

// A device without push messages. Its token is the empty text.
class KvPushNotificationsDummy final : public IPushNotificationsProvider {
 public:
  void Initialize() override { TokenReceived(""); }
};

}  // namespace KvKit
