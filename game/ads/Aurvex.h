#pragma once

#include <exception>
#include <optional>
#include <stdexcept>
#include <string>

#include "engine/core/Event.h"
#include "engine/core/Owner.h"

// The wrapper that keeps the game independent of one mediation SDK: a mediator starts the SDK, and an adapter loads and
// shows the ads of one kind. SdkMediator.h has the implementation. A placement id is the id of an ad unit.
namespace Aurvex {

// The first digit is the kind of ad. A "programming error" is an exception of the call; the others the SDK reported.
struct AurvexErrors {
  static constexpr char MediatorInitializationProgrammingError[] = "0001";
  static constexpr char RewardedLoadError[] = "1000";
  static constexpr char RewardedShowError[] = "1001";
  static constexpr char RewardedLoadProgrammingError[] = "1010";
  static constexpr char RewardedShowProgrammingError[] = "1011";
  static constexpr char InterstitialLoadError[] = "2000";
  static constexpr char InterstitialShowError[] = "2001";
  static constexpr char InterstitialLoadProgrammingError[] = "2010";
  static constexpr char InterstitialShowProgrammingError[] = "2011";
};

class IMediator;

// Never thrown: it is the argument of the events that report a failure.
struct AurvexException : std::runtime_error {
  AurvexException(std::string code, const std::string& message, std::string placementId = {},
                  std::exception_ptr inner = nullptr);

  std::string ToString() const;

  std::string Code;  // one of AurvexErrors
  std::string PlacementId;
  std::exception_ptr Inner;
  std::string InternalCode;            // the SDK's own code, if it reported one
  const IMediator* Context = nullptr;  // the mediator whose Initialize threw
};

class IMediator {
 public:
  virtual ~IMediator() = default;

  // Starts the SDK. Success is reported after the call has returned.
  virtual void Initialize() = 0;
  Engine::Event<> OnInitialized;
  Engine::Event<const AurvexException&> OnInitializeFailed;
};

// What the adapters of both kinds have. They report failures through their events, with the placement id.
class IAdAdapter {
 public:
  virtual ~IAdAdapter() = default;

  virtual void Load(const std::string& placementId) = 0;
  virtual bool IsReady(const std::string& placementId) const = 0;
  // The game location names the place of the show in the analytics. Without one, the placement id does.
  virtual void Show(const std::string& placementId, const std::optional<std::string>& gameLocation) = 0;

  Engine::Event<const std::string&> OnLoaded;
  Engine::Event<const std::string&, const AurvexException&> OnLoadFailed;
  Engine::Event<const std::string&, const AurvexException&> OnShowFailed;  // ends the show
};

using IInterstitialAdapter = IAdAdapter;

class IRewardedAdapter : public IAdAdapter {
 public:
  Engine::Event<const std::string&> OnDismissed;  // the ad has closed before a reward; at most once for each show
  Engine::Event<const std::string&> OnRewarded;   // may still follow OnDismissed
};

// Starts a mediator, and tells whether ads can be used. Nothing is retried after a failure.
class Ads final : public Engine::Owner {
 public:
  void Initialize(IMediator& mediator);  // never throws
  bool Initialized() const { return initialized; }

  Engine::Event<> OnInitialized;
  Engine::Event<const AurvexException&> OnInitializeFailed;

 private:
  bool initialized = false;
};

}  // namespace Aurvex
