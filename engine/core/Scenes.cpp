#include "engine/core/Scenes.h"

#include <algorithm>
#include <stdexcept>

#include "engine/core/Console.h"
#include "engine/core/Runtime.h"
#include "engine/core/World.h"

namespace Engine {

namespace {

constexpr size_t activeScene = 1;

Object& RootAbove(Object& inside) { return inside.Parent() ? RootAbove(*inside.Parent()) : inside; }

}  // namespace

Object& Instantiate(const Template& what, Object* parent) {
  Object& host = parent ? *parent : System<Scenes>().ActiveRoot();
  auto made = std::make_unique<Object>(what.name);
  made->isClosed = true;
  Object& root = host.Adopt(std::move(made));
  try {
    what.build(root);
  } catch (...) {
    root.DestroyNow();
    throw;
  }
  root.isClosed = false;
  root.Refresh();
  return root;
}

Scenes::Scenes() {
  for (const char* name : {"Kept", ""}) AddRoot(name, open.size()).Refresh();
}

void Scenes::Register(std::string name, Build build) {
  if (IsRegistered(name)) throw std::logic_error("The scene \"" + name + "\" is registered already");
  entries.push_back({std::move(name), std::move(build)});
}

const Scenes::Entry* Scenes::Find(std::string_view name) const {
  auto found = std::ranges::find(entries, name, &Entry::name);
  return found == entries.end() ? nullptr : &*found;
}

Task<> Scenes::Ask(Change::Kind kind, std::string name, Ref<Object> root) {
  Completion<> done;
  if (kind != Change::Kind::Close && !IsRegistered(name))
    done.Fail(std::make_exception_ptr(
        std::invalid_argument("There is no scene \"" + name + "\": nobody has registered one")));
  else
    changes.push_back({kind, std::move(name), std::move(root), done});
  return done.Task();
}

Task<> Scenes::UnloadSceneOf(Object& inside) { return Ask(Change::Kind::Close, "", RootAbove(inside)); }

const Object* Scenes::RootOf(std::string_view name) const {
  for (size_t i = open.size(); i-- > activeScene;)
    if (open[i]->Name == name && !open[i]->isClosed) return open[i].get();
  return nullptr;
}

bool Scenes::IsLoaded(std::string_view name) const { return !name.empty() && RootOf(name); }

bool Scenes::IsLoadedOrLoading(std::string_view name) const {
  return IsLoaded(name) || std::ranges::any_of(changes, [&](const Change& change) {
           return change.kind != Change::Kind::Close && change.name == name;
         });
}

const std::string& Scenes::ActiveName() const { return ActiveRoot().Name; }

Object& Scenes::ActiveRoot() const { return *open[activeScene]; }

std::string Scenes::NameOf(Object& inside) const { return RootAbove(inside).Name; }

Object& Scenes::CreateObject(std::string name) { return ActiveRoot().AddChild(std::move(name)); }

void Scenes::Keep(Object& object) { object.SetParent(*open.front()); }

void Scenes::RunChanges() {
  // What is asked for meanwhile waits for the next frame.
  for (size_t count = changes.size(); count > 0; --count) {
    const Change change = std::move(changes.front());
    changes.erase(changes.begin());
    try {
      Apply(change);
      change.done.Complete();
    } catch (...) {
      change.done.Fail(std::current_exception());
    }
  }
}

void Scenes::Apply(const Change& change) {
  if (change.kind != Change::Kind::Close) return Open(*Find(change.name), change.kind == Change::Kind::OpenAlone);
  const Object* root = change.name.empty() ? change.root.Get() : RootOf(change.name);
  if (root && root != open.front().get()) Close(*root);
}

void Scenes::Open(const Entry& entry, bool alone) {
  // It is there before the old scenes go: what their last hooks create belongs to it.
  Object& root = AddRoot(entry.name, alone ? activeScene : open.size());
  root.isClosed = true;
  while (alone && open.size() > activeScene + 1) Close(*open.back());
  try {
    entry.build(root);
  } catch (...) {
    Remove(root);  // what stands of it is never brought to life
    throw;
  }
  root.isClosed = false;
  root.Refresh();
  System<World>().RunStarted();
}

void Scenes::Close(const Object& root) {
  const std::string name = root.Name;
  Remove(root);
  Unloaded(name);
}

Object& Scenes::AddRoot(const std::string& name, size_t place) {
  return **open.insert(open.begin() + static_cast<std::ptrdiff_t>(place), std::make_unique<Object>(name));
}

void Scenes::Remove(const Object& root) {
  const auto place = std::ranges::find(open, &root, &std::unique_ptr<Object>::get);
  std::unique_ptr<Object> removed = std::move(*place);
  open.erase(place);
  if (open.size() == activeScene) AddRoot("", activeScene).Refresh();
  System<World>().Destroy(std::move(removed));
}

void Scenes::CloseAll() {
  // In their places, where the last hooks may still look for them.
  World& world = System<World>();
  for (size_t i = open.size(); i-- > 0;) world.End(*open[i]);
  auto ended = std::exchange(open, {});
  for (const char* name : {"Kept", ""}) AddRoot(name, open.size());  // what is created now never comes to life
  for (auto& root : ended) world.Destroy(std::move(root));
}

}  // namespace Engine
