#include "engine/core/Console.h"
#include "engine/core/PlatformInfo.h"
#include "engine/core/Runtime.h"
#include "engine/data/Format.h"
#include "framework/core/app/KvApp.h"
#include "framework/services/identity/IAuthProvider.h"
#include "game/settings/qa/ServerCheats.h"
#include "game/settings/qa/screens/QATool.h"

namespace Gavelon {

namespace {

void GiveTrophies(QAToolView& tool) {
  const int amount = tool.NumberOf("GiveThrophiesInputField");
  LogInfo(Format("GiveTrophiesAmount {0}", amount));
  ServerCheats::SubmitTrophies(amount);
}

void GiveMoney(QAToolView& tool) {
  const int amount = tool.NumberOf("GiveMoneyInputField");
  LogInfo(Format("GiveMoney {0}", amount));
  ServerCheats::SubmitMoney(amount);
}

void RemoveMoney(QAToolView& tool) {
  const int amount = tool.NumberOf("RemoveMoneyInputField");
  LogInfo(Format("RemoveMoney {0}", amount));
  ServerCheats::SubmitMoney(amount);
}

void GiveRandomItem(QAToolView& tool) {
  LogInfo("GiveRandomItem");
  ServerCheats::WinRandomItems(tool.NumberOf("GiveItemsInputField"));
}

void GiveCharacterTokens(QAToolView& tool) {
  LogInfo("Give Character Tokens");
  ServerCheats::SubmitCharactersTokens(tool.NumberOf("GiveTokensInputField"));
}

void CopyBackendId(QAToolView& tool) {
  LogInfo("CopyBackendId");
  const std::string id = KvApp::Auth().GetGameUserId();
  tool.SetText("BackendIdLabel", "BackendId: " + id);
  System<PlatformInfo>().Clipboard = id;
}

void RankUp(QAToolView&) {
  LogInfo("RankUp");
  ServerCheats::RankUp();
}

void GiveGachaTimer(QAToolView&) {
  LogInfo("GachaTimer");
  ServerCheats::SubmitGachaTimer();
}

void UnlockCharacters(QAToolView&) {
  LogInfo("Unlock characters");
  ServerCheats::SubmitAllCharacters();
}

void Logout(QAToolView&) { ServerCheats::LogoutFromBackend(); }

}  // namespace

QATool ServerCheatQATool() {
  using enum QAControl::Kind;
  return {.Tab = "Server",
          .Name = "ServerCheatQATool",
          .Controls = {
              {Button, "CopyBackendId", "Copy user id", CopyBackendId},
              {Button, "ForcePawnShopRequestError", "Pawn shop error",
               [](auto&) { ServerCheats::ForcePawnShopRequestError(); }},
              {Button, "LogoutFromBackend", "Log out", Logout},
              {Button, "LogoutFromBackendAndEraseData", "Log out, erase data", Logout},
              {Button, "RankUp", "Rank up", RankUp},
              {Button, "ClearMoney", "Clear money", [](auto&) { ServerCheats::ClearMoney(); }},
              {Field, "GiveMoneyInputField", "Coins"},
              {Button, "GiveMoney", "Give coins", GiveMoney},
              {Button, "GiveGachaTimer", "Chest timer", GiveGachaTimer},
              {Field, "RemoveMoneyInputField", "Coins"},
              {Button, "RemoveMoney", "Remove coins", RemoveMoney},
              {Button, "UnlockCharacters", "All characters", UnlockCharacters},
              {Field, "GiveThrophiesInputField", "Trophies"},
              {Button, "GiveTrophiesAmount", "Give trophies", GiveTrophies},
              {Field, "GiveItemsInputField", "Number of items"},
              {Button, "GiveRandomItem", "Give items", GiveRandomItem},
              {Field, "GiveTokensInputField", "Tokens"},
              {Button, "GiveCharacterTokens", "Give tokens", GiveCharacterTokens},
              {Text, "BackendIdLabel"},
          }};
}

}  // namespace Gavelon
