// What the scenes of loot boxes share: how rare something is, the camera that jumps and glides between views, and effects by name.
#pragma once

#include <vector>

#include "base/Enum.h"
#include "base/OrderedMap.h"
#include "engine/Drawing/Camera.h"
#include "frontend/effects/EffectSystem.h"

namespace Gacha {

// Of partners; of an item's ball, S being the best.
ENUM(Grade, int32_t, R = 2, SR = 4, SSR = 5, UR = 6);
ENUM(VarezazGrade, int32_t, C = 1, B, A, S);

namespace GachaUtil {
Grade ConvertGrade(int32_t grade);                // of a table
Grade ConvertDisplayGrade(Grade grade);           // SSR shows as SR
VarezazGrade ConvertVarezazGrade(int32_t index);  // of "GachaDropTable", where 1 is the rarest
}  // namespace GachaUtil

constexpr const char* kLayer = "GachaActor";  // of all actors; only the scene's camera draws it

}  // namespace Gacha

// Looks along its pivot's z from so far ahead of what it is interested in. Below it stand its views:
//
//   <Group name="Camera" class="GachaCamera">
//     <Group name="Intro" class="GachaView" pos="0,1,0" rot="10,0,0" distance="4" fov="40"/>
//   </Group>
class GachaCamera final : public engine::Component {
 public:
  struct View {
    engine::Vector3 pos, rot, interest;  // rot: degrees
    float distance = 2.5f, fov = 60;
  };
  // Within so many seconds; 0: at once. A way under way goes on all the same.
  void UpdateView(const Str& name, float seconds);
  View GetView() const;
  void SetProjection(bool isOrthographic) { Eye->IsFlat = isOrthographic; }
  // Narrow windows see as much from side to side as wide ones.
  void ApplyAspect();
  static float Narrowness();  // 1 for 16:9 and wider windows
  void SetCullingMask(uint32_t layers) { Eye->Layers = layers; }
  // Of the window, one unit ahead, as widgets are placed.
  engine::Vector3 ScreenPoint(engine::Vector3 world) const;

  engine::Live<engine::Camera> Eye;

 private:
  enum Piece { Position, Rotation, Distance, Interest, Fov, kPieces };
  struct Way {
    engine::Vector4 From, To;
    float Seconds = 0, Elapsed = 0;
    bool IsActive = false;
  };
  void Awake() override;
  void Update() override;
  engine::Vector4 Get(Piece piece) const;
  void Put(Piece piece, engine::Vector4 value);

  OrderedMap<Str, View> viewByName_;
  engine::Live<engine::GameObject> pivot_, interest_;
  Way ways_[kPieces];
};

// The effects of a scene: a child for each, which says where it lies, how large it is, and on which layer.
//
//   <Group name="Effects" class="GachaEffects">
//     <Group name="BoardUR" class="GachaEffect" preset="gacha_board_ur" at="0,0.1,0" layer="GachaActor"/>
//   </Group>
class GachaEffects final : public engine::Component {
 public:
  // Loads all of them ahead.
  void Reserve();
  bool IsReserveLoading() const { return EffectSystem::IsReserveLoading(); }
  // In relation to that place, or the scene's own. None without such a child, or if it isn't loaded yet. `number` is whose it is.
  void Play(const Str& name, engine::Vector3 place, int32_t number = -1);
  void Play(const Str& name) { Play(name, Object().Position()); }
  // Ends the effects whose names begin with `names` (all for ""), or of these only those with that number.
  void Return(std::string_view names, int32_t number = -1);
  // The newest one of which the name begins so, while it is to be seen.
  Ptr<engine::GameObject> Playing(std::string_view names) const;

 private:
  struct Live {
    Str Name;
    int32_t Number;
    Ref<EffectSystem::EffectInstance> Effect;
  };
  void OnDestroy() override { Return(""); }
  std::vector<Live> live_;
};
