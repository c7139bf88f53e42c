#pragma once

#include <string>

#include "engine/core/Component.h"
#include "framework/KvKit.h"

namespace KvKit {

// Writes on its object's label which build this is, and which remote values it plays with. The label stays there when
// scenes change.
//
//   AddText(root, "BuildInfo", "").At(Anchor::LowerLeft).GetObject().Add<BuildInfoUI>();
class BuildInfoUI final : public Component {
 public:
  static constexpr const char* BUILD_INFO_FORMAT = "{0} | {1}";

  // At first, for so many seconds, it is verbose: remote values that arrive meanwhile are shown when that ends.
  bool VerboseMode = true;
  double VerboseTimeout = 5;

  void SetVerboseMode(bool verbose);
  static std::string GetVersionText();  // empty before the app has a remote configuration

  void Created() override;

 private:
  void TimeOutVerbose() { SetVerboseMode(false); }
};

}  // namespace KvKit
