#include "engine/core/Console.h"
#include "engine/core/PlatformInfo.h"
#include "engine/core/Runtime.h"
#include "engine/data/Format.h"
#include "framework/core/app/KvApp.h"
#include "framework/services/identity/IAuthProvider.h"
#include "game/qa/ServerCheats.h"
#include "game/qa/screens/QATool.h"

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
              // Three in a row: each field stands before its button.
              {Button, "CopyBackendId", "Copy user id", CopyBackendId},
              {Button, "LogoutFromBackend", "Log out", Logout},
              {Button, "LogoutFromBackendAndEraseData", "Log out, erase data", Logout},
              {Field, "GiveMoneyInputField", "Coins"},
              {Button, "GiveMoney", "Give coins", GiveMoney},
              {Button, "ForcePawnShopRequestError", "Pawn shop error",
               [](auto&) { ServerCheats::ForcePawnShopRequestError(); }},
              {Field, "RemoveMoneyInputField", "Coins"},
              {Button, "RemoveMoney", "Remove coins", RemoveMoney},
              {Button, "ClearMoney", "Clear coins", [](auto&) { ServerCheats::ClearMoney(); }},
              {Field, "GiveThrophiesInputField", "Trophies"},
              {Button, "GiveTrophiesAmount", "Give trophies", GiveTrophies},
              {Button, "RankUp", "Rank up", RankUp},
              {Field, "GiveItemsInputField", "Items"},
              {Button, "GiveRandomItem", "Give items", GiveRandomItem},
              {Button, "GiveGachaTimer", "Chest timer", GiveGachaTimer},
              {Field, "GiveTokensInputField", "Tokens"},
              {Button, "GiveCharacterTokens", "Give tokens", GiveCharacterTokens},
              {Button, "UnlockCharacters", "All characters", UnlockCharacters},
              {Text, "BackendIdLabel"},
          }};
}

}  // namespace Gavelon
