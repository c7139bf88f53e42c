#include "game/progression/cities/screens/CityPanelUI.h"

#include <algorithm>

#include "engine/assets/Assets.h"
#include "engine/core/Console.h"
#include "engine/data/Enum.h"
#include "engine/data/Text.h"
#include "engine/motion/Tween.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "framework/services/localization/Localization.h"
#include "framework/services/localization/Localize.h"
#include "game/ads/IAdsService.h"
#include "game/ads/VideoRewards.h"
#include "game/characters/powers/PowerModel.h"
#include "game/characters/powers/PowerSignals.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/lobby/ILobby.h"
#include "game/core/popups/screens/BasicPopup.h"
#include "game/progression/cities/CityRules.h"
#include "game/progression/league/LeagueRules.h"
#include "game/progression/milestones/MilestoneProgressionModel.h"
#include "game/progression/milestones/screens/FeatureLockComponent.h"

namespace Gavelon {

void CityPanelUI::Started() {
  playButton->Clicked.Listen(*this, [this] { Play(); });
  adRewardedButton->Clicked.Listen(*this, [this] { ShowVideoAd(); });
  powersDetails->Clicked.Listen(*this, [] {
    KvApp::Audio().PlaySound("sfx_button_select");
    ShowPopup(SceneNameConstants::PopupPowersInfo);
  });
}

void CityPanelUI::Init(const CityConfig& config, bool isLocked) {
  city = config;
  Localize(*cityName, city.Id);
  LoadPicture(*cityPhoto, city.CityPhoto, "photo");
  LoadPicture(*cityBadge, city.CityBadge, "badge");
  if (!isLocked) return UnlockCity(false);

  animator->SetTrigger("Locked");
  if (const auto level = LevelThatOpens(city, GameServices::GetService<MilestoneRepository>()))
    winToUnlockText->SetText(std::to_string(*level));
}

void CityPanelUI::InitAsComingSoon() { animator->SetTrigger("Coming"); }

// A missing picture shows as a placeholder.
void CityPanelUI::LoadPicture(Image& image, const std::string& key, std::string_view what) const {
  if (!System<Assets>().HasPicture(key)) LogError(Format("Failed to load city {0}! {1} ", what, city.Name));
  image.Load(key);
}

void CityPanelUI::UnlockCity(bool shouldAnimate) {
  animator->SetTrigger(shouldAnimate ? "Opening" : "Unlock");
  arenaCostText->SetText(Format("${0}", EntryFee(city)));
  ShowMinimumMoney();
  Localization::OnLocalizationLanguageChange().Listen(*this, [this] { ShowMinimumMoney(); });
  PopulatePowers();

  auto& balances = GameServices::GetService<CurrencyModel>();
  balances.OnUpdateCache.Listen(*this, [this] { OnBalancesChanged(); });
  balances.OnInvalidateCache.Listen(*this, [this] { OnBalancesChanged(); });
  CheckMoney();
}

// The division of the next match. A player who has yet to join this season goes by the result of the last one.
static DivisionType NextDivision(const GetPlayerLeagueResult& league) {
  const DivisionType division = league.GetPlayerDivisionType();
  if (league.IsPlayerInCurrentLeague()) return division;
  if (league.HasPlayerBeenPromoted()) return GetAboveLeagueDivisionType(division);
  return league.HasPlayerBeenDemoted() ? GetBellowLeagueDivisionType(division) : division;
}

void CityPanelUI::SetLeagueTagState(const GetPlayerLeagueResult& league, int rank) {
  const bool isShown = league.IsLeagueActive() && rank >= league.minimumLevelToJoinLeague;
  if (isShown) leagueTag->Load(Format("League/Icons/{0}", EnumName(NextDivision(league))));
  leagueTag->GetObject().SetActive(isShown);
}

void CityPanelUI::Play() {
  KvApp::Audio().PlaySound("sfx_button_select");
  GameServices::GetService<PowerModel>().SetSelectedPower(selectedPowerId1);
  GameServices::GetService<ILobby>().InitAuction(city.Id, false, false, selectedPowerId1, "");
}

// ---- Money ----

void CityPanelUI::ShowMinimumMoney() {
  const std::string amount = std::to_string(city.MinimumMoney);
  cityEntryCostText->SetText(Replace(Localization::Get("EventMoneyDescription"), "{VALUE}", amount));
}

void CityPanelUI::OnBalancesChanged() {
  CheckMoney();
  for (const auto& selector : powerSelectors) selector->UpdateValues();
}

Task<> CityPanelUI::CheckMoney() {
  const auto balances = co_await GameServices::GetService<CurrencyModel>().Get();
  if (!balances) co_return;
  isShortOfMoney = !CanAffordMatch(city, *balances);
  ShowMoneyState();
}

void CityPanelUI::ShowMoneyState() {
  playButton->Interactable = !isShortOfMoney;
  notEnoughMoneyWarning->GetObject().SetActive(isShortOfMoney);
  adRewardedButton->GetObject().SetActive(isShortOfMoney && !isWatchingVideo);
  adSpinner->GetObject().SetActive(isShortOfMoney && isWatchingVideo);
}

Task<> CityPanelUI::ShowVideoAd() {
  KvApp::Audio().PlaySound("sfx_button_select");
  const bool hasVideo = GameServices::GetService<IAdsService>().CanShowVideoAd();
  Localize(CaptionOf(*adRewardedButton), hasVideo ? "CityWatchVideo" : "CityNoVideo");
  isWatchingVideo = true;
  ShowMoneyState();
  const bool isRewarded = co_await GameServices::GetService<VideoRewards>().WatchVideoForCoins();
  isWatchingVideo = false;
  ShowMoneyState();
  if (!isRewarded) TweenShake(*this, adRewardedButton->GetObject(), 0.4, {14, 0}, 20);
}

// ---- Powers ----

void CityPanelUI::PopulatePowers() {
  for (const PowerConfig& power : GameServices::GetService<PowerRepository>().GetAllConfigs()) {
    PowerSelection& selector = AddPowerSelection(*powerButtonContainer, power.id);
    selector.Init(power, true);
    selector.onSelect.Listen(*this, [this](const std::string& powerId) { OnSelectPower(powerId); });
    selector.onDeselect.Listen(*this, [this](const std::string& powerId) { OnDeselectPower(powerId); });
    selector.onNotEnoughPower.Listen(*this, [this](const std::string& powerId) { ShowPowerPurchasePopup(powerId); });
    AddFeatureLock(selector.GetObject().GetWidget()->Sized(240, 210), power.id);
    powerSelectors.emplace_back(selector);
  }
  SelectDefaultPower();
}

static bool IsPowerLocked(std::string_view powerId) {
  return GameServices::GetService<MilestoneProgressionModel>().IsLocked(powerId);
}

// The first power that the player can use, with "stop" before the others.
Task<> CityPanelUI::SelectDefaultPower() {
  std::vector<Ref<PowerSelection>> candidates = powerSelectors;
  std::ranges::stable_partition(candidates, [](const auto& each) { return each->PowerId().contains(StopPowerId); });
  try {
    for (const auto& candidate : candidates) {
      if (IsPowerLocked(candidate->PowerId())) continue;
      const int uses = co_await GameServices::GetService<PowerModel>().GetUserPowerAmount(candidate->PowerId());
      if (uses > 0) co_return candidate->Select();
    }
  } catch (const RequestFailureException&) {
    // Nothing is selected. The currency model has reported the failure.
  }
}

void CityPanelUI::OnSelectPower(const std::string& powerId) {
  selectedPowerId1 = powerId;
  for (const auto& selector : powerSelectors)
    if (selector->PowerId() != powerId) selector->Deselect();
}

void CityPanelUI::OnDeselectPower(const std::string& powerId) {
  if (selectedPowerId1 == powerId) selectedPowerId1.clear();
}

void CityPanelUI::ShowPowerPurchasePopup(const std::string& powerId) {
  onPowerPurchasePopupClosed = GameServices::GetService<SignalDispatcher>().AddListener<PowerPurchasePopupCloseSignal>(
      [this](const PowerPurchasePopupCloseSignal& signal) {
        if (signal.confirmed) SelectPurchasedPower(signal.powerId);
      });
  ShowPopup(SceneNameConstants::PopupBuyMorePowers, PowerPurchasePopupOpenSignal{powerId});
}

Task<> CityPanelUI::SelectPurchasedPower(std::string powerId) {
  for (const auto& selector : powerSelectors) {
    if (selector->PowerId() != powerId) continue;
    co_await selector->UpdateValues();
    selector->Select();
  }
}

}  // namespace Gavelon
