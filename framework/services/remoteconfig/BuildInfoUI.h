#pragma once

#include <string>

#include "engine/core/Component.h"
#include "framework/KvKit.h"

namespace KvKit {

// Shows the build's version and its remote values in the object's label. The label survives scene changes.
//
//   AddText(root, "BuildInfo", "").At(Anchor::LowerLeft).GetObject().Add<BuildInfoUI>();
class BuildInfoUI final : public Component {
 public:
  static constexpr const char* BUILD_INFO_FORMAT = "{0} | {1}";

  // The label is verbose for this many seconds, and is then updated with the remote values that have arrived.
  bool VerboseMode = true;
  double VerboseTimeout = 5;

  void SetVerboseMode(bool verbose);
  static std::string GetVersionText();  // empty before the app has a remote configuration

  void Created() override;

 private:
  void TimeOutVerbose() { SetVerboseMode(false); }
};

}  // namespace KvKit
