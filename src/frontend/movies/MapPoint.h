// Places of a scene by their names, or several of a kind. They are where they were when the scene came.
//
//   <Group name="Places" class="MapPoint">
//     <Group name="board_line1" class="PointOfMap" at="0,2,0"/>
//     <Group class="PointOfMap" type="Ball" at="1,0,0" range="2"/>
//   </Group>
#pragma once

#include <vector>

#include "base/OrderedMap.h"
#include "engine/Scene.h"

namespace Util {
class Random;
}

class MapPoint final : public engine::Component {
 public:
  struct Point {
    engine::Vector3 pos, dir{0, 0, 1};
    float range = 0;

    // Anywhere within its range, as high as it is.
    engine::Vector3 RandomPosInRange(Util::Random& random) const;
    Point MakeRandomPosInRange(Util::Random& random) const { return {RandomPosInRange(random), dir, range}; }
  };
  Point GetPointByKey(const Str& key) const;  // an unknown one lies at zero
  std::vector<Point> GetPointByType(const Str& type) const;

 private:
  void Awake() override;
  OrderedMap<Str, Point> pointByKey_;
  OrderedMap<Str, std::vector<Point>> pointsByType_;
};
