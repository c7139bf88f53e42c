#pragma once

#include <vector>

#include "framework/core/app/IKvAppComponent.h"
#include "framework/core/app/KvArguments.h"

namespace KvKit {

// Creates one module and stores it in the Runtime, under the interface by which KvApp finds it. The result is
// registered with the lifecycle manager; it is null for a helper that needs no lifecycle events.
using MakeKvModule = IKvAppComponent* (*)(const KvArguments& arguments);

// The framework's modules, in the order in which they are created, initialised and resumed. They pause and shut down in
// reverse order. framework/KvModules.cpp lists them, because they come from all folders. A test may replace the rows
// before the app starts.
struct KvModules {
  static constexpr bool IsSystem = true;

  KvModules();

  std::vector<MakeKvModule> Rows;
};

}  // namespace KvKit
