/*
 * Turns a recipe into samples. Each voice becomes a list of timed notes, which are added into a
 * buffer of the voice's own; the filters run over that buffer before it is mixed into the sound.
 * Echo, fade and scaling to the recipe's volume then act on the whole mix, in that order. One
 * seeded generator serves both the loudness of pattern notes and the noise, so the order of voices
 * and notes is part of the result.
 */
#include "engine/audio/SoundRecipe.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <iterator>
#include <numbers>
#include <random>
#include <sstream>
#include <string_view>

namespace Engine {

namespace {

using Samples = std::vector<float>;

constexpr double Tau = 2 * std::numbers::pi;

// One period as a lookup table: a sound needs millions of sines.
float Sine(double turns) {
  constexpr size_t size = 4096;
  static const auto table = [] {
    std::array<float, size> sines;
    for (size_t i = 0; i < size; ++i) sines[i] = static_cast<float>(std::sin(Tau * static_cast<double>(i) / size));
    return sines;
  }();
  // The index wraps around each turn: 1.25 turns give 5120, which wraps to 1024, the peak. The
  // size is a power of two, so a negative index wraps correctly through the unsigned type as well.
  return table[static_cast<size_t>(static_cast<std::int64_t>(turns * size)) % size];
}

float Shape(Wave wave, double turns) {
  const auto part = static_cast<float>(turns - std::floor(turns));
  switch (wave) {
    case Wave::Sine:
      return Sine(turns);
    case Wave::Triangle:
      return 4 * std::abs(part - 0.5f) - 1;
    case Wave::Organ:
      return 0.7f * Sine(turns) + 0.22f * Sine(2 * turns) + 0.08f * Sine(3 * turns);
    case Wave::Bell:
      // These overtones aren't whole multiples, so they need the running count of turns; the
      // fraction alone would make them jump at each period.
      return 0.62f * Sine(turns) + 0.25f * Sine(2.76 * turns) + 0.13f * Sine(5.4 * turns);
    case Wave::Saw:
      return 2 * part - 1;
    case Wave::Square:
      return std::clamp(3 * Sine(turns), -1.f, 1.f);
    case Wave::Noise:
      return 0;
  }
  return 0;
}

double Frequency(const std::string& note) {
  // The position of a letter is its distance from C in semitones: D is 2, F is 5, A is 9.
  constexpr std::string_view names = "C D EF G A B";
  const size_t step = note.empty() ? std::string_view::npos : names.find(note[0]);
  // Text that doesn't begin with a note name is a number in hertz. The floor of 1 keeps Play from
  // dividing by zero when it works out the glide.
  if (step == std::string_view::npos) return std::max(1.0, std::strtod(note.c_str(), nullptr));
  const int half = note.find('#') != std::string::npos ? 1 : note.find('b') != std::string::npos ? -1 : 0;
  const int octave = note.back() - '0';
  // Counted from A4, which is step 9 in octave 4, at 440 Hz. C4 is 9 semitones lower: 440 *
  // 2^(-0.75), about 261.6 Hz.
  return 440 * std::pow(2, (static_cast<double>(step) + half - 9) / 12 + octave - 4);
}

std::vector<std::string> Words(const std::string& text) {
  std::istringstream stream(text);
  return {std::istream_iterator<std::string>(stream), {}};
}

struct Note {
  double start;
  double length;
  double frequency;
  double endFrequency;
  float volume;
};

// The notes of a voice: its patterns over the chords, or its single note.
std::vector<Note> NotesOf(const SoundRecipe& recipe, const SoundVoice& voice, std::minstd_rand& random) {
  std::vector<Note> notes;
  if (voice.patterns.empty()) {
    const double first = Frequency(voice.note);
    const double length = voice.length > 0 ? voice.length : recipe.length - voice.start;
    notes.push_back({voice.start, length, first, voice.slideTo.empty() ? first : Frequency(voice.slideTo), 1});
    return notes;
  }
  std::uniform_real_distribution<float> touch(0.82f, 1);
  for (size_t bar = 0; bar < recipe.chords.size(); ++bar) {
    const std::vector<std::string> chord = Words(recipe.chords[bar]);
    const std::vector<std::string> steps = Words(voice.patterns[bar % voice.patterns.size()]);
    const double stepLength = recipe.bar / static_cast<double>(steps.size());
    for (size_t step = 0; step < steps.size(); ++step) {
      const double start = voice.start + static_cast<double>(bar) * recipe.bar + static_cast<double>(step) * stepLength;
      for (const char tone : steps[step]) {
        // A rest such as '-' lies below '0'; the negative difference becomes a huge index, which
        // the next line skips like a note that the chord lacks.
        const auto index = static_cast<size_t>(tone - '0');
        if (index >= chord.size()) continue;
        const double frequency = Frequency(chord[index]) * std::pow(2, voice.octave);
        notes.push_back({start, voice.length > 0 ? voice.length : stepLength, frequency, frequency, touch(random)});
      }
    }
  }
  return notes;
}

class Sound {
 public:
  Sound(const SoundRecipe& itsRecipe, int samplesPerSecond)
      : recipe(itsRecipe), rate(samplesPerSecond), random(itsRecipe.seed) {}

  Samples Make() {
    Samples sound(Count(recipe.length));
    for (const SoundVoice& voice : recipe.voices) {
      Samples part(sound.size());
      for (const Note& note : NotesOf(recipe, voice, random)) Play(note, voice, part);
      if (voice.lowPass > 0) Filter(part, voice.lowPass, false);
      if (voice.highPass > 0) Filter(part, voice.highPass, true);
      for (size_t i = 0; i < sound.size(); ++i) sound[i] += voice.volume * part[i];
    }
    if (recipe.echo > 0) Echo(sound);
    if (!recipe.loops) FadeOut(sound);
    // The scaling comes last, because the mix, the echo and the fade can all change the peak.
    SetLoudest(sound);
    return sound;
  }

 private:
  size_t Count(double seconds) const { return static_cast<size_t>(std::lround(std::max(0.0, seconds) * rate)); }

  void Play(const Note& note, const SoundVoice& voice, Samples& part) {
    const size_t held = Count(note.length);
    const size_t release = std::max<size_t>(1, Count(voice.release));
    const size_t attack = std::max<size_t>(1, Count(voice.attack));
    // After `decay` seconds the strength is down to e^-3, about 5 percent of what it was.
    const float fading = voice.decay > 0 ? static_cast<float>(std::exp(-3 / (voice.decay * rate))) : 1;
    // An equal ratio per sample makes the pitch glide evenly in musical steps. Adding 1 avoids a
    // division by zero for a note with no held samples.
    const double glide = std::pow(note.endFrequency / note.frequency, 1 / static_cast<double>(held + 1));
    std::uniform_real_distribution<float> noise(-1, 1);

    double turns = 0;
    double perSample = note.frequency / rate;
    float strength = note.volume;
    size_t place = Count(note.start);
    for (size_t i = 0; i < held + release && strength > 0.0005f; ++i, ++place) {
      // A note that lasts beyond the end of a loop wraps around to its start.
      if (place >= part.size()) {
        if (!recipe.loops || part.empty()) break;
        place -= part.size();
      }
      const float rise = i < attack ? static_cast<float>(i) / static_cast<float>(attack) : 1;
      const float fall = i < held ? 1 : 1 - static_cast<float>(i - held) / static_cast<float>(release);
      const float wave = voice.wave == Wave::Noise ? noise(random) : Shape(voice.wave, turns);
      part[place] += wave * strength * rise * fall;
      strength *= fading;
      // Summing up the turns keeps the wave continuous while its frequency changes. The pitch
      // swings five times a second; 0.059 is roughly the rise in frequency of one semitone.
      turns += voice.vibrato > 0 ? perSample * (1 + 0.059 * voice.vibrato * Sine(5.0 * static_cast<double>(i) / rate))
                                 : perSample;
      if (i < held) perSample *= glide;
    }
  }

  // Two one-pole filters in series. For a loop, the end of the sound primes them.
  void Filter(Samples& part, float hertz, bool removesLow) const {
    const auto follow = static_cast<float>(1 - std::exp(-Tau * hertz / rate));
    float first = 0, second = 0;
    const auto pass = [&](float sample) {
      first += follow * (sample - first);
      second += follow * (first - second);
      return removesLow ? sample - second : second;
    };
    if (recipe.loops)
      for (size_t i = part.size() - std::min(part.size(), Count(0.1)); i < part.size(); ++i) pass(part[i]);
    for (float& sample : part) sample = pass(sample);
  }

  void Echo(Samples& sound) const {
    const size_t delay = Count(recipe.echoTime);
    if (delay == 0 || delay >= sound.size()) return;
    const Samples dry = sound;
    // The second pass adds the echoes of a loop's end to its start.
    for (int turn = 0; turn < (recipe.loops ? 2 : 1); ++turn)
      for (size_t i = 0; i < sound.size(); ++i) {
        const bool isFirst = turn == 0 && i < delay;
        // Reading from `sound` rather than `dry` lets echoes echo again; the cap of 0.8 makes each
        // repeat weaker. With 10 samples and a delay of 3, sample 1 takes its echo from sample 8.
        const float delayed = isFirst ? 0 : sound[i >= delay ? i - delay : i + sound.size() - delay];
        sound[i] = dry[i] + std::min(recipe.echo, 0.8f) * delayed;
      }
  }

  void FadeOut(Samples& sound) const {
    const size_t length = std::min(sound.size(), Count(0.02));
    // Counts back from the end: the last sample is multiplied by 0, so that the sound ends in
    // silence.
    for (size_t i = 0; i < length; ++i)
      sound[sound.size() - 1 - i] *= static_cast<float>(i) / static_cast<float>(length);
  }

  void SetLoudest(Samples& sound) const {
    float loudest = 0;
    for (const float sample : sound) loudest = std::max(loudest, std::abs(sample));
    // A silent sound has no peak to divide by.
    if (loudest <= 0) return;
    for (float& sample : sound) sample *= recipe.volume / loudest;
  }

  // A reference, not a copy: the recipe must outlive this object.
  const SoundRecipe& recipe;
  const int rate;
  std::minstd_rand random;
};

}  // namespace

std::vector<float> Render(const SoundRecipe& recipe, int samplesPerSecond) {
  return Sound(recipe, samplesPerSecond).Make();
}

}  // namespace Engine
