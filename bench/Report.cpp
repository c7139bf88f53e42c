#include "bench/Report.h"

#include <cstdlib>
#include <fmt/format.h>
#include <new>

namespace {

std::size_t allocations = 0;

}  // namespace

// Every allocation of the program is counted.
void* operator new(std::size_t size) {
  ++allocations;
  if (void* memory = std::malloc(size ? size : 1)) return memory;
  throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }

std::size_t Report::Allocations() { return allocations; }

void Report::PrintComparison(std::string_view name, double promisedRatio, double ours, double bare) {
  const double ratio = ours / bare;
  const bool keeps = ratio <= promisedRatio;
  kept = kept && keeps;
  fmt::print("{:<54} {:>9.3f} us   bare {:>9.3f} us   ratio {:>5.2f}{}{}\n", name, ours, bare, ratio,
             promisedRatio == NoPromise ? "" : fmt::format("   promised {:.2f}", promisedRatio),
             keeps ? "" : "   BROKEN");
}

void Report::PrintTime(std::string_view name, double wished, double ours) {
  fmt::print("{:<54} {:>9.3f} us   wished {:.0f} us{}\n", name, ours, wished, ours > wished ? "   MISSED" : "");
}

void Report::PrintAllocations(std::string_view name, std::size_t count) {
  kept = kept && count == 0;
  fmt::print("{:<54} {:>9} allocations   promised none{}\n", name, count, count == 0 ? "" : "   BROKEN");
}
