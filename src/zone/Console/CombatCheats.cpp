// Commands for fights: skills, stances, buffs, cooldowns and aggro. None of them needs the service.
#include "data/IES/IESTableManager.h"
#include "rules/GameCommon/Idspace.h"
#include "wire/Packet/Message/DataObject.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/BuffInstance.h"
#include "zone/Combat/FocAggro.h"
#include "zone/Combat/FocBuffInventory.h"
#include "zone/Combat/FocSkillInventory.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Console/Cheats.h"
#include "zone/Contracts/Messages/BattleMessages.h"

namespace ZoneServerLib::Cheats {

using IES::IESTableManager::GetClass;

// The object whose handle is that word of the line; without one, the operator's own. Null if there is no such object.
static Ptr<FieldObject> TargetOf(FieldObject& fo, const CheatLine& line, size_t word) {
  // A missing or unreadable word reads as 0, so it picks the operator just as a negative number
  // does.
  const int32_t handle = line.Int(word);
  return handle <= 0 ? Ptr<FieldObject>(&fo) : fo.CurrentMap()->GetFieldObject(handle);
}

CHEAT(useskill) {
  int32_t id;
  // An id that can't be read ends the command here without a log line; a use that fails is logged
  // below.
  if (!TryParse(line.Text(1), id)) return;
  auto skills = fo.SkillInventory();
  if (!skills || skills->UseSkillByClassID(id) != GameCommon::UseSkillResult::Success)
    Logger::Log::Warn("CheatHandlerModule", "Error. Tried to use skill {0} but failed.", id);
}
CHEAT(changestance) { fo.ChangeStanceByName(line.MustText(1)); }

// Buffs.

CHEAT(addbuff) {
  // The words are the buff's id, its level and the target's handle: "addbuff 12 3" asks for buff
  // 12 with level 3 on the operator. A missing level is 0.
  const auto target = TargetOf(fo, line, 3);
  if (!target) return;
  const auto row = GetClass("Buff", line.Int(1));
  if (!row) return Logger::Log::Error("CheatHandlerModule", "addBuff error - not found buffId : {0}", line.Int(1));
  Scripting::BuffHelper::Add(target, target, row->ClassName(), {.buffLevel = line.Int(2)});
}
CHEAT(removebuff) {
  const int32_t handle = line.Int(1);
  if (auto buffs = fo.Buffs()) buffs->RemoveBuff(handle);
  // Sent whether or not a buff was removed, so the client is told to drop that handle even if the
  // server holds no such buff.
  Packet::Message::PKS_ZC_IESOBJECT_REMOVE removed;
  removed.idspace = GameCommon::EIdspace::Buff;
  removed.objHandle = handle;
  fo.SendPacket(removed);
}
CHEAT(removebuffname) {
  if (const auto target = TargetOf(fo, line, 2)) Ptr(target->Buffs())->RemoveBuff(line.Text(1));
}
CHEAT(removeallbattlebuff) {
  Seq<Str> names{empty};
  // Takes the names from the whole table, not from the buffs that the operator has; a row without
  // IsSystemBuff counts as removable.
  for (const auto& row : IES::IESTableManager::GetTable("Buff")->Rows())
    if (!row->GetBoolOrDefault("IsSystemBuff")) names.Add(row->ClassName());
  Ptr(fo.Buffs())->RemoveBuffs(names);
}
CHEAT(removeallitembuff) {
  Ptr(fo.Buffs())
      ->RemoveBuffs({"RoadToMoney", "ExtortMoney", "CoinBank", "AdrenalineFever", "BattleRateBoost", "BossBane", "EquipItemDropBoost",
                     "MaterialDropBoost", "GameMoneyBoost", "RareItemBoost", "ExpBoost"});
}
CHEAT(fullstacktostackbuff) {
  // Buffs with another Extend value keep their count; the rest go to their own maximum.
  for (const auto& buff : fo.Buffs()->GetEnumerator())
    if (buff->GetStringOrDefault("Extend") == "StackBuffCommon") buff->StackCount(buff->MaxStackCount());
}

// Switches. The client parses the replies.

CHEAT(nodie) {
  // An absent property reads as off, so the first use turns the mode on.
  const bool isOn = !fo.GetBoolOrDefault("NoDieMode");
  fo.Set("NoDieMode", isOn);
  ReplyState(fo, line.Command, isOn);
}
CHEAT(skillareaactive) {
  // Changes no state here: the flag is only sent back for the client to parse. Without a word
  // there is no reply.
  if (line.Words.size() >= 2) ReplyState(fo, line.Command, line.Flag(1));
}
CHEAT(nocool) {
  auto skills = fo.SkillInventory();
  if (!skills) return;
  skills->NoCoolMode(line.Words.size() >= 2 ? line.Flag(1) : !skills->NoCoolMode());
  ReplyState(fo, line.Command, skills->NoCoolMode());
}
CHEAT(resetcool) {
  constexpr double kRest = 0.1;  // seconds
  // Stamps a cooldown of 0.1 seconds from the present time on each skill, in place of its usual
  // one.
  if (auto skills = fo.SkillInventory())
    for (const auto& skill : skills->GetEnumerator()) skill->SetCooldownStamp(fo.Time_Total(), kRest);
}
CHEAT(aggrotable) {
  for (const auto& each : fo.CurrentMap()->GetFieldObjects([](FieldObject& object) { return object.HasTag(EFOTag::FieldChar); })) {
    auto aggro = each->AggroTable();
    if (!aggro) return;
    // Without a word a table flips from its own state, so two that differed still differ; a word
    // gives them the same value.
    aggro->AggroTableDebugMode = line.Words.size() >= 2 ? line.Flag(1) : !aggro->AggroTableDebugMode;
    ReplyState(fo, line.Command, aggro->AggroTableDebugMode);
  }
}

}  // namespace ZoneServerLib::Cheats
