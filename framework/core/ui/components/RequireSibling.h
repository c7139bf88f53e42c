#pragma once

#include <stdexcept>
#include <string>

#include "engine/core/Object.h"
#include "engine/data/TypeName.h"
#include "framework/KvKit.h"

namespace KvKit {

// The component of class C on the same object as `user`. If there is none, this disables `user` and throws, so the
// mistake is logged once and not in every frame.
template <class C>
C& RequireSibling(Component& user) {
  if (C* found = user.GetObject().Get<C>()) return *found;
  user.SetEnabled(false);
  throw std::logic_error("\"" + user.GetObject().Name + "\" has no " + std::string(ShortTypeName<C>()));
}

}  // namespace KvKit
