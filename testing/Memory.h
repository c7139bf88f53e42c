#pragma once

#include <cstddef>

namespace Testing {

// How many bytes of the heap are in use now.
std::size_t AllocatedBytes();

}  // namespace Testing
