#include "game/core/screens/SmallWidgets.h"

#include <cmath>

#include "engine/core/Clock.h"
#include "engine/core/Runtime.h"
#include "engine/ui/Button.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"

namespace Gavelon {

void ShrinkButtonOnClick::Started() {
  if (auto* button = GetObject().Get<Button>()) button->Clicked.Listen(*this, [this] { ScaleDown(); });
}

void ShrinkButtonOnClick::ScaleDown() {
  ScaleTo({scaleX, scaleY, 1}).OnComplete([this] { ScaleUp(); });
}

void ShrinkButtonOnClick::ScaleUp() {
  if (animateBack) ScaleTo({1, 1, 1});
}

Tween ShrinkButtonOnClick::ScaleTo(Vector3 scale) {
  scaling.Kill();
  return scaling = TweenTo(*this, GetObject(), &Object::Scale, scale, animationTime);
}

void RotateImage::Update() {
  float& rotation = GetObject().Rotation;
  rotation = std::fmod(rotation + speed * static_cast<float>(System<Clock>().Delta()), 360.0f);
}

void PlayAudio::Play(std::string_view customAudioId) { KvApp::Audio().PlaySound(customAudioId); }

}  // namespace Gavelon
