// The hero's way on a map of the zone that he is in: small arrows, and where it ends.
#pragma once

#include <deque>
#include <optional>
#include <vector>

#include "client/Control/Movement.h"
#include "client/Session/Client.h"
#include "frontend/maps/MapLayer.h"

struct MapPath final : engine::Component {
  engine::Live<MapLayer> Map;  // none: no way is shown

 private:
  void Update() override;
  void OnDisable() override { Clear(); }
  void Draw();
  void Clear();
  GameObject& Take(size_t index, const char* sign, float size);

  std::optional<ClientLib::DestRequest> drawn_;
  std::vector<engine::Live<GameObject>> arrows_;  // the first one is the way's end
  std::deque<engine::Live<GameObject>> shown_;    // those that are still ahead
};
