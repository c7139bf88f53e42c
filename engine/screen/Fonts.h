#pragma once

#include <SDL_ttf.h>
#include <array>
#include <map>
#include <memory>
#include <string>

namespace Engine {

// The fonts of the machine, one face for each script of the game's languages. Texts mix them freely: each run is set
// in the first face that has its letters.
class Fonts {
 public:
  Fonts();
  ~Fonts();
  Fonts(const Fonts&) = delete;
  Fonts& operator=(const Fonts&) = delete;

  // The face for a letter. The current one stays when it has the letter and the letter belongs to no script.
  int FaceFor(char32_t letter, int current);
  static bool ReadsFromRight(int face);

  // None when the machine doesn't have the face; the first one is the fallback. With an outline, letters are that much
  // fatter on each side.
  TTF_Font* Get(int face, bool bold, int pixels, int outline = 0);

 private:
  struct Close {
    void operator()(TTF_Font* font) const { TTF_CloseFont(font); }
  };
  using FontPtr = std::unique_ptr<TTF_Font, Close>;

  FontPtr Open(int face, bool bold, int pixels);
  SDL_RWops* Read(const std::string& file);

  struct Files;
  std::unique_ptr<Files> files;
  std::map<std::array<int, 4>, FontPtr> open;
  std::map<char32_t, int> faces;  // of letters seen before
};

}  // namespace Engine
