// Objects made from rows of data tables, as the zone keeps the client's copies up to date.
#pragma once

#include "base/Dict.h"
#include "base/Enum.h"
#include "base/Fields.h"
#include "base/Seq.h"
#include "rules/GameCommon/Fwd.h"
#include "wire/Packet/PKS_BASE.h"

namespace Packet::Message {

struct PKS_ZC_PROPERTY : PKS_BASE {
  GameCommon::EPropId propId{};
  double value{};
  FIELDS(propId, value)
  PKS_ZC_PROPERTY() = default;
  PKS_ZC_PROPERTY(GameCommon::EPropId id, double amount) : propId(id), value(amount) {}
  // By id: below 0, 0 or above 0.
  int32_t CompareTo(const PKS_ZC_PROPERTY& other) const { return static_cast<int32_t>(propId) - static_cast<int32_t>(other.propId); }
  Str ToString() const override;
};

// An object made from a table's row, with the properties that differ from it or that changed.
struct PKS_ZC_IESOBJECT : PKS_BASE {
  GameCommon::EIdspace idspace{};
  int32_t handle{}, classid{};
  Seq<PKS_ZC_PROPERTY> properties{empty};
  FIELDS(idspace, handle, classid, properties)
};

// ownerHandle: the field object that holds it.
struct PKS_ZC_IESOBJECT_ADD : PKS_BASE {
  int32_t ownerHandle{};
  Ref<PKS_ZC_IESOBJECT> obj;
  FIELDS(ownerHandle, obj)
  Str ToString() const override;
};

struct PKS_ZC_IESOBJECT_UPDATE : PKS_BASE {
  int32_t ownerHandle{};
  Ref<PKS_ZC_IESOBJECT> obj;
  FIELDS(ownerHandle, obj)
  Str ToString() const override;
};

struct PKS_ZC_IESOBJECT_REMOVE : PKS_BASE {
  int32_t ownerHandle{}, objHandle{};
  GameCommon::EIdspace idspace{};
  int32_t ObjClassId{};
  FIELDS(ownerHandle, objHandle, idspace, ObjClassId)
  Str ToString() const override;
};

// Load: part of the list sent when the player enters the world.
struct PKS_ZC_IESOBJECT_ADD_LIST : PKS_BASE {
  int32_t ownerHandle{};
  Seq<PKS_ZC_IESOBJECT> objects{empty};
  bool Load{};
  FIELDS(ownerHandle, objects, Load)
};

struct PKS_ZC_IESOBJECT_UPDATE_LIST : PKS_BASE {
  int32_t ownerHandle{};
  Seq<PKS_ZC_IESOBJECT> objects{empty};
  FIELDS(ownerHandle, objects)
};

struct PKS_ZC_IESOBJECT_REMOVE_LIST : PKS_BASE {
  struct Obj {
    int32_t OwnerHandle{}, ObjHandle{}, ObjClassId{};
    FIELDS(OwnerHandle, ObjHandle, ObjClassId)
  };
  Dict<GameCommon::EIdspace, Seq<Obj>> RemoveList{empty};
  FIELDS(RemoveList)
};

// By property name.
struct PKS_ZC_FAMILY_PROPERTY_UPDATE : PKS_BASE {
  Dict<Str, int32_t> Properties;
  FIELDS(Properties)
};

// FAMILY_POINT: the family's total experience; STORAGE_EXTEND: class id of the storage's extension step.
struct PKS_ZC_FAMILY_PROPERTY_CHANGE : PKS_BASE {
  ENUM(Property, int32_t, FAMILY_POINT, FAMILY_HONOR, STORAGE_EXTEND);
  Property Key{};
  uint64_t Value{};
  FIELDS(Key, Value)
};

// For logs: a line for each property.
Str PropertyLines(const Seq<PKS_ZC_PROPERTY>& properties);

}  // namespace Packet::Message
