#include "game/lobby/screens/LobbyScreen.h"

#include "engine/data/Format.h"
#include "engine/ui/Widgets.h"
#include "framework/core/signals/GameServices.h"
#include "game/characters/avatars/screens/AvatarImage.h"
#include "game/core/analytics/AnalyticsService.h"
#include "game/core/constants/AnalyticsConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/profile/PlayerProfile.h"

namespace Gavelon {

void LobbyScreen::Started() {
  auto& analytics = GameServices::GetService<AnalyticsService>();
  analytics.LogLoadToHub();
  analytics.UpdateCurrentScreen(ScreenAnalyticConstants::LobbyScreen);
  ShowPlayer();
  ShowBalances();
  auto& balances = GameServices::GetService<CurrencyModel>();
  balances.OnUpdateCache.Listen(*this, [this] { ShowBalances(); });
  balances.OnInvalidateCache.Listen(*this, [this] { ShowBalances(); });
}

Task<> LobbyScreen::ShowPlayer() {
  const ProfileInfo profile = co_await GameServices::GetService<PlayerProfile>().GetProfile();
  playerName->SetText(profile.alias);
}

Task<> LobbyScreen::ShowBalances() {
  const auto balances = co_await GameServices::GetService<CurrencyModel>().Get();
  if (!balances) co_return;
  trophies->SetText(Format("{0}", balances->Trophies));
  softCurrency->SetText(Format("{0}", balances->SoftCurrency));
  hardCurrency->SetText(Format("{0}", balances->HardCurrency));
  energy->SetText(Format("{0}", balances->Energy));
}

void BuildLobby(Object& root) {
  auto& lobby = root.Add<LobbyScreen>();
  AddBackground(root, "Background/dustwick");

  Stack& balances = AddTopBar(root);
  lobby.softCurrency = AddBalance(balances, "SoftCurrency", "softcurrency");
  lobby.hardCurrency = AddBalance(balances, "HardCurrency", "hardcurrency");
  lobby.energy = AddBalance(balances, "Energy", "energy");

  AddImage(root, "Shadow", "Avatars/shadow").At(Anchor::Center, {-70, -520}).Sized(320, 320);
  AddAvatarImage(root, "Avatar", AvatarImageSize::FULL).At(Anchor::Center, {-70, -210}).Sized(396, 648);

  Stack& player = AddPanel(root, "Player").At(Anchor::Bottom, {0, 60}).Sized(720, 0);
  player.FitsContent = true;
  lobby.playerName = AddHeader(player, "");
  lobby.playerName->Style.hasTags = false;  // the player has written it
  lobby.trophies = AddBalance(player, "Trophies", "trophy");
}

}  // namespace Gavelon
