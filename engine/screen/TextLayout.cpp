#include "engine/screen/TextLayout.h"

#include <algorithm>
#include <cmath>
#include <span>

#include "engine/data/Text.h"
#include "engine/screen/Directions.h"

// Each word is measured once, in ems (multiples of the font size). Trying another size or width is then arithmetic.

namespace Engine {
namespace {

constexpr float Tolerance = 1;  // a rectangle that was measured for a text holds it in spite of rounding

struct Letter : StyledLetter {
  int face = 0;
  int level = 0;    // see Directions.h
  float width = 0;  // in ems
};
using Letters = std::vector<Letter>;
using Span = std::span<const Letter>;

// Line breaking rules

bool IsSpace(char32_t code) { return code == ' ' || code == '\n'; }

bool IsIdeographic(char32_t code) {
  return (code >= 0x2E80 && code < 0xA000) || (code >= 0xF900 && code < 0xFB00) || (code >= 0xFF00 && code < 0xFFF0);
}

// Chinese and Japanese break between any two letters, except for these.
bool MayNotBegin(char32_t code) {
  return std::u32string_view(U"、。，．！？：；）」』】〉》ー…・ぁぃぅぇぉっゃゅょァィゥェォッャュョ%").contains(code);
}
bool MayNotEnd(char32_t code) { return std::u32string_view(U"（「『【〈《").contains(code); }

// A combining mark stays with the letter before it.
bool IsMark(char32_t code) {
  return (code >= 0x300 && code < 0x370) || code == 0xE31 || (code >= 0xE34 && code <= 0xE3A) ||
         (code >= 0xE47 && code <= 0xE4E) || (code >= 0x64B && code <= 0x65F) || (code >= 0x5B0 && code <= 0x5C7);
}

// Katakana spells foreign words, which can't be read in halves.
bool IsKatakana(char32_t code) { return (code >= 0x30A1 && code <= 0x30FA) || code == U'ー'; }

bool MayBreak(char32_t before, char32_t after) {
  if (before == '\n') return true;
  if (IsSpace(after) || IsMark(after) || after == U'—' || (IsKatakana(before) && IsKatakana(after))) return false;
  if (before == ' ' || before == '-' || before == 0x200B) return true;
  return (IsIdeographic(before) || IsIdeographic(after)) && !MayNotBegin(after) && !MayNotEnd(before);
}

// The number of letters up to the next possible line break.
size_t WordLength(Span letters) {
  size_t length = 1;
  while (length < letters.size() && !MayBreak(letters[length - 1].code, letters[length].code)) ++length;
  return length;
}

Span WithoutTrailingSpaces(Span letters) {
  while (!letters.empty() && IsSpace(letters.back().code)) letters = letters.first(letters.size() - 1);
  return letters;
}

// Measuring

float WidthOf(Span letters) {
  float width = 0;
  for (const Letter& letter : letters) width += letter.width;
  return width;
}

size_t HowManyFit(Span letters, float width) {
  size_t count = 0;
  while (count < letters.size() && (width -= letters[count].width) >= 0) ++count;
  return count;
}

TextRun MakeRun(Span letters) {
  const Letter& first = letters.front();
  std::u32string text;
  for (const Letter& letter : letters) text += letter.code;
  // A face draws in the direction of its script, whatever the direction of the run.
  if ((first.level % 2 == 1) != Fonts::IsRightToLeft(first.face)) {
    std::ranges::reverse(text);
    std::ranges::transform(text, text.begin(), Mirrored);
  }
  return {first.style, first.face, FromCharacters(text)};
}

TextLayout::Line MakeRuns(Span letters) {
  const auto differ = [](const Letter& a, const Letter& b) {
    return a.face != b.face || a.level != b.level || a.style != b.style;
  };
  std::vector<Span> parts;
  std::vector<int> levels;
  while (!letters.empty()) {
    const auto last = std::ranges::adjacent_find(letters, differ);
    parts.push_back(letters.first(std::min(size_t(last - letters.begin()) + 1, letters.size())));
    levels.push_back(letters.front().level);
    letters = letters.subspan(parts.back().size());
  }
  TextLayout::Line runs;
  for (const size_t i : VisualOrder(levels)) runs.push_back(MakeRun(parts[i]));
  return runs;
}

Letter MakeLetter(Fonts& fonts, const StyledLetter& letter, int face, int level) {
  return {letter, face, level, IsMark(letter.code) ? 0 : fonts.AdvanceOf(letter.code, face, letter.style.bold)};
}

void AddParagraph(Fonts& fonts, Letters& letters, std::span<const StyledLetter> paragraph) {
  std::u32string text;
  for (const StyledLetter& letter : paragraph) text += letter.code;
  const std::vector<int> levels = EmbeddingLevels(text);
  int face = 0;
  for (size_t i = 0; i < paragraph.size(); ++i) {
    if (levels[i] % 2 == 0 && Fonts::IsRightToLeft(face)) face = 0;
    if (!IsMark(text[i])) face = fonts.FaceFor(text[i], face);
    letters.push_back(MakeLetter(fonts, paragraph[i], face, levels[i]));
  }
}

// Kerning and joining make a word differ from the sum of its letters. The difference is spread over them.
void ApplyShaping(Fonts& fonts, std::span<Letter> word) {
  const float plain = WidthOf(word);
  if (word.size() < 2 || plain <= 0) return;
  float shaped = 0;
  for (const TextRun& run : MakeRuns(word))
    shaped += float(fonts.WidthOf(run.text, run.face, run.style.bold, Fonts::referenceSize)) / Fonts::referenceSize;
  for (Letter& letter : word) letter.width *= shaped / plain;
}

Letters MeasureLetters(Fonts& fonts, const std::vector<StyledLetter>& styled) {
  Letters letters;
  for (auto begin = styled.begin(); begin != styled.end();) {
    const auto end = std::ranges::find(begin, styled.end(), U'\n', &StyledLetter::code);
    AddParagraph(fonts, letters, {begin, end});
    begin = end;
    if (begin != styled.end()) letters.push_back({*begin++});
  }
  for (std::span<Letter> rest = letters; !rest.empty();) {
    const size_t length = WordLength(rest);
    ApplyShaping(fonts, rest.first(WithoutTrailingSpaces(rest.first(length)).size()));
    rest = rest.subspan(length);
  }
  return letters;
}

// Wrapping

struct Lines {
  std::vector<Span> all;
  float width = 0;  // in ems
  bool splitsWords = false;
  int splitPhrases = 0;  // lines that end within a phrase
};

// A word of one letter, such as the Russian "и" or "в", belongs to the next one.
bool FollowsSingleLetter(Span letters, size_t at) {
  return at >= 2 && letters[at - 1].code == ' ' && letters[at - 2].code != U'—' &&
         (at == 2 || IsSpace(letters[at - 3].code));
}

// Japanese has no spaces, but is easier to read when a line ends between two phrases. Most phrases begin with a kanji
// or katakana after hiragana; お and ご belong to the word that follows them.
bool BeginsPhrase(Span letters, size_t at) {
  const char32_t before = letters[at - 1].code, after = letters[at].code;
  const auto isHiragana = [](char32_t code) { return code >= 0x3041 && code <= 0x309F; };
  if (!IsIdeographic(after)) return !FollowsSingleLetter(letters, at);
  if (!IsIdeographic(before)) return IsSpace(before);  // a number keeps its counter, a foreign name its particle
  if (std::u32string_view(U"、。！？：）」』・…").contains(before)) return true;
  const bool isPrefix = (before == U'お' || before == U'ご') && (at == 1 || !isHiragana(letters[at - 2].code));
  return isHiragana(before) && !isHiragana(after) && !isPrefix;
}

// Shortens a line to whole phrases, if that leaves more than half of it.
size_t EndOfPhrase(Span letters, size_t length) {
  if (length == 0 || length == letters.size() || letters[length - 1].code == '\n') return length;
  const float least = WidthOf(letters.first(length)) / 2;
  for (size_t at = length; at > 0 && WidthOf(letters.first(at)) > least; --at)
    if (MayBreak(letters[at - 1].code, letters[at].code) && BeginsPhrase(letters, at)) return at;
  return length;
}

// The length of the whole words that fit into the next line; 0 when the first one is too wide.
size_t LineLength(Span letters, float width) {
  size_t length = 0;
  while (length < letters.size()) {
    const Span word = letters.subspan(length, WordLength(letters.subspan(length)));
    if (WidthOf(WithoutTrailingSpaces(word)) > width) break;
    width -= WidthOf(word);
    length += word.size();
    if (word.back().code == '\n') break;
  }
  return EndOfPhrase(letters, length);
}

Lines Wrap(Span letters, float width, size_t maxLines) {
  Lines lines;
  // Stops at one line more than the maximum, which is enough to detect an overflow.
  while (!letters.empty() && lines.all.size() <= maxLines) {
    size_t length = LineLength(letters, width);
    lines.splitsWords |= length == 0;
    if (length == 0) length = std::max<size_t>(HowManyFit(letters, width), 1);
    lines.splitPhrases += length < letters.size() && !BeginsPhrase(letters, length);
    lines.all.push_back(WithoutTrailingSpaces(letters.first(length)));
    lines.width = std::max(lines.width, WidthOf(lines.all.back()));
    letters = letters.subspan(length);
  }
  return lines;
}

// Makes the lines about equally long without adding one, so that no word stands alone on the last line. But a long and
// a short line are better than a split phrase.
Lines Balance(Span letters, Lines lines) {
  if (lines.all.size() == 1) return lines;
  const float least = lines.width / 2;
  for (float width = lines.width - 0.5f; width > least; width -= 0.5f) {
    Lines tried = Wrap(letters, width, lines.all.size());
    const bool isAsGood = tried.all.size() == lines.all.size() && !tried.splitsWords;
    if (isAsGood && tried.splitPhrases <= lines.splitPhrases) lines = std::move(tried);
  }
  return lines;
}

// Fitting

// A rectangle, measured in units of one font size.
struct Room {
  Room(Vector2 limit, float size)
      : fontSize(size), width((limit.x + Tolerance) / size), height((limit.y + Tolerance) / size) {}

  // The last line needs only the height of its letters.
  size_t MaxLines() const { return 1 + size_t(std::max(height - 1, 0.0f) / TextLayout::lineSpacing); }
  Lines Fill(Span letters, bool wraps) const { return Wrap(letters, wraps ? width : INFINITY, MaxLines()); }
  bool Holds(const Lines& lines) const { return lines.all.size() <= MaxLines() && lines.width <= width; }
  bool Suits(const Lines& lines) const { return Holds(lines) && !lines.splitsWords && height >= 1; }

  float fontSize, width, height;
};

float LargestSize(const TextStyle& style) { return std::max(style.size, 1.0f); }
float SmallestSize(const TextStyle& style) { return LargestSize(style) * style.shrinksTo; }

// The largest size at which the text fits, or else the smallest.
float ChooseSize(Span letters, const TextStyle& style, Vector2 limit) {
  const auto fitsAt = [&](float size) {
    const Room room(limit, size);
    return room.Suits(room.Fill(letters, style.wraps));
  };
  float fitting = SmallestSize(style), tooLarge = LargestSize(style);
  if (fitsAt(tooLarge)) return tooLarge;
  while (tooLarge - fitting > 1) {
    const float middle = (fitting + tooLarge) / 2;
    (fitsAt(middle) ? fitting : tooLarge) = middle;
  }
  return fitting;
}

Letters WithEllipsis(Fonts& fonts, Span line, const Letter& model, float width) {
  const Letter ellipsis = MakeLetter(fonts, {U'…', model.style}, 0, model.level);
  line = WithoutTrailingSpaces(line.first(HowManyFit(line, width - ellipsis.width)));
  Letters cut(line.begin(), line.end());
  cut.push_back(ellipsis);
  return cut;
}

void AddLine(TextLayout& layout, Span line) {
  layout.lines.push_back(MakeRuns(line));
  layout.width = std::max(layout.width, WidthOf(line) * layout.fontSize);
}

}  // namespace

std::string_view PartThatMayFit(const TextStyle& style, Vector2 limit) {
  constexpr float bytesPerEm = 12;  // three times what a line of "i" takes
  constexpr float bytesOfTags = 1024, mostBytes = 32 << 10;
  const Room room(limit, SmallestSize(style));
  const float bytes = (room.width + 1) * float(room.MaxLines()) * bytesPerEm + (style.hasTags ? bytesOfTags : 0);
  size_t end = size_t(std::clamp(bytes, 0.0f, mostBytes));
  if (end >= style.text.size()) return style.text;
  while (end > 0 && (style.text[end] & 0xC0) == 0x80) --end;  // back to the first byte of a character
  return std::string_view(style.text).substr(0, end);
}

TextLayout LayOutText(Fonts& fonts, const TextStyle& style, Vector2 limit) {
  const std::string_view part = PartThatMayFit(style, limit);
  const Letters letters = MeasureLetters(fonts, ReadRichText(part, style));
  if (letters.empty()) return {.fontSize = LargestSize(style), .fits = part.size() == style.text.size()};

  const Room room(limit, ChooseSize(letters, style, limit));
  Lines lines = room.Fill(letters, style.wraps);
  const bool losesEnd = part.size() < style.text.size() || lines.all.size() > room.MaxLines();
  TextLayout layout{.fontSize = room.fontSize, .fits = !losesEnd && room.Suits(lines)};
  if (layout.fits && style.wraps && style.horizontal == Align::Center) lines = Balance(letters, std::move(lines));

  lines.all.resize(std::min(lines.all.size(), room.MaxLines()));
  for (const Span& line : lines.all) {
    if (WidthOf(line) > room.width || (losesEnd && &line == &lines.all.back()))
      AddLine(layout, WithEllipsis(fonts, line, line.empty() ? letters.front() : line.front(), room.width));
    else
      AddLine(layout, line);
  }
  return layout;
}

}  // namespace Engine
