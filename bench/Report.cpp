/*
 * Counts memory by replacing the global operator new and delete, and prints the lines of the
 * report. The templates of Report read the counters around the work they run. A broken promise
 * clears kept, which never becomes true again, while a missed target is only printed. The standard
 * array forms of new and delete end up in these replacements too.
 */
#include "bench/Report.h"

#include <cstdlib>
#include <fmt/format.h>
#include <malloc.h>
#include <new>
#include <set>

namespace {

thread_local std::size_t allocations = 0;
thread_local std::size_t held = 0;  // bytes
thread_local std::size_t peak = 0;

}  // namespace

// Every allocation is counted, for each thread by itself: those of the local services aren't the game's.
void* operator new(std::size_t size, const std::nothrow_t&) noexcept {
  // malloc may answer a request for 0 bytes with null, which would look like a failure, so it gets
  // 1.
  void* memory = std::malloc(size ? size : 1);
  ++allocations;
  // Adds the size that malloc has really set aside, because operator delete subtracts that same
  // figure.
  held += malloc_usable_size(memory);
  peak = std::max(peak, held);
  return memory;
}
void* operator new(std::size_t size) {
  if (void* memory = operator new(size, std::nothrow)) return memory;
  throw std::bad_alloc();
}
void operator delete(void* memory) noexcept {
  held -= malloc_usable_size(memory);
  std::free(memory);
}
void operator delete(void* memory, std::size_t) noexcept { operator delete(memory); }

std::size_t Report::Allocations() { return allocations; }
// Assigns and returns in one step, so Peak() starts out equal to the figure that the caller gets.
std::size_t Report::StartPeak() { return peak = held; }
std::size_t Report::Peak() { return peak; }

void Report::PrintComparison(std::string_view name, double promisedRatio, double ours, double bare) {
  const double ratio = ours / bare;
  // NoPromise is infinity, so a comparison without a promise passes here.
  const bool keeps = ratio <= promisedRatio;
  kept = kept && keeps;
  fmt::print("{:<54} {:>9.3f} us   bare {:>9.3f} us   ratio {:>5.2f}{}{}\n", name, ours, bare, ratio,
             promisedRatio == NoPromise ? "" : fmt::format("   promised {:.2f}", promisedRatio),
             keeps ? "" : "   BROKEN");
}

void Report::PrintTime(std::string_view name, double target, double ours) {
  fmt::print("{:<54} {:>9.3f} us   target {:.0f} us{}\n", name, ours, target, ours > target ? "   MISSED" : "");
}

void Report::Wait(std::string_view name, double target, double seconds) {
  if (!IsWanted(name)) return;
  fmt::print("{:<54} {:>9.2f} s    target {:.0f} s{}\n", name, seconds, target, seconds > target ? "   MISSED" : "");
}

void Report::Frames(std::string_view name, double targetOf99, double targetOfAll, std::vector<Frame> frames) {
  if (!IsWanted(name) || frames.empty()) return;
  std::ranges::sort(frames, std::greater(), &Frame::Milliseconds);
  // The slowest come first, so of 300 frames this takes index 3 and leaves out three. With fewer
  // than 100 frames it is the slowest one.
  const double most = frames[frames.size() / 100].Milliseconds;
  fmt::print("{:<54} {:>9.2f} ms   target {:.0f} ms for 99 of 100{}\n", name, most, targetOf99,
             most > targetOf99 ? "   MISSED" : "");
  std::set<std::string> scenes;
  for (const auto& [milliseconds, scene] : frames) {
    if (scenes.size() == 5) break;
    // The first frame of a scene is its slowest, so later ones of that scene are passed over.
    if (!scenes.insert(scene).second) continue;
    fmt::print("  {:<52} {:>9.2f} ms   target {:.0f} ms{}\n", "slowest in " + scene, milliseconds, targetOfAll,
               milliseconds > targetOfAll ? "   MISSED" : "");
  }
}

void Report::AllocatesNothing(std::string_view name, std::size_t count) {
  kept = kept && count == 0;
  fmt::print("{:<54} {:>9} allocations   promised none{}\n", name, count, count == 0 ? "" : "   BROKEN");
}

void Report::DoesNotGrow(std::string_view name, std::string_view unit, std::size_t atFirst, std::size_t atLast) {
  kept = kept && atLast <= atFirst;
  fmt::print("{:<54} {:>9} {}   at first {}{}\n", name, atLast, unit, atFirst, atLast <= atFirst ? "" : "   BROKEN");
}

void Report::IsAtMost(std::string_view name, std::string_view unit, std::size_t promised, std::size_t count) {
  kept = kept && count <= promised;
  fmt::print("{:<54} {:>9} {}   promised at most {}{}\n", name, count, unit, promised,
             count <= promised ? "" : "   BROKEN");
}

void Report::PrintMemory(std::string_view name, double target, double ours) {
  fmt::print("{:<54} {:>9.0f} KB   target {:.0f} KB{}\n", name, ours, target, ours > target ? "   MISSED" : "");
}
