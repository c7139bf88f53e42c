#pragma once

#include <SDL_ttf.h>
#include <array>
#include <map>
#include <memory>
#include <string>

namespace Engine {

// The machine's fonts: one face for each script of the game's languages, and some for the symbols and emoji of players'
// names. A text may mix them; each letter is drawn in the first face that has it.
class Fonts {
 public:
  // The size in pixels at which texts are measured. Fonts of this size stay open.
  static constexpr int referenceSize = 100;

  Fonts();
  ~Fonts();
  Fonts(const Fonts&) = delete;
  Fonts& operator=(const Fonts&) = delete;

  // The face for a letter. Spaces, digits and punctuation keep the current face of a script, if it has them.
  int FaceFor(char32_t letter, int current);
  static bool IsRightToLeft(int face);

  float AdvanceOf(char32_t letter, int face, bool bold);                  // as a multiple of the font size
  int WidthOf(const std::string& text, int face, bool bold, int pixels);  // in pixels, with kerning

  // Null when the machine lacks the face; face 0 always exists. An outline makes letters that much fatter on each side.
  // The next call may close the font.
  TTF_Font* Get(int face, bool bold, int pixels, int outline = 0);

 private:
  struct Close {
    void operator()(TTF_Font* font) const { TTF_CloseFont(font); }
  };
  using FontPtr = std::unique_ptr<TTF_Font, Close>;

  bool HasGlyph(int face, char32_t letter);
  FontPtr Open(int face, bool bold, int pixels);
  SDL_RWops* Read(const std::string& file);

  struct Files;
  std::unique_ptr<Files> files;
  std::map<std::array<int, 4>, FontPtr> open;  // by the arguments of Get
  std::map<char32_t, int> faceCache;
};

}  // namespace Engine
