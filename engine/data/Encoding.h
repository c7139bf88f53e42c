#pragma once

#include <optional>
#include <string>
#include <string_view>

// Bytes as text, and text inside addresses.

namespace Engine {

std::string ToBase64(std::string_view bytes);
std::optional<std::string> FromBase64(std::string_view text);  // none when it isn't base64

// For one value inside an address: everything but letters, digits and -._~ becomes %XX, a blank %20. The dots of
// "." and ".." are encoded too, so the result is always one ordinary segment of a path or one file name.
std::string PercentEncode(std::string_view text);
std::string PercentDecode(std::string_view text);  // a % without two digits stays

// For a whole address put together from parts: encodes only what may not stand in any address (blanks, quotes, control
// characters, letters outside ASCII) and leaves its separators and the escapes that it has.
std::string EncodeAddress(std::string_view address);

}  // namespace Engine
