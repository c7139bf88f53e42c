/*
 * Checks in a single text what a new player starts with: name and character from the profile, then
 * amounts and open cities from the balances, all read after the player has chosen a name.
 */
#include <gtest/gtest.h>
#include <iostream>

#include "testing/GameStage.h"

namespace Gavelon {
namespace {

// From the first login to all that the lobby needs to know.
TEST(NewPlayer, LearnsWhatThereIs) {
  Testing::GameStage stage;
  stage.LoadConfiguration();
  stage.Await(stage.Profile.SetPlayerName("Zoë"));

  const ProfileInfo profile = stage.Await(stage.Profile.GetProfile());
  const auto balances = stage.Await(stage.Balances.Get());
  std::string story = Format("{0} plays {1}\n", profile.alias, profile.selectedCharacter);
  // Zero balances are left out, so the expected text lists only what the player holds, in the
  // order in which GetDelta() returns it.
  for (const BalanceChange& balance : balances->GetDelta({}))
    if (balance.current != 0) story += Format("{0} {1}\n", balance.current, balance.key);
  for (const std::string& city : balances->Cities) story += "may enter " + city + "\n";

  std::cout << story;
  EXPECT_EQ(story,
            "Zoë plays char1\n500 softCurrency\n20 hardCurrency\n6 storageSlots\n3 calculatorPower\n3 stopPower\n"
            "10 energy\nmay enter City01\n");
  EXPECT_EQ(stage.Http.Count("GET", "/me"), 2) << "before and after the change of the name";
}

}  // namespace
}  // namespace Gavelon
