// The map that the player is in.
#pragma once

#include "client/World/IESProxy.h"
#include "foundation/Util/Vec2.h"

namespace ClientLib {

class FieldMap final : public IESProxy {
 public:
  FieldMap(Ptr<IESClass> row, Client& client) : IESProxy(row, 0), client_(client) {}

  int32_t DungeonClassId = 0;  // 0 outside dungeons
  bool IsDungeonHelperActive = false;
  // Guides the player there; Vec2::Invalid ends that.
  base::Event<Util::Vec2> PathFinderAction;

  void Init() {}
  void Update(double deltaTime) {}
  void OnRemove() {}
  void InitDungeon(int32_t dungeonClassId) {}
  void StartAutoDungeon() {}
  void EndAutoDungeon() {}
  void AddQuest(const Str& idspace, int32_t classId) {}
  void CompleteQuest(const Str& idspace, int32_t classId) {}
  void CancelQuest(const Str& idspace, int32_t classId) {}
  void TouchObject(FieldObject& fieldObject) {}

 private:
  Client& client_;
};

}  // namespace ClientLib
