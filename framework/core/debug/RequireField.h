#pragma once

#include <stdexcept>
#include <string>

#include "framework/KvKit.h"

namespace KvKit {

// Throws std::invalid_argument with the name of a component's field that its template has not set.
void RequireField(const auto& field, const char* name) {
  if (!field) throw std::invalid_argument(std::string(name) + " is not set");
}

}  // namespace KvKit
