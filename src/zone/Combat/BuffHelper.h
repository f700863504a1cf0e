// The one way by which buffs get to a character, and how scripts remove them:
//
//   BuffHelper::AddWithApply(attacker, defender, "Stun", {.applyType = "Force"});
#pragma once

#include <optional>

#include "base/Dict.h"
#include "base/Str.h"
#include "data/IES/IESProperty.h"
#include "data/IES/MessageTarget.h"
#include "zone/Fwd.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Scripting::BuffHelper {

struct BuffOptions {
  int32_t buffLevel = 1;
  std::string_view applyType = "Normal";                       // "Force" asks for no resistance
  double applyChance = 100;                                    // percent
  std::optional<int32_t> casterLevel = {}, casterHandle = {};  // in place of the sender's
  Dict<Str, IESProperty> overrideProps = {};
};

// The handle of the caster in `overrideProps`, else the sender's.
int32_t GetHandle(IMessageTarget& sender, const Dict<Str, IESProperty>& overrideProps);

// The buff's name, group and rank, and how it is kept.
void ReadRow(AddBuffMessage& message, const IESClass& buff);
// A message from that sender with the values of the buff's row.
AddBuffMessage MakeMessage(IMessageTarget& sender, const IESClass& buff, const BuffOptions& options);
// Adds the caster's power, from which a DOT's ticks are reckoned, unless the properties have it.
void AddCasterPower(const IESClass& buff, const IMessageTarget& caster, Dict<Str, IESProperty>& overrideProps);

// Whether the row of that buff has the tag.
bool IsTagged(std::string_view buffName, std::string_view tag);

// Adds the buff if the chances and the receiver's other buffs allow it.
void Add(Ptr<IMessageTarget> sender, Ptr<FieldObject> receiver, AddBuffMessage& message);
void Add(Ptr<IMessageTarget> sender, Ptr<FieldObject> target, std::string_view buffName, const BuffOptions& options = {});
inline void Add(Ptr<FieldObject> target, std::string_view buffName, const BuffOptions& options = {}) {
  Add(target, target, buffName, options);
}
// Adds it without resistance. With a life time, in seconds, instead of the row's, bosses are immune afterwards.
void Force(FieldObject& sender, Ptr<FieldObject> target, std::string_view buffName, int32_t buffLevel,
           std::optional<int32_t> lifeTime = {});
// The same after the buffs, abilities and items of both sides have changed the message.
void AddWithApply(Ptr<IMessageTarget> sender, Ptr<FieldObject> target, std::string_view buffName, const BuffOptions& options = {});
inline void AddWithApply(Ptr<FieldObject> target, std::string_view buffName, const BuffOptions& options = {}) {
  AddWithApply(target, target, buffName, options);
}
// Gives the defender the buffs that the skill's "AddBuffByBuffTag_Enemy" names for tags of its present buffs.
void AddBySkillName(Ptr<FieldObject> attacker, Ptr<FieldObject> defender, std::string_view skillName);

// False only if there is no target or no name.
bool TryRemove(Ptr<FieldObject> target, std::string_view buffName);
void TryRemoveBuffGroup(Ptr<FieldObject> target, std::string_view buffGroup);
void TryRemoveBuffTag(Ptr<FieldObject> target, std::string_view buffTag);
void TryRemoveDeBuffRank(Ptr<FieldObject> target, int32_t debuffRank);

}  // namespace ZoneServerLib::Scripting::BuffHelper
