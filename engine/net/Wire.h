#pragma once

#include <string_view>

namespace Engine {

// The integer types that a field of a shared state (SharedState.h) can have on the wire.
enum class Wire { Int8, UInt8, Int32, UInt32, Int64 };

// Names a field whose wire type is narrower than the type that holds it.
struct NarrowField {
  std::string_view Name;
  Wire Type;
};

}  // namespace Engine
