#pragma once

#include <string>
#include <utility>

#include "framework/core/analytics/KvAnalytics.h"

namespace KvKit {

// The base of an analytics event that is an object, for an event whose parameters are collected in several steps.
//
//   struct LevelEnded final : KvAnalyticsEvent {
//     explicit LevelEnded(int level) { AddParameter("level", level); }
//     std::string EventName() const override { return "level_ended"; }
//   };
//   LevelEnded(3).Submit();
class KvAnalyticsEvent {
 public:
  virtual ~KvAnalyticsEvent() = default;

  virtual std::string EventName() const = 0;

  // The value is a text, a number or a flag.
  void AddParameter(std::string key, auto value) { eventParameters.emplace_back(std::move(key), std::move(value)); }
  // Sends the event to the default platforms.
  void Submit() const { KvAnalytics::Instance().SendEvent(EventName(), eventParameters); }
  std::string ToString() const { return KvAnalytics::CreateEventLogString(EventName(), eventParameters); }

 private:
  IAnalytics::Parameters eventParameters;
};

}  // namespace KvKit
