// FocFieldCharMove: moves into the reach of a skill, along a way that the
// client asked for, and by knock-backs.
#include "data/IES/IESClass.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "navigation/Meshwalk/NavMeshQuery.h"
#include "navigation/PathFinder/FindStraightPathParam.h"
#include "navigation/PathFinder/Helper.h"
#include "navigation/PathFinder/NavInfo.h"
#include "rules/ServiceCommon/PropNames.h"
#include "rules/ServiceCommon/TableNames.h"
#include "wire/Packet/Message/Movement.h"
#include "zone/Combat/FocFieldCharBattle.h"
#include "zone/Combat/FocFieldCharMove.h"
#include "zone/Combat/FocNavigator.h"
#include "zone/Combat/FocSkillInventory.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Console/FocTraceLogCollector.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Components::Basic {

using namespace ServiceCommon;
using GameCommon::CasterState;
using PathFinder::NavigationPoint;

// Moves into reach.

double FocFieldCharMove::EvaluateAttackRangeBySkill(float distanceUnit, SkillInstance& skill) {
  // A fixed range of the skill wins and is taken as it is, without distanceUnit. Otherwise the
  // first skill object decides, however many are listed: an AreaMax of 3, a unit of 10 and an
  // AreaOffset of 5 give 3 * 10 + 5 = 35.
  if (skill.ContainsKey(IESNames::PropNames::MaxTargetRange)) return skill.Get(IESNames::PropNames::MaxTargetRange);
  const Seq<Str> objects = skill.SkillObject();
  if (const auto row = objects.empty() ? nullptr : IES::IESTableManager::GetClass("SkillObject", objects[0]))
    return row->Get("AreaMax") * distanceUnit + row->Get("AreaOffset");
  Logger::Log::Debug("ZoneServerLib",
                     "{0}.{1} - None of the 'MaxTargetRange' and 'SkillObject' is defined for skill {2}. target range will be set to 1.",
                     "FocFieldCharMove", "EvaluateAttackRangeBySkill", skill.ClassName());
  return 1;
}

MoveRequestResult FocFieldCharMove::MoveForAttack(int32_t targetHandle, float distanceUnit, double speed) {
  auto skills = Parent()->SkillInventory();
  return MoveForSkill(targetHandle, distanceUnit, skills ? skills->GetNextSkill(0) : nullptr, speed);
}

MoveRequestResult FocFieldCharMove::MoveForSkill(int32_t targetHandle, float distanceUnit, Ptr<SkillInstance> skill, double speed) {
  // The target is captured by handle and looked up on the current map at each call, because the
  // request outlives this method and the target may leave in the meantime.
  const auto find = [targetHandle](FocFieldCharMove& m) -> Ptr<FieldObject> {
    const auto map = static_cast<FocFieldCharMove&>(m).Parent()->CurrentMap();
    return map ? map->GetFieldObject(targetHandle) : nullptr;
  };
  const auto target = find(*this);
  if (!target || !skill) {
    Logger::Log::Debug("ZoneServerLib", target ? "{0}.{1}(of '{2}') - skill was null" : "{0}.{1}(of '{2}') - target was null",
                       "FocFieldCharMove", "MoveForSkill", Parent()->ToString());
    return MoveRequestResult::RequestInvalid;
  }
  const double attackRange = EvaluateAttackRangeBySkill(distanceUnit, *skill) + target->Radius();
  if (target->Position().SqrDistanceTo(Position()) <= attackRange * attackRange) return MoveRequestResult::NoNeedToMove;

  MoveDestRequest request = MakeDefaultMoveDestRequest({target->Position(), 0});
  request.Speed = speed;
  // The chase also ends when the target has left the map.
  request.CompleteCondition = [find, attackRange](FocFieldCharMove& m, const MoveDestRequest&) {
    const auto fo = find(m);
    return !fo || fo->Position().DistanceTo(m.Position()) < attackRange + fo->Radius();
  };
  request.DestinationReselectionCondition = [find](FocFieldCharMove& m) {
    const auto fo = find(m);
    return fo && fo->IsInMove();
  };
  // Looks the target up without a null check, so it relies on the condition above having just
  // returned true.
  request.DestinationReselector = [find](FocFieldCharMove& m) { return NavigationPoint(find(m)->Position(), 0); };
  MoveViaDest(request);
  return MoveRequestResult::Moving;
}

// Requests of clients.

void FocFieldCharMove::OnReceiveMoveDirMsg(const MoveDirMsg& m) {
  if (!Parent()) return;
  FieldObject& fo = *Parent();
  Trace(&fo, "[FCM] OnReceiveMoveDirMsg ");
  if (!fo.CurrentMap() || fo.CurrentMap()->IsAutoField || !fo.IsAbleToMove()) return;
  MoveDirection(m.moveDir);

  const CasterState caster = fo.CasterState();
  const bool isCasting = caster == CasterState::Cast || caster == CasterState::Shot || caster == CasterState::Casting;
  if (fo.IsInAttack() && isCasting) StopMove();
  if (targetMoveDir_ == Vec2::zero) return;
  // The cancel has to come before the type is overwritten: the type tells that a request is still
  // open, and destHandle_ tells the client which one.
  if (currentMovementType_ == MovementRequestType::Dest) MoveDestCancel(destHandle_);
  currentMovementType_ = MovementRequestType::Dir;
  TriggerMove();
}

void FocFieldCharMove::OnReceiveMoveDestMsg(const MoveDestMsg& m, int32_t reqHandle) {
  if (!Parent()) return;
  FieldObject& fo = *Parent();
  Trace(&fo, "[FCM] OnReceiveMoveDestMsg ");
  const bool isAble = fo.CurrentMap() && !fo.CurrentMap()->IsAutoField && fo.IsAbleToMove() && !m.dest.HasInvalidPolyId();
  // The order of the checks matters: MoveRequest uses the current map unchecked, so it may run
  // only once isAble has proved that there is one. A failure is answered with a cancel, so the
  // client isn't left waiting for this handle.
  if (!isAble || (m.useRoundAbout && !MoveRequest(m.dest.PolyId, m.dest.Point))) return MoveDestCancel(reqHandle);
  if (!m.useRoundAbout) subDests_ = {m.dest};
  SetSubDest(reqHandle);
}

bool FocFieldCharMove::MoveRequest(int32_t polyId, Vec3 point) {
  Trace(Parent(), "[FCM] MoveRequest POLY:{0}, POS:{1:F2},{2:F2},{3:F2}", {polyId, point.X, point.Y, point.Z});
  using namespace PathFinder;
  const auto query = Parent()->CurrentMap()->NavInfo()->navMeshQuery;
  Meshwalk::Pathfinding::NavPoint start;
  if (!query || !query->FindNearestPolyWithOutY(Helper::ToVector3(Position()), {0, 50000, 0}, start)) return false;
  // The search keeps the last polygons of a way that is too long for it.
  thread_local FindStraightPathParam way;
  // A way that doesn't begin at the character's own polygon has lost its start and can't be walked
  // from here, so it is refused before subDests_ is touched.
  if (!way.Find(*query, start, {Meshwalk::Pathfinding::PolyId(polyId), Helper::ToVector3(point)}) ||
      way.pathPolyIds.front() != start.Polygon)
    return false;
  subDests_.clear();
  // The corners are copied because the search result is reused by later calls on this thread.
  for (int32_t i = 0; i < way.numOfVerts; ++i) subDests_.emplace_back(Helper::ToVec3(way.pathVerts[i]), way.pathRefs[i].Id);
  return !subDests_.empty();
}

bool FocFieldCharMove::IsNearSubDest(double sqrRange) const {
  return subDestIndex_ < subDests_.size() && subDests_[subDestIndex_].Point2D().SqrDistanceTo(Parent()->Position()) < sqrRange;
}

// 0.06 is a squared distance, so the character must come within about 0.245 of the last corner. An
// empty way has no end to reach and gives false.
bool FocFieldCharMove::IsAtEndOfWay() const { return IsLastSubDest() && IsNearSubDest(0.06); }

// Advances the index as a side effect. With three corners and the index at 0, calls give corners 1
// and 2, then destination_ with the index left at 2.
NavigationPoint FocFieldCharMove::NextSubDest() { return IsLastSubDest() ? destination_ : subDests_[++subDestIndex_]; }

void FocFieldCharMove::SetSubDest(int32_t reqHandle) {
  Trace(Parent(), "[FCM] SetSubDest H:{0}", {reqHandle});
  // The functions are only called for this component.
  static constexpr auto self = [](FocFieldCharMove& m) -> FocFieldCharMove& { return static_cast<FocFieldCharMove&>(m); };
  // An inner corner counts as reached within the character's radius, so a radius of 4 passes at a
  // squared distance below 16. The last one is left to the check of IsAtEndOfWay.
  static constexpr auto isAtCorner = [](FocFieldCharMove& move) {
    const double radius = move.Parent()->Radius();
    return !move.IsLastSubDest() && move.IsNearSubDest(radius * radius);
  };
  const auto isAtEnd = [](FocFieldCharMove& m, const MoveDestRequest&) { return self(m).IsAtEndOfWay(); };

  // Needs at least one corner, as front() is read below; both branches of OnReceiveMoveDestMsg see
  // to that.
  subDestIndex_ = 0;
  MoveDestRequest request;
  request.reqHandle = reqHandle;
  request.Speed = Parent()->MoveSpeed();
  request.Dest = subDests_.front();
  // A character that has stopped short of a corner sets out for it again.
  request.DestinationReselectionCondition = [](FocFieldCharMove& m) { return isAtCorner(self(m)) || self(m).HasStopped(); };
  // Only a reached corner moves the index on; after a stop the same destination is handed out
  // again.
  request.DestinationReselector = [](FocFieldCharMove& m) { return isAtCorner(self(m)) ? self(m).NextSubDest() : m.Destination(); };
  request.NoNeedToMoveCondition = isAtEnd;
  request.OnMove = [](FocFieldCharMove& m) { m.LookWhereYouAreGoing(&m); };
  request.CompleteCondition = isAtEnd;
  // The handle is captured by value, so the reply names this request even if a later one has
  // changed destHandle_.
  request.OnComplete = [reqHandle](FocFieldCharMove& m) {
    self(m).CurrentMovementType(MovementRequestType::None);
    Packet::Message::PKS_ZC_FIELDOBJECT_MOVEDEST_COMPLETE complete;
    complete.reqHandle = reqHandle;
    self(m).Parent()->SendPacket(complete);
  };
  request.NextPoint = [](FocFieldCharMove& m) { return self(m).NextSubDest(); };
  // The corners may have been cleared since the request was made; the character's own position is
  // then used.
  request.LastDestPoint = [](FocFieldCharMove& m) {
    const auto& corners = self(m).subDests_;
    return corners.empty() ? NavigationPoint(m.Position(), 0) : corners.back();
  };
  MoveViaDest(request);
}

// Knock-backs.

Vec2 FocFieldCharMove::InitKnockBack(double& duration) {
  duration = 0;
  const auto battle = Parent()->Battle();
  if (!battle) return {};
  StopMove();
  Vec2 offset;
  // Pushes add up as distances, and the longest one sets the duration. 10 along X for 0.5 and 4
  // along X for 1 give an offset of 9 over 1, so the navigator gets a velocity of 9. Spent pushes
  // are skipped.
  for (const auto& push : battle->KnockbackVel) {
    if (push.duration <= 0) continue;
    offset = offset + push.velocity.XZ() * push.duration;
    duration = std::max(duration, push.duration);
  }
  auto navigator = Parent()->Navigator();
  if (duration > 0 && navigator) navigator->SetMoveVelocity(offset / duration, "Knockback");
  return Position() + offset;
}

bool FocFieldCharMove::UpdateKnockBack(double deltaTime) {
  auto battle = Parent()->Battle();
  if (!battle || !Parent()->Navigator()) return true;
  // Stays true only if no push had time left when the frame began. The frame that uses up the last
  // one therefore still returns false: a push of 0.1 with frames of 0.06 is over in the third
  // call.
  bool isOver = true;
  for (auto& push : battle->KnockbackVel) {
    if (push.duration <= 0) continue;
    push.duration -= deltaTime;
    isOver = false;
  }
  UpdateMove();
  return isOver;
}

}  // namespace ZoneServerLib::Components::Basic
