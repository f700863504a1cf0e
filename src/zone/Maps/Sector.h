// A square of a map's grid, and the place of those who stand in none.
#pragma once

#include <vector>

#include "zone/Contracts/ISector.h"
#include "zone/Objects/Fwd.h"

namespace ZoneServerLib {

class Sector final : public ISector {
 public:
  // Of a side, in world units.
  static constexpr int32_t Size = 15;

  // Kept by the map: a client is here or next to here, so the objects are updated.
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

  int32_t X() override { return x_; }
  void X(int32_t value) override { x_ = value; }
  int32_t Y() override { return y_; }
  void Y(int32_t value) override { y_ = value; }
  Seq<Ptr<ISector>> Neighbors() override;
  Seq<Ptr<IFieldObject>> GetObjects() override;
  Seq<Ptr<IClient>> GetClients() override;
  int32_t ClientCount() override { return static_cast<int32_t>(players_.size()); }
  int32_t CloseToClientCount() override;
  bool HasClient() override { return !players_.empty(); }
  bool CloseToClient() override;

 private:
  int32_t x_, y_;
  std::vector<FieldObject*> objects_, players_;  // players: those with a client
  std::vector<Sector*> neighbors_;
};

// The sector of every object that is on no map or outside the grid.
class NullSector final : public ISector {
 public:
  static NullSector& Inst();

  int32_t X() override { return -1; }
  int32_t Y() override { return -1; }
};

}  // namespace ZoneServerLib
