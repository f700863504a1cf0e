// The player's potions; where the skills of an object will hit, and the targets of the player's skills.
#include <algorithm>
#include <cmath>

#include "base/Format.h"
#include "client/Account/ItemInventory.h"
#include "client/Control/AutoCombatSetting.h"
#include "client/Control/SkillManager.h"
#include "client/Control/Targeting.h"
#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Stowlet/DefinitionWord.h"
#include "foundation/Stowlet/Kv7InternalStorage.h"
#include "foundation/Util/MATH.h"
#include "wire/Packet/Message/Combat.h"

namespace ClientLib {

using Util::Vec2;
namespace PotionSlot = Stowlet::DefinitionWord::PotionSlot;
namespace MATH = Util::MATH;

namespace {

// A shorter list's last entry holds for the rest.
template <class T>
T EntryOr(const Seq<T>& list, size_t index, T none) {
  // With {0.2, 0.5}, index 0 gives 0.2, and index 4 is cut to 1 and gives 0.5. An empty list gives
  // none, which also keeps size() - 1 from wrapping round.
  return list.empty() ? none : list[std::min(index, list.size() - 1)];
}

// Each part becomes a float before the addition, so the last digits can differ from a sum made in
// double.
float Sum(double a, double b) { return static_cast<float>(a) + static_cast<float>(b); }

}  // namespace

// Potions.

void FieldObject::UsePotion() {
  if (!IsMyPlayer() || !IsAlive()) return;
  const AutoCombatSetting& setting = *client_.PlayerAutoCombatSetting;
  // The limit itself counts: of 2000 HP at a ratio of 30, the potion is drunk at 600 or less.
  if (MaxHP() * static_cast<float>(setting.HpPotionUsageCondition_HpRatio) / 100 >= HP()) DrinkPotion("0", "HealingPotionCategory");
  const int32_t mpRatio = setting.MpPotionUsageCondition_MpRatio;  // 0: never, even with none left
  // Of who has just come into a land it isn't known yet.
  if (mpRatio > 0 && ContainsKey(PropNames::MP) && MaxMP() * mpRatio / 100.0 >= MP()) DrinkPotion("1", "MPPotionCategory");
}

// The one in the slot; if nothing was chosen, the first of its kind.
void FieldObject::DrinkPotion(const char* slot, const char* categoryKey) {
  const Str held = Globals::Stowlet().GetString(Stowlet::EKeyType::Object, Format("{0}{1}", PotionSlot::Save, slot));
  // The part after the last '/'. Without one, rfind gives npos, which wraps to 0 when 1 is added,
  // so the whole string is the name; an empty string stays empty.
  Str name = held.view().substr(held.view().rfind('/') + 1);
  if (const Str category = GetStringOrDefault(categoryKey); name.empty() && !category.empty())
    if (const IES::RowList potions = IES::IESTableManager::GetByCategory("Item", category); !potions.empty())
      name = potions[0]->ClassName();
  const auto item = name.empty() ? nullptr : client_.ItemInventory->FindByClassName(name);
  // A potion that has run out may still be listed, with a count of 0, and isn't used.
  if (item && item->StackCount() != 0) client_.ItemInventory->UseConsumeItem(item);
}

// Areas.

Vec2 FieldObject::CalcSkillEndPos(std::string_view shape, double areaMax, Vec2 start, Vec2 direction) {
  // A circle stays at its start. From (0, 0) towards (1, 0) with an areaMax of 5 a fan ends at (5,
  // 0). A rectangle takes its direction by way of an angle, so the length of the vector given
  // doesn't count there.
  if (shape == "circle") return start;
  if (shape == "fan") return start + direction * areaMax;
  if (shape == "rectangle") return start + MATH::AngleToVec(MATH::VecToDegree(direction)) * areaMax;
  return {};
}

void FieldObject::InitSkillArea() {
  // Needs a current attack; the skill is read from it without a test.
  const SkillInstance& skill = *CurrentAttackInstance;
  if (skill.SkillType != GameCommon::ESkillType::ActiveSkillAttack) return;
  if (!skill.GetBoolOrDefault("AreaVisible") && !client_.SkillManager->SkillInven.CheatSkillAreaActivate) return;

  // The names decide how many areas there are. The other lists are matched by index through
  // EntryOr and may be shorter or empty.
  const Seq<Str> names = skill.SkillObjects();
  const Seq<int32_t> angles = skill.SkillObjectAngles(), directions = skill.SkillObjectDirections();
  const Seq<double> distances = skill.SkillObjectDists();
  for (size_t i = 0; i < names.size(); ++i) {
    // Takes the place of a row that isn't found, so that the reads below get their defaults
    // without a test at each.
    static const Ref<IESClass> kNoRow = Ref<IESClass>::New();
    Ref<IESClass> row = IES::IESTableManager::GetClass("SkillObject", names[i]);
    if (!row) row = kNoRow;
    const Str shape = row->GetStringOrDefault("AreaShape");
    if (shape == "none") continue;

    // Counted from the start of the cast: 0.5 of casting and a hit 0.3 later give 0.8. Without hit
    // times it is the casting alone.
    const double hitTime = skill.CastingDuration() + EntryOr(DelayedAnimEvent.HitTimeArray, i, 0.0);
    // Stays zero unless both angles and distances are given. Angles are relative to the look
    // direction: an entry of 30 with a look angle of 90 points to 120.
    Vec2 offset;
    if (!angles.empty() && !distances.empty())
      offset = MATH::AngleToVec(EntryOr(angles, i, 0) + MATH::VecToAngleInt(lookDir_)) * EntryOr(distances, i, 0.0);
    const Vec2 place = skill.MovementData ? PlaceAfterMove(skill, offset, hitTime) : skill.Position + offset;

    Packet::Message::PKS_CC_SKILL_AREA_SHOW area;
    area.OwnerHandle = Handle;
    area.AreaShape = shape;
    area.AreaMin = Sum(row->GetOrDefault("AreaMin"), skill.AddAreaMin());
    area.AreaMax = Sum(row->GetOrDefault("AreaMax"), skill.AddAreaMax());
    area.AreaOffset = Sum(row->GetOrDefault("AreaOffset"), skill.AddAreaOffset());
    area.AreaWidth = static_cast<float>(row->GetOrDefault("AreaWidth"));
    // A direction listed by the skill takes the place of the row's own angle.
    area.AreaAngle =
        directions.empty() ? static_cast<float>(row->GetOrDefault("AreaAngle")) : static_cast<float>(EntryOr(directions, i, 0));
    area.HitTime = static_cast<float>(hitTime);
    area.AreaPosX = place.X;
    area.AreaPosY = place.Y;
    // The index keeps the keys of one skill apart: the second object of skill 12 is "12_1".
    // Entries left out above still count, so numbers can be missing.
    area.SkillObjKey = Format("{0}_{1}", skill.Handle, i);
    area.CreateIndex = static_cast<int32_t>(i);
    client_.ReceiveVirtualPacket(area);
  }
}

// The user moves before the blow falls.
Vec2 FieldObject::PlaceAfterMove(const SkillInstance& skill, Vec2 offset, double hitTime) const {
  // Only for skills with MovementData, which the caller has tested.
  const GameCommon::MovementData& move = *skill.MovementData;
  const Vec2 side = lookDir_.Orthogonal(false);
  const bool isFixed = move.MoveDistVector != Util::Vec3::zero;  // not all the way to the target
  // Both keep their defaults if the condition is neither of the two below. If the target is gone,
  // only the way does.
  Vec2 start, way;
  if (skill.ActiveCondition == "target") {
    start = skill.Position + offset;
    if (isFixed) {
      // X goes to the side and Z straight ahead, as seen from the look direction.
      way = side * move.MoveDistVector.X + lookDir_ * move.MoveDistVector.Z;
    } else if (const auto target = client_.GetFieldObject(skill.TargetHandle)) {
      way = target->Position() - Position();
    }
  } else if (skill.ActiveCondition == "ground") {
    start = Position() + offset;
    way = skill.Position - Position();
    // Z is measured along the way to the chosen point and X still to the side of the look
    // direction. With X 0 and Z 4, a way of (6, 8) becomes (2.4, 3.2).
    if (isFixed) way = side * move.MoveDistVector.X + way.Normalize() * move.MoveDistVector.Z;
  }
  Vec2 place =
      Util::Easing::PlayAction(move.EasingType, move.EasingFlag, hitTime - move.MoveAfterDelay, start, way, move.MoveDistDuration, true);
  // The user can't pass a wall, so the area is drawn where the move would end.
  CutAtWall(start, place);
  return place;
}

// Targets.

FieldObject::SkillAction FieldObject::GetCurrentSkillAction(double maxTargetRange, double chaseSight, Ptr<FieldObject> target) const {
  // Distances are compared as squares. With a range of 5 and a sight of 10, a target 5 away is
  // cast at, one 8 away is chased if the setting allows it, and one 12 away is a miss.
  if (!target) return SkillAction::Miss;
  const double distance = Position().SqrDistanceTo(target->Position());
  if (distance <= maxTargetRange * maxTargetRange) return SkillAction::Cast;
  return client_.PlayerAutoCombatSetting->EnableSkillChase && distance <= chaseSight * chaseSight ? SkillAction::Chase : SkillAction::Miss;
}

bool FieldObject::ValidSkillTarget(double maxTargetRange, double chaseSight, const Str& effectiveRelation, Ptr<FieldObject> target) const {
  // The test for null stands first because the later ones read the target.
  return target && target->Handle != Handle && GetCurrentSkillAction(maxTargetRange, chaseSight, target) != SkillAction::Miss &&
         target->IsAlive() && !target->IgnoreTargeting() && IsEffectiveByRelation(*target, effectiveRelation);
}

Ptr<FieldObject> FieldObject::GetSkillTarget(const SkillInstance& skill, Vec2 castDir) {
  const double range = skill.MaxTargetRange(), chaseSight = skill.GetOrDefault("ChaseSight");
  const auto isValid = [&](Ptr<FieldObject> fo) { return ValidSkillTarget(range, chaseSight, skill.SkillTargetRelation, fo); };
  // A valid main target wins, even if another object is nearer or better in line with castDir.
  if (const auto main = client_.Targets->Main(); isValid(main)) return main;

  // The property is the whole opening: the default 45 allows 22.5 to either side of castDir.
  const double halfAngle = std::fabs(skill.GetOrDefault("AutoAlignLimitAngle", 45)) * 0.5;
  struct Nearest {
    Ptr<FieldObject> fo;
    // Greater than any distance, so the first valid object is taken.
    double distance = HUGE_VAL;
  } ahead, around;
  for (const auto& [handle, fo] : client_.GetFieldObjectList()) {
    const Vec2 way = fo->Position() - Position();
    const double distance = way.sqrMagnitude();
    const bool isAhead = std::fabs(MATH::AngleWithTwoDirection(castDir, way)) <= halfAngle;
    // Of two at the same distance the later one counts.
    if (distance > (isAhead ? ahead : around).distance || !isValid(fo)) continue;
    if (isAhead) ahead = {fo, distance};
    // The nearest of all, ahead or not. It is never farther than the one ahead, so an object
    // skipped above for being farther than that one can't be missed here.
    if (distance <= around.distance) around = {fo, distance};
  }
  // Ahead goes before near: with one object ahead at 8 and one behind at 3, the one at 8 is taken.
  return ahead.fo ? ahead.fo : around.fo;
}

}  // namespace ClientLib
