#include "vendors/ads/ScriptedAdNetwork.h"

#include "engine/core/Clock.h"
#include "engine/core/Runtime.h"
#include "engine/core/Waits.h"
#include "vendors/ads/AdSheet.h"
#include "vendors/ads/MediationDebugger.h"

namespace Vendors {

using namespace Engine;

static constexpr int NotReadyError = -1;

ScriptedAdNetwork& ScriptedAdNetwork::Current() { return dynamic_cast<ScriptedAdNetwork&>(System<IAdNetwork>()); }

void ScriptedAdNetwork::ThrowIfScripted() const {
  if (Exception) std::rethrow_exception(Exception);
}

void ScriptedAdNetwork::SetKey(const std::string& key) {
  Key = key;
  SetUpCalls.emplace_back("key");
}

void ScriptedAdNetwork::Start() {
  ThrowIfScripted();
  SetUpCalls.emplace_back("start");
  ReportStart();
}

Task<> ScriptedAdNetwork::ReportStart() {
  co_await NextFrame();
  Started();
}

// Requests that overlap share one load and one report.
void ScriptedAdNetwork::Load(AdFormat format, const std::string& adUnit) {
  ThrowIfScripted();
  requested.insert({format, adUnit});
  if (loading.insert({format, adUnit}).second) FinishLoad(format, adUnit);
}

Task<> ScriptedAdNetwork::FinishLoad(AdFormat format, std::string adUnit) {
  co_await NextFrame();
  loading.erase({format, adUnit});
  if (LoadError) co_return ReportsOf(format).LoadFailed(adUnit, *LoadError);
  ready.insert({format, adUnit});
  ReportsOf(format).Loaded(adUnit);
}

bool ScriptedAdNetwork::IsReady(AdFormat format, const std::string& adUnit) const {
  const bool isCapped = format == AdFormat::Interstitial && System<Clock>().SteadyTime() < nextInterstitialAt;
  return !isCapped && ready.contains({format, adUnit});
}

void ScriptedAdNetwork::Show(AdFormat format, const std::string& adUnit) {
  ThrowIfScripted();
  if (!IsReady(format, adUnit)) {
    PlayScript({.DisplayError = NotReadyError}, format, adUnit);
    return;
  }
  ready.erase({format, adUnit});
  if (!Script || !Script->DisplayError) nextInterstitialAt = System<Clock>().SteadyTime() + FrequencyCap;
  if (Script)
    PlayScript(*Script, format, adUnit);
  else
    PlayOnSheet(format, adUnit);
}

Task<> ScriptedAdNetwork::PlayScript(AdScript script, AdFormat format, std::string adUnit) {
  if (script.DisplayError) {
    co_await NextFrame();
    ReportsOf(format).DisplayFailed(adUnit, *script.DisplayError);
  } else if (script.RewardAt && format == AdFormat::Rewarded) {
    RewardAfter(*script.RewardAt, adUnit);
  }
  co_await RealSeconds(script.CloseAt);
  ReportsOf(format).Hidden(adUnit);
}

Task<> ScriptedAdNetwork::RewardAfter(double seconds, std::string adUnit) {
  co_await RealSeconds(seconds);
  ReportsOf(AdFormat::Rewarded).Rewarded(adUnit);
}

Task<> ScriptedAdNetwork::PlayOnSheet(AdFormat format, std::string adUnit) {
  AdReports& reports = ReportsOf(format);
  const Ref<AdSheet> sheet = co_await AdSheet::Open(format);
  if (format == AdFormat::Rewarded) {
    sheet->Clicked.Listen(*sheet, [&reports, adUnit] { reports.Clicked(adUnit); });
    sheet->Finished.Listen(*sheet, [&reports, adUnit] { reports.Rewarded(adUnit); });
  }
  co_await Until([sheet] { return !sheet; });
  reports.Hidden(adUnit);
}

std::string_view ScriptedAdNetwork::StateOf(const Ad& ad) const {
  if (loading.contains(ad)) return "loading";
  if (!ready.contains(ad)) return "no ad";
  return IsReady(ad.first, ad.second) ? "ready" : "capped";
}

void ScriptedAdNetwork::ShowMediationDebugger() {
  std::string units;
  for (const Ad& ad : requested)
    units += std::string(ad.first == AdFormat::Rewarded ? "Rewarded video " : "Interstitial ") + ad.second + ": " +
             std::string(StateOf(ad)) + "\n";
  OpenMediationDebugger(units.empty() ? "No ad has been requested." : units);
}

}  // namespace Vendors
