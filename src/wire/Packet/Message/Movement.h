// Movement, action states and touching things.
#pragma once

#include "base/Fields.h"
#include "base/Seq.h"
#include "wire/Packet/Message/Combat.h"
#include "wire/Packet/PKS_BASE.h"

namespace Packet::Message {

// destY is the height; destPolyId the polygon of the navigation mesh there. useRoundabout: find a way round, else go
// straight. The answers carry reqHandle back.
struct PKS_CZ_FIELDOBJECT_MOVEDEST : PKS_BASE {
  float destX{}, destY{}, destZ{};
  int32_t destPolyId{};
  bool useRoundabout{};
  int32_t reqHandle{};
  FIELDS(destX, destY, destZ, destPolyId, useRoundabout, reqHandle)
};

struct PKS_CZ_FIELDOBJECT_STOP_MOVEDEST : PKS_BASE {
  NO_FIELDS
};

struct PKS_CZ_FIELDOBJECT_JUMP_REQUEST : PKS_BASE {
  NO_FIELDS
};

struct PKS_CZ_FIELDOBJECT_WARPDEST : PKS_BASE {
  float x{}, y{}, lookX{}, lookY{};
  FIELDS(x, y, lookX, lookY)
};

// A new direction while moving by direction.
struct PKS_CZ_FIELDOBJECT_MOVEDIR : PKS_BASE {
  float dx{}, dy{};
  FIELDS(dx, dy)
  Str ToString() const override;
};

// Starts moving by direction, or stops with 0, 0. x, y: where the client sees its player.
struct PKS_CZ_FIELDOBJECT_MOVEDIR_START : PKS_BASE {
  float dx{}, dy{}, x{}, y{};
  FIELDS(dx, dy, x, y)
};

struct PKS_CZ_FIELDOBJECT_LOOKDIR : PKS_BASE {
  float lx{}, ly{};
  FIELDS(lx, ly)
};

// The player touched objects. targetCurrQuestId: its current quest or that one's active step, 0 for none.
struct PKS_CZ_FIELDOBJECT_TRIGGER : PKS_BASE {
  Seq<int32_t> targetHandles{empty};
  int32_t targetCurrQuestId{};
  FIELDS(targetHandles, targetCurrQuestId)
};

// The player entered an area of the map's fog.
struct PKS_CZ_MAPFOG_TRIGGER : PKS_BASE {
  int32_t mapFogGroupId{};
  double positionX{}, positionY{};
  FIELDS(mapFogGroupId, positionX, positionY)
};

// AttachedDummyOrder: index of the attachment point on the caster.
struct PKS_ZC_FIELDOBJECT_STATE_INFO_ATTACHED : PKS_BASE {
  int32_t AttachCasterHandle{}, AttachedBuffClassId{}, AttachedDummyOrder{};
  FIELDS(AttachCasterHandle, AttachedBuffClassId, AttachedDummyOrder)
};

// action is an ACTIONFSMSTATE; the details belong to ATTACK and ATTACHED, killerHandle to DEAD.
struct PKS_ZC_FIELDOBJECT_ACTIONFSM : PKS_BASE {
  int32_t handle{};
  double timestamp{};
  int32_t action{};
  Ref<PKS_ZC_FIELDOBJECT_STATE_INFO_ATTACK> attack_info;
  Ref<PKS_ZC_FIELDOBJECT_STATE_INFO_ATTACHED> attached_info;
  int32_t killerHandle{};
  FIELDS(handle, timestamp, action, attack_info, attached_info, killerHandle)
  Ref<PKS_BASE> Clone() override;
  Str ToString() const override;
};

// moveType: moving. dx, dy: not a direction but the destination, 0 without one.
struct PKS_ZC_FIELDOBJECT_MOVE_INFO : PKS_BASE {
  int32_t handle{};
  double timestamp{};
  bool moveType{};
  float x{}, y{}, dx{}, dy{};
  FIELDS(handle, timestamp, moveType, x, y, dx, dy)
  Str ToString() const override;
};

struct PKS_ZC_FIELDOBJECT_MOVEDEST_COMPLETE : PKS_BASE {
  int32_t reqHandle{};
  FIELDS(reqHandle)
};

// x, y: where the player stopped.
struct PKS_ZC_FIELDOBJECT_MOVEDEST_CANCEL : PKS_BASE {
  int32_t reqHandle{};
  float x{}, y{};
  FIELDS(reqHandle, x, y)
};

struct PKS_ZC_FIELDOBJECT_LOOK : PKS_BASE {
  int32_t handle{};
  float lookX{}, lookY{};
  double timestamp{};
  FIELDS(handle, lookX, lookY, timestamp)
};

// The object was put elsewhere without a move.
struct PKS_ZC_FIELDOBJECT_MOVEFSM_RESET : PKS_BASE {
  Ref<PKS_ZC_FIELDOBJECT_MOVE_INFO> MoveInfo;
  double sec_throttle{};
  FIELDS(MoveInfo, sec_throttle)
};

// A forced move along an easing curve; DistY is the height.
struct PKS_ZC_FIELDOBJECT_FIXEDMOVE_INFO : PKS_BASE {
  int32_t Handle{};
  double StartX{}, StartY{}, LookdirX{}, LookdirY{};
  float DistX{}, DistY{}, DistZ{}, Duration{};
  int32_t EasingType{}, EasingFlag{};
  FIELDS(Handle, StartX, StartY, LookdirX, LookdirY, DistX, DistY, DistZ, Duration, EasingType, EasingFlag)
};

// An object responds to the player.
struct PKS_ZC_FIELDOBJECT_TRIGGER : PKS_BASE {
  int32_t handleOfRespondent{};
  FIELDS(handleOfRespondent)
};

}  // namespace Packet::Message
