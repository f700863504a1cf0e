/*
 * Keeps pointers to the objects of one grid square in two lists that must change together; the
 * client counts come from players_ here and in the neighbours.
 */
#include "zone/Maps/Sector.h"

#include <algorithm>

#include "zone/Engine/Client.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib {

void Sector::Add(FieldObject& fo) {
  objects_.push_back(&fo);
  if (fo.Client()) players_.push_back(&fo);
  fo.Sector(this);
}

bool Sector::Remove(FieldObject& fo) {
  // Done without asking for a client, so an object that has lost its client since Add leaves no
  // pointer behind.
  std::erase(players_, &fo);
  fo.Sector(nullptr);
  return std::erase(objects_, &fo) > 0;
}

void Sector::Clear() {
  objects_.clear();
  players_.clear();
}

Seq<Ptr<FieldObject>> Sector::GetObjects() {
  Seq<Ptr<FieldObject>> objects{empty};
  for (FieldObject* fo : objects_) objects.Add(fo);
  return objects;
}

int32_t Sector::CloseToClientCount() {
  int32_t count = 0;
  for (Sector* sector : neighbors_) count += sector->ClientCount();
  return count;
}

bool Sector::CloseToClient() { return HasClient() || CloseToClientCount() > 0; }

}  // namespace ZoneServerLib
