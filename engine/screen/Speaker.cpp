#include "engine/screen/Speaker.h"

#include <SDL.h>
#include <filesystem>
#include <span>

#include "engine/audio/AudioMixer.h"
#include "engine/core/Console.h"

namespace Engine {

Speaker::Speaker(AudioMixer& mixer) {
  SDL_AudioSpec wanted{};
  wanted.freq = AudioClip::SamplesPerSecond;
  wanted.format = AUDIO_F32SYS;
  wanted.channels = 2;
  wanted.samples = 1024;
  wanted.userdata = &mixer;
  wanted.callback = [](void* filler, Uint8* bytes, int length) {
    static_cast<AudioMixer*>(filler)->Fill({reinterpret_cast<float*>(bytes), size_t(length) / sizeof(float)});
  };
  // Without a sound card only a sound server can play, and the card's own library would complain at length.
  if (!std::filesystem::exists("/dev/snd")) SDL_SetHint(SDL_HINT_AUDIODRIVER, "pulseaudio");
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
  if (device)
    SDL_PauseAudioDevice(device, 0);
  else
    LogInfo(std::string("The game is silent: ") + SDL_GetError());
}

Speaker::~Speaker() {
  if (device) SDL_CloseAudioDevice(device);
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

}  // namespace Engine
