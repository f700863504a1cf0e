/*
 * Turns the name of a buff into a message filled from its table row and hands it to the receiver's
 * buff inventory. Each way of adding ends in the Add that takes a message, where Presequence_BUFF
 * can still refuse it. AddWithApply first lets both sides change the message, while the plain Add
 * and Force skip that step. Removal goes straight to the inventory. Nothing is kept here between
 * calls, and a character without an inventory is passed over silently.
 */
#include "zone/Combat/BuffHelper.h"

#include <algorithm>

#include "base/Errors.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "rules/ServiceCommon/PropNames.h"
#include "zone/Combat/BattleMsg.h"
#include "zone/Combat/FocBuffInventory.h"
#include "zone/Contracts/Messages/BattleMessages.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Scripting::BuffHelper {

using namespace ServiceCommon::IESNames;

namespace {

// An empty name is a caller's mistake and throws, whereas an unknown one is logged and gives null,
// which callers must test for.
Ptr<IESClass> GetRow(std::string_view buffName) {
  if (buffName.empty()) throw ArgumentError("buffName");
  const auto row = IES::IESTableManager::GetClass("Buff", buffName);
  if (!row) Logger::Log::Warn("BuffHelper", "not found buff class : {0}", buffName);
  return row;
}

}  // namespace

int32_t GetHandle(IMessageTarget& sender, const Dict<Str, IESProperty>& overrideProps) {
  const auto* caster = overrideProps.Find("SkillCasterHandle");
  return caster ? caster->GetInt() : sender.Handle();
}

void ReadRow(AddBuffMessage& message, const IESClass& buff) {
  message.buffName = buff.ClassName();
  message.buffGroup = buff.GetStringOrDefault("BuffGroup");
  message.buffRank = buff.GetIntOrDefault("BuffRank");
  message.IsOverRide = buff.GetBoolOrDefault("IsOverRide");
  message.IsDebuff = buff.GetBoolOrDefault("IsDebuff");
  message.Save = buff.GetBoolOrDefault("Save");
}

// Values come from three places: the row describes the buff, the options this use of it, and the
// sender stands in for a caster that the options don't name.
AddBuffMessage MakeMessage(IMessageTarget& sender, const IESClass& buff, const BuffOptions& options) {
  AddBuffMessage message;
  ReadRow(message, buff);
  message.buffType = buff.GetEnumOrDefault("BuffType", GameCommon::EBuffType::Buff);
  message.crowdControlGroup = buff.GetStringOrDefault("CrowdControlGroup", "None");
  message.deBuffRank = buff.GetIntOrDefault("DebuffRank");
  message.applyChance = options.applyChance;
  message.applyType = options.applyType;
  // Levels below 1 are raised to 1, so 0 becomes 1. Force undoes this in one case.
  message.buffLevel = std::max(options.buffLevel, 1);
  message.overrideProps = options.overrideProps;
  message.casterLevel = options.casterLevel.value_or(sender.GetIntOrDefault(PropNames::Level));
  message.casterHandle = GetHandle(sender, options.overrideProps);
  message.buffActivate = true;
  return message;
}

void AddCasterPower(const IESClass& buff, const IMessageTarget& caster, Dict<Str, IESProperty>& overrideProps) {
  const bool isNeeded = buff.GetStringOrDefault("BuffType") == "DOT" || buff.ClassName() == "PearofAnguish";
  // A power that is already there wins, so a caller can fix the value in advance and a second call
  // changes nothing.
  if (isNeeded && !overrideProps.contains("CasterAttackPower"))
    overrideProps.Add("CasterAttackPower", caster.GetOrDefault(PropNames::AttackPower));
}

bool IsTagged(std::string_view buffName, std::string_view tag) {
  // Unlike GetRow this neither throws nor logs: an empty or unknown name simply has no tags.
  const auto row = buffName.empty() ? nullptr : IES::IESTableManager::GetClass("Buff", buffName);
  return row && GetStringArray(*row, "BuffTag").Contains(tag);
}

void Add(Ptr<IMessageTarget> sender, Ptr<FieldObject> receiver, AddBuffMessage& message) {
  // The message is passed by reference, so the caller's copy may differ after the call.
  if (!sender || !receiver || !BattleMsg::Presequence_BUFF(sender, receiver, message)) return;
  if (const auto buffs = receiver->Buffs()) buffs->AddBuff(&message);
}

void Add(Ptr<IMessageTarget> sender, Ptr<FieldObject> target, std::string_view buffName, const BuffOptions& options) {
  const auto row = GetRow(buffName);
  // The row is looked up first, so an empty name throws even without a sender.
  if (!row || !sender) return;
  AddBuffMessage message = MakeMessage(*sender, *row, options);
  Add(sender, target, message);
}

void Force(FieldObject& sender, Ptr<FieldObject> target, std::string_view buffName, int32_t buffLevel, std::optional<int32_t> lifeTime) {
  // A missing target or row ends the call quietly, without GetRow's warning.
  const auto row = target ? IES::IESTableManager::GetClass("Buff", buffName) : nullptr;
  if (!row) return;
  AddBuffMessage message = MakeMessage(sender, *row, {.buffLevel = buffLevel, .applyType = "Force"});
  if (lifeTime) {
    // Written into the message's own copy of the properties, where it takes the place of the row's
    // life time once the buff is set up.
    message.overrideProps.Set("LifeTime", *lifeTime);
    AddCasterPower(*row, sender, message.overrideProps);
  } else {
    message.buffLevel = buffLevel;  // below 1, the receiver mends and reports it
    // Puts the enum's zero value in place of the type that MakeMessage read from the row.
    message.buffType = {};
  }
  Add(&sender, target, message);
}

void AddWithApply(Ptr<IMessageTarget> sender, Ptr<FieldObject> target, std::string_view buffName, const BuffOptions& options) {
  const auto row = GetRow(buffName);
  if (!row || !sender || !target) return;
  AddBuffMessage message = MakeMessage(*sender, *row, options);

  // A sender need not be a field object. Then, or if no caster handle is given or that caster
  // isn't on the sender's map, the sender's own power is used.
  auto* from = dynamic_cast<FieldObject*>(sender.get());
  const auto map = from && options.casterHandle ? from->CurrentMap() : nullptr;
  const auto caster = map ? map->GetFieldObject(*options.casterHandle) : nullptr;
  // Done before the events, so that their handlers find the power among the properties.
  AddCasterPower(*row, caster ? *caster : *sender, message.overrideProps);

  // Has to precede Add, as changes made afterwards would no longer reach the inventory.
  BattleMsg::ApplyBuffMessage(sender, target, ApplyMsg::AddBuff, ApplyMsg::ReceiveBuff, message);
  Add(sender, target, message);
}

void AddBySkillName(Ptr<FieldObject> attacker, Ptr<FieldObject> defender, std::string_view skillName) {
  if (skillName.empty()) return;
  const auto skill = IES::IESTableManager::GetClass("Skill", skillName);
  if (!skill) return Logger::Log::Error("BuffHelper", "not found skill : {0}", skillName);
  for (const Str& entry : GetStringArray(*skill, "AddBuffByBuffTag_Enemy")) {
    const auto [tag, buff] = Util::StringParserNew::ToStringString(entry);
    // The tag is checked anew for each entry, and several entries can each give a buff. "Force"
    // spares these buffs the resistance.
    if (defender->HasBuffTag(tag)) AddWithApply(attacker, defender, buff, {.applyType = "Force"});
  }
}

bool TryRemove(Ptr<FieldObject> target, std::string_view buffName) {
  if (!target || buffName.empty()) return false;
  if (const auto buffs = target->Buffs()) buffs->RemoveBuff(buffName);
  // True says only that the request was valid, not that the character had the buff.
  return true;
}

void TryRemoveBuffGroup(Ptr<FieldObject> target, std::string_view buffGroup) {
  // This and the two functions below don't test the target, so it must not be null.
  if (const auto buffs = target->Buffs()) buffs->RemoveBuffGroup(buffGroup);
}
void TryRemoveBuffTag(Ptr<FieldObject> target, std::string_view buffTag) {
  if (const auto buffs = target->Buffs()) buffs->RemoveBuffTag(buffTag);
}
void TryRemoveDeBuffRank(Ptr<FieldObject> target, int32_t debuffRank) {
  if (const auto buffs = target->Buffs()) buffs->RemoveBuffDebuffRank(debuffRank);
}

}  // namespace ZoneServerLib::Scripting::BuffHelper
