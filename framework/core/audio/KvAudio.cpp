#include "framework/core/audio/KvAudio.h"

#include <algorithm>
#include <ranges>
#include <set>
#include <utility>

#include "engine/assets/Assets.h"
#include "engine/core/Clock.h"
#include "engine/core/Loop.h"
#include "engine/core/Runtime.h"
#include "engine/data/Format.h"
#include "engine/data/Record.h"
#include "framework/core/logging/KvDebug.h"

namespace KvKit {

namespace {

constexpr std::string_view Source = "KvAudio";

const Template PlayerTemplate{"KvAudioPlayer", [](Object& root) { root.Add<AudioSource>(); }};

std::vector<KvAudioConfigEntry> ReadEntries(const std::string& path) {
  try {
    return FromJson<KvAudioConfig>(System<Assets>().ReadText(path).value_or("{}")).audioEntries;
  } catch (const JsonError& error) {
    KvDebug::LogError(Format("The sounds of {0} can't be read: {1}", path, error.what()), Source);
    return {};
  }
}

}  // namespace

KvAudio::KvAudio() : mixer(System<AudioMixer>()), players(PlayerTemplate) {}

void KvAudio::Initialize() {
  ReadConfig();
  std::set<std::string_view> groups;
  for (const auto& [name, entry] : config) groups.insert(entry.audioGroup);
  Prewarm(static_cast<int>(groups.size()));
  mixer.SetUnscaledTime(true);
  frameSubscription = System<Loop>().Moving.Listen([this] { EndFinished(); });
  initialized = true;
}

void KvAudio::ReadConfig() {
  for (const auto& [name, clip] : System<AudioClips>().All())
    config[name] = {.soundName = name, .audioClips = {name}, .audioGroup = "Effects", .isLoop = clip->Loops()};

  for (const std::string& path : System<Assets>().TextsIn("KvAudio"))
    for (auto& entry : ReadEntries(path)) {
      if (entry.audioClips.empty()) entry.audioClips = {entry.soundName};
      if (mixer.FindGroup(entry.audioGroup))
        config[entry.soundName] = entry;
      else
        KvDebug::LogError(Format("{0} entry audioGroup can't be null.", entry.soundName), Source);
    }
}

void KvAudio::Shutdown() {
  RemoveAllConfigs();
  for (const auto& sound : std::vector(sounds))
    End(sound.handle);  // sounds played from an entry outside the configuration
  players.Clear();
  lastStarts.clear();
  frameSubscription.Cancel();
  initialized = false;
}

KvAudioHandle KvAudio::PlaySound(std::string_view name, bool additively, int variation) {
  return PlayByName(name, {}, additively, variation);
}

KvAudioHandle KvAudio::PlaySound(const KvAudioConfigEntry& audioConfig, bool additively, int variation) {
  return Play(audioConfig, {}, additively, variation);
}

KvAudioHandle KvAudio::PlaySound(const KvAudioHandle& handle, bool additively, int variation) {
  return PlayByName(handle.Name(), {}, additively, variation);
}

KvAudioHandle KvAudio::Play3DSound(std::string_view name, Vector3 position, bool additively, int variation) {
  return PlayByName(name, position, additively, variation);
}

KvAudioHandle KvAudio::Play3DSound(const KvAudioConfigEntry& audioConfig, Vector3 position, bool additively,
                                   int variation) {
  return Play(audioConfig, position, additively, variation);
}

KvAudioHandle KvAudio::PlayByName(std::string_view name, const Position& position, bool additively, int variation) {
  const auto known = config.find(name);
  if (known != config.end()) return Play(known->second, position, additively, variation);
  KvDebug::LogError(Format("KvAudio: invalid sound id {0}", name), Source);
  return {};
}

KvAudioHandle KvAudio::Play(const KvAudioConfigEntry& entry, const Position& position, bool additively, int variation) {
  if (!CanPlaySound(entry, additively)) return {};
  const AudioClipPtr clip = ChooseClip(entry, variation);
  if (!clip) return {};

  Object& object = players.GetInstance(System<Scenes>().ActiveRoot()).GetObject();
  System<Scenes>().Keep(object);
  if (position) object.Position = *position;
  auto& player = *object.Get<AudioSource>();
  player.Clip = clip;
  player.Group = mixer.FindGroup(entry.audioGroup);
  player.Loop = entry.isLoop;
  player.Pitch = RandomIn(entry.Pitch);
  player.Volume = RandomIn(entry.Volume);
  player.SpatialBlend = position ? 1 : 0;
  player.Play();

  const auto known = config.find(entry.soundName);
  if (known != config.end() && known->second.cooldown > 0) lastStarts[entry.soundName] = System<Clock>().GameTime();

  const KvAudioHandle handle(entry.soundName, entry.isLoop);
  handle.sound->state = AudioState::Playing;
  sounds.emplace_back(handle, player);
  return handle;
}

bool KvAudio::CanPlaySound(const KvAudioConfigEntry& entry, bool additively) const {
  const auto copies =
      std::ranges::count_if(sounds, [&](auto& sound) { return sound.handle.Name() == entry.soundName; });
  if (!additively) return copies == 0;
  if (copies > entry.simultaneous) return false;
  const auto last = lastStarts.find(entry.soundName);
  return entry.cooldown <= 0 || last == lastStarts.end() ||
         entry.cooldown <= (System<Clock>().GameTime() - last->second) * 1000;
}

AudioClipPtr KvAudio::ChooseClip(const KvAudioConfigEntry& entry, int variation) {
  const int count = static_cast<int>(entry.audioClips.size());
  const int chosen = variation == AnyVariation ? random.Int(0, count) : variation;
  if (chosen < 0 || chosen >= count) {
    KvDebug::LogError(Format("[KvAudio]: Variation out of range: {0} has no {1}", entry.soundName, chosen), Source);
    return nullptr;
  }
  const std::string& name = entry.audioClips[static_cast<size_t>(chosen)];
  AudioClipPtr clip = System<AudioClips>().Find(name);
  if (!clip) KvDebug::LogError(Format("[KvAudio]: {0} has no clip {1}", entry.soundName, name), Source);
  return clip;
}

float KvAudio::RandomIn(const FloatRange& range) {
  KvDebug::Assert(range.Min <= range.Max);
  return range.Max - range.Min > 0.01f ? random.Float(range.Min, range.Max) : range.Max;
}

AudioSource* KvAudio::PlayerOf(const KvAudioHandle& handle) const {
  const auto active = std::ranges::find(sounds, handle, &ActiveSound::handle);
  if (active != sounds.end()) return active->player.Get();
  KvDebug::LogWarning("[KvAudio]: Invalid handle!", Source);
  return nullptr;
}

// A listener may start, stop or pause any sound, and drop any handle.

void KvAudio::PauseSound(const KvAudioHandle& paused) {
  const KvAudioHandle handle = paused;
  AudioSource* player = PlayerOf(handle);
  if (!player || handle.IsPaused()) return;
  player->Pause();
  handle.sound->state = AudioState::Paused;
  handle.OnPause()();
}

void KvAudio::ResumeSound(const KvAudioHandle& resumed) {
  const KvAudioHandle handle = resumed;
  AudioSource* player = PlayerOf(handle);
  if (!player || handle.IsPlaying()) return;
  player->Play();
  handle.sound->state = AudioState::Playing;
  handle.OnResume()();
}

void KvAudio::StopSound(const KvAudioHandle& handle) {
  if (PlayerOf(handle)) End(handle);
}

void KvAudio::End(const KvAudioHandle& handle) {
  const auto active = std::ranges::find(sounds, handle, &ActiveSound::handle);
  if (active == sounds.end()) return;
  const ActiveSound ended = *active;
  sounds.erase(active);
  if (ended.player) players.StoreInstance(*ended.player->GetObject().Get<PoolableObject>());
  ended.handle.sound->state = AudioState::Stopped;
  ended.handle.OnStop()();
}

void KvAudio::EndFinished() {
  std::vector<KvAudioHandle> finished;
  for (const auto& [handle, player] : sounds)
    if (!player || (handle.IsPlaying() && !player->IsPlaying())) finished.push_back(handle);
  for (const auto& handle : finished) End(handle);
}

std::vector<KvAudioHandle> KvAudio::ActiveHandles(std::string_view name) const {
  std::vector<KvAudioHandle> handles;
  for (const auto& sound : sounds)
    if (sound.handle.Name() == name) handles.push_back(sound.handle);
  return handles;
}

void KvAudio::PauseAllSounds(std::string_view name) {
  for (const auto& handle : ActiveHandles(name)) PauseSound(handle);
}

void KvAudio::ResumeAllSounds(std::string_view name) {
  for (const auto& handle : ActiveHandles(name)) ResumeSound(handle);
}

void KvAudio::StopAllSounds(std::string_view name) {
  for (const auto& handle : ActiveHandles(name) | std::views::reverse) End(handle);
}

bool KvAudio::IsSoundPlaying(std::string_view name) const {
  return std::ranges::any_of(sounds, [&](auto& sound) { return sound.handle.Name() == name; });
}

void KvAudio::SetMixerFloat(std::string_view key, float value) {
  if (!mixer.SetFloat(key, value)) KvDebug::LogWarning(Format("The mixer has no parameter {0}", key), Source);
}

void KvAudio::TransitionToSnapshot(std::string_view snapshotName, float seconds) {
  if (const AudioSnapshot* snapshot = mixer.FindSnapshot(snapshotName))
    mixer.TransitionTo(*snapshot, static_cast<double>(seconds));
}

void KvAudio::AddCustomConfig(const KvAudioConfig& custom) {
  for (const auto& entry : custom.audioEntries) {
    if (!config.emplace(entry.soundName, entry).second)
      KvDebug::Log(Format("KvAudio already have this audio config: {0}", entry.soundName), Source);
    else if (!mixer.FindGroup(entry.audioGroup))
      KvDebug::LogError("KvAudio: Could not find the specified audio mixer group", Source);
  }
}

void KvAudio::RemoveCustomConfig(const KvAudioConfig& custom) {
  for (const auto& entry : custom.audioEntries) RemoveAudioConfigEntry(entry.soundName);
}

void KvAudio::RemoveAudioConfigEntry(std::string_view soundName) {
  const auto known = config.find(soundName);
  if (known == config.end()) return;
  const auto removed = config.extract(known);
  StopAllSounds(removed.key());
}

void KvAudio::RemoveAllConfigs() {
  for (const auto& [name, entry] : std::exchange(config, {})) StopAllSounds(name);
}

}  // namespace KvKit
