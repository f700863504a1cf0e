// The base of all skill objects' scripts: announces the object to the abilities of its user,
// makes the hits, and creates further objects.
//
//   SKILL_OBJECT(Barrage) {
//     FromAbility bouncingArrow{this, "Barrage_BouncingArrow"};
//     void OnRecv_HitMessageResult(const HitMessageResult& hit) override {
//       if (bouncingArrow > 0) Spawn("BarrageSplit", {.StartPos = Self->Position(), .At = MainTarget()});
//     }
//     ON(Attack)(HitMessage& m) { m.AddCriticalRate += 50; }
//   };
//
// Of the events of BattleScript.h an object gets Attack, Attack_NoDamage, Attack_AfterCalc and Attack_BeforeKill,
// each for its own hits.
#pragma once

#include <limits>
#include <optional>
#include <vector>

#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/SkillData.h"
#include "zone/Contracts/Messages/BattleMessages.h"
#include "zone/Contracts/Messages/HitMessage.h"
#include "zone/Contracts/Messages/ScriptMessages.h"
#include "zone/Contracts/Scripting/IFieldSkillScript.h"
#include "zone/Contracts/Scripting/ScriptClass.h"
#include "zone/Contracts/SkillPropertyInfo.h"
#include "zone/Contracts/SkillUseInfo.h"
#include "zone/Fwd.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Scripts/BattleScript.h"
#include "zone/Scripts/UseSkill.h"

namespace ZoneServerLib::Scripting::SkillObject {

class FromAbility;

// The use of an additional object. It looks at its main target, or else in StartDir.
struct NewUse {
  Vec2 StartPos{};
  Ptr<FieldObject> At{};
  std::optional<Vec2> GroundPos{};
  Vec2 StartDir{};
  int32_t CreateIndex = 0;
  int32_t LevelOfCharge = 0;
  Seq<int32_t> HitExclusionList{};
};

class CommonSkillObject : public IFieldSkillScript, public BattleScript {
 public:
  using IFieldObjectScript::Owner;
  void Owner(Ptr<IMessageTarget> value) final;
  // Overrides must call these three of the base: it holds back the user's MP, and tells abilities of the object.
  void OnInitialize() override;
  void OnEnteredMap() override;
  void OnRecv_despawned() override;
  // Creates the usual hit and passes it to ChangeHit; no hit without a user.
  bool CreateCustomMessage(Ptr<FieldObject> targetObj, Ref<MessageBase>& msg) override;
  virtual void ChangeHit(HitMessage& hit, FieldObject& target) {}
  void OnApply(Ptr<FieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody) final {
    if (User()) Answer(target, msgId, msgBody);
  }
  void OnReceiveScriptMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<ScriptMsgBase> msgBody) final;

  // An ability's answer to the new object; the result of a hit. Like the battle events and the characters
  // in the area, these come only while there is a user; updates and the end may come without.
  virtual void OnRecv_apply_ability(const ApplyAbilityMessages& msg) {}
  virtual void OnRecv_HitMessageResult(const HitMessageResult& hit) {}

 protected:
  // Self is the skill object, User() the character that used the skill.
  Ptr<FieldObject> Self;
  Ptr<FieldObject> User() const;
  const SkillData& SkillInfo() const;
  SkillUseInfo& UseInfo() const;
  int32_t CreateIndex() const { return UseInfo().CreateIndex; }
  // How many objects its last hit found, and the handles of those that it may not hit again.
  int32_t HitCount() const;
  Seq<int32_t> HitExclusionList() const;
  // Ends the object.
  void Remove() const;
  // The use's main target; null without one, or if it has left the map.
  Ptr<FieldObject> MainTarget() const;

  // Additional objects of the user's: with this object's skill, or with another skill's row and `numbers`, of which
  // those that aren't set are 0.
  Ptr<FieldObject> Spawn(std::string_view skillObjectName, const NewUse& use) const;
  Ptr<FieldObject> Spawn(std::string_view skillObjectName, const NewUse& use, std::string_view skillName,
                          const Ref<SkillPropertyInfo>& numbers) const;
  Ref<SkillPropertyInfo> OwnNumbers() const { return Ref<SkillPropertyInfo>::New(SkillInfo()); }
  // Numbers with nothing but the attack power, at level 1 and with this object's reach.
  Ref<SkillPropertyInfo> NewNumbers(double mulAttackPower) const;
  // Creates an object with a copy of this one's use.
  Ptr<FieldObject> SpawnAlike(std::string_view skillObjectName) const;
  Ptr<FieldObject> SpawnAlike(std::string_view skillObjectName, std::string_view skillName, const Ref<SkillPropertyInfo>& numbers) const;
  // The use for an object that goes on from one target to the next, without hitting the earlier ones again.
  NewUse Onward(FieldObject& from, FieldObject& to) const;
  // With this object's numbers and use, which they change: towards a target, on one, at a place.
  void UseProjectileSkillOnTarget(Ptr<FieldObject> startObject, Ptr<FieldObject> target, std::string_view skillName,
                                  std::string_view skillObjectName, const Changes& changes = {}) const;
  void UseSkillExistTarget(Ptr<FieldObject> mainTarget, std::string_view skillObjectName, const Changes& changes = {}) const;
  void UseSkillGroundPos(Vec2 position, std::string_view skillName, std::string_view skillObjectName, const Changes& changes = {}) const;

  // Fills in the skill's buff for the target, after the changes of both sides. The name stays empty if there is no buff.
  void SetSkillAddBuffMsgBody(FieldObject& owner, FieldObject& target, AddBuffMessage& msg) const;
  // Adds the buff even if the user resists it.
  void AddBuffToUser(std::string_view buffName, int32_t buffLevel = 1) const;
  // Adds a buff in the user's name.
  void AddBuff(FieldObject& target, std::string_view buffName, const BuffHelper::BuffOptions& options = {}) const {
    BuffHelper::AddWithApply(User(), &target, buffName, options);
  }

  // Whether the target has that relation to the user. False without a user.
  bool Is(std::string_view relation, FieldObject& target) const;
  bool IsEnemy(FieldObject& target) const { return Is("Enemy", target); }
  // The user's living enemies around a place, except one.
  Seq<Ptr<FieldObject>> EnemiesAround(Vec2 center, double range, Ptr<FieldObject> except = {}) const;
  // Enemies around the target that the object has not hit yet.
  Seq<Ptr<FieldObject>> NotHitAround(FieldObject& target, double range) const;
  // Moves the target on the ground within `seconds`. It can't act for `buffSeconds`.
  void Pull(FieldObject& target, Vec2 to, double seconds, double buffSeconds = 0) const;

  static constexpr double kAll = std::numeric_limits<double>::infinity();
  // Shortens the cooldown of the user's skill, but leaves 0.1 seconds. False if the skill has none running.
  bool ShortenCooldown(std::string_view skillName, double seconds = kAll) const;
  void AddLifeTime(double seconds);
  // Below 0.1 s the object would hit in every frame, or never be updated.
  double SetUpdateInterval(double seconds);

 private:
  friend FromAbility;

  void SpawnFromOwnUse(std::string_view skillName, std::string_view skillObjectName, const Changes& changes) const;

  std::vector<FromAbility*> fromAbilities_;
  bool holdsMPBack_ = false;
};

// A value that an ability of the user sends to the skill object; 0 until then.
class FromAbility {
 public:
  enum Kind {
    Level,
    ActivateValue,
    Active,      // 1 if the ability is active
    Heard,       // 1 as soon as the ability has answered
    Additional,  // one more than the ability's reinforcement
  };

  FromAbility(CommonSkillObject* script, std::string_view abilityName, Kind kind = Level) : name_(abilityName), kind_(kind) {
    script->fromAbilities_.push_back(this);
  }
  FromAbility(const FromAbility&) = delete;
  void Take(const ApplyAbilityMessages& msg);
  operator double() const { return value_; }

 private:
  const std::string_view name_;
  const Kind kind_;
  double value_ = 0;
};

// InsteadOfHit replaces the hit.
struct NoHit : CommonSkillObject {
  bool CreateCustomMessage(Ptr<FieldObject> target, Ref<MessageBase>&) final {
    if (User()) InsteadOfHit(*target);
    return false;
  }
  virtual void InsteadOfHit(FieldObject& target) {}
};

#define SKILL_OBJECT(Name, ...) SCRIPT_CLASS(CommonSkillObject, Name __VA_OPT__(, ) __VA_ARGS__)

}  // namespace ZoneServerLib::Scripting::SkillObject
