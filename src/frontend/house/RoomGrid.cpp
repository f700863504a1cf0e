#include "frontend/house/RoomGrid.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "engine/Drawing/Camera.h"
#include "foundation/Util/RAND.h"

using AStar::Coordinate, engine::Vector2, engine::Vector3;

namespace {

float Float(int32_t number) { return static_cast<float>(number); }
// A piece that is too large for the room begins at its first tile.
int32_t Within(int32_t value, int32_t first, int32_t last) { return std::max(first, std::min(value, last)); }

}  // namespace

void Placement::Rotate(bool isLimited) {
  if (target == DeployTarget::Wall) return;
  if (!isLimited && turnMode != TurnMode::Flip)
    rotationIndex = (rotationIndex + (turnMode == TurnMode::CW ? 1 : 3)) % 4;
  else
    rotationIndex = rotationIndex ? 0 : turnMode == TurnMode::CCW ? 3 : 1;
}

bool RoomGrid::ChangeTileCount(int32_t x, int32_t y, int32_t pillar) {
  constexpr int32_t kMost = 32;
  x = std::clamp(x, 1, kMost), y = std::clamp(y, 1, kMost), pillar = std::clamp(pillar, 0, std::min(x, y) - 1);
  if (x == tileCountX && y == tileCountY && pillar == pillarSize) return false;
  tileCountX = x, tileCountY = y, pillarSize = pillar;
  return true;
}

Vector3 RoomGrid::Size() const { return Vector3{Float(tileCountX), Float(heightCount), Float(tileCountY)} * TileInterval(); }

Vector3 RoomGrid::GetWorldPosition(int32_t x, int32_t y, int32_t wall) const {
  const Vector3 size = Size(), origin{-size.x / 2, 0, -size.z / 2};
  const float across = TileInterval() * Float(x), further = TileInterval() * Float(y);
  if (wall == -1) return origin + Vector3{across, 0, further};
  if (wall == 0) return origin + Vector3{across, further, -wallDistanceLeft * roomRange / 2};
  if (wall == 1) return origin + Vector3{-wallDistanceRight * roomRange / 2, further, across};
  return origin;
}

std::optional<Vector2> RoomGrid::Meet(const engine::Ray& ray, int32_t wall) const {
  const Vector3 origin = GetWorldPosition(0, 0, wall), from = ray.From - origin, size = Size();
  const float height = wall == -1 ? from.y : wall == 0 ? from.z : from.x, way = wall == -1 ? ray.Way.y : wall == 0 ? ray.Way.z : ray.Way.x;
  if (height <= 0 || way >= 0) return {};  // from behind, or away from it
  const Vector3 at = (from + ray.Way * (height / -way)) / size;
  const Vector2 met = wall == -1 ? Vector2{at.x, at.z} : wall == 0 ? Vector2{at.x, at.y} : Vector2{at.z, at.y};
  if (wall != -1 && met.x < 0) return {};  // there, the other one stands in front
  return met;
}

void RoomGrid::Place(Placement& item) const {
  const int32_t lastX = tileCountX - 1, lastY = tileCountY - 1, top = heightCount - 1;
  const float tile = TileInterval();
  const int32_t width = item.IsForward() ? item.width : item.depth, depth = item.IsForward() ? item.depth : item.width;
  if (item.target == DeployTarget::Floor) {
    item.wall = -1;
    const int32_t firstX = item.y < pillarSize ? pillarSize : 0, firstY = item.x < pillarSize ? pillarSize : 0;
    item.x = Within(item.x, firstX, lastX - width + 1), item.y = Within(item.y, firstY, lastY - depth + 1);
    item.rangeInfo = {item.x, 0, item.y, item.x + width - 1, item.height - 1, item.y + depth - 1};
    item.position = GetWorldPosition(item.x, item.y, -1) + Vector3{Float(width), 0, Float(depth)} * (tile / 2);
    return;
  }
  item.y = Within(item.y, item.height - 1, top);
  const int32_t low = item.y - item.height + 1;
  if (item.wall == 1) {
    item.x = Within(item.x, pillarSize, lastY - item.width + 1);
    item.rangeInfo = {0, low, item.x, item.depth - 1, item.y, item.x + item.width - 1};
    item.position = GetWorldPosition(item.x, low, 1) + Vector3{Float(item.depth), Float(item.height), Float(item.width)} * (tile / 2);
  } else {
    item.wall = 0;
    item.x = Within(item.x, item.width + pillarSize - 1, lastX);
    const int32_t left = item.x - item.width + 1;
    item.rangeInfo = {left, low, 0, item.x, item.y, item.depth - 1};
    item.position = GetWorldPosition(left, low, 0) + Vector3{Float(item.width), Float(item.height), Float(item.depth)} * (tile / 2);
  }
}

RangeInfo RoomGrid::PillarRange() const {
  return pillarSize > 0 ? RangeInfo{0, 0, 0, pillarSize - 1, heightCount - 1, pillarSize - 1} : RangeInfo{};
}

bool RoomGrid::AreInTheWay(const Placement& a, const Placement& b) const {
  const bool areOnFloor = a.target == DeployTarget::Floor && b.target == DeployTarget::Floor;
  if (areOnFloor && a.layer != b.layer) return false;
  if (a.target != b.target && (a.target == DeployTarget::Floor ? a : b).layer == 0) return false;
  return a.rangeInfo.IsOverlapped(b.rangeInfo);
}

void RoomGrid::ClearFloorTiles() {
  floorTilesState = {tileCountX, tileCountY, std::vector<int32_t>(static_cast<size_t>(tileCountX * tileCountY))};
  Block(PillarRange());
}
void RoomGrid::Block(const Placement& item) {
  constexpr int32_t kAboveHeads = 3;
  if (item.layer == 0 || (item.target == DeployTarget::Wall && item.rangeInfo.minY >= kAboveHeads)) return;
  Block(item.rangeInfo);
}
void RoomGrid::Block(const RangeInfo& range) {
  if (!range.IsValid()) return;
  for (int32_t x = range.minX; x <= std::min(range.maxX, tileCountX - 1); ++x)
    for (int32_t z = range.minZ; z <= std::min(range.maxZ, tileCountY - 1); ++z)
      floorTilesState.tilesState[static_cast<size_t>(x * tileCountY + z)] = 1;
}

std::optional<Coordinate> RoomGrid::FindNearestMovableTile(Coordinate at) const {
  if (CheckMovable(at)) return {};
  for (int32_t ring = 1; ring < std::max(tileCountX, tileCountY); ++ring) {
    std::optional<Coordinate> nearest;
    int32_t least = INT32_MAX;
    for (int32_t y = ring; y >= -ring; --y)
      for (int32_t x = -ring; x <= ring; ++x) {
        const int32_t distance = std::abs(x) + std::abs(y);
        if (distance < ring || distance >= least || !CheckMovable({at.X + x, at.Y + y})) continue;
        nearest = {at.X + x, at.Y + y}, least = distance;
      }
    if (nearest) return nearest;
  }
  return {};
}

// First a column, so that tiles behind furniture are found as often as others.
Coordinate RoomGrid::FindActorDeployableTile() const {
  std::vector<std::vector<Coordinate>> columns;
  for (int32_t x = 0; x < tileCountX; ++x) {
    std::vector<Coordinate> column;
    for (int32_t y = 0; y < tileCountY; ++y)
      if (CheckMovable({x, y})) column.push_back({x, y});
    if (!column.empty()) columns.push_back(std::move(column));
  }
  const auto any = [](const auto& list) { return list[static_cast<size_t>(Util::RAND::RangeInt(0, static_cast<int32_t>(list.size())))]; };
  return columns.empty() ? Middle() : any(any(columns));
}

std::vector<Vector2> TileLines(int32_t columns, int32_t rows, int32_t pillar) {
  std::vector<Vector2> line;
  const auto add = [&](int32_t x, int32_t y) { line.push_back({Float(x), Float(y)}); };
  if (pillar > 0) add(0, pillar), add(pillar, pillar);
  add(pillar, 0);
  // Along each edge and on to the next one: first those between the rows, to and fro, then those between the columns.
  for (int32_t i = 0; i <= 2 * rows; ++i) {
    const int32_t y = (i + 1) / 2, upper = i % 4 == 3 ? y - 1 : y;  // of the two that are joined there
    add(i % 4 < 2 ? columns : upper < pillar ? pillar : 0, y);
  }
  const bool isBack = rows % 2 == 0;
  for (int32_t i = 0; i <= 2 * columns; ++i) {
    const int32_t x = isBack ? columns - (i + 1) / 2 : (i + 1) / 2, nearer = x - ((i % 4 == 0) == isBack);
    add(x, i % 4 >= 2 ? rows : nearer < pillar ? pillar : 0);
  }
  return line;
}
