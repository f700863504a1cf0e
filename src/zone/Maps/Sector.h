// A square of a map's grid, so that searches only look at what is near.
#pragma once

#include <vector>

#include "base/Seq.h"
#include "zone/Fwd.h"

namespace ZoneServerLib {

class Sector final {
 public:
  // The length of a side, in world units.
  static constexpr int32_t Size = 15;

  // Set by the map while a client is in this sector or a neighbouring one; the objects are then updated.
  bool IsWatched = false;

  Sector(int32_t x, int32_t y) : x_(x), y_(y) {}

  // Both also set the object's sector.
  void Add(FieldObject& fo);
  bool Remove(FieldObject& fo);
  void Clear();
  // In order of arrival.
  const std::vector<FieldObject*>& Objects() const { return objects_; }
  const std::vector<FieldObject*>& Players() const { return players_; }
  // Up to eight, by column and row.
  const std::vector<Sector*>& Around() const { return neighbors_; }
  void SetNeighbor(std::vector<Sector*> neighbors) { neighbors_ = std::move(neighbors); }

  int32_t X() const { return x_; }
  int32_t Y() const { return y_; }
  // A copy, which stays as it is when objects come and go.
  Seq<Ptr<FieldObject>> GetObjects();
  int32_t ClientCount() { return static_cast<int32_t>(players_.size()); }
  // The number of clients in the neighbouring sectors.
  int32_t CloseToClientCount();
  bool HasClient() { return !players_.empty(); }
  // Whether a client is in this sector or a neighbouring one.
  bool CloseToClient();

 private:
  const int32_t x_, y_;
  std::vector<FieldObject*> objects_, players_;  // players: those with a client
  std::vector<Sector*> neighbors_;
};

}  // namespace ZoneServerLib
