// The base of all kupoles' scripts: the buffs for the owner, the emotions, and the skill that a kupole uses by itself
// whenever it can.
#pragma once

#include "base/Seq.h"
#include "base/Str.h"
#include "zone/Contracts/Scripting/IVidaruScript.h"
#include "zone/Contracts/Scripting/ScriptClass.h"
#include "zone/Fwd.h"
#include "zone/Items/VidaruInstance.h"

namespace ZoneServerLib::Scripting::Partners {

class VidaruCommon : public IVidaruScript {
 public:
  void OnInitialize() override;
  void OnEquip() override;
  bool OnUnEquip() override;
  void OnEnterMap() override;
  void OnUpdate(double timeElapsed) override;
  void OnRankUp() override;
  void OnCelebrateEmotion() override { Show(emotion_celebrate, lastCelebrateEmotionTime); }
  void OnFailureEmotion() override { Show(emotion_failure, lastFailureEmotionTime); }
  void OnPossess() override;
  void ResetRemainCoolDown() override { RemainCoolDown = 0; }

 protected:
  virtual bool IsAbleToUseSkill() { return true; }
  // True if it used the skill, which then cools down.
  virtual bool UseSkill() { return false; }

  Ptr<FieldObject> Owner() const { return Self()->Owner(); }
  int32_t Grade() const { return Self()->Grade(); }
  // Whether the rank is high enough for the better skill objects.
  bool IsFullRank() const { return Self()->Rank() >= 5; }

  bool IsCooldownReady() const;
  void SetSkillCooldown();
  // Counts the cooldown down.
  void Rest(double timeElapsed);
  void VidaruEmotion();
  // Plays one of the emotions at random.
  void Emote(const Seq<int32_t>& emotions);

  void BuffOwner(std::string_view buffName) const;
  // Skill: the skill's own attack power. Ranked: more, by the kupole's rank. None: no attack.
  enum class Power { Skill, Ranked, None };
  void UseSkillGroundPos(Vec2 position, std::string_view skillName, std::string_view skillObjectName, Power power = Power::Skill) const;
  void UseSkillExistTarget(FieldObject& target, std::string_view skillName, std::string_view skillObjectName, Power power) const;
  double GetMulAttackPowerBonus() const;
  // Columns of the kupole's row.
  Str SkillName() const { return Self()->GetStringOrDefault("SkillName"); }
  Str SkillObjectName() const { return Self()->GetStringOrDefault("SkillObjectName"); }

  Seq<int32_t> emotion_skill{empty};

 private:
  bool FindNumbers(std::string_view skillName, std::string_view skillObjectName, Power power, SkillPropertyInfo& numbers) const;
  void SetEmotionId();
  void SetVidaruEquipOption(bool isEquip);
  void GetRemainCooldown();
  void CalcSkillCooldown();
  void Show(const Seq<int32_t>& emotions, double& lastTime);

  Str BuffName = "";  // marks the cooldown on the owner
  int32_t SkillCooldown = 0, UseSkillClassId = 0;
  double RemainCoolDown = 0;
  Seq<int32_t> emotion_greeting{empty}, emotion_annoying{empty}, emotion_moving{empty}, emotion_celebrate{empty}, emotion_cheerup{empty},
      emotion_failure{empty}, emotion_random{empty};
  double lastGlobalEmotionTime = 0, lastAnnoyingEmotionTime = 0, lastMovingEmotionTime = 0, lastCelebrateEmotionTime = 0,
         lastFailureEmotionTime = 0, lastRandomEmotionTime = 0, vidaruEmotionInterval = 0;
  bool hasMoved_ = false;
  double TotalTime = 0;
};

#define KUPOLE(Name, ...) SCRIPT_CLASS(VidaruCommon, Name __VA_OPT__(, ) __VA_ARGS__)

}  // namespace ZoneServerLib::Scripting::Partners
