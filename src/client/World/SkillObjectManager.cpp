/*
 * Moves the objects of skills and keeps the areas that are about to be hit. A spawn packet becomes
 * a SkillObjectInfo, and from it SkillObject::Update computes the position anew each time, from
 * the start and the elapsed time. Objects leave in two steps: RemoveByHandle and Update put them
 * on a removal list, and UpdateRemove takes them out of Objs. Areas are kept apart, by key, and
 * serve as hit tests for a target.
 */
#include "client/World/SkillObjectManager.h"

#include <algorithm>

#include "client/Session/Client.h"
#include "client/Session/WorldClock.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTable.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/Collision.h"
#include "foundation/Util/MATH.h"
#include "wire/Packet/Message/Combat.h"

namespace ClientLib {

using Events::SkillAreaDrawEventArgs;
using Util::Vec2;
namespace Collision = Util::Collision;

namespace {

// A missing table or an unknown class gives an empty list, so the object simply has no events.
IES::RowList EventsOf(const SkillObjectInfo& info) {
  const auto table = IES::IESTableManager::GetTable("SkillObjectEvent");
  return table && info.IESClass ? table->GetByCategory(info.IESClass->GetStringOrDefault("EventName")) : IES::RowList(empty);
}

// The centre is moved along the facing first: an offset of 2 with a facing of (0, 1) puts it 2
// higher. The facing should have length 1, or the offset is scaled with it. An unknown shape
// contains nothing.
bool Contains(const SkillAreaDrawEventArgs& area, Vec2 lookDir, Vec2 targetPos, double targetRadius) {
  const Vec2 center = area.AreaPos + lookDir * area.AreaOffset;
  if (area.AreaShape == "circle") return Collision::IsInCircle(center, area.AreaMin, area.AreaMax, targetPos, targetRadius);
  if (area.AreaShape == "fan")
    return Collision::IsInFan(center, lookDir, targetPos, targetRadius, area.AreaMin, area.AreaMax, area.AreaAngle);
  // The turn is added in degrees and converted afterwards: a facing of 90 and an AreaAngle of 45
  // give 135 degrees, handed on in radians.
  return area.AreaShape == "rectangle" &&
         Collision::IsInSquare(center, targetPos, targetRadius, area.AreaMin, area.AreaMax, area.AreaWidth,
                               Util::MATH::AngleToRadian(Util::MATH::VecToDegree(lookDir) + area.AreaAngle));
}

}  // namespace

// Skill objects.

SkillObjectInfo::SkillObjectInfo(const Packet::Message::PKS_ZC_SKILLOBJECT_SPAWNED& pks)
    : OwnerHandle(pks.ownerHandle),
      Handle(pks.handle),
      LifeTime(pks.remainLifeTime),
      TargetHandle(pks.targetHandle),
      StartPos(pks.sx, pks.sy),
      FiredAngle(pks.firedAngle),
      ClassId(pks.classId),
      IESClass(IES::IESTableManager::GetClass("SkillObject", pks.classId)),
      Timestamp(pks.timestamp) {
  // The ground position is set only if both coordinates were sent.
  if (pks.gx && pks.gy) GroundPos = Vec2(*pks.gx, *pks.gy);
  // With an unknown class the movement fields keep their defaults. The empty MoveType matches no
  // branch in SkillObject::Update, so the object stays at its start until its life is over.
  if (!IESClass) {
    Logger::Log::Error("SkillObjectInfo", "Invalid SkillObject ClassId: {0}", ClassId);
    return;
  }
  MoveType = IESClass->GetStringOrDefault("MoveType");
  Xt = IESClass->GetStringOrDefault("Xt");
  Yt = IESClass->GetStringOrDefault("Yt");
  XAmp = IESClass->GetOrDefault("XAmp");
  YAmp = IESClass->GetOrDefault("YAmp");
  Speed = IESClass->GetOrDefault("Speed");
  ParabolaRatio = IES::GetVec3(*IESClass, "ParabolaRatio");
  MoveEasingType = IESClass->GetEnumOrDefault("MoveEasingType", Util::EasingType::Linear);
  MoveEasingFlag = IESClass->GetEnumOrDefault("MoveEasingFlag", Util::EasingFlag::In);
}

SkillObject::SkillObject(const SkillObjectInfo& info, Client& client)
    : Info(info), SkillEventList(EventsOf(info)), Pos(info.StartPos), client_(client) {}

void SkillObject::Update() {
  // Measured from the announced timestamp rather than summed up, so uneven frames cause no drift
  // and an object that is announced late starts further along its way.
  elapsedTime = client_.Clock->Now() - Info.Timestamp;
  if (Info.MoveType == "move") {
    using GameCommon::SkillObjectHelper::CalcDisp;
    // The share of the life that has passed: 1 second of 4 gives 0.25. The displacement is worked
    // out along the axes and then turned by the fired angle.
    const double t = elapsedTime / Info.LifeTime;
    Pos = Info.StartPos + Vec2(CalcDisp(t, Info.Xt) * Info.XAmp, CalcDisp(t, Info.Yt) * Info.YAmp).RotateAntiClockwise(Info.FiredAngle);
  } else if (Info.MoveType == "arrive" || Info.MoveType == "fire") {
    // Towards the target and past it, or just ahead.
    Ptr<FieldObject> target;
    if (Info.MoveType == "arrive") target = client_.GetFieldObject(Info.TargetHandle);
    // The direction is taken anew from the start to where the target is now, so the whole line
    // swings as the target moves. Once the target is gone, the fired angle takes over. A speed of
    // 10 after 0.5 seconds gives 5 units from the start.
    const Vec2 way = target ? (target->Position() - Info.StartPos).Normalize() : Vec2::right.RotateAntiClockwise(Info.FiredAngle);
    Pos = Info.StartPos + way * (Info.Speed * elapsedTime);
  } else if (Info.MoveType == "attach") {
    // If the owner is gone, the object keeps its last position.
    if (const auto owner = client_.GetFieldObject(Info.OwnerHandle)) Pos = owner->Position();
  }
}

void SkillObjectManager::Add(const SkillObjectInfo& info) {
  if (!FindSkillObject(info.Handle)) Objs.push_back(Ref<SkillObject>::New(info, client_));
}

Ptr<SkillObject> SkillObjectManager::FindSkillObject(int32_t handle) const {
  const auto found = std::ranges::find(Objs, handle, [](const auto& object) { return object->Info.Handle; });
  return found == Objs.end() ? nullptr : Ptr<SkillObject>(*found);
}

// Until UpdateRemove runs, the object can still be found, and Add still refuses a new one with the
// same handle.
void SkillObjectManager::RemoveByHandle(int32_t handle) {
  const auto found = std::ranges::find(Objs, handle, [](const auto& object) { return object->Info.Handle; });
  if (found != Objs.end()) removeList_.push_back(*found);
}

void SkillObjectManager::UpdateRemove(double) {
  // The list is emptied before the loop. An object may be on it twice, by handle and by age; the
  // second erase then finds nothing.
  for (const auto& object : std::exchange(removeList_, {})) std::erase(Objs, object);
}

void SkillObjectManager::Update(double) {
  for (const auto& object : Objs) {
    object->Update();
    // Only noted here, since erasing from Objs would upset the loop that walks it.
    if (object->CheckLifeTime()) removeList_.push_back(object);
  }
  for (const auto& [key, area] : SkillAreaList)
    if (area.TotalHitTime() < client_.Clock->Now()) SkillAreaList.Remove(key);
}

void SkillObjectManager::Clear() {
  Objs.clear();
  // This list holds references too, so leaving it filled would keep the removed objects alive.
  removeList_.clear();
  SkillAreaList.clear();
}

// Areas.

void SkillObjectManager::AddSkillAreaDrawEvent(const Packet::Message::PKS_CC_SKILL_AREA_SHOW& pks) {
  // The first area with a key stays and a repeat is ignored. The start is the moment of arrival:
  // at 100 with a HitTime of 1.5, TotalHitTime is 101.5. LookDir isn't filled in, so the hit test
  // takes the facing from its caller.
  SkillAreaList.TryAdd(pks.SkillObjKey, SkillAreaDrawEventArgs{.SkillObjKey = pks.SkillObjKey,
                                                               .OwnerHandle = pks.OwnerHandle,
                                                               .AreaShape = pks.AreaShape,
                                                               .AreaMin = pks.AreaMin,
                                                               .AreaMax = pks.AreaMax,
                                                               .AreaOffset = pks.AreaOffset,
                                                               .AreaWidth = pks.AreaWidth,
                                                               .AreaAngle = pks.AreaAngle,
                                                               .StartTime = client_.Clock->Now(),
                                                               .HitTime = pks.HitTime,
                                                               .AreaPos = {pks.AreaPosX, pks.AreaPosY},
                                                               .CreateIndex = pks.CreateIndex});
}

// Gives the first match in the list's order. The result points to the entry in SkillAreaList, so
// it mustn't be kept after that area is removed.
Ptr<const SkillAreaDrawEventArgs> SkillObjectManager::IsTargetOnTheSkillArea(int32_t ownerHandle, Vec2 ownerLookDir, Vec2 targetPos,
                                                                             double targetRadius) const {
  for (const auto& [key, area] : SkillAreaList)
    if (area.OwnerHandle == ownerHandle && Contains(area, ownerLookDir, targetPos, targetRadius)) return &area;
  return nullptr;
}

}  // namespace ClientLib
