#include "framework/services/remoteconfig/BuildInfoUI.h"

#include <gtest/gtest.h>

#include "engine/ui/Widgets.h"
#include "framework/core/logging/BuildConfig.h"
#include "framework/services/remoteconfig/IRemoteConfig.h"
#include "testing/Stage.h"

namespace KvKit {
namespace {

struct RemoteText final : IRemoteConfig {
  std::string GetValue(std::string_view key) const override { return key == "remoteStringTeste" ? text : ""; }
  std::string GetRemoteValue(std::string_view) const override { return text; }
  std::string GetShippedValue(std::string_view) const override { return text; }
  std::string text = "\"\"";  // as a shipped default reads
};

TEST(BuildInfo, StaysOnTheScreenAndTakesUpLateValues) {
  Testing::Stage stage;
  System<Scenes>().Register("Splash",
                            [](Object& root) { AddText(root, "BuildInfo", "?").GetObject().Add<BuildInfoUI>(); });
  System<Scenes>().Register("Lobby", [](Object&) {});
  stage.Open("Splash");
  auto& label = stage.Get<Label>("BuildInfo");
  EXPECT_EQ(label.Text(), "");

  auto& remote = stage.Runtime().Provide<IRemoteConfig, RemoteText>();
  const std::string build = BuildConfig::Get().buildString;
  EXPECT_EQ(BuildInfoUI::GetVersionText(), build + " | ");
  remote.text = "green";
  stage.Open("Lobby");
  stage.Pass(5, 0.1);
  EXPECT_EQ(label.Text(), build + " | green");
}

}  // namespace
}  // namespace KvKit
