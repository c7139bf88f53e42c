#pragma once

#include "engine/core/Component.h"
#include "game/Gavelon.h"

// Components that set up their object's widget when they start.
namespace Gavelon {

// Hides a widget that is meant only for a quality test.
class QualityFeatureToggle final : public Component {
 public:
  static bool IsQualityTestActive() { return false; }

  void Started() override;
};

// Ties a CameraCanvas to the main camera, which may belong to another scene. The canvas keeps its place on the screen.
class CanvasCameraAssigner final : public Component {
 public:
  void Started() override;
};

}  // namespace Gavelon
