#pragma once

#include <string>
#include <vector>

#include "engine/motion/Animator.h"
#include "engine/ui/Widgets.h"
#include "game/characters/powers/screens/PowerSelection.h"
#include "game/progression/cities/CityRules.h"

namespace Gavelon {

struct GetPlayerLeagueResult;

// One card of the city selection. A locked card names the level that opens it. An unlocked one starts a match, with at
// most one power; while the player is short of coins, it offers a rewarded video. It follows the balances by itself.
// CityPostcard.cpp builds its widgets.
class CityPanelUI final : public Component {
 public:
  Ref<Animator> animator;  // its triggers: "Locked", "Coming", "Unlock", "Opening"
  Ref<Image> cityPhoto;
  Ref<Image> cityBadge;
  Ref<Label> cityName;
  Ref<Label> winToUnlockText;
  Ref<Label> arenaCostText;
  Ref<Label> cityEntryCostText;
  Ref<Image> leagueTag;
  Ref<Widget> powerButtonContainer;
  Ref<Button> powersDetails;
  Ref<Button> playButton;
  Ref<Widget> notEnoughMoneyWarning;
  Ref<Button> adRewardedButton;
  Ref<Widget> adSpinner;  // in the button's place, from the tap until the coins are there

  void Started() override;

  // Call one of the two, once.
  void Init(const CityConfig& config, bool isLocked);
  void InitAsComingSoon();
  // For a card that was initialised as locked.
  void UnlockCity(bool shouldAnimate);
  void SetLeagueTagState(const GetPlayerLeagueResult& league, int rank);

 private:
  void LoadPicture(Image& image, const std::string& key, std::string_view what) const;
  void ShowMinimumMoney();
  void OnBalancesChanged();
  Task<> CheckMoney();
  void ShowMoneyState();
  Task<> ShowVideoAd();
  void Play();

  void PopulatePowers();
  Task<> SelectDefaultPower();
  void OnSelectPower(const std::string& powerId);
  void OnDeselectPower(const std::string& powerId);
  void ShowPowerPurchasePopup(const std::string& powerId);
  Task<> SelectPurchasedPower(std::string powerId);

  CityConfig city;
  bool isShortOfMoney = false;
  bool isWatchingVideo = false;
  std::vector<Ref<PowerSelection>> powerSelectors;
  std::string selectedPowerId1;
  Subscription onPowerPurchasePopupClosed;
};

}  // namespace Gavelon
