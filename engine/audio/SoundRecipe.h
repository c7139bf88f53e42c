#pragma once

#include <boost/describe/class.hpp>
#include <cstdint>
#include <string>
#include <vector>

#include "engine/data/Enum.h"

namespace Engine {

// All sounds are synthesized from the recipes in assets/Audio/Sounds/; there are no recordings.
//
// A voice plays one note, or a melody when it has patterns. Each chord of the recipe lasts one bar; a pattern says
// which of the chord's notes sound on the steps of a bar: "0 2 1 -" is the lowest, the third, the second, a rest, and
// "012" three at once. A voice takes its patterns in turn, bar after bar.
enum class Wave {
  Sine,
  Triangle,
  Organ,  // a sine with soft octaves
  Bell,
  Saw,
  Square,
  Noise,
};
BOOST_DESCRIBE_ENUM(Wave, Sine, Triangle, Organ, Bell, Saw, Square, Noise)

struct SoundVoice {
  Wave wave = Wave::Sine;
  float volume = 1;
  std::string note = "C4";  // a name from C0 to B8, with # or b, or a frequency in hertz
  std::string slideTo;      // the note that it glides to
  double start = 0;
  double length = 0;  // of each note; 0: the rest of the sound, or one step of the pattern
  double attack = 0.005;
  double decay = 0;  // seconds until a note has nearly faded; 0: it is sustained
  double release = 0.03;
  float vibrato = 0;  // in semitones
  float lowPass = 0;  // cutoff frequencies in hertz; 0: no filter
  float highPass = 0;
  std::vector<std::string> patterns;
  int octave = 0;  // transposes the chords
};
BOOST_DESCRIBE_STRUCT(SoundVoice, (),
                      (wave, volume, note, slideTo, start, length, attack, decay, release, vibrato, lowPass, highPass,
                       patterns, octave))

struct SoundRecipe {
  double length = 0;    // seconds
  float volume = 0.5f;  // the peak of the rendered sound; below 1
  bool loops = false;   // its end flows into its beginning
  double bar = 0;
  std::vector<std::string> chords;  // "C3 G3 E4"
  float echo = 0;                   // the level of the echo after echoTime
  double echoTime = 0.25;
  std::uint32_t seed = 1;  // of the noise
  std::vector<SoundVoice> voices;
};
BOOST_DESCRIBE_STRUCT(SoundRecipe, (), (length, volume, loops, bar, chords, echo, echoTime, seed, voices))

// Renders `length` seconds of mono samples, none beyond `volume`. Deterministic and thread-safe.
std::vector<float> Render(const SoundRecipe& recipe, int samplesPerSecond);

}  // namespace Engine
