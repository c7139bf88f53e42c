#pragma once

#include <vector>

#include "framework/core/app/IKvAppComponent.h"
#include "framework/core/app/KvArguments.h"

namespace KvKit {

// A row of the table of modules: makes one and keeps it under the type by which KvApp finds it. What it returns is
// registered with the lifecycle manager; some parts of the framework only serve others and return nothing.
using MakeKvModule = IKvAppComponent* (*)(const KvArguments& arguments);

// The framework's modules, in the order in which they are made, start and come back; they pause and end in the reverse
// order. A system of the running game: a test may bring a table of its own.
struct KvModules {
  static constexpr bool IsSystem = true;

  KvModules();

  std::vector<MakeKvModule> Rows;
};

}  // namespace KvKit
