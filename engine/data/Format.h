#pragma once

#include <concepts>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <variant>

#include "engine/data/DateTime.h"

// Format strings with numbered placeholders, for translations, log lines and labels.
//
//   Format("{0} / {1}", owned, total)            3 / 12
//   Format("{0:00}h {1:00}m", hours, minutes)    07h 05m
//   Format("${0,6:N0}|{{0}}", 1234)              $ 1,234|{0}
//
// {index[,width][:style]}: a width pads on the left, a negative one on the right. Styles of numbers:
//   F0 F1 F2 ...   that many decimals            N0 N1 ...   the same, with commas between thousands
//   00  0.0  0.##  a pattern: 0 always shows a digit, # only a significant one, all else is literal
//   +#;-#;0        patterns for positive; negative; zero
// and of a DateTime, any pattern of DateTime::Format().
//
// Rules:
// - The same text on every device: a point before decimals, halves rounded away from zero (2.5 -> 3, as written in
//   decimal), True and False, dates as MM/dd/yyyy HH:mm:ss.
// - Translations are outside data: a placeholder without a value, or an unmatched brace, is left as it is.

namespace Engine {

class FormatValue {
 public:
  template <class T>
    requires std::convertible_to<const T&, std::string_view>
  FormatValue(const T& text) : value(std::string_view(text)) {}
  FormatValue(bool flag) : value(std::string_view(flag ? "True" : "False")) {}
  template <std::integral T>
  FormatValue(T number) : value(static_cast<std::int64_t>(number)) {}
  FormatValue(float number) : value(number) {}
  FormatValue(double number) : value(number) {}
  FormatValue(const DateTime& date) : value(date) {}
  FormatValue(TimeSpan span) : value(span) {}

  std::string Text(std::string_view style) const;

 private:
  std::variant<std::string_view, std::int64_t, float, double, DateTime, TimeSpan> value;
};

// Keeps no reference to the values.
std::string FormatAll(std::string_view format, std::span<const FormatValue> values);

template <class... Values>
std::string Format(std::string_view format, const Values&... values) {
  if constexpr (sizeof...(Values) == 0) {
    return FormatAll(format, {});
  } else {
    const FormatValue all[] = {FormatValue(values)...};
    return FormatAll(format, all);
  }
}

}  // namespace Engine
