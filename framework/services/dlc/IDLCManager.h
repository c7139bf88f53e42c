#pragma once

#include <memory>
#include <string>

#include "framework/KvKit.h"
#include "framework/services/dlc/DLCRequest.h"

namespace KvKit {

// Downloadable content: asset bundles that are not part of the installed app. A content has a name and a variant.
//
//   const auto request = KvApp::DLC().Fetch("harbour", ".hd");
//   bar->SetValue(request->Progress());                   // in every frame
//   const BundlePtr bundle = co_await request->Bundle();  // null after a failure
//
// - Content on the device comes first. For any other, the content API names the current version, which is downloaded
//   once and replaces the previous one. Without the server, the version that was downloaded last is used.
// - The content API needs a game user. Before the player has logged in, there is only what the device holds.
// - A request runs to its end even if the caller drops it. It is never retried.
class IDLCManager {
 public:
  virtual ~IDLCManager() = default;

  Event<const BundlePtr&> OnFetchAssetBundle;  // the result of every request

  virtual std::shared_ptr<DLCRequest> Fetch(std::string dlcName, std::string variant = {}) = 0;
  // Removes a downloaded bundle and its metadata.
  virtual void DeleteFromCache(const std::string& dlcName, const std::string& variant = {}) = 0;
};

}  // namespace KvKit
