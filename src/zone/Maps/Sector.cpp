#include "zone/Maps/Sector.h"

#include <algorithm>

#include "zone/Engine/Client.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib {

void Sector::Add(FieldObject& fo) {
  objects_.push_back(&fo);
  if (fo.Client()) players_.push_back(&fo);
  fo.GridSector(this);
}

bool Sector::Remove(FieldObject& fo) {
  std::erase(players_, &fo);
  fo.GridSector(nullptr);
  return std::erase(objects_, &fo) > 0;
}

void Sector::Clear() {
  objects_.clear();
  players_.clear();
}

Seq<Ptr<ISector>> Sector::Neighbors() {
  Seq<Ptr<ISector>> sectors{empty};
  for (Sector* sector : neighbors_) sectors.Add(sector);
  return sectors;
}

Seq<Ptr<IFieldObject>> Sector::GetObjects() {
  Seq<Ptr<IFieldObject>> objects{empty};
  for (FieldObject* fo : objects_) objects.Add(fo);
  return objects;
}

Seq<Ptr<IClient>> Sector::GetClients() {
  Seq<Ptr<IClient>> clients{empty};
  for (FieldObject* fo : players_) clients.Add(fo->Client());
  return clients;
}

int32_t Sector::CloseToClientCount() {
  int32_t count = 0;
  for (Sector* sector : neighbors_) count += sector->ClientCount();
  return count;
}

bool Sector::CloseToClient() { return HasClient() || CloseToClientCount() > 0; }

NullSector& NullSector::Inst() {
  static NullSector sector;
  return sector;
}

}  // namespace ZoneServerLib
