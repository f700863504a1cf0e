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

// Everybody on the map hears of it once players come near.
struct DungeonBoss : BossNpc {
  void OnUpdate(double elapsedTime) override;

  bool IsMsg = false;
};

// The first one of a pack that is attacked calls the others, elites announce themselves.
struct DungeonCommon : NpcBase {
  void OnInitialize() override;
  void OnUpdate(double elapsedTime) override;
  void OnAddAggro(int32_t targetHandle, double aggroValue) override;

  bool IsMsg = false;
};

}  // namespace ZoneServerLib::Scripting::Npc
