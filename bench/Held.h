#pragma once

#include <cstddef>
#include <memory>
#include <set>
#include <string_view>

#include "bench/Report.h"
#include "engine/assets/Picture.h"
#include "engine/core/Object.h"

// Counts what the running game holds, to find what grows with repetition.
//
//   HeldCounter held;
//   held.NotePictures();                       // at any time while screens are open
//   const Held first = held.Count();
//   ...
//   ReportGrowth(report, "held after 100 rounds", first, held.Count());
struct Held {
  std::size_t Objects, Tasks, Listeners, Pictures;
};

class HeldCounter {
 public:
  void NotePictures();
  Held Count();

 private:
  std::set<std::weak_ptr<const Engine::Picture>, std::owner_less<>> pictures;  // all that an Image has shown
};

void ReportGrowth(Report& report, std::string_view name, const Held& atFirst, const Held& atLast);
