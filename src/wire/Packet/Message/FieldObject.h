// Field objects around the player, as they come into view, change and leave.
#pragma once

#include "base/Fields.h"
#include "base/Seq.h"
#include "rules/GameCommon/Fwd.h"
#include "wire/Packet/Message/Character.h"
#include "wire/Packet/Message/DataObject.h"
#include "wire/Packet/Message/Movement.h"
#include "wire/Packet/PKS_BASE.h"

namespace Packet::Message {

// Properties that others see, in PKS_ZC_FIELDOBJECT_INFO; alone, those that changed.
struct PKS_ZC_FIELDOBJECT_IES : PKS_BASE {
  int32_t handle{};
  Seq<PKS_ZC_PROPERTY> properties{empty};
  FIELDS(handle, properties)
  Str ToString() const override;
};

// factionId 0: none, then the object's "Faction" or "Neutral" holds.
struct PKS_ZC_FIELDOBJECT_FACTION : PKS_BASE {
  int32_t handle{}, factionId{};
  FIELDS(handle, factionId)
};

// Objects that are partners share a PartnerID; 0: none.
struct PKS_ZC_FIELDOBJECT_PARTNERID : PKS_BASE {
  int32_t Handle{}, PartnerID{};
  FIELDS(Handle, PartnerID)
};

// All that the character visibly wears.
struct PKS_ZC_FIELDOBJECT_EQUIPMENTS : PKS_BASE {
  struct SlotInfo {
    int32_t slotId{}, itemId{}, reinforce{}, level{}, durability{}, itemHandle{};
    FIELDS(slotId, itemId, reinforce, level, durability, itemHandle)
  };
  int32_t handle{};
  Seq<SlotInfo> slots{empty};
  FIELDS(handle, slots)
};

// obj is null when no companion is equipped.
struct PKS_ZC_FIELDOBJECT_EQUIPMENTS_COMPANION : PKS_BASE {
  int32_t OwnerHandle{};
  Ref<PKS_ZC_IESOBJECT> obj;
  FIELDS(OwnerHandle, obj)
};

// customize is the text from which the client builds the character's looks.
struct PKS_ZC_FIELDOBJECT_INFO_PC : PKS_BASE {
  int32_t handle{};
  Str name;
  int32_t gender{}, charTitleId{};
  Str customize, FamilyName, GuildName;
  int32_t GuildEmblemIdx{};
  Str WorldName;
  Ref<PKS_ZC_FIELDOBJECT_EQUIPMENTS> equipments;
  Ref<PKS_ZC_FIELDOBJECT_EQUIPMENTS_COMPANION> EquipmentCompanion;
  FIELDS(handle, name, gender, charTitleId, customize, FamilyName, GuildName, GuildEmblemIdx, WorldName, equipments, EquipmentCompanion)
};

// Everything about an object that comes into view. playerInfo is there for characters only.
struct PKS_ZC_FIELDOBJECT_INFO : PKS_BASE {
  int32_t handle{};
  GameCommon::EIdspace idspace{};
  int32_t classid{};
  Ref<PKS_ZC_FIELDOBJECT_ACTIONFSM> action;
  Ref<PKS_ZC_FIELDOBJECT_MOVE_INFO> MoveInfo;
  Ref<PKS_ZC_FIELDOBJECT_LOOK> lookInfo;
  Ref<PKS_ZC_FIELDOBJECT_IES> ies;
  Ref<PKS_ZC_FIELDOBJECT_STANCE_INFO> stanceInfo;
  Ref<PKS_ZC_FIELDOBJECT_FACTION> factionInfo;
  Ref<PKS_ZC_FIELDOBJECT_PARTNERID> PartnerInfo;
  Ref<PKS_ZC_FIELDOBJECT_INFO_PC> playerInfo;
  FIELDS(handle, idspace, classid, action, MoveInfo, lookInfo, ies, stanceInfo, factionInfo, PartnerInfo, playerInfo)
  Str ToString() const override;
};

// Objects that came into the player's view, and those that left it; apply removals first. The client objects are the equipped
// companions and kupoles of other players.
struct PKS_ZC_VIEW_REFRESH : PKS_BASE {
  Seq<PKS_ZC_FIELDOBJECT_INFO> addList{empty};
  Seq<int32_t> removedObjectHandleList{empty}, RemovedClientObjectHandleList{empty};
  Seq<PKS_ZC_IESOBJECT_ADD> AddClientObjectHandleList{empty};
  FIELDS(addList, removedObjectHandleList, RemovedClientObjectHandleList, AddClientObjectHandleList)
};

struct PKS_ZC_FIELDMAP_IES_PROPERTY : PKS_BASE {
  Str name;
  float value{};
  FIELDS(name, value)
};

// ClassId: the zone's.
struct PKS_ZC_FIELDMAP_IES : PKS_BASE {
  int32_t ClassId{};
  Seq<PKS_ZC_FIELDMAP_IES_PROPERTY> Properties{empty};
  FIELDS(ClassId, Properties)
};

// DoNotSyncPos: the movie itself places the player's character.
struct PKS_ZC_FIELDOBJECT_MOVIE : PKS_BASE {
  Str MovieName;
  int32_t MovieHandle{};
  bool DoNotSyncPos{};
  FIELDS(MovieName, MovieHandle, DoNotSyncPos)
};

struct PKS_ZC_FIELDOBJECT_LEAVE : PKS_BASE {
  int32_t handle{};
  FIELDS(handle)
};

}  // namespace Packet::Message
