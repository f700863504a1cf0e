// The zone's records of objects that come into view.
#pragma once

#include "foundation/Util/Vec2.h"
#include "rules/GameCommon/Idspace.h"
#include "wire/Packet/Message/FieldObject.h"
#include "wire/Packet/Message/Movement.h"

namespace Tests {

// The table without which no player enters.
inline constexpr char kConstants[] =
    R"(<idspace id="SystemConstant"><class ClassId="1" ClassName="AutoCombatPrioritySearchRangeMax" Value="4"/>
    <class ClassId="2" ClassName="AutoCombatSearchRangeMax" Value="8"/></idspace>)";

// Of the first row of its table.
inline Packet::Message::PKS_ZC_FIELDOBJECT_INFO Info(GameCommon::EIdspace idspace, int32_t handle, int32_t faction = 0,
                                                     Util::Vec2 at = {}) {
  using namespace Packet::Message;
  PKS_ZC_FIELDOBJECT_INFO info;
  info.handle = handle;
  info.idspace = idspace;
  info.classid = 1;
  info.action = Ref<PKS_ZC_FIELDOBJECT_ACTIONFSM>::New();
  info.MoveInfo = Ref<PKS_ZC_FIELDOBJECT_MOVE_INFO>::New();
  info.MoveInfo->x = static_cast<float>(at.X);
  info.MoveInfo->y = static_cast<float>(at.Y);
  info.lookInfo = Ref<PKS_ZC_FIELDOBJECT_LOOK>::New();
  info.ies = Ref<PKS_ZC_FIELDOBJECT_IES>::New();
  info.stanceInfo = Ref<PKS_ZC_FIELDOBJECT_STANCE_INFO>::New();
  info.stanceInfo->handle = handle;
  info.stanceInfo->jobId = info.stanceInfo->stanceId = 1;
  info.factionInfo = Ref<PKS_ZC_FIELDOBJECT_FACTION>::New();
  info.factionInfo->handle = handle;
  info.factionInfo->factionId = faction;
  info.PartnerInfo = Ref<PKS_ZC_FIELDOBJECT_PARTNERID>::New();
  return info;
}

inline void AddProperty(Packet::Message::PKS_ZC_FIELDOBJECT_INFO& info, GameCommon::EPropId id, double value) {
  Packet::Message::PKS_ZC_PROPERTY property;
  property.propId = id;
  property.value = value;
  info.ies->properties.Add(property);
}

}  // namespace Tests
