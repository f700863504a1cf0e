#include <benchmark/benchmark.h>

#include <cmath>

#include "base/Format.h"
#include "base/ProjectDir.h"
#include "engine/Device/Window.h"
#include "engine/Drawing/Camera.h"
#include "engine/Drawing/Meshes.h"
#include "engine/Figures/Model.h"
#include "engine/Figures/Moves.h"
#include "engine/Ui/Pictures.h"

namespace engine {
namespace {

// 300 figures of 4 parts on a meadow, and 20 panels over them, 1280 x 720. With GALLIUM_NOOP=true in the surroundings the software card
// draws nothing: what is left is our own work.
void DrawFrame(benchmark::State& state) {
  Window window("Bench", {1280, 720}, static_cast<int>(state.range(0)));
  art::Library library(Format("{0}/content/art", ProjectDir));
  const art::Moves moves(library);
  const art::Skeleton& skeleton = *library.Get("warrior_m").Skeleton;
  const art::Move* run = moves.Find(skeleton, "run");
  std::vector<Ref<Mesh>> parts;
  for (const char* part : {"warrior_m", "face", "hair_short"}) parts.push_back(Ref<Mesh>::New(library.Get(part).Mesh));
  const auto sword = Ref<Mesh>::New(library.Get("sword").Dyed());
  art::Pose pose(skeleton.Bones.size());
  for (int i = 0; i < 300; ++i) {
    const auto skin = Ref<Skin>::New();
    const auto hand = Ref<Skin>::New();
    skin->Bones.resize(skeleton.Bones.size());
    skin->Palette.resize(8, {.8f, .6f, .4f, 1});
    run->Apply(static_cast<float>(i) * .013f, pose);
    art::Stand(skeleton, pose, Matrix4::Place({static_cast<float>(i % 20) - 10, 0, static_cast<float>(i / 20)}), skin->Bones);
    hand->Bones = {art::Hold(skeleton, skin->Bones, *skeleton.FindPoint("HoldR"))};
    GameObject& object = GameObject::Create("Figure");
    for (const auto& part : parts) {
      auto& renderer = object.AddComponent<MeshRenderer>();
      renderer.Shape = part, renderer.Hangs = skin;
    }
    auto& held = object.AddComponent<MeshRenderer>();
    held.Shape = sword, held.Hangs = hand;
  }
  MeshData ground;
  for (const Vector3 corner : {Vector3{-90, 0, -90}, {-90, 0, 90}, {90, 0, -90}, {90, 0, 90}})
    ground.Vertices.push_back({corner, {0, 1, 0}, {125, 170, 80, 255}});
  ground.Indices = {0, 1, 2, 2, 1, 3};
  GameObject::Create("Ground").AddComponent<MeshRenderer>().Shape = Ref<Mesh>::New(ground);
  auto& camera = GameObject::Create("Camera").AddComponent<Camera>();
  camera.Degrees = 30;
  camera.Background = {.6f, .8f, .9f, 1};
  camera.Object().Rotation(Quaternion::Euler(38, 0, 0));
  camera.Object().Position(Vector3{0, 0, 6} + Quaternion::Euler(38, 0, 0) * Vector3{0, 0, -22});
  for (int i = 0; i < 20; ++i) {
    GameObject& panel = GameObject::Create("Panel", &Root::Window());
    panel.LocalPosition = {static_cast<float>(i % 5) * 240 - 480, static_cast<float>(i / 5) * 170 - 255, 0};
    auto& back = panel.AddComponent<Sprite>();
    back.Name = "panel", back.Size({200, 60});
    auto& label = GameObject::Create("Label", &panel).AddComponent<Label>();
    label.Text = "Wolves of the North", label.Size({180, 30});
  }
  Scene::RunFrame(.016f);
  window.Picture();
  for (auto _ : state) {
    Scene::RunFrame(.016f);
  }
  if (state.range(0) == 4) window.Picture()->Save("/tmp/drawing_bench.png");
  Scene::Clear();
  Scene::RunFrame(0);
}
BENCHMARK(DrawFrame)->ArgName("samples")->Arg(0)->Arg(4)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();

}  // namespace
}  // namespace engine
