#pragma once

#include <stack>
#include <string>
#include <string_view>

#include "engine/core/Console.h"
#include "engine/data/Format.h"
#include "framework/KvKit.h"

namespace KvKit {

// Writes the name and the elements to the console as one message: a line each, from the top of the stack down.
template <class T>
void DebugStack(std::stack<T> stack, std::string_view stackName) {
  std::string text = Format("{0}\n", stackName);
  for (; !stack.empty(); stack.pop()) text += Format("{0}\n", stack.top());
  Engine::LogInfo(text);
}

}  // namespace KvKit
