#include "engine/drawing/Drawings.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>

#include "engine/data/Text.h"

namespace Engine {
namespace {

std::vector<std::string_view> WordsOf(std::string_view text, std::string_view separators) {
  std::vector<std::string_view> parts;
  while (true) {
    const size_t start = text.find_first_not_of(separators);
    if (start == text.npos) return parts;
    text.remove_prefix(start);
    const size_t end = std::min(text.find_first_of(separators), text.size());
    parts.push_back(text.substr(0, end));
    text.remove_prefix(end);
  }
}

Color ReadColor(std::string_view hex) {
  unsigned value = 0;
  std::from_chars(hex.data() + 1, hex.data() + hex.size(), value, 16);
  return {float(value >> 16 & 255) / 255, float(value >> 8 & 255) / 255, float(value & 255) / 255, 1};
}

float ReadNumber(std::string_view text) {
  float value = 0;
  std::from_chars(text.data(), text.data() + text.size(), value);
  return value;
}

unsigned HashOf(std::string_view text) {
  unsigned hash = 2166136261u;
  for (const char c : text) hash = (hash ^ static_cast<unsigned char>(c)) * 16777619u;
  return hash ^ hash >> 15;
}

std::string_view LastPart(std::string_view key) { return key.substr(key.rfind('/') + 1); }

}  // namespace

Drawings::Drawings(std::string_view text) {
  drawings.emplace_back();  // steps before the first name draw nothing
  for (const std::string_view line : WordsOf(text, "\n")) try {
      if (line[0] != '#') ReadLine(line);
    } catch (const std::out_of_range&) {
      throw std::runtime_error("Drawings.txt lacks a word in: " + std::string(line));
    }
}

void Drawings::ReadLine(std::string_view line) {
  if (line[0] == ' ') {
    for (const std::string_view step : WordsOf(line, ";")) ReadStep(step);
    return;
  }
  std::vector<std::string_view> words = WordsOf(line, " ");
  const std::string_view kind = words.front();
  words.erase(words.begin());
  if (kind != "draw") return ReadColors(kind, std::move(words));
  drawings.emplace_back();
  for (const std::string_view word : words) {
    if (word == "thing") things.push_back(drawings.size() - 1);
    names.emplace(word, drawings.size() - 1);
  }
}

void Drawings::ReadColors(std::string_view kind, std::vector<std::string_view> words) {
  if (kind == "color") colors.emplace(words.at(0), ReadColor(words.at(1)));
  if (kind == "linking") linkingWords.assign(words.begin(), words.end());
  if (kind == "choice")
    for (size_t i = 1; i < words.size(); ++i) choices[words.at(0)[0]].push_back(ReadColor(words[i]));
  if (kind == "material")
    for (size_t i = 1; i < words.size(); ++i) materials.emplace(words[i], ReadColor(words[0]));
}

void Drawings::ReadStep(std::string_view text) {
  std::vector<std::string_view> words = WordsOf(text, " ");
  if (words.empty()) return;
  Step step;
  size_t next = 2;
  if (words[0] == "use" || words[0] == "set") {
    step.what = words[0];
    step.name = words.at(1);
    if (words[0] == "set") step.paint = ReadPaint(words.at(next++));
  } else if (words[0] == "key") {
    step.what = words[0];
    next = 1;
  } else {
    step.paint = ReadPaint(words[0]);
    step.what = words.at(1);
  }
  for (; next < words.size(); ++next) step.numbers.push_back(ReadNumber(words[next]));
  step.shape = MakeShape(step.what, step.numbers);
  drawings.back().push_back(std::move(step));
}

Paint Drawings::ReadPaint(std::string_view text) {
  Paint paint;
  if (text.starts_with('.')) {
    paint.flat = true;
    text.remove_prefix(1);
  }
  const size_t digits = text.find_first_of("0123456789");
  if (digits != text.npos) {
    paint.opacity = ReadNumber(text.substr(digits)) / 100;
    text = text.substr(0, digits);
  }
  for (; text.ends_with('+') || text.ends_with('-'); text.remove_suffix(1))
    paint.lightness += text.back() == '+' ? 0.25f : -0.25f;
  paint.color = text;
  return paint;
}

const Drawings::Steps* Drawings::Find(std::string_view name) const {
  const auto found = names.find(name);
  return found == names.end() ? nullptr : &drawings[found->second];
}

const Drawings::Steps* Drawings::FindFor(std::string_view key) const {
  const std::string_view name = LastPart(key);
  const std::vector<std::string_view> parts = WordsOf(key.substr(0, key.size() - name.size()), "/");
  for (size_t i = parts.size(); i-- > 0;) {
    const std::string folder = std::string(parts[i]) + "/";
    if (const Steps* own = Find(folder + std::string(name))) return own;
    if (const Steps* common = Find(folder)) return common;
  }
  return FindByWords(name);
}

const Drawings::Steps* Drawings::FindByWords(std::string_view name) const {
  if (const Steps* whole = Find(name)) return whole;
  const std::vector<std::string_view> words = WordsOf(name, "-_ .");
  const auto linking = std::ranges::find_first_of(words, linkingWords);
  const auto findWord = [&](std::string_view word) {
    const Steps* found = Find(word);
    return !found && word.ends_with('s') ? Find(word.substr(0, word.size() - 1)) : found;
  };
  for (auto word = linking; word != words.begin();)
    if (const Steps* found = findWord(*--word)) return found;
  for (auto word = linking; word != words.end(); ++word)
    if (const Steps* found = findWord(*word)) return found;
  return nullptr;
}

const Drawings::Steps* Drawings::AThingFor(std::string_view name) const {
  return things.empty() ? nullptr : &drawings[things[HashOf(name) % things.size()]];
}

bool Drawings::Knows(std::string_view key) const { return FindFor(ToLower(key)) != nullptr; }

Drawings::Colors Drawings::ColorsFor(std::string_view name) const {
  Colors result = colors;
  unsigned hash = HashOf(name);
  for (const auto& [role, some] : choices) {
    result[std::string(1, role)] = some[hash % some.size()];
    hash /= unsigned(some.size());
  }
  for (const std::string_view word : WordsOf(name, "-_ ."))
    if (const auto found = materials.find(word); found != materials.end()) {
      result["A"] = found->second;
      break;
    }
  return result;
}

Pixels Drawings::Draw(std::string_view mixedCase, int width, int height) const {
  Pixels pixels(width, height);
  const std::string key = ToLower(mixedCase);
  const std::string_view name = LastPart(key);
  const Steps* steps = FindFor(key);
  if (!steps) steps = AThingFor(name);
  if (!steps) return pixels;

  Brush brush{pixels, {}, 1, ColorsFor(name), name};
  Bounds bounds;
  Measure(*steps, brush, bounds);
  // With a little air around it.
  const Vector2 size = bounds.most - bounds.least, middle = (bounds.least + bounds.most) * 0.5f;
  brush.scale = float(std::min(width, height)) / (std::max(size.x, size.y) + 4);
  brush.corner = Vector2{float(width), float(height)} * 0.5f - middle * brush.scale;
  Run(*steps, brush);
  pixels.SpreadColors();
  return pixels;
}

void Drawings::Measure(const Steps& steps, const Brush& brush, Bounds& bounds) const {
  for (const Step& step : steps) {
    if (step.shape.everywhere) return;  // a scene: what lies beyond its square is seen in wide and high places
    if (const auto [inner, innerBrush] = Enter(step, brush); inner) Measure(*inner, innerBrush, bounds);
    const float line = (step.shape.line / 2 + (step.paint.flat ? 0 : Brush::inkWidth)) * brush.scale;
    for (const Vector2 point : step.shape.points) {
      const Vector2 placed = brush.ToPixels(point);
      bounds.least = {std::min(bounds.least.x, placed.x - line), std::min(bounds.least.y, placed.y - line)};
      bounds.most = {std::max(bounds.most.x, placed.x + line), std::max(bounds.most.y, placed.y + line)};
    }
  }
}

void Drawings::Run(const Steps& steps, Brush brush) const {
  for (const Step& step : steps) {
    if (step.what == "set")
      brush.colors[step.name] = brush.Mix(step.paint);
    else if (const auto [inner, innerBrush] = Enter(step, brush); inner)
      Run(*inner, innerBrush);
    else
      brush.Fill(step.shape, step.paint);
  }
}

// The drawing that a step places inside its own, and the brush that draws it there.
std::pair<const Drawings::Steps*, Brush> Drawings::Enter(const Step& step, const Brush& brush) const {
  if ((step.what != "use" && step.what != "key") || brush.depth > 4) return {nullptr, brush};
  const Steps* steps = step.what == "use" ? Find(step.name) : FindByWords(brush.name);
  if (step.what == "key" && !steps) steps = AThingFor(brush.name);
  Brush inner = brush;
  ++inner.depth;
  if (step.numbers.size() >= 3) {
    inner.scale = brush.scale * step.numbers[2];
    inner.corner = brush.ToPixels({step.numbers[0], step.numbers[1]}) - Vector2{50, 50} * inner.scale;
  }
  return {steps, inner};
}

}  // namespace Engine
