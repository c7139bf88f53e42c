/*
 * Makes at most one edit per call, and takes every choice from the caller's generator, so the same
 * seed gives the same texts.
 */
#include "testing/Mutated.h"

namespace Testing {

std::string Mutated(Engine::Random& random, std::string text) {
  static const std::string pieces[] = {"{",       "}",    "[", "\"", "null", "-1", "1e999",
                                       "\\u0000", "\xff", "%", "/",  "?",    ":",  "{}"};
  // May equal the text's length, which substr, insert and replace still accept; beyond it they
  // throw.
  const int place = random.Int(0, static_cast<int>(text.size()) + 1);
  switch (random.Int(0, 6)) {
    case 0:
      return text.substr(0, place);
    case 1:
      return text + text.substr(place);
    case 2:
      return text.insert(place, random.Pick(pieces));
    case 3:
      return text.insert(place, std::string(random.Int(1, 3000), random.Chance(0.5f) ? '[' : '{'));
    case 4:
      return text.replace(place, random.Int(0, 9), random.Pick(pieces));
    default:
      return text;
  }
}

}  // namespace Testing
