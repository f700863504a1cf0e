// The base of all skill objects' scripts: announces the object to the abilities of its user,
// makes the hits, and creates further objects.
//
//   SKILL_OBJECT(Barrage) {
//     FromAbility bouncingArrow{this, "Barrage_BouncingArrow"};
//     void OnRecv_HitMessageResult(const HitMessageResult& hit) override {
//       if (bouncingArrow > 0) Spawn("BarrageSplit", {.StartPos = Self->Position(), .At = MainTarget()});
//     }
//   };
#pragma once

#include <optional>
#include <vector>

#include "zone/Contracts/IFieldChar.h"
#include "zone/Contracts/IFieldSkill.h"
#include "zone/Contracts/ISkillData.h"
#include "zone/Contracts/Messages/BattleMessages.h"
#include "zone/Contracts/Messages/HitMessage.h"
#include "zone/Contracts/Messages/ScriptMessages.h"
#include "zone/Contracts/Scripting/IFieldSkillScript.h"
#include "zone/Contracts/Scripting/ScriptClass.h"
#include "zone/Contracts/SkillPropertyInfo.h"
#include "zone/Contracts/SkillUseInfo.h"
#include "zone/Scripts/UseSkill.h"

namespace ZoneServerLib::Scripting::SkillObject {

class FromAbility;

// The use of a further object. It looks at its main target, else where it is told to.
struct NewUse {
  Vec2 StartPos{};
  Ptr<IFieldObject> At{};
  std::optional<Vec2> GroundPos{};
  Vec2 StartDir{};
  int32_t CreateIndex = 0;
  Seq<int32_t> HitExclusionList{};
};

class CommonSkillObject : public IFieldSkillScript {
 public:
  using IFieldObjectScript::Owner;
  void Owner(Ptr<IMessageTarget> value) final;
  // An override calls these three of the base, or the user's MP stays as it is and no ability hears of the object.
  void OnInitialize() override;
  void OnEnteredMap() override;
  void OnRecv_despawned() override;
  // The common hit; nothing once the user has gone.
  bool CreateCustomMessage(Ptr<IFieldChar> targetObj, Ref<MessageBase>& msg) override;
  void OnReceiveScriptMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<ScriptMsgBase> msgBody) final;

  // An ability of the user answers the announcement; what became of a hit.
  virtual void OnRecv_apply_ability(const ApplyAbilityMessages& msg) {}
  virtual void OnRecv_HitMessageResult(const HitMessageResult& hit) {}

 protected:
  // The skill object; the character whose it is.
  Ptr<IFieldObject> Self;
  Ptr<IFieldChar> User() const { return FieldSkill()->Owner(); }
  ISkillData& SkillInfo() const { return *FieldSkill()->SkillInfo(); }
  SkillUseInfo& UseInfo() const { return *FieldSkill()->SkillUseInfo(); }
  int32_t CreateIndex() const { return UseInfo().CreateIndex; }
  // Null without one, or if it has left the map.
  Ptr<IFieldObject> MainTarget() const;

  // Further objects of the user's: with this object's skill, or with the row of one and numbers of its own, of which
  // those that aren't set are 0.
  Ptr<IFieldObject> Spawn(std::string_view skillObjectName, const NewUse& use) const;
  Ptr<IFieldObject> Spawn(std::string_view skillObjectName, const NewUse& use, std::string_view skillName,
                          const Ref<SkillPropertyInfo>& numbers) const;
  Ref<SkillPropertyInfo> OwnNumbers() const { return Ref<SkillPropertyInfo>::New(SkillInfo()); }
  // The same from this object's own use, which changes with it: towards a target, on one, at a place.
  void UseProjectileSkillOnTarget(Ptr<IFieldObject> startObject, Ptr<IFieldObject> target, std::string_view skillName,
                                  std::string_view skillObjectName, const Changes& changes = {}) const;
  void UseSkillExistTarget(Ptr<IFieldObject> mainTarget, std::string_view skillObjectName, const Changes& changes = {}) const;
  void UseSkillGroundPos(Vec2 position, std::string_view skillName, std::string_view skillObjectName, const Changes& changes = {}) const;

  // The skill's buff for the target, as everything of both sides wants it. Without a name if there is none to give.
  void SetSkillAddBuffMsgBody(IFieldChar& owner, IFieldChar& target, AddBuffMessage& msg) const;
  // On the user, whatever it resists.
  void AddBuffToUser(std::string_view buffName, int32_t buffLevel = 1) const;

 private:
  friend FromAbility;

  void SpawnFromOwnUse(std::string_view skillName, std::string_view skillObjectName, const Changes& changes) const;

  std::vector<FromAbility*> fromAbilities_;
};

// What an ability of the user says to the skill object; 0 until it does.
class FromAbility {
 public:
  enum Kind { Level, ActivateValue };

  FromAbility(CommonSkillObject* script, std::string_view abilityName, Kind kind = Level) : name_(abilityName), kind_(kind) {
    script->fromAbilities_.push_back(this);
  }
  FromAbility(const FromAbility&) = delete;
  operator double() const { return value_; }

 private:
  friend CommonSkillObject;

  const std::string_view name_;
  const Kind kind_;
  double value_ = 0;
};

#define SKILL_OBJECT(Name, ...) SCRIPT_CLASS(CommonSkillObject, Name __VA_OPT__(, ) __VA_ARGS__)

}  // namespace ZoneServerLib::Scripting::SkillObject
