#include "engine/Assets/Scenes.h"

#include <algorithm>
#include <utility>

#include "base/Format.h"
#include "base/ProjectDir.h"
#include "engine/Assets/StandIns.h"
#include "engine/Device/Files.h"
#include "engine/Ui/Layout.h"

namespace engine {

Str Scenes::Folder = Format("{0}/content/scenes", ProjectDir);
Event<> Scenes::OnFreeUnused;

namespace {

struct SceneRoot final : Component {};

constexpr std::string_view kMain = "Main";  // holds what the whole program needs

std::vector<Live<GameObject>> scenes;

void Build(const Str& name, const Ref<Asset>& from) {
  GameObject& root = GameObject::Create(name);
  const Building building(root);
  root.SurvivesSceneChange = name == kMain;
  scenes.push_back(&root);
  if (from) {
    if (from->Furnish) from->Furnish(root);
  } else if (Files::Exists(Format("{0}/{1}.xml", Scenes::Folder, name))) {
    const Str before = std::exchange(Layouts::Folder, Scenes::Folder);
    Attach<SceneRoot>(root, name);
    Layouts::Folder = before;
  } else if (const auto standIn = StandIns::Make(AssetKind::Scene, "", name)) {
    root.IsStandIn = true;
    if (standIn->Furnish) standIn->Furnish(root);
  }
}

// Carries out in the next frame the requests of this one.
class Worker final : public Component {
 public:
  static Promise<> Later(Func<void()> work) {
    static Live<Worker> worker;
    if (!worker) {
      GameObject& object = GameObject::Create("Scenes");
      object.SurvivesSceneChange = true;
      worker = &object.AddComponent<Worker>();
    }
    return worker->waiting_.emplace_back(static_cast<Func<void()>&&>(work)).done;
  }

 private:
  struct Work {
    explicit Work(Func<void()> work) : run(static_cast<Func<void()>&&>(work)) {}
    Func<void()> run;
    Promise<> done;
  };
  void Update() override {
    for (const Work& work : std::exchange(waiting_, {})) {
      work.run();
      work.done.Resolve();
    }
  }

  std::vector<Work> waiting_;
};

}  // namespace

Promise<> Scenes::Load(const Str& name, bool isBeside, const Ref<Asset>& from) {
  return Worker::Later([name, isBeside, from] {
    if (!isBeside) Scene::Clear();
    Build(name, from);
  });
}
Promise<> Scenes::Unload(const Str& name) {
  const Live<GameObject> root = Find(name);
  if (!root) return nullptr;
  return Worker::Later([root] {
    if (root) root->Destroy();
  });
}
Promise<> Scenes::FreeUnused() {
  return Worker::Later([] { OnFreeUnused(); });
}

std::vector<Str> Scenes::Loaded() {
  std::erase_if(scenes, [](const auto& scene) { return !scene; });
  std::vector<Str> names;
  for (const auto& scene : scenes) names.push_back(scene->Name);
  return names;
}
Ptr<GameObject> Scenes::Find(std::string_view name) {
  for (const auto& scene : scenes)
    if (scene && scene->Name == name) return scene.get();
  return nullptr;
}
bool Scenes::IsLoaded(std::string_view name) { return Find(name) != nullptr; }

}  // namespace engine
