#include "frontend/movies/MapPoint.h"

#include <cmath>

#include "base/Fields.h"
#include "base/Format.h"
#include "engine/Log.h"
#include "engine/Ui/Layout.h"
#include "foundation/Util/RAND.h"

using engine::Vector3;

namespace {

struct PointOfMap final : engine::Component {
  Str type = "";
  Vector3 dir{1, 0, 0};
  float range = 0;
  FIELDS(type, dir, range)
};
LAYOUT_CLASS(PointOfMap);
LAYOUT_CLASS(MapPoint);

}  // namespace

void MapPoint::Awake() {
  for (const auto& child : Object().Children()) {
    const auto written = child->GetComponent<PointOfMap>();
    if (!written) continue;
    const Point point{child->Position(), child->Rotation() * written->dir, written->range};
    if (!written->type.empty())
      pointsByType_[written->type].push_back(point);
    else if (pointByKey_.Find(child->Name))
      engine::Log::Error(Format("{0}: there are two points \"{1}\"", Object().Name, child->Name));
    else
      pointByKey_[child->Name] = point;
  }
}
MapPoint::Point MapPoint::GetPointByKey(const Str& key) const {
  const Point* point = pointByKey_.Find(key);
  return point ? *point : Point();
}
std::vector<MapPoint::Point> MapPoint::GetPointByType(const Str& type) const {
  const auto* points = pointsByType_.Find(type);
  return points ? *points : std::vector<Point>();
}

Vector3 MapPoint::Point::RandomPosInRange(Util::Random& random) const {
  const double far = std::sqrt(random.NextDouble()) * range, turn = random.Range(0, 6.283185307179586);
  return pos + Vector3{static_cast<float>(far * std::cos(turn)), 0, static_cast<float>(far * std::sin(turn))};
}
