// Objects that show a ground, and the scenes that the loader makes of them.
#include <algorithm>
#include <string>

#include "engine/Assets/StandIns.h"
#include "engine/Device/Window.h"
#include "engine/Drawing/Casts.h"
#include "engine/Drawing/Grain.h"
#include "engine/Drawing/Grounds.h"
#include "engine/Drawing/Light.h"

namespace engine {

Land (*LandOf)(std::string_view scene) = nullptr;

namespace {

Str GroundOf(std::string_view name) {
  art::Library& art = art::Library::OfTheGame();
  const std::vector<Str> all = art.Names("grounds");
  const auto known = std::ranges::find_if(all, [&](const Str& ground) { return name.find(ground.view()) != name.npos; });
  return known == all.end() ? art.Choose("grounds", name) : *known;
}

void MakeScene(GameObject& object, std::string_view, std::string_view name) {
  if (const Land land = LandOf ? LandOf(name) : Land(); land.Walkable.size() >= 3) Surroundings::Now.Sky = PutGround(object, name, land);
}
const StandIns::Maker kScene{AssetKind::Scene, "", MakeScene};

}  // namespace

Color PutGround(GameObject& object, std::string_view name, const Land& land, float view) {
  GameObject& met = GameObject::Create("Ground", &object);
  met.Layer = kGroundLayer;
  met.AddComponent<MeshCollider>().Set(land.Walkable);
  if (!Window::Exists()) return {};  // without a window it isn't made: it takes a while

  const art::Ground ground = art::MakeGround(art::Library::OfTheGame(), GroundOf(name), land, view);
  const auto grain = Ref<Picture>::New(art::kGrain, art::kGrain);
  grain->Put(0, 0, art::kGrain, art::kGrain, art::MakeGrain(ground.Grain).data());
  grain->Repeats = grain->IsTinyToo = true;
  const auto material = Ref<Material>::New();
  material->Keyword(Looks::Ground, true);
  material->Values.Set(Looks::Texture, grain);
  material->Values.Set(Looks::GrainSize, ground.GrainSize);
  material->Values.Set(Looks::Under, ground.Under);
  std::vector<Vector3> slopes;
  for (const art::Ground::Piece& piece : ground.Surface)
    for (const uint32_t index : piece.Mesh.Indices) slopes.push_back(piece.Mesh.Vertices[index].Position);
  GameObject& painted = GameObject::Create("Slopes", &met);
  painted.Layer = kSlopeLayer;
  painted.AddComponent<MeshCollider>().Set(slopes);
  for (const auto* pieces : {&ground.Surface, &ground.Scenery})
    for (const art::Ground::Piece& piece : *pieces) {
      GameObject& seen = GameObject::Create(pieces == &ground.Surface ? "Surface" : "Scenery", &met);
      seen.Layer = kGroundLayer;
      MeshRenderer& renderer = seen.AddComponent<MeshRenderer>();
      renderer.Shape = Ref<Mesh>::New(piece.Mesh);
      if (pieces == &ground.Surface) renderer.Materials = {material}, renderer.CastsShadow = false;
    }
  return ground.Sky;
}

}  // namespace engine
