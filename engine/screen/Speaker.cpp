#include "engine/screen/Speaker.h"

#include <SDL.h>
#include <filesystem>

#include "engine/audio/AudioMixer.h"
#include "engine/core/AppEvents.h"
#include "engine/core/Console.h"
#include "engine/core/Runtime.h"

namespace Engine {

Speaker::Speaker(AudioMixer& itsMixer)
    : mixer(itsMixer),
      pausing(System<AppEvents>().Paused.Listen([this] { volume = 0; })),
      resuming(System<AppEvents>().Resumed.Listen([this] { volume = 1; })) {
  SDL_AudioSpec wanted{};
  wanted.freq = AudioClip::SamplesPerSecond;
  wanted.format = AUDIO_F32SYS;
  wanted.channels = 2;
  wanted.samples = 1024;
  wanted.userdata = this;
  wanted.callback = [](void* speaker, Uint8* bytes, int length) {
    static_cast<Speaker*>(speaker)->Fill({reinterpret_cast<float*>(bytes), size_t(length) / sizeof(float)});
  };
  // Without a sound card only a sound server can play, and the card's own library would complain at length.
  if (!std::filesystem::exists("/dev/snd")) SDL_SetHint(SDL_HINT_AUDIODRIVER, "pulseaudio");
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
  if (device)
    SDL_PauseAudioDevice(device, 0);
  else
    LogError(std::string("The game is silent: ") + SDL_GetError());
}

Speaker::~Speaker() {
  if (device) SDL_CloseAudioDevice(device);
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

// Spreads a change of the volume over one buffer, because a jump is audible as a click.
void Speaker::Fill(std::span<float> leftAndRight) {
  mixer.Fill(leftAndRight);
  const float target = volume;
  const float change = (target - gain) / static_cast<float>(leftAndRight.size());
  for (float& sample : leftAndRight) sample *= gain += change;
  gain = target;
}

}  // namespace Engine
