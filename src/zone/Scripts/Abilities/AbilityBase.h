// The base of all abilities' scripts. Most answer battle events (see BattleScript.h) or
// change the skills that their row lists:
//
//   ABILITY(FullDraw_SharpAim) {
//     ON(Attack)(HitMessage& hit) { if (Serves(hit.SkillName)) hit.CriticalTrueDamageRatio += 0.15 * lvl() + 0.05; }
//   };
#pragma once

#include <optional>
#include <vector>

#include "foundation/Util/Vec2.h"
#include "zone/Contracts/Messages/BattleMessages.h"
#include "zone/Contracts/Messages/HitMessage.h"
#include "zone/Contracts/Scripting/IAbilityScript.h"
#include "zone/Fwd.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Scripts/BattleScript.h"
#include "zone/Scripts/Draws.h"

namespace ZoneServerLib::Scripting::Abilities {

// Values of an additional skill object that replace those of its rows.
struct Special {
  std::optional<double> MulAttackPower = {}, MulHealPower = {}, MaxTargetRange = {}, AddAreaMax = {};
  std::optional<int32_t> SplashCount = {};
  // The object's number within its use, by which abilities recognise the objects that they made themselves.
  int32_t CreateIndex = 0;
  std::optional<Vec2> StartDir = {};
  Seq<int32_t> HitExclusionList = {};
};

class AbilityBase : public IAbilityScript, public BattleScript {
 public:
  void Self(Ptr<AbilityInstance> value) override;
  void OnInitialize() override;
  void OnChangedLevel() override { OnChanged(); }
  void OnChangedActivate() override { OnChanged(); }
  void OnRemove() override;
  BattleEvents Events() const override { return AnsweredEvents(); }
  void OnApply(Ptr<FieldObject> relation, std::string_view msgId, Ptr<MessageBase> msgBody) override { Answer(relation, msgId, msgBody); }

 protected:
  // The level or IsActivated has changed; both may also be as before. The base handles the buff that the row gives to an active ability's
  // owner, and to the MP that the listed skills cost.
  virtual void OnChanged();

  // The ability's properties and name.
  Ptr<IMessageTarget> Self() const { return self_; }
  Ptr<FieldObject> Owner() const;
  int32_t lvl() const;
  bool IsActivated() const;
  // How many of the row's thresholds the owner has reached.
  int32_t Reinforce() const;
  // Seconds of the owner's clock.
  double Now() const { return Owner()->Time_Total(); }
  // True at most once in so many seconds, and not in the owner's first ones. Ask it last: a true answer begins the next wait.
  bool Every(double seconds);
  // The row's "Base" + name, with name + "PerLevel" for each level.
  double AtLevel(std::string_view name) const;
  // 0 unless the owner is a player who has the job.
  int32_t PlayerJobLevel(std::string_view job) const;
  // The owner's fellow, if it is on the map.
  Ptr<FieldObject> Fellow() const;

  // Sets the ability's own share of a stat: the row's value for the level, 0 while it isn't active. The kind is "Add" or "Mul".
  // Returns the stat's name.
  Str SetStatus(std::string_view kind) const;
  void SetStatus(std::string_view name, double value) const;

  // BuffOwner adds the buff even if the owner resists it; the target of TryBuff may resist.
  void BuffOwner(std::string_view buffName, int32_t level = 1, const Dict<Str, IESProperty>& overrideProps = {}) const;
  void TryBuff(FieldObject& target, std::string_view buffName, double chance = 100, int32_t level = 1,
               const Dict<Str, IESProperty>& overrideProps = {}) const;
  // The buff that counts something for its bearer; adds it if it is missing. Null if that failed.
  Ptr<BuffInstance> FindOrAddBuff(Ptr<FieldObject> bearer, std::string_view buffName) const;

  // The row's skills.
  const Seq<Str>& SkillNames();
  bool Serves(const Str& skillName) { return SkillNames().Contains(skillName); }
  // Null if the owner has no such skill.
  Ptr<SkillInstance> FindOwnerSkill(std::string_view skillName) const;
  // Shortens a running cooldown by `seconds`, but leaves `least`.
  void CutCooldown(std::string_view skillName, double seconds, double least = 0) const;
  // Adds to a number of one of the owner's skills while the ability is active; for 0 it is the row's value for the level. The skill has it
  // after the next "recalcSkillBase".
  void SetOwnerSkillProp(std::string_view skillName, std::string_view propName, double setValue = 0);
  // The same for an ability that doesn't ask whether it is active.
  void ShareOwnerSkillProp(std::string_view skillName, std::string_view propName, double value);
  void Recalc(std::string_view msgId) const;

  // Additional skill objects of the owner's: at a place, on a target, from one object to another.
  void UseAt(Vec2 position, std::string_view skillName, std::string_view skillObjectName, const Special& special = {}) const;
  void UseOn(FieldObject& target, std::string_view skillName, std::string_view skillObjectName, const Special& special = {}) const;
  void Shoot(FieldObject& from, FieldObject& to, std::string_view skillName, std::string_view skillObjectName,
             const Special& special = {}) const;
  // The hit takes the look and effects of the category's first event row. False, and unchanged, if there is none.
  static bool UseEvent(HitMessage& msg, std::string_view category);

  // On CreateSkillObj: tells the new skill object of the ability.
  void SendApplyAbilitySendMsgBody(const ActiveSkillPropertyMessage& msg, bool IsActivate = true) const;
  // Adds the row's value for the skill of the message, a use or a hit, to that buff of the owner's.
  void AddStackBySkills(Ptr<MessageBase> msgBody, std::string_view stackBuffName) const;

 private:
  struct Share {
    Str skill, prop;
    Sym name;  // of both
    double value;
  };

  Ptr<IMessageTarget> self_;
  Seq<Str> _skillNames;
  std::vector<Share> shares_;  // in its owner's properties, which other abilities change too
  double last_ = 0;            // when Every was true
};

#define ABILITY(Name, ...) SCRIPT_CLASS(AbilityBase, Name __VA_OPT__(, ) __VA_ARGS__)

}  // namespace ZoneServerLib::Scripting::Abilities
