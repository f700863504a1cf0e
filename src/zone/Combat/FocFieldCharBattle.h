// A character in a fight: damage and heals, knock-backs, its target, and the start of its
// skills. Battle messages are the only way in which combat changes HP and MP.
#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "foundation/Util/Clock.h"
#include "rules/GameCommon/Battle.h"
#include "zone/Fwd.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

// A hit that the character took.
struct HitData {
  double timeStamp = 0;  // engine time
  Str damageType, buffName;
  bool hasKB = false;  // knocked the character back
};

class FocFieldCharBattle : public FOComponent {
 public:
  static constexpr double CombatTimeOutDuration = 5;

  // The way on which the character is being thrown.
  std::vector<GameCommon::Battle::KnockBackVelPair> KnockbackVel;
  // 0 without a target. The target may have left since: see ChaseTarget.
  int32_t ChaseTargetHandle = 0;
  double ChaseTargetRange = 0;
  // The class id of the skill for the next attack.
  int32_t ChosenSkillId = 0;
  Vec2 FixedAttackDirection;
  GameCommon::Battle::AttachedInfo AttachedInfo;

  ~FocFieldCharBattle();

  // Damage, heals and death.
  void OnReceiveBattleMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody);
  void ReceiveDamage(HitMessage& hit);
  void ReceiveDamage(DOTMessage& dot);
  void RecordTakenDamage(int32_t attacker, double damage, double aggroValue);
  // Without a caster, the character itself is reported as the caster.
  void ReceiveHeal(Ptr<FieldObject> caster, int32_t power, int32_t skillObjectEventClassId);
  void ReceiveMpHeal(Ptr<FieldObject> caster, int32_t power, bool clientVisible, int32_t skillObjectEventClassId);
  void ReceiveMpReduce(Ptr<FieldObject> caster, int32_t power, bool clientVisible, int32_t skillObjectEventClassId);
  // The character that brought the HP to 0; null if there was none, or if it has left the map.
  Ptr<FieldObject> Killer() const;
  void Killer(Ptr<FieldObject> value);
  // Null if no damage message killed the character.
  Ptr<DamageMessage> KillingBlow() const;
  // The last hit taken, and all recent ones.
  double RecentHitTimestamp();
  // The oldest first, 30 at most.
  Seq<HitData> RecentHitEnum() { return recentHits_; }
  HitData RecentHitData() const;
  void RecentHitData(const HitData& value);

  // Knock-backs and jumps.
  void DoKnockBack(const KnockbackMessage_Direction& kb);
  void DoKnockBack(const KnockbackMessage_Location& kb);
  void KnockBack_BuffProcess(FieldObject& caster, const KnockbackMessage& kb);
  void OnReceiveJump();

  // The chased target.
  Ptr<FieldObject> ChaseTarget();
  void ChaseTarget(Ptr<FieldObject> value);
  // SetTarget moves into the range of the chosen skill.
  void SetTarget(Ptr<FieldObject> target);
  void SetTarget(Ptr<FieldObject> target, double range);
  bool HasArrivedDuringChase();

  // Combat ends after some idle seconds.
  bool IsInCombat() const { return isInCombat_; }
  void UpdateCombatStatusClock(double dt);
  void ResetCombatTime() { combatTimeOut_.Reset(); }
  bool CheckAggroTable();

  // Handles of the objects that are attached to this character.
  // AddAttached tells whether the handle is new, and its place.
  std::pair<bool, int32_t> AddAttached(int32_t attachedHandle);
  void RemoveAttached(int32_t detachedHandle);
  const std::vector<int32_t>& AttachedHandles() const { return attachedHandles_; }
  int32_t CurrentAttachedCount() const { return static_cast<int32_t>(attachedHandles_.size()); }
  void ResetAttach();

  // Skills. A skill begins when it has become the inventory's current one; `forced` skips all checks.
  bool OnChangeSkill(FocSkillInventory& inv, Ptr<SkillInstance> skill, bool forced);
  // Sets the times of the skill's animations.
  void OverwriteAttackInstance(FocSkillCaster& caster, SkillInstance& skill);
  bool CanBeCancelCurrentSkillWhenAI();
  // Sends the script's own messages for a target that a skill object hits.
  void SendScriptCustomMessage(FieldObject& targetObj, FocFieldSkill& fieldSkill, int32_t hitIndex, double hitDelay);

  void OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) override;
  void OnUpdate(double elapsedTime) override;

 private:
  void ReceiveKnockback(Vec3 velocity, const KnockbackMessage& kb);
  // Returns whether the character dies.
  bool LoseHP(int32_t damage, Ptr<FieldObject> attacker);

  Seq<HitData> recentHits_{empty};
  int32_t killer_ = 0;
  std::shared_ptr<DamageMessage> killingBlow_;
  bool isInCombat_ = false;
  Util::Clock combatTimeOut_{CombatTimeOutDuration};
  std::vector<int32_t> attachedHandles_;
};

}  // namespace ZoneServerLib::Components::Basic
