// The base of all buffs' scripts. Most buffs only change numbers of their owner for a while:
//
//   BUFF(Daunt) { STATS({"MulAttackPower", -10, -2}) };       // per cent: a value and, for each level, another one
//
// Others answer battle events (see BattleScript.h), tick, or do something at their end.
#pragma once

#include <span>

#include "zone/Contracts/Messages/BattleMessages.h"
#include "zone/Contracts/Messages/HitMessage.h"
#include "zone/Contracts/Scripting/IBuffScript.h"
#include "zone/Fwd.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Scripts/BattleScript.h"
#include "zone/Scripts/UseSkill.h"

namespace ZoneServerLib::Scripting::Buff {

// A property of the buff, which counts for its owner.
struct Stat {
  const char* name;
  double base, perLevel = 0;
};

class BuffCommon : public IBuffScript, public BattleScript {
 public:
  void Self(Ptr<BuffInstance> value) override;
  template <class T>
  void OnMade() {
    BattleScript::OnMade<T>();
    if constexpr (requires { T::Stats; }) stats_ = T::Stats;
    if constexpr (requires { T::KeepsLifeTime; }) keepsLifeTime_ = true;
  }

  // Lengthens the buff by its properties, and sets the STATS. During this call and during OnRemove the buff isn't in its owner's list.
  void OnInitialize(double level) override;
  BattleEvents Events() const override { return AnsweredEvents(); }
  void OnApply(Ptr<FieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody) override { Answer(target, msgId, msgBody); }

 protected:
  // The buff's properties, name and handle.
  Ptr<IMessageTarget> Self() const { return self_; }
  // Null once the buff has been taken off.
  Ptr<FieldObject> Owner() const;
  // Null if the caster has left the map.
  Ptr<FieldObject> Caster() const;
  int32_t CasterHandle() const;
  int32_t CasterLevel() const;
  int32_t lvl() const;
  void Level(int32_t value) const;
  // Seconds: of the whole buff, since it began, and that are left.
  double LifeTime() const;
  void LifeTime(double value) const;
  double ElapsedTime() const;
  double DurationTime() const;
  int32_t StackCount() const;
  void StackCount(int32_t value) const;
  int32_t MaxStackCount() const;
  // Properties of the buff; 0 or false without one.
  double Num(IES::Key name) const { return Self()->GetOrDefault(name); }
  int32_t Int(IES::Key name) const { return Self()->GetIntOrDefault(name); }
  bool Is(IES::Key name) const { return Self()->GetBoolOrDefault(name); }
  void Set(IES::Key name, const IESProperty& value) const { Self()->Set(name, value); }
  // The row's value for the level; SetNamed sets the properties that the row names, to whole numbers.
  double PropertyValue() const { return Num("BasePropertyValue") + Num("PropertyValuePerLevel") * lvl(); }
  void SetNamed(IES::Key nameColumn, IES::Key valueColumn, int32_t factor = 1) const;
  // The level of the owner's job of that name; 0 without it.
  int32_t JobLevel(std::string_view job) const { return Owner()->JobLevel(job); }
  // Adds a buff to the owner even if it resists.
  void AddBuff(std::string_view buffName, int32_t level = 1) const;
  // Elemental hits bring on the target's ailments a fifth faster.
  static void BoostAilments(DamageMessage& m);
  // Ends this buff, not another one of the same name. Afterwards Owner() is null.
  void RemoveSelf() const;

  void SetBuffDurationTime();
  // One tick of damage from the caster; nothing if the buff's type isn't "DOT". A DOTDamage of 0 stands for the attack power that the
  // caster had.
  void DamageOverTime(double DOTDamage, double mulDotPower, double mulDotPowerFix = 1, bool isTrueDamage = false);

 private:
  Ptr<IMessageTarget> self_;
  std::span<const Stat> stats_;
  bool keepsLifeTime_ = false;
};

// While one of these lasts, its owner's HP or MP doesn't regenerate.
class HoldsHP : public BuffCommon {
 public:
  void OnInitialize(double level) override;
  void OnRemove() override;
};
class HoldsMP : public BuffCommon {
 public:
  void OnInitialize(double level) override;
  void OnRemove() override;
};

#define BUFF(Name, ...) SCRIPT_CLASS(BuffCommon, Name __VA_OPT__(, ) __VA_ARGS__)
#define STATS(...) static constexpr ::ZoneServerLib::Scripting::Buff::Stat Stats[] = {__VA_ARGS__};
// For buffs whose lifetime is the row's, without the properties that lengthen other buffs.
#define KEEPS_LIFETIME static constexpr bool KeepsLifeTime = true;

}  // namespace ZoneServerLib::Scripting::Buff
