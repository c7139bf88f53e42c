/*
 * Fills the placeholders of a format text with values and writes numbers by style. FormatAll
 * copies plain text and hands each usable placeholder to FormatValue::Text, which picks the writer
 * by the value's type. Numbers are first turned into decimal digits, then rounded, then laid out
 * by a shape that comes from a short code such as "F2" or from a pattern such as "0.0#". Rounding
 * works on the digits rather than in binary, so results match the number as it is usually printed.
 * Malformed placeholders stay in the text instead of causing an error.
 */
#include "engine/data/Format.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <optional>

#include "engine/data/Text.h"

namespace Engine {
namespace {

// A number as it is written in decimal: 0.Digits * 10^Point. Zero has no digits.
struct Decimal {
  // Stays set when rounding leaves no digits, so writers must check the digits, too, before they
  // put a minus.
  bool Negative = false;
  std::string Digits;
  // 1234 has the digits "1234" and Point 4; 0.05 has the digit "5" and Point -1.
  int Point = 0;

  explicit Decimal(std::int64_t number) : Negative(number < 0), Digits(std::to_string(number)) {
    // Removing the sign from the text also works for the lowest 64-bit number, which can't be
    // negated.
    if (Negative) Digits.erase(0, 1);
    if (number == 0) Digits.clear();
    Point = static_cast<int>(Digits.size());
  }

  template <std::floating_point Float>
  explicit Decimal(Float number) : Negative(number < 0) {
    char text[32];  // the shortest digits that mean this number: d.ddde+xx
    const char* end = std::to_chars(text, std::end(text), std::abs(number), std::chars_format::scientific).ptr;
    const char* exponent = std::find(static_cast<const char*>(text), end, 'e');
    std::copy_if(static_cast<const char*>(text), exponent, std::back_inserter(Digits), [](char c) { return c != '.'; });
    // Scientific text has one digit before the point, this form has none, so the exponent grows by
    // one: 5e-02 becomes 0.5 * 10^-1.
    Point = ParseInt(std::string_view(exponent + 1, end)).value_or(0) + 1;
    if (number == 0) Digits.clear();
  }

  // Halves go away from zero.
  void Round(int places) {
    // The number of leading digits that remain. 2.345 at two places keeps 3 of "2345"; the next
    // digit is 5, so "234" becomes "235". A negative count means that the number is too small to
    // round up to anything but zero.
    const int kept = Point + places;
    if (kept >= static_cast<int>(Digits.size())) return;
    const bool up = kept >= 0 && Digits[static_cast<std::size_t>(kept)] >= '5';
    Digits.resize(static_cast<std::size_t>(std::max(kept, 0)));
    if (up) {
      while (!Digits.empty() && Digits.back() == '9') Digits.pop_back();
      // Only nines were left, so the number gains a place: 9.99 at one place becomes the digit "1"
      // with Point 2, which is 10.
      if (Digits.empty()) {
        Digits = "1";
        ++Point;
      } else {
        ++Digits.back();
      }
    }
    if (Digits.find_first_not_of('0') == std::string::npos) Digits.clear();
  }

  char DigitAt(int power) const {  // 0 = the ones, -1 = the tenths
    // Places outside the stored digits read as '0', so callers can ask for any power without
    // checking.
    const int index = Point - 1 - power;
    return index >= 0 && index < static_cast<int>(Digits.size()) ? Digits[static_cast<std::size_t>(index)] : '0';
  }
};

struct Shape {
  int WholeDigits = 1;    // at least
  int Decimals = 0;       // at most
  int FixedDecimals = 0;  // at least
  bool Thousands = false;
};

std::string Write(const Decimal& number, const Shape& shape) {
  std::string text;
  // With no required whole digits, a number below one starts with its decimal point: 0.5 is
  // written as ".5".
  const int whole = std::max(number.Digits.empty() ? 0 : number.Point, shape.WholeDigits);
  for (int power = whole - 1; power >= 0; --power) {
    text += number.DigitAt(power);
    if (shape.Thousands && power > 0 && power % 3 == 0) text += ',';
  }
  std::string decimals;
  // Writes as many decimals as allowed, then drops trailing zeros down to the required count. With
  // "0.0##", 1.5 first gives "500" and ends as "5".
  for (int placeholder = 1; placeholder <= shape.Decimals; ++placeholder) decimals += number.DigitAt(-placeholder);
  while (static_cast<int>(decimals.size()) > shape.FixedDecimals && decimals.back() == '0') decimals.pop_back();
  return decimals.empty() ? text : text + "." + decimals;
}

// "F2", "N0": a letter and up to two digits.
std::optional<Shape> StandardShape(std::string_view style) {
  if (style.empty() || style.size() > 3 || !std::string_view("FfNn").contains(style[0])) return std::nullopt;
  // A letter alone means two decimals. Anything but a number after it gives -1, and the style is
  // then treated as a pattern.
  const auto decimals = style.size() == 1 ? 2 : ParseInt(style.substr(1)).value_or(-1);
  if (decimals < 0) return std::nullopt;
  return Shape{1, decimals, decimals, style[0] == 'N' || style[0] == 'n'};
}

// One section of a number pattern: literal text, the digits' shape, literal text.
struct Picture {
  std::string_view Before, After;
  Shape Digits;
  bool HasDigits = false;

  // Everything from the first to the last 0 or # is the digits' part. "<#00.0#>" gives Before "<",
  // After ">", at least 2 whole digits, at most 2 decimals and at least 1.
  explicit Picture(std::string_view section) : Before(section) {
    const std::size_t start = section.find_first_of("0#");
    if (start == std::string_view::npos) return;
    const std::size_t end = section.find_last_of("0#") + 1;
    const std::string_view digits = section.substr(start, end - start);
    const std::size_t point = std::min(digits.find('.'), digits.size());
    const std::string_view whole = digits.substr(0, point);
    const std::string_view decimals = digits.substr(std::min(point + 1, digits.size()));
    HasDigits = true;
    Before = section.substr(0, start);
    After = section.substr(end);
    if (point == digits.size() && After.starts_with('.')) After.remove_prefix(1);  // a decimal point without decimals
    // Digits are required from the first 0 on; without a 0 the difference is zero.
    Digits.WholeDigits = static_cast<int>(whole.size() - std::min(whole.find('0'), whole.size()));
    Digits.Decimals = static_cast<int>(decimals.size());
    // Without a 0, rfind gives the largest size, and adding one wraps it to zero fixed decimals.
    Digits.FixedDecimals = static_cast<int>(decimals.rfind('0') + 1);
  }
};

// Sections stand for positive, negative and zero values, in that order; the first also serves for
// those that have no section. The number is a copy because rounding changes it.
std::string WritePicture(Decimal number, std::string_view style) {
  const auto sections = Split(style, ';');
  const auto sectionFor = [&](const Decimal& value) {
    if (value.Digits.empty()) return sections.size() > 2 ? 2 : 0;
    return value.Negative && sections.size() > 1 && !sections[1].empty() ? 1 : 0;
  };
  int section = sectionFor(number);
  number.Round(Picture(sections[static_cast<std::size_t>(section)]).Digits.Decimals);
  // With "0;(0)", -0.4 starts in the second section, rounds to zero and moves to the first, giving
  // "0" instead of "(0)".
  section = sectionFor(number);  // what rounds to zero is shown as zero

  const Picture picture(sections[static_cast<std::size_t>(section)]);
  // Only the first section gets an automatic minus; a negative section brings its own marks.
  const bool sign = number.Negative && !number.Digits.empty() && section == 0;
  std::string text = (sign ? "-" : "") + std::string(picture.Before);
  if (picture.HasDigits) text.append(Write(number, picture.Digits)).append(picture.After);
  return text;
}

template <class Number>
std::string WriteNumber(Number number, std::string_view style) {
  if constexpr (std::floating_point<Number>) {
    // Infinity and NaN have no decimal digits, so they must not reach the code below.
    if (style.empty() || !std::isfinite(number)) return NumberText(number);
  } else {
    if (style.empty()) return std::to_string(number);
  }
  Decimal decimal(number);
  const auto shape = StandardShape(style);
  // The short codes are tried first; as a pattern, the N of "N0" would be literal text.
  if (!shape) return WritePicture(decimal, style);
  decimal.Round(shape->Decimals);
  // What rounds to zero loses its minus: -0.004 with "F2" is "0.00".
  return (decimal.Negative && !decimal.Digits.empty() ? "-" : "") + Write(decimal, *shape);
}

// "{1,-5:00}" at the start of a text.
struct Placeholder {
  std::size_t Length = 0;
  int Index = 0;
  int Width = 0;
  std::string_view Style;

  // Expects text to start with '{'. "{1,-5:00}" gives Length 9, Index 1, Width -5 and Style "00".
  static std::optional<Placeholder> At(std::string_view text) {
    const std::size_t end = text.find('}');
    if (end == std::string_view::npos) return std::nullopt;
    std::string_view inside = text.substr(1, end - 1);
    Placeholder placeholder;
    placeholder.Length = end + 1;
    // The style is split off before the comma is sought, so a comma in a style, as in "{0:#,##0}",
    // isn't read as a width.
    if (const std::size_t colon = inside.find(':'); colon != std::string_view::npos) {
      placeholder.Style = inside.substr(colon + 1);
      inside = inside.substr(0, colon);
    }
    const std::size_t comma = std::min(inside.find(','), inside.size());
    const auto index = ParseInt(inside.substr(0, comma));
    const auto width = comma < inside.size() ? ParseInt(inside.substr(comma + 1)) : 0;
    // The limit keeps a format text from asking for huge padding. The cast to double comes first
    // because the lowest int has no absolute value as an int.
    if (!index || !width || *index < 0 || std::abs(static_cast<double>(*width)) > 1000) return std::nullopt;
    placeholder.Index = *index;
    placeholder.Width = *width;
    return placeholder;
  }
};

void AppendPadded(std::string& out, const std::string& text, int width) {
  const std::size_t wanted = static_cast<std::size_t>(std::abs(width));
  // Counts characters instead of bytes, so non-ASCII texts line up. The inner minimum keeps the
  // unsigned difference from wrapping when the text is longer than the width.
  const std::string blanks(wanted - std::min(wanted, CharacterCount(text)), ' ');
  // A positive width aligns to the right, a negative one to the left.
  out += width > 0 ? blanks + text : text + blanks;
}

}  // namespace

std::string FormatValue::Text(std::string_view style) const {
  // Texts and time spans ignore the style.
  return std::visit(
      [style]<class T>(const T& content) -> std::string {
        if constexpr (std::same_as<T, std::string_view>) {
          return std::string(content);
        } else if constexpr (std::same_as<T, DateTime>) {
          return content.Format(style.empty() ? DateTime::GeneralPattern : style);
        } else if constexpr (std::same_as<T, TimeSpan>) {
          return content.ToText();
        } else {
          return WriteNumber(content, style);
        }
      },
      value);
}

std::string FormatAll(std::string_view format, std::span<const FormatValue> values) {
  std::string text;
  while (!format.empty()) {
    const std::size_t plain = std::min(format.find_first_of("{}"), format.size());
    text += format.substr(0, plain);
    format.remove_prefix(plain);
    if (format.empty()) break;

    const auto placeholder = format[0] == '{' && !format.starts_with("{{") ? Placeholder::At(format) : std::nullopt;
    if (placeholder && static_cast<std::size_t>(placeholder->Index) < values.size()) {
      // The value goes straight to the result and isn't scanned again, so braces inside it stay as
      // they are.
      AppendPadded(text, values[static_cast<std::size_t>(placeholder->Index)].Text(placeholder->Style),
                   placeholder->Width);
      format.remove_prefix(placeholder->Length);
    } else {
      text += format[0];
      // A doubled brace becomes a single one. For an unusable placeholder only its '{' is copied
      // here and the rest follows as plain text, so "{9}" with fewer values stays "{9}".
      format.remove_prefix(format.starts_with("{{") || format.starts_with("}}") ? 2 : 1);
    }
  }
  return text;
}

}  // namespace Engine
