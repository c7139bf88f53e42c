#include "game/core/screens/CanvasComponents.h"

#include "engine/ui/Camera.h"
#include "framework/core/ui/components/RequireSibling.h"

namespace Gavelon {

void QualityFeatureToggle::Started() { RequireSibling<Widget>(*this).Alpha = 0; }

void CanvasCameraAssigner::Started() {
  CameraCanvas& canvas = RequireSibling<CameraCanvas>(*this);
  canvas.ViewCamera = Camera::Main();
  canvas.Mode = RenderMode::ScreenWithCamera;
}

}  // namespace Gavelon
