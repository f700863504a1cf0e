/*
 * Turns a way into a row of arrows and takes them away as the player walks. Outside dungeons
 * Update reads the way from automatic movement; in dungeons, or while the player follows someone,
 * the last way that the map's event asked for stays. Either way the steps go into infos_,
 * CreateArrows shows those near enough, and UpdateMovePath removes the reached ones. Arrows in
 * shown_ keep the way's order, and hidden ones wait in idle_ to be used again.
 */
#include "frontend/field/MovePathManager.h"

#include <algorithm>
#include <optional>

#include "client/Control/AutoMode.h"
#include "client/Control/Movement.h"
#include "client/World/FieldMap.h"
#include "client/World/FieldObject.h"
#include "engine/Curves.h"
#include "engine/Figures/Shadows.h"
#include "engine/Ui/Layout.h"
#include "frontend/effects/ClientUtil.h"
#include "frontend/field/PathSteps.h"
#include "frontend/kit/Client.h"
#include "frontend/shell/ZelkorUtil.h"
#include "frontend/sound/SoundManager.h"
#include "navigation/Meshwalk/NavMeshQuery.h"
#include "navigation/Meshwalk/TiledNavMesh.h"
#include "navigation/PathFinder/FindStraightPathParam.h"
#include "navigation/PathFinder/NavInfo.h"

using namespace engine;

LAYOUT_CLASS(MovePathManager);

namespace {

// kReached has to stay below kFurthest, or arrows would go as soon as they were set down.
constexpr float kInterval = 1, kSize = .35f, kReached = .6f, kFurthest = 25;
constexpr double kSamePlace = .1;

// On the ground.
float DistanceToPlayer(Vector3 place) { return static_cast<float>(client().Player->Position().DistanceTo(ZelkorUtil::ToVec2(place))); }

}  // namespace

void MovePathManager::Awake() {
  if (!Inst) Inst = this;
}

void MovePathManager::FollowMap() {
  Clear();
  // Dropped before the test for a map, so that with no map nothing of the last one is still heard.
  path_ = {}, music_ = {};
  const auto& map = client().CurrentFieldMap;
  if (!map) return;
  const bool isDungeon = client().IsDungeon();
  if (!isDungeon || !map->GetBoolOrDefault("IsQuest"))
    path_ = map->PathFinderAction.Subscribe([this](Util::Vec2 dest) { DestPathFind(dest); });
  if (isDungeon) music_ = map->PlayBGM.Subscribe([](const Str& group) { SOUND::PlayPelbrinMusicGroup(0, group); });
}

void MovePathManager::Update() {
  // Who is led has the way that the map asks for.
  if (client().IsDungeon() || client().AutoPlay->IsFollowing()) return UpdateMovePath();
  const auto& request = client().Movement->Destination();
  const bool hasWay =
      client().Player && request && request->UseRoundabout && !request->DestPos.HasInvalidPolyId() && !client().AutoPlay->IsFighting();
  if (!hasWay) return Clear();
  const Util::Vec2 dest = request->DestPos.Point2D();
  // Goals less than .1 apart count as the same, so the way isn't laid anew in each frame: from (5,
  // 5) to (5, 5.05) the arrows stay.
  if (dest_ && dest.DistanceTo(*dest_) < kSamePlace) return UpdateMovePath();
  Clear();
  // Must follow Clear, which forgets the goal.
  dest_ = dest;
  CreateMovePath(client().Movement->Way());
}

void MovePathManager::DestPathFind(Util::Vec2 dest) {
  // The old arrows go even if no way to the new place is found.
  Clear();
  if (!FindMovePath(dest)) return;
  CreateMovePath(*buffer_);
  dest_ = dest;
}

bool MovePathManager::FindMovePath(Util::Vec2 dest) {
  const auto query = client().NavInfo ? client().NavInfo->navMeshQuery : nullptr;
  if (!query || !client().Player) return false;
  // The height of the place isn't known, so the search starts from 0 and reaches far up and down
  // but not sideways. A point found more than .1 away on the plane is refused.
  const auto find = [&query](Util::Vec2 place, Meshwalk::Pathfinding::NavPoint& found) {
    const Meshwalk::Geometry::Vector3 at{place.X, 0, place.Y};
    if (!query->FindNearestPolyWithOutY(at, {0, 50000, 0}, found)) return false;
    return place.DistanceTo({found.Position.X, found.Position.Z}) <= kSamePlace;
  };
  Meshwalk::Pathfinding::NavPoint from, to;
  if (!find(dest, to) || !find(client().Player->Position(), from)) return false;
  if (!buffer_) buffer_ = Ref<PathFinder::FindStraightPathParam>::New();
  buffer_->Reset();
  if (!buffer_->Find(*query, from, to) || buffer_->numOfVerts == 0) return false;
  const auto& polygons = buffer_->pathPolyIds;
  // A search that can't reach the goal may still give a way to somewhere near. Only a way whose
  // last polygon is the goal's is accepted.
  return !polygons.empty() && polygons.back() == to.Polygon;
}

void MovePathManager::CreateMovePath(const PathFinder::FindStraightPathParam& path) {
  for (const PathStep& step : StepsAlong(path, kInterval)) infos_.push_back({ClientUtil::GetGroundPosition(step.Place), step.Way});
  CreateArrows();
}

// As far as the player can see; the others as he walks on.
void MovePathManager::CreateArrows() {
  // Stops at the first step that is too far, even if the way later bends back towards the player,
  // so next_ only moves forward and the order holds. From the start of a straight way the steps at
  // 1 to 24 metres are shown, and the one at 25 waits.
  for (; next_ < infos_.size() && DistanceToPlayer(infos_[next_].pos) < kFurthest; ++next_) {
    Live<GameObject> arrow;
    if (!idle_.empty()) arrow = idle_.back(), idle_.pop_back();
    // Also true when the arrow from idle_ has been destroyed in the meantime.
    if (!arrow) {
      arrow = &GameObject::Create("Arrow", &Object());
      arrow->Layer = 10;
      auto& mark = arrow->AddComponent<GroundMark>();
      mark.Stamp = "way", mark.Size = kSize, mark.Color = {1, .88f, .3f, .9f};
    }
    arrow->Position(infos_[next_].pos + Vector3{0, kSize, 0});
    // The height is taken out of the direction, so arrows lie level on slopes.
    arrow->Rotation(LookAlong(infos_[next_].dir * Vector3{1, 0, 1}));
    arrow->Active(true);
    shown_.push_back(arrow);
  }
}

// An arrow that the player has reached goes, with all before it.
void MovePathManager::UpdateMovePath() {
  if (!client().Player || infos_.empty()) return;
  // Goes first, so that steps which have just come near are shown before the reached ones are
  // looked for.
  CreateArrows();
  // A count from the front, not an index. If the player is .5 from the third arrow and not near
  // the first two, it becomes 3 and all three go.
  size_t reached = 0;
  for (size_t i = 0; i < shown_.size() && reached == 0; ++i)
    if (shown_[i] && DistanceToPlayer(shown_[i]->Position()) < kReached) reached = i + 1;
  for (; reached > 0; --reached) {
    const Live<GameObject> arrow = shown_.front();
    shown_.pop_front();
    if (!arrow) continue;
    // Told for arrows that were passed at a distance too, each while it is still in its place.
    onRemoveArrow(arrow->Position());
    arrow->Active(false);
    idle_.push_back(arrow);
  }
}

void MovePathManager::Clear() {
  infos_.clear();
  next_ = 0;
  dest_.reset();
  // Arrows are hidden and kept, not destroyed. onRemoveArrow stays silent, since the player hasn't
  // reached them.
  for (const auto& arrow : std::exchange(shown_, {})) {
    if (!arrow) continue;
    arrow->Active(false);
    idle_.push_back(arrow);
  }
}

std::vector<Vector3> MovePathManager::Arrows() const {
  std::vector<Vector3> places;
  for (const auto& arrow : shown_)
    if (arrow) places.push_back(arrow->Position());
  return places;
}
