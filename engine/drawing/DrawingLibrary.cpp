/*
 * Turns the text of drawing files into a DrawingLibrary, and finds drawings in it by name. One
 * Parser reads the files in turn: a line that starts at the margin defines something, and an
 * indented one adds steps to the drawing begun last. Definitions and uses of names are recorded on
 * the way and compared after the last file, so a file may use what a later one defines. Mistakes
 * leave through Fail, which adds the current place. Find and FindUsed call each other to check
 * that a pattern can draw what it uses.
 */
#include "engine/drawing/DrawingLibrary.h"

#include <algorithm>
#include <charconv>
#include <fmt/format.h>
#include <iterator>
#include <stdexcept>
#include <utility>

#include "engine/data/Text.h"

namespace Engine {
namespace {

// The words of a line or a step that have not been read yet.
using Words = std::span<const std::string_view>;

// A step without a placement gets one here: centre 50, 50 at scale 1 is the same as none, and can
// be shifted. Moved by 20, 10 it becomes 70, 60.
DrawingStep Moved(DrawingStep step, Vector2 by) {
  for (Vector2& point : step.shape.points) point = point + by;
  const auto placement = step.placement.value_or(DrawingStep::Placement{{50, 50}, 1});
  step.placement = {placement.center + by, placement.scale};
  return step;
}

class Parser {
 public:
  void Parse(const DrawingFile& file);
  DrawingLibrary Finish();

 private:
  // Locations and symbols are views and own no characters, so the files given to Parse must stay
  // alive and unchanged until Finish returns.
  struct Location {
    std::string_view file;
    int line = 0;
  };
  // What a name stands for ("colour"), and the name.
  using Symbol = std::pair<std::string_view, std::string_view>;

  void ParseLine(std::string_view line);
  void ParseDefinition(Words words);
  void StartDrawing(Words names);
  void ParseColor(Words words);
  void ParseChoice(Words words);

  Drawing ParseSteps(Words words);
  Drawing ParseRepeat(Words words);
  DrawingStep ParseStep(Words words);
  DrawingStep ParseSet(Words words);
  std::string ParseUsedName(std::string_view name);
  DrawingStep ParsePen(Words words) const;
  std::optional<DrawingStep::Placement> ParsePlacement(Words words) const;
  Shape ParseShape(Words words) const;
  Paint ParsePaint(std::string_view text);
  Tone ParseTone(std::string_view text);
  Color ParseHex(std::string_view text) const;
  float ParseFloat(std::string_view text) const;

  std::string_view Take(Words& words, std::string_view what) const;
  void ExpectEnd(Words words) const;
  std::string Define(std::string_view kind, std::string_view name);
  std::string Refer(std::string_view kind, std::string_view name);
  [[noreturn]] void Fail(std::string_view message) const;

  DrawingLibrary library;
  Location here;
  bool isInDrawing = false;
  bool isInPattern = false;  // all names of the current drawing have a "*"
  // Keyed by kind as well as name, so a drawing and a colour may share a name. Choices are
  // recorded as colours, so a colour and a choice may not.
  std::map<Symbol, Location> definitions;
  std::map<Symbol, Location> references;  // checked at the end: a later file may define them
};

void Parser::Parse(const DrawingFile& file) {
  here = {file.name, 0};
  isInDrawing = false;
  for (const std::string_view line : Split(file.text, '\n')) {
    ++here.line;
    // The line goes on untrimmed, because its first character tells a step from a definition.
    // Skipped lines have been counted by now, so reported line numbers fit the file.
    if (const std::string_view text = Trim(line); !text.empty() && !text.starts_with('#')) ParseLine(line);
  }
}

DrawingLibrary Parser::Finish() {
  // The map is sorted, so unknown colours are reported before unknown drawings, whatever their
  // order in the files.
  for (const auto& [symbol, location] : references) {
    here = location;
    if (symbol.first == "drawing" && library.Find(symbol.second)) continue;
    if (!definitions.contains(symbol)) Fail(fmt::format("unknown {} \"{}\"", symbol.first, symbol.second));
  }
  return std::move(library);
}

void Parser::ParseLine(std::string_view line) {
  constexpr std::string_view blanks = " \t\r";
  if (!blanks.contains(line.front())) return ParseDefinition(SplitWords(line, blanks));
  if (!isInDrawing) Fail("a step needs a \"draw\" line above it");
  for (const std::string_view step : Split(line, ';'))
    if (const auto words = SplitWords(step, blanks); !words.empty())
      std::ranges::move(ParseSteps(words), std::back_inserter(library.drawings.back()));
}

void Parser::ParseDefinition(Words words) {
  const std::string_view keyword = Take(words, "a keyword");
  isInDrawing = keyword == "draw";
  if (keyword == "draw") return StartDrawing(words);
  if (keyword == "color") return ParseColor(words);
  if (keyword == "choice") return ParseChoice(words);
  Fail(fmt::format("unknown keyword \"{}\"", keyword));
}

void Parser::StartDrawing(Words names) {
  isInPattern = std::ranges::all_of(names, [](std::string_view name) { return name.contains('*'); });
  do {
    const std::string_view name = Take(names, "a name");
    if (name != ToLower(name)) Fail(fmt::format("no key finds \"{}\": names are in lower case", name));
    // The drawing itself is added after the loop, so the present size is the index it will get,
    // and all its names share it.
    library.names.emplace(Define("drawing", name), library.drawings.size());
    if (name.contains('*')) library.patterns.emplace_back(name);
  } while (!names.empty());
  library.drawings.emplace_back();
}

void Parser::ParseColor(Words words) {
  const std::string name = Define("colour", Take(words, "a name"));
  library.colors[name] = ParseHex(Take(words, "a colour"));
  ExpectEnd(words);
}

void Parser::ParseChoice(Words words) {
  std::vector<Color>& choice = library.choices[Define("colour", Take(words, "a name"))];
  // At least one colour is read, and ColorsFor relies on that: it takes a remainder by the size of
  // the choice.
  do choice.push_back(ParseHex(Take(words, "a colour")));
  while (!words.empty());
}

// One step, or all the copies of a repeated one.
Drawing Parser::ParseSteps(Words words) {
  if (!words.empty() && words.front() == "repeat") return ParseRepeat(words.subspan(1));
  Drawing single;
  single.push_back(ParseStep(words));
  return single;
}

Drawing Parser::ParseRepeat(Words words) {
  const float count = ParseFloat(Take(words, "a count"));
  if (count < 1 || count > 100) Fail("a step is repeated 1 to 100 times");
  const Vector2 distance{ParseFloat(Take(words, "a distance")), ParseFloat(Take(words, "a distance"))};
  // The step may be another repeat: "repeat 3 20 0 repeat 2 0 30 ..." gets 2 steps here and makes
  // 6 copies, at 0, 20 and 40 across, each at 0 and 30 down.
  const Drawing steps = ParseSteps(words);
  Drawing copies;
  for (int i = 0; i < int(count); ++i)
    for (const DrawingStep& step : steps) copies.push_back(Moved(step, distance * float(i)));
  return copies;
}

DrawingStep Parser::ParseStep(Words words) {
  using enum DrawingStep::Kind;
  const std::string_view first = Take(words, "a step");
  if (first == "set") return ParseSet(words);
  if (first == "pen") return ParsePen(words);
  if (first != "use") return {.kind = Fill, .paint = ParsePaint(first), .shape = ParseShape(words)};
  // Initialisers run in the order they are written, so the name is taken off before ParsePlacement
  // gets the words that are left.
  return {.kind = Use, .name = ParseUsedName(Take(words, "a name")), .placement = ParsePlacement(words)};
}

// A name with a "*" can't be checked by Finish, since what it stands for depends on the name being
// looked up. Find checks it then. A plain name for the same drawing would leave nothing to put in
// place of the "*".
std::string Parser::ParseUsedName(std::string_view name) {
  if (!name.contains('*')) return Refer("drawing", name);
  if (!isInPattern) Fail(fmt::format("\"{}\" needs a \"*\" in each name of its drawing", name));
  return std::string(name);
}

DrawingStep Parser::ParseSet(Words words) {
  DrawingStep step{.kind = DrawingStep::Kind::Set, .name = Refer("colour", Take(words, "a colour"))};
  step.paint.tone = ParseTone(Take(words, "a paint"));
  ExpectEnd(words);
  return step;
}

DrawingStep Parser::ParsePen(Words words) const {
  const float pen = ParseFloat(Take(words, "a width"));
  if (pen <= 0 || pen > 1) Fail("a pen is above 0, and at most 1");
  ExpectEnd(words);
  return {.kind = DrawingStep::Kind::Pen, .pen = pen};
}

std::optional<DrawingStep::Placement> Parser::ParsePlacement(Words words) const {
  if (words.empty()) return std::nullopt;
  if (words.size() != 3) Fail("a placement has three numbers: X Y SCALE");
  return DrawingStep::Placement{{ParseFloat(words[0]), ParseFloat(words[1])}, ParseFloat(words[2])};
}

Shape Parser::ParseShape(Words words) const {
  const std::string_view kind = Take(words, "a shape");
  std::vector<float> numbers;
  for (const std::string_view word : words) numbers.push_back(ParseFloat(word));
  auto shape = MakeShape(kind, numbers);
  if (!shape) Fail(shape.error());
  return *std::move(shape);
}

// The paint ".red>blue" is flat, with the tone red and the bottom blue. A "*" in front makes it
// glow, and flat as well. Without an arrow, `bottom` stays as it was.
Paint Parser::ParsePaint(std::string_view text) {
  Paint paint{.flat = text.starts_with('.') || text.starts_with('*'), .glows = text.starts_with('*')};
  if (paint.flat) text.remove_prefix(1);
  const size_t arrow = text.find('>');
  paint.tone = ParseTone(text.substr(0, arrow));
  if (arrow != text.npos) paint.bottom = ParseTone(text.substr(arrow + 1));
  return paint;
}

// Takes the text apart from its end: "red++50" has opacity 0.5, then two signs that add up to
// lightness 0.5, and the rest names the colour. The first digit starts the opacity, so a colour
// used in a paint can't have one in its name, and "red-50" is darker at half opacity, not
// negative.
Tone Parser::ParseTone(std::string_view text) {
  Tone tone;
  if (const size_t digits = text.find_first_of("0123456789"); digits != text.npos) {
    tone.opacity = std::min(ParseFloat(text.substr(digits)) / 100, 1.0f);
    text = text.substr(0, digits);
  }
  for (; text.ends_with('+') || text.ends_with('-'); text.remove_suffix(1))
    tone.lightness += text.back() == '+' ? 0.25f : -0.25f;
  tone.color = Refer("colour", text);
  return tone;
}

Color Parser::ParseHex(std::string_view text) const {
  unsigned rgb = 0;
  const char* end = text.data() + text.size();
  // from_chars stops at the first character that isn't a hex digit, so "#0000fg" is caught by
  // where the reading ended.
  if (text.size() != 7 || text.front() != '#' || std::from_chars(text.data() + 1, end, rgb, 16).ptr != end)
    Fail(fmt::format("malformed colour \"{}\"", text));
  return {float(rgb >> 16 & 255) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255, 1};
}

float Parser::ParseFloat(std::string_view text) const {
  const std::optional<double> number = ParseNumber(text);
  if (!number) Fail(fmt::format("malformed number \"{}\"", text));
  return float(*number);
}

std::string_view Parser::Take(Words& words, std::string_view what) const {
  if (words.empty()) Fail(fmt::format("{} is missing", what));
  return std::exchange(words, words.subspan(1)).front();
}

void Parser::ExpectEnd(Words words) const {
  if (!words.empty()) Fail(fmt::format("unexpected \"{}\"", words.front()));
}

std::string Parser::Define(std::string_view kind, std::string_view name) {
  const auto [first, isNew] = definitions.emplace(Symbol{kind, name}, here);
  if (!isNew)
    Fail(fmt::format("the {} \"{}\" is already defined at {}:{}", kind, name, first->second.file, first->second.line));
  return std::string(name);
}

std::string Parser::Refer(std::string_view kind, std::string_view name) {
  // try_emplace keeps the first place that uses the name, which is the one that Finish reports.
  references.try_emplace({kind, name}, here);
  return std::string(name);
}

void Parser::Fail(std::string_view message) const {
  throw std::runtime_error(fmt::format("{}:{}: {}", here.file, here.line, message));
}

// What the pattern's "*" stands for in the name, or nothing if the name doesn't match.
std::string_view WildcardOf(std::string_view pattern, std::string_view name) {
  const std::string_view before = pattern.substr(0, pattern.find('*')), after = pattern.substr(before.size() + 1);
  if (name.size() < pattern.size() || !name.starts_with(before) || !name.ends_with(after)) return {};
  const std::string_view wildcard = name.substr(before.size(), name.size() - before.size() - after.size());
  return wildcard.contains('/') ? std::string_view() : wildcard;
}

}  // namespace

DrawingMatch DrawingLibrary::Find(std::string_view name, int depth) const {
  if (depth > maxDepth || name.contains('*')) return {};
  if (const auto found = names.find(name); found != names.end()) return {&drawings[found->second]};
  for (const std::string& pattern : patterns) {
    const std::string_view wildcard = WildcardOf(pattern, name);
    if (wildcard.empty()) continue;
    const Drawing& drawing = drawings[names.at(pattern)];
    // A pattern that lacks a drawing for this wildcard is passed over, and a later one may still
    // match. Used names without a "*" are left to Finish.
    const auto isMissing = [&](const DrawingStep& step) {
      return step.name.contains('*') && !FindUsed(step, wildcard, depth);
    };
    if (std::ranges::none_of(drawing, isMissing)) return {&drawing, std::string(wildcard)};
  }
  return {};
}

DrawingMatch DrawingLibrary::FindUsed(const DrawingStep& step, std::string_view wildcard, int depth) const {
  std::string name = step.name;
  if (const size_t star = name.find('*'); star != name.npos) name.replace(star, 1, wildcard);
  return Find(name, depth + 1);
}

DrawingLibrary ParseDrawings(std::span<const DrawingFile> files) {
  Parser parser;
  for (const DrawingFile& file : files) parser.Parse(file);
  return parser.Finish();
}

}  // namespace Engine
