/*
 * Builds the error for using an empty Ref, which keeps fmt out of the header.
 */
#include "engine/core/Ref.h"

#include <fmt/format.h>
#include <stdexcept>

namespace Engine {

void Detail::ThrowEmptyRef(std::string_view type) {
  throw std::logic_error(fmt::format("An empty Ref<{}> was used: it was never set, or its target is destroyed", type));
}

}  // namespace Engine
