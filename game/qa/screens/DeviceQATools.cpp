#include "engine/core/Clock.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/signals/GameServices.h"
#include "framework/services/notifications/KvNotificationSystem.h"
#include "game/notifications/PawnShopNotification.h"
#include "game/notifications/ProgressionNotification.h"
#include "game/notifications/RetentionDaysNotification.h"
#include "game/qa/screens/QATool.h"
#include "vendors/ads/AdNetwork.h"

namespace Gavelon {

namespace {

// ---- notifications ----

void Send(std::optional<KvLocalNotification> notification) {
  if (!notification) throw NotAvailable("There is no such notification now.");
  KvNotificationSystem::Instance().Send(std::move(*notification));
}

template <int Seconds>
void SendTest(QAToolView&) {
  Send(KvLocalNotification(0, "Cratewyn", Format("Test notification from {0}s ago", Seconds), Seconds, "QA"));
}

template <int CityIndex>
void SendProgression(QAToolView&) {
  Send(GameServices::GetService<ProgressionNotification>().GetProgressionLocalNotificationForCity(CityIndex, 10));
}

// ---- the speed of the game ----

constexpr char CURRENT_VALUE_TEMPLATE[] = "Timescale: {0:0.0}";
constexpr double FastestTimescale = 5;

void ShowTimescale(QAToolView& tool) {
  const double scale = System<Clock>().Scale();
  tool.SetValue("slider", static_cast<float>(scale / FastestTimescale));
  tool.SetText("currentValueText", Format(CURRENT_VALUE_TEMPLATE, scale));
}

void ChangeTimescale(QAToolView& tool) {
  System<Clock>().SetScale(tool.ValueOf("slider") * FastestTimescale);
  tool.SetText("currentValueText", Format(CURRENT_VALUE_TEMPLATE, System<Clock>().Scale()));
}

}  // namespace

QATool LocalNotificationQATool() {
  using enum QAControl::Kind;
  return {.Tab = "Reminders",
          .Name = "LocalNotificationQATool",
          .Controls = {
              {Button, "OnSchedule10SClick", "In 10 s", SendTest<10>},
              {Button, "OnSchedule1MinClick", "In 1 min", SendTest<60>},
              {Button, "OnRetentionNotification", "Retention",
               [](auto&) { Send(RetentionDaysNotification::GetRetentionNotificationForTest(10)); }},
              {Button, "OnPawnShopNotification", "Pawn shop",
               [](auto&) { Send(GameServices::GetService<PawnShopNotification>().GetPawnShopNotification(1)); }},
              {Button, "OnProgressionNotification_Rank1", "City 1", SendProgression<1>},
              {Button, "OnProgressionNotification_Rank2", "City 2", SendProgression<2>},
          }};
}

QATool TimescaleQATool() {
  using enum QAControl::Kind;
  return {.Tab = "Timescale",
          .Name = "TimescaleQATool",
          .Controls = {{Text, "currentValueText"}, {Slider, "slider", "", ChangeTimescale}},
          .Started = ShowTimescale,
          .Destroyed = [] { System<Clock>().SetScale(1); }};
}

QATool AdsQATool() {
  using enum QAControl::Kind;
  return {.Tab = "Ads",
          .Name = "AdsQATool",
          .Controls = {{Button, "ShowMediationDebugger", "Mediation debugger",
                        [](auto&) { System<Vendors::IAdNetwork>().ShowMediationDebugger(); }}}};
}

QATool LanguageSelectorQATool() {
  using enum QAControl::Kind;
  return {.Tab = "Language",
          .Name = "LanguageSelectorQATool",
          .Controls = {{Button, "ChangeLanguage", "Change language", [](auto&) { KvDebug::Log("LanguageSelector"); }}}};
}

}  // namespace Gavelon
