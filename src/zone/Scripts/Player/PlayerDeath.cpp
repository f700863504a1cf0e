#include "zone/Scripts/Player/PlayerDeath.h"

#include <algorithm>

#include "base/Routine.h"
#include "data/IES/IESClass.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "wire/Packet/Message/Character.h"
#include "zone/Combat/FocTaskScheduler.h"
#include "zone/Combat/Kv7ScriptHelper.h"
#include "zone/Contracts/Messages/MapMessages.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Engine/Client.h"
#include "zone/Maps/FieldMap_Dungeon.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Scripting/ResurrectionWaits.h"

namespace ZoneServerLib::Scripting::PC {

using namespace Packet::Message;
using namespace ScriptLib::Kv7ScriptHelper;
using ScriptLib::ScriptDialog::WaitForResurrect;
using ScriptLib::ScriptDialog::WaitForResurrectInDungeon;
using Task = Routine<Ref<ts::ITask>>;

double CalcCooldownToResurrect(int32_t revivedCount) { return 2 * std::min(revivedCount, 10) + 8; }

static void Send(FieldObject& pc, const Packet::PKS_BASE& packet) {
  if (const auto client = pc.Client()) client->SendPacket(packet);
}

// Returns the handle that comes back with the player's answer.
static int32_t TellDead(FieldObject& pc, double waitTime) {
  PKS_ZC_PLAYER_DEAD packet;
  packet.soulCrystalCount = pc.ItemCount("Soul_Crystal");
  packet.respawnWaitTime = static_cast<float>(waitTime);
  packet.dialogHandle = pc.GenerateDialogHandle();
  Send(pc, packet);
  return packet.dialogHandle;
}

static void Revive(FieldObject& pc) {
  SetRegenerateHP(pc, true);
  SetRegenerateMP(pc, true);
  pc.HP(pc.MaxHP());
}

// The tasks run in the player's own scheduler, which ends before the player does.

static Task TaskResurrectInFieldMap(Ptr<FieldObject> pc) {
  const double waitTime = CalcCooldownToResurrect(GetRevivedCount(*pc));
  auto wait = WaitForResurrect(*pc, waitTime, TellDead(*pc, waitTime));
  co_yield wait;

  const Str choice = wait->Result;
  if (choice == "3") {
    SetRegenerateHP(*pc, true);
    SetRegenerateMP(*pc, true);
    SetRevivedCount(*pc, GetRevivedCount(*pc) + 1);
    pc->FreeResurrection();
  } else {
    Revive(*pc);
    if (choice == "2") {
      SetRevivedCount(*pc, 0);
      pc->MoveToBeginPosFadeInOut(pc->CurrentMap(), 0, 1, 0.5);
    }
  }
  pc->Resurrection(choice);
}

static Task TaskResurrectInSanctumWar(Ptr<FieldObject> pc) {
  constexpr double kWaitTime = 15;
  const Ptr<FieldMap_Dungeon> map = dynamic_cast<FieldMap_Dungeon*>(pc->CurrentMap().get());
  if (!map) co_return;
  auto wait = WaitForResurrect(*pc, kWaitTime, TellDead(*pc, kWaitTime), false);
  co_yield wait;

  Revive(*pc);
  const Str faction = pc->Faction();
  const Vec2 start = GetVec2(*map->DungeonClass(), faction == "GoddessSanctum" ? "GoddessTeamStartPos"
                                                   : faction == "DemonSanctum" ? "DemonTeamStartPos"
                                                                               : "HumanTeamStartPos");
  WarpDestMessage warp;
  warp.x = start.X;
  warp.y = start.Y;
  warp.lookX = pc->LookDirection().X;
  warp.lookY = pc->LookDirection().Y;
  pc->Warp(&warp);
}

static Task TaskResurrectInDungeon(Ptr<FieldObject> pc) {
  const auto map = pc->CurrentMap();
  const auto* dungeon = dynamic_cast<FieldMap_Dungeon*>(map.get());
  if (!map->IsInstanceZone() || !dungeon) co_return;
  const auto players = map->GetFieldPlayer();
  const bool allDead = std::none_of(players.begin(), players.end(), [](const auto player) { return player->IsAlive(); });
  const auto row = const_cast<FieldMap_Dungeon*>(dungeon)->DungeonClass();
  if (allDead) pc->SendMsg(map, FieldMapMsg::disableAllBT);
  if (!row || !row->GetBoolOrDefault("Resurrection")) {
    if (allDead) pc->SendMsg(map, FieldMapMsg::allUserAnnihilated);
    co_return;
  }

  Send(*pc, PKS_ZC_DUNGEON_ASK_RESURRECT());
  auto wait = WaitForResurrectInDungeon(*pc, row->GetOrDefault("ResurrectionTimeout", 15));
  co_yield wait;

  if (wait->Result == "1") {
    Revive(*pc);
    pc->SendMsg(map, FieldMapMsg::enableAllBT);
    pc->Resurrection("1");
  } else {
    DungeonLeaveMessage leave;
    leave.fo = pc;
    leave.Reason = DungeonLeaveMessage::LeaveType::Exile;
    pc->SendMsg(map, FieldMapMsg::reqEndDungeonToUser, &leave);
  }
}

void StartResurrection(FieldObject& pc) {
  SetRegenerateHP(pc, false);
  SetRegenerateMP(pc, false);
  const auto map = pc.CurrentMap();
  auto* const task = !map->IsInstanceZone()               ? TaskResurrectInFieldMap
                     : map->ContainsKey("SanctumWarZone") ? TaskResurrectInSanctumWar
                                                          : TaskResurrectInDungeon;
  pc.Tasks()->AddTask([task, self = Ptr<FieldObject>(&pc)] { return task(self); });
}

}  // namespace ZoneServerLib::Scripting::PC
