#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <string>

#include "engine/assets/Assets.h"
#include "engine/core/Owner.h"
#include "framework/KvKit.h"
#include "framework/core/app/IKvAppComponent.h"
#include "framework/services/dlc/IDLCManager.h"

namespace KvKit {

// The module behind KvApp::DLC(). It runs the requests, and finds their metadata: on the device, else at the content
// API, else in the cache. IDLCManager.h has the manual.
class DLCManager final : public IDLCManager, public IKvAppComponent, public Owner {
 public:
  explicit DLCManager(IAnalytics& analytics) : dlcAnalytics(analytics) {}

  std::shared_ptr<DLCRequest> Fetch(std::string dlcName, std::string variant = {}) override;
  void DeleteFromCache(const std::string& dlcName, const std::string& variant = {}) override;

  // The folder of the content on the device: assets/, unless a debug build has set another.
  const std::filesystem::path& LocalPath() const { return localPath; }
  void SetLocalPath(std::filesystem::path folder);
  // Whether that folder has a metadata file for the content. If so, the server is never asked.
  bool IsDLCOnDisk(const std::string& dlcName, const std::string& variant) const;

  // Both return nothing when there is no valid metadata.
  Task<std::optional<DLCMetadata>> FetchMetadata(std::string dlcName, std::string variant);
  static std::optional<DLCMetadata> FetchFromCache(const std::string& dlcName, const std::string& variant);

 private:
  Task<> Run(std::shared_ptr<DLCRequest> request);
  std::optional<DLCMetadata> FetchLocal(const std::string& name) const;
  Task<std::optional<DLCMetadata>> FetchFromServer(std::string dlcName, std::string variant);
  Task<std::string> GameUserToken();

  DLCAnalytics dlcAnalytics;
  std::filesystem::path localPath = Assets::FindFolder();
};

}  // namespace KvKit
