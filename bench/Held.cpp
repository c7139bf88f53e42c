#include "bench/Held.h"

#include "engine/core/Loop.h"
#include "engine/core/Runtime.h"
#include "engine/core/Scenes.h"
#include "engine/ui/Image.h"

using namespace Engine;

// The pool of sound players is left out: it is as large as the most sounds that have played at once.
static std::size_t CountObjects(const Object& object) {
  if (object.Name == "KvAudioPlayer") return 0;
  std::size_t count = 1;
  for (const auto& child : object.Children()) count += CountObjects(*child);
  return count;
}

void HeldCounter::NotePictures() {
  for (const Image* image : System<Scenes>().FindAll<Image>()) pictures.insert(image->Style.picture);
}

Held HeldCounter::Count() {
  std::size_t objects = 0;
  for (const auto& root : System<Scenes>().Roots()) objects += CountObjects(*root);
  std::erase_if(pictures, [](const auto& picture) { return picture.expired(); });
  return {objects, System<Loop>().RunningTasks().size(), AnyListener::Count, pictures.size()};
}

void ReportGrowth(Report& report, std::string_view name, const Held& atFirst, const Held& atLast) {
  report.DoesNotGrow(name, "objects", atFirst.Objects, atLast.Objects);
  report.DoesNotGrow(name, "tasks", atFirst.Tasks, atLast.Tasks);
  report.DoesNotGrow(name, "listeners", atFirst.Listeners, atLast.Listeners);
  report.DoesNotGrow(name, "pictures", atFirst.Pictures, atLast.Pictures);
}
