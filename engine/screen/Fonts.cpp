/*
 * Chooses a font face for each letter and measures texts with SDL_ttf. FaceFor gives an index into
 * the table of known faces, which the other methods take. Get looks up the opened font for a face,
 * weight, size and outline, and on a miss has Open load it from a file that Read maps into memory.
 * The first face must exist, or the constructor throws; others may be missing.
 */
#include "engine/screen/Fonts.h"

#include <boost/interprocess/file_mapping.hpp>
#include <boost/interprocess/mapped_region.hpp>
#include <filesystem>
#include <stdexcept>

#include "engine/core/Console.h"

namespace Engine {
namespace {

struct Face {
  std::string regular, bold;
  const char* script;
  bool isRightToLeft;
};

const std::string TrueType = "/usr/share/fonts/truetype/noto/NotoSans";
const std::string OpenType = "/usr/share/fonts/opentype/noto/NotoSans";
const std::string Friendly = "/usr/share/fonts/opentype/cantarell/Cantarell";
const std::string Emoji = "/usr/share/fonts/truetype/ancient-scripts/Symbola_hint.ttf";

// The order is the priority in FaceFor, and the position is the face's number. The second Latin
// face serves letters that the first one lacks.
const std::array<Face, 8> Known{{
    {Friendly + "-Bold.otf", Friendly + "-ExtraBold.otf", "Latn", false},
    {TrueType + "-Regular.ttf", TrueType + "-Bold.ttf", "Latn", false},
    {TrueType + "Arabic-Bold.ttf", TrueType + "Arabic-Bold.ttf", "Arab", true},
    {TrueType + "Hebrew-Bold.ttf", TrueType + "Hebrew-Bold.ttf", "Hebr", true},
    {TrueType + "Thai-Bold.ttf", TrueType + "Thai-Bold.ttf", "Thai", false},
    {OpenType + "CJK-Bold.ttc", OpenType + "CJK-Bold.ttc", "Hani", false},
    {TrueType + "Symbols2-Regular.ttf", TrueType + "Symbols2-Regular.ttf", "Zyyy", false},
    {Emoji, Emoji, "Zyyy", false},
}};

constexpr size_t MostOpen = 96;

// Digits, spaces and most punctuation marks. FaceFor leaves them in the face of the text around
// them, so that a number in a Hebrew text doesn't switch fonts.
bool BelongsToNoScript(char32_t letter) { return letter < 'A' || (letter >= 0x2000 && letter < 0x2070); }

// Their faces have digits, too, but those match no other text.
bool IsForSymbols(int face) { return std::string_view(Known[size_t(face)].script) == "Zyyy"; }

}  // namespace

// The files are memory-mapped: glyphs are loaded in thousands of small reads, which is a hundred times faster that way.
struct Fonts::Files : std::map<std::string, boost::interprocess::mapped_region> {};

Fonts::Fonts() : files(std::make_unique<Files>()) {
  if (TTF_Init() != 0) throw std::runtime_error(std::string("Texts can't be drawn: ") + TTF_GetError());
  if (!Get(0, false, referenceSize)) throw std::runtime_error("The font is missing: " + Known[0].regular);
}

Fonts::~Fonts() {
  // The fonts must be closed before SDL_ttf shuts down, and while the mapped files they read from
  // still exist.
  open.clear();
  TTF_Quit();
}

bool Fonts::IsRightToLeft(int face) { return Known[size_t(face)].isRightToLeft; }

bool Fonts::HasGlyph(int face, char32_t letter) {
  TTF_Font* font = Get(face, false, referenceSize);
  return font && TTF_GlyphIsProvided32(font, letter);
}

int Fonts::FaceFor(char32_t letter, int current) {
  // This answer depends on the current face, so it isn't cached; the cache knows letters alone.
  if (BelongsToNoScript(letter) && !IsForSymbols(current) && HasGlyph(current, letter)) return current;
  if (const auto found = faceCache.find(letter); found != faceCache.end()) return found->second;
  for (int face = 0; face < int(Known.size()); ++face)
    if (HasGlyph(face, letter)) return faceCache[letter] = face;
  // A letter that no face has gets the first face, and is remembered to spare the search next
  // time.
  return faceCache[letter] = 0;
}

float Fonts::AdvanceOf(char32_t letter, int face, bool bold) {
  int advance = 0;
  TTF_GlyphMetrics32(Get(face, bold, referenceSize), letter, nullptr, nullptr, nullptr, nullptr, &advance);
  // As a fraction of the font size, to be multiplied by the size in pixels.
  return float(advance) / referenceSize;
}

int Fonts::WidthOf(const std::string& text, int face, bool bold, int pixels) {
  int width = 0;
  TTF_SizeUTF8(Get(face, bold, pixels), text.c_str(), &width, nullptr);
  return width;
}

TTF_Font* Fonts::Get(int face, bool bold, int pixels, int outline) {
  const std::array<int, 4> key{face, bold, pixels, outline};
  if (const auto found = open.find(key); found != open.end()) return found->second.get();
  // Makes room by closing the fonts of all sizes but the reference size, which FaceFor and
  // AdvanceOf use. A pointer from an earlier Get may be invalid afterwards, so don't keep one.
  if (open.size() >= MostOpen) std::erase_if(open, [](auto& entry) { return entry.first[2] != referenceSize; });
  FontPtr font = Open(face, bold, pixels);
  if (font && outline > 0) TTF_SetFontOutline(font.get(), outline);
  // A missing font is stored as null, so it isn't searched for, or warned about, at each call.
  return open.emplace(key, std::move(font)).first->second.get();
}

SDL_RWops* Fonts::Read(const std::string& file) {
  using namespace boost::interprocess;
  auto found = files->find(file);
  if (found == files->end()) {
    if (!std::filesystem::exists(file)) return nullptr;
    // The region stays mapped after the file_mapping is gone.
    found = files->emplace(file, mapped_region(file_mapping(file.c_str(), read_only), read_only)).first;
  }
  // SDL reads straight from the mapped memory without a copy, so an entry must stay in the map as
  // long as a font uses it.
  return SDL_RWFromConstMem(found->second.get_address(), int(found->second.get_size()));
}

Fonts::FontPtr Fonts::Open(int face, bool bold, int pixels) {
  const Face& wanted = Known[size_t(face)];
  FontPtr font(TTF_OpenFontRW(Read(bold ? wanted.bold : wanted.regular), true, pixels));
  // A missing bold file falls back to the regular one; the second call isn't bold, so it goes no
  // deeper.
  if (!font && bold) return Open(face, false, pixels);
  if (!font) {
    LogWarning("A font is missing: " + wanted.regular);
    return font;
  }
  TTF_SetFontHinting(font.get(), TTF_HINTING_LIGHT);
  TTF_SetFontScriptName(font.get(), wanted.script);
  TTF_SetFontDirection(font.get(), wanted.isRightToLeft ? TTF_DIRECTION_RTL : TTF_DIRECTION_LTR);
  return font;
}

}  // namespace Engine
