#pragma once

#include <cstddef>

#include "framework/KvKit.h"

namespace KvKit {

// Assigns consecutive numbers to types, from 0, to index a table by type. Each `Family` has its own numbering.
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
