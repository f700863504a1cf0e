// Projectiles and other objects of skills, and the areas that skills are about to hit. Their place follows from how the
// zone has announced them.
#pragma once

#include <optional>
#include <vector>

#include "base/OrderedMap.h"
#include "client/Fwd.h"
#include "data/IES/IESClass.h"
#include "foundation/Util/Easing.h"
#include "foundation/Util/Vec3.h"

namespace Packet::Message {
struct PKS_CC_SKILL_AREA_SHOW;
struct PKS_ZC_SKILLOBJECT_SPAWNED;
}  // namespace Packet::Message

namespace ClientLib {

// How the zone has announced it, with what its row of "SkillObject" says.
struct SkillObjectInfo {
  int32_t OwnerHandle, Handle;
  double LifeTime;  // seconds
  int32_t TargetHandle;
  std::optional<Util::Vec2> GroundPos;
  Util::Vec2 StartPos;
  double FiredAngle;  // radians
  int32_t ClassId;
  Ptr<IES::IESClass> IESClass;
  double Timestamp;  // of the zone's clock

  Str MoveType = "", Xt = "", Yt = "";
  double XAmp = 0, YAmp = 0, Speed = 0;
  Util::Vec3 ParabolaRatio;
  Util::EasingType MoveEasingType{};
  Util::EasingFlag MoveEasingFlag{};

  explicit SkillObjectInfo(const Packet::Message::PKS_ZC_SKILLOBJECT_SPAWNED& pks);
};

class SkillObject {
 public:
  const SkillObjectInfo Info;
  const IES::RowList SkillEventList;  // rows of "SkillObjectEvent"
  Util::Vec2 Pos;
  double elapsedTime = 0;  // by the zone's clock

  SkillObject(const SkillObjectInfo& info, Client& client);
  void Update();
  bool CheckLifeTime() const { return elapsedTime > Info.LifeTime; }

 private:
  Client& client_;
};

namespace Events {
// Where a skill object is about to hit.
struct SkillAreaDrawEventArgs {
  Str SkillObjKey;
  int32_t OwnerHandle = 0;
  Str AreaShape;                                                  // "fan", "rectangle" or "circle"
  float AreaMin = 0, AreaMax = 0, AreaOffset = 0, AreaWidth = 0;  // the offset lies along the owner's facing
  float AreaAngle = 0;   // degrees: how wide a fan opens, or how far a rectangle is turned from the owner's facing
  double StartTime = 0;  // of the client's clock
  float HitTime = 0;     // seconds from then on
  Util::Vec2 AreaPos;
  int32_t CreateIndex = 0;
  Util::Vec2 LookDir;

  double TotalHitTime() const { return StartTime + HitTime; }
};
}  // namespace Events

class SkillObjectManager {
 public:
  explicit SkillObjectManager(Client& client) : client_(client) {}

  std::vector<Ref<SkillObject>> Objs;
  OrderedMap<Str, Events::SkillAreaDrawEventArgs> SkillAreaList;  // by key

  // Unless there is one with that handle.
  void Add(const SkillObjectInfo& info);
  Ptr<SkillObject> FindSkillObject(int32_t handle) const;
  // With the next frame.
  void RemoveByHandle(int32_t handle);
  void Update(double dtSec);
  void UpdateRemove(double dtSec);
  void Clear();

  // Unless there is one with that key.
  void AddSkillAreaDrawEvent(const Packet::Message::PKS_CC_SKILL_AREA_SHOW& pks);
  // The owner's area that the circle reaches into, or null.
  Ptr<const Events::SkillAreaDrawEventArgs> IsTargetOnTheSkillArea(int32_t ownerHandle, Util::Vec2 ownerLookDir, Util::Vec2 targetPos,
                                                                   double targetRadius) const;
  Ptr<const Events::SkillAreaDrawEventArgs> TryGetSkillArea(std::string_view key) const { return SkillAreaList.Find(key); }

 private:
  Client& client_;
  std::vector<Ref<SkillObject>> removeList_;
};

}  // namespace ClientLib
