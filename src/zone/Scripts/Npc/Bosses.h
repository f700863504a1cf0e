// Bosses, which share their hate with their minions, and the monsters of dungeons, which come in packs.
#pragma once

#include "zone/Scripts/Npc/NpcBase.h"

namespace ZoneServerLib::Scripting::Npc {

struct BossNpc : NpcBase {
  void OnInitialize() override;
  void OnAddAggro(int32_t targetHandle, double aggroValue) override;
  // Ranking dungeons pay their rewards themselves.
  float OnDead(Ptr<FieldObject> killer) override;
};

// Announced to the whole map once players come near.
struct DungeonBoss : BossNpc {
  void OnUpdate(double elapsedTime) override;

  bool IsMsg = false;
};

// The first of a pack that is attacked calls the others; elites are announced.
struct DungeonCommon : NpcBase {
  void OnInitialize() override;
  void OnUpdate(double elapsedTime) override;
  void OnAddAggro(int32_t targetHandle, double aggroValue) override;

  bool IsMsg = false;
};

}  // namespace ZoneServerLib::Scripting::Npc
