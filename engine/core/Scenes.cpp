#include "engine/core/Scenes.h"

#include <algorithm>
#include <stdexcept>

#include "engine/core/Console.h"
#include "engine/core/Runtime.h"
#include "engine/core/World.h"

namespace Engine {

namespace {

constexpr size_t activeScene = 1;

}  // namespace

Object& Instantiate(const Template& what, Object* parent) {
  Object& host = parent ? *parent : System<Scenes>().ActiveRoot();
  auto made = std::make_unique<Object>(what.name);
  made->isUnderConstruction = true;
  Object& root = host.Adopt(std::move(made));
  try {
    what.build(root);
  } catch (...) {
    root.DestroyNow();
    throw;
  }
  root.isUnderConstruction = false;
  root.Refresh();
  return root;
}

Scenes::Scenes() {
  for (const char* name : {"Kept", ""}) {
    open.push_back(std::make_unique<Object>(name));
    open.back()->Refresh();
  }
}

void Scenes::Register(std::string name, Build build) {
  if (IsRegistered(name)) throw std::logic_error("The scene \"" + name + "\" is registered already");
  entries.push_back({std::move(name), std::move(build)});
}

const Scenes::Entry* Scenes::Find(std::string_view name) const {
  auto found = std::ranges::find(entries, name, &Entry::name);
  return found == entries.end() ? nullptr : &*found;
}

Task<> Scenes::Ask(Change::Kind kind, std::string name, Ref<Object> inside) {
  Completion<> done;
  if (kind != Change::Kind::Close && !IsRegistered(name))
    done.Fail(std::make_exception_ptr(
        std::invalid_argument("There is no scene \"" + name + "\": nobody has registered one")));
  else
    changes.push_back({kind, std::move(name), inside, done});
  return done.Task();
}

const Object* Scenes::RootOf(std::string_view name) const {
  for (size_t i = open.size(); i-- > activeScene;)
    if (open[i]->Name == name) return open[i].get();
  return nullptr;
}

const Object& Scenes::RootOf(const Object& inside) {
  const Object* root = &inside;
  while (root->Parent()) root = root->Parent();
  return *root;
}

bool Scenes::IsLoaded(std::string_view name) const { return !name.empty() && RootOf(name); }

bool Scenes::IsLoadedOrLoading(std::string_view name) const {
  return IsLoaded(name) || std::ranges::any_of(changes, [&](const Change& change) {
           return change.kind != Change::Kind::Close && change.name == name;
         });
}

const std::string& Scenes::ActiveName() const { return ActiveRoot().Name; }

Object& Scenes::ActiveRoot() const { return *open[activeScene]; }

std::string Scenes::NameOf(const Object& inside) const { return RootOf(inside).Name; }

Object& Scenes::CreateObject(std::string name) { return ActiveRoot().AddChild(std::move(name)); }

void Scenes::Keep(Object& object) { object.SetParent(*open.front()); }

void Scenes::RunChanges() {
  for (auto& change : std::exchange(changes, {})) {
    try {
      Apply(change);
      change.done.Complete();
    } catch (...) {
      change.done.Fail(std::current_exception());
    }
  }
}

void Scenes::Apply(const Change& change) {
  if (change.kind == Change::Kind::Close) {
    const Object* root = change.inside ? &RootOf(*change.inside) : RootOf(change.name);
    if (root && root != open.front().get()) Close(*root);
    return;
  }
  if (change.kind == Change::Kind::OpenAlone)
    while (open.size() > activeScene) Close(*open.back());
  Open(*Find(change.name));
}

void Scenes::Open(const Entry& entry) {
  std::unique_ptr<Object> root = std::make_unique<Object>(entry.name);
  root->isUnderConstruction = true;
  std::exception_ptr failure;
  try {
    entry.build(*root);
  } catch (...) {
    // What stands of it is never brought to life; an empty scene takes its place when it was to be the only one.
    failure = std::current_exception();
    System<World>().Destroy(std::move(root));
    if (open.size() > activeScene) std::rethrow_exception(failure);
    root = std::make_unique<Object>("");
  }
  Object& opened = *open.emplace_back(std::move(root));
  opened.isUnderConstruction = false;
  opened.Refresh();
  System<World>().RunStarted();
  if (failure) std::rethrow_exception(failure);
}

void Scenes::Close(const Object& root) {
  auto place = std::ranges::find(open, &root, &std::unique_ptr<Object>::get);
  const std::string name = root.Name;
  World& world = System<World>();
  std::unique_ptr<Object> closing = std::move(*place);
  open.erase(place);
  world.Destroy(std::move(closing));
  Unloaded(name);
}

void Scenes::CloseAll() {
  while (!open.empty()) Close(*open.back());
}

}  // namespace Engine
