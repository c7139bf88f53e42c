#pragma once

#include <cstddef>

#include "framework/KvKit.h"

namespace KvKit {

// A small number for each type, from 0 upwards: the index into a table that is looked up by type. Each family of
// tables counts for itself.
template <class Family>
class TypeNumber {
 public:
  template <class T>
  static std::size_t Of() {
    static const std::size_t number = count++;
    return number;
  }

 private:
  static inline std::size_t count = 0;
};

}  // namespace KvKit
