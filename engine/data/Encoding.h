#pragma once

#include <optional>
#include <string>
#include <string_view>

// Base64, percent-encoding for URLs, and a short name for any bytes.

namespace Engine {

std::string ToBase64(std::string_view bytes);
std::optional<std::string> FromBase64(std::string_view text);  // none when it isn't base64

// For one value inside a URL: everything but letters, digits and -._~ becomes %XX, a blank %20. The dots of
// "." and ".." are encoded too, so the result is always one ordinary segment of a path or one file name.
std::string PercentEncode(std::string_view text);
std::string PercentDecode(std::string_view text);  // a % without two digits stays

// For a whole URL: encodes only characters that are illegal in every URL (blanks, quotes, control characters, non-ASCII
// letters), and keeps separators and existing escapes.
std::string EncodeAddress(std::string_view address);

// A GUID that is always the same for the same bytes, and from which nobody can read them (SHA-1, RFC 4122).
std::string GuidOf(std::string_view bytes);

}  // namespace Engine
