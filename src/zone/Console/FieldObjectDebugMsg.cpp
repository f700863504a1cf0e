/*
 * Tells the owner about nearby players and NPCs, but only what has changed. Each update looks
 * around the owner and compares every object found with the record of what was last sent for its
 * handle. Position and action state are compared and sent apart from each other. Skill names
 * bypass these records and go out at once.
 */
#include "zone/Console/FieldObjectDebugMsg.h"

#include <cmath>

#include "rules/GameCommon/Enums.h"
#include "wire/Packet/Message/Character.h"
#include "zone/Combat/FocActionAgent.h"
#include "zone/Combat/FocNavigator.h"
#include "zone/Combat/FocSkillCaster.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Components::Basic {

using namespace Packet::Message;

void FieldObjectDebugMsg::BroadcastSkillName(const Str& skillName) {
  PKS_ZC_DEBUGMSG_SKILLNAME packet;
  packet.handle = Parent()->Handle();
  packet.skillName = skillName;
  Parent()->SendPacket(packet);
}

void FieldObjectDebugMsg::OnUpdate(double) {
  constexpr double kRange = 30;
  const auto map = Parent() ? Parent()->CurrentMap() : nullptr;
  if (!map) return;
  // Show sets the mark again for each object still in range.
  for (auto& [handle, shown] : shown_) shown.isSeen = false;
  map->ForEachFieldObjectInRange(Parent()->Position(), kRange, [this](FieldObject& each) {
    auto& fo = each;
    // Show uses the navigator without a check, so objects without one must be kept out here. A new
    // handle gets a record of zeros and empty texts.
    if ((fo.HasTag(EFOTag::PC) || fo.HasTag(EFOTag::Npc)) && fo.Navigator()) Show(fo, shown_[fo.Handle()]);
    return true;
  });
  // Forgets objects that went out of range, so that they are sent anew when they come back.
  for (const auto& [handle, shown] : shown_)
    if (!shown.isSeen) shown_.Remove(handle);
}

void FieldObjectDebugMsg::Show(FieldObject& fo, Shown& shown) {
  constexpr double kPause = 0.2, kMoved = 1e-5;
  shown.isSeen = true;
  const double now = GetEngine()->Timestamp();
  const Vec2 place = fo.Position();
  const Vec3 dest = fo.Navigator()->AgentDest();
  // Rounded as in the packet; otherwise the values would always differ.
  const auto x = static_cast<float>(place.X), y = static_cast<float>(place.Y), destX = static_cast<float>(dest.X),
             destY = static_cast<float>(dest.Y), destZ = static_cast<float>(dest.Z);
  const bool hasMoved = std::abs(x - shown.x) > kMoved || std::abs(y - shown.y) > kMoved;
  const bool isElsewhereBound = destX != shown.destX || destY != shown.destY || destZ != shown.destZ;
  // A new destination is sent at once, mere movement only after a pause: if the last packet left
  // at 10.0, the next waits until after 10.2. The record changes only on sending, so small steps
  // add up.
  if (isElsewhereBound || (hasMoved && now > shown.sendTime + kPause)) {
    shown.sendTime = now;
    shown.x = x, shown.y = y, shown.destX = destX, shown.destY = destY, shown.destZ = destZ;
    PKS_ZC_DEBUGMSG_POSITION packet;
    packet.handle = fo.Handle();
    packet.x = x, packet.y = y, packet.destX = destX, packet.destY = destY, packet.destZ = destZ;
    Parent()->SendPacket(packet);
  }

  const auto agent = fo.ActionAgent();
  const auto* fsm = agent ? agent->ActionFsm() : nullptr;
  const Str action = fsm ? EnumName(fsm->StateKey()) : Str(""), caster = EnumName(fo.CasterState());
  // Either change sends both states, without a pause.
  if (action == shown.action && caster == shown.caster) return;
  shown.action = action;
  shown.caster = caster;
  PKS_ZC_DEBUGMSG_FSM packet;
  packet.handle = fo.Handle();
  packet.actionState = action;
  packet.casterState = caster;
  Parent()->SendPacket(packet);
}

}  // namespace ZoneServerLib::Components::Basic
