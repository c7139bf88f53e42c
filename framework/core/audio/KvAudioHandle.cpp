/*
 * Forwards pausing, resuming and stopping to the app's audio manager, which looks the sound up by
 * its handle.
 */
#include "framework/core/audio/KvAudioHandle.h"

#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"

namespace KvKit {

void KvAudioHandle::Pause() const { KvApp::Audio().PauseSound(*this); }
void KvAudioHandle::Resume() const { KvApp::Audio().ResumeSound(*this); }
void KvAudioHandle::Stop() const { KvApp::Audio().StopSound(*this); }

}  // namespace KvKit
