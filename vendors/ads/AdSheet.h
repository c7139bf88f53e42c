#pragma once

#include <optional>

#include "engine/core/Task.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "vendors/ads/AdNetwork.h"

namespace Vendors {

// The placeholder that ScriptedAdNetwork shows for an ad: a grey screen with a countdown and the button "CloseAd". It
// is a sheet of the phone (see PhoneSheet.h), and runs in real time.
class AdSheet final : public Engine::Component {
 public:
  static constexpr double Length = 5;
  static constexpr double InterstitialCloseDelay = 2;  // a video can be closed at any time

  // The sheet is destroyed when the player has closed it.
  static Engine::Task<Engine::Ref<AdSheet>> Open(AdFormat format);

  Engine::Event<> Clicked;   // a tap on the ad itself
  Engine::Event<> Finished;  // the countdown has ended before the player closed the ad

  void Update() override;

 private:
  static AdSheet& Build(Engine::Object& root, AdFormat format);
  void AddCountdown();
  void AddMessage();
  void AddCloseButton();
  void CountDown(double shownFor);
  void Finish();
  void Close();

  AdFormat format = AdFormat::Rewarded;
  double openedAt = 0;
  std::optional<double> closedAt;
  bool hasFinished = false;
  Engine::Ref<Engine::Button> face;
  Engine::Ref<Engine::Button> closeButton;
  Engine::Ref<Engine::Image> ring;
  Engine::Ref<Engine::Label> secondsLeft;
  Engine::Ref<Engine::Label> hint;
};

}  // namespace Vendors
