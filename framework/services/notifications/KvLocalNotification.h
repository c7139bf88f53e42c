#pragma once

#include <boost/describe/class.hpp>
#include <cstdint>
#include <string>

#include "framework/KvKit.h"

namespace KvKit {

// A message that the device shows after a delay, even when the game isn't running.
struct KvLocalNotification {
  KvLocalNotification() = default;
  // A negative id is logged as an error, and the record stays empty.
  KvLocalNotification(int id, std::string title, std::string message, std::int64_t secondsToTrigger, std::string type);

  std::string ToString() const;

  int id = 0;
  std::string type;  // its name in analytics
  std::string title;
  std::string message;
  std::int64_t secondsToTrigger = 0;
  std::int32_t fireDate = 0;  // the low 32 bits of the local time's ticks: an identifier, not a usable date
  std::string soundName;
};
BOOST_DESCRIBE_STRUCT(KvLocalNotification, (), (id, type, title, message, secondsToTrigger, fireDate, soundName))

}  // namespace KvKit
