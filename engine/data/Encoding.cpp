/*
 * Turns bytes into text that survives URLs, file names and JSON, and back. Both URL encoders share
 * one escaping loop and differ only in the characters they keep, while decoding reads hex digits
 * of either case. The functions hold no state and work on single bytes, so a non-ASCII letter in
 * UTF-8 becomes several escapes.
 */
#include "engine/data/Encoding.h"

#include <array>
#include <boost/uuid/name_generator_sha1.hpp>
#include <boost/uuid/nil_generator.hpp>
#include <boost/uuid/uuid_io.hpp>
#include <cstdint>

namespace Engine {
namespace {

constexpr std::string_view Base64Digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
constexpr std::string_view HexDigits = "0123456789ABCDEF";

bool IsLetterOrDigit(char c) { return (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z'); }

std::string Escape(std::string_view text, std::string_view alsoKept) {
  std::string escaped;
  for (const char c : text) {
    if (IsLetterOrDigit(c) || alsoKept.contains(c)) {
      escaped += c;
    } else {
      // A char can be negative; without the cast the shift would give an index outside the digits.
      const auto byte = static_cast<unsigned char>(c);
      escaped.append({'%', HexDigits[byte >> 4], HexDigits[byte & 15]});
    }
  }
  return escaped;
}

int HexValue(char c) {
  const std::size_t digit = HexDigits.find(c >= 'a' && c <= 'f' ? static_cast<char>(c - 'a' + 'A') : c);
  return digit == std::string_view::npos ? -1 : static_cast<int>(digit);
}

}  // namespace

// Packs three bytes into 24 bits and cuts them into four digits of 6 bits. Missing bytes count as
// zero, and digits that hold no input bits become '='. For example, "A" (65) gives the digits 16
// and 16, hence "QQ==".
std::string ToBase64(std::string_view bytes) {
  std::string text;
  text.reserve((bytes.size() + 2) / 3 * 4);
  for (std::size_t at = 0; at < bytes.size(); at += 3) {
    std::uint32_t group = 0;
    for (std::size_t i = 0; i < 3; ++i) {
      group = group << 8 | (at + i < bytes.size() ? static_cast<unsigned char>(bytes[at + i]) : 0u);
    }
    for (std::size_t i = 0; i < 4; ++i) {
      text += at + i <= bytes.size() ? Base64Digits[group >> (18 - 6 * i) & 63] : '=';
    }
  }
  return text;
}

std::optional<std::string> FromBase64(std::string_view text) {
  if (text.size() % 4 != 0) return std::nullopt;
  const std::size_t padding = text.ends_with("==") ? 2 : text.ends_with('=') ? 1 : 0;
  text.remove_suffix(padding);
  std::string bytes;
  std::uint32_t bits = 0;
  int count = 0;
  for (const char c : text) {
    const std::size_t digit = Base64Digits.find(c);
    // Padding is already cut off, so a '=' found here is misplaced and refuses the text.
    if (digit == std::string_view::npos) return std::nullopt;
    bits = bits << 6 | static_cast<std::uint32_t>(digit);
    count += 6;
    // Takes the oldest 8 pending bits; the mask removes those already used. In "QQ==", 12 bits
    // give the byte 65 and the last 4 are dropped.
    if (count >= 8) bytes += static_cast<char>(bits >> (count -= 8) & 0xFF);
  }
  return bytes;
}

std::string PercentEncode(std::string_view text) {
  const bool isDotSegment = text == "." || text == "..";
  return Escape(text, isDotSegment ? "" : "-._~");
}

std::string PercentDecode(std::string_view text) {
  std::string decoded;
  for (std::size_t at = 0; at < text.size(); ++at) {
    const int high = text[at] == '%' && at + 2 < text.size() ? HexValue(text[at + 1]) : -1;
    // A valid first digit implies that a second character exists, so this read stays inside the
    // text.
    const int low = high >= 0 ? HexValue(text[at + 2]) : -1;
    decoded += low >= 0 ? static_cast<char>(high << 4 | low) : text[at];
    if (low >= 0) at += 2;
  }
  return decoded;
}

std::string EncodeAddress(std::string_view address) { return Escape(address, "-._~:/?#[]@!$&'()*+,;=%"); }

std::string GuidOf(std::string_view bytes) {
  // The namespace is part of the hash: another one would change the GUID of the same bytes.
  const boost::uuids::name_generator_sha1 hash(boost::uuids::nil_uuid());
  return to_string(hash(bytes.data(), bytes.size()));
}

}  // namespace Engine
