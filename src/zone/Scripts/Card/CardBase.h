// The base of all cards' scripts. A card in a character's equipment changes stats as its row
// says, and answers battle events (see BattleScript.h):
//
//   CARD(Cyclops) {
//     ON(Attack_IsCritical)(HitMessage& hit) { if (UpTo(GetValue())) hit.CriticalTrueDamage *= 2; }
//   };
#pragma once

#include <limits>
#include <vector>

#include "base/Seq.h"
#include "base/Sym.h"
#include "data/IES/IESObject.h"
#include "rules/GameCommon/Enums.h"
#include "zone/Contracts/Messages/BattleMessages.h"
#include "zone/Contracts/Messages/HitMessage.h"
#include "zone/Contracts/Scripting/ICardScript.h"
#include "zone/Fwd.h"
#include "zone/Items/CardInstance.h"
#include "zone/Scripts/BattleScript.h"
#include "zone/Scripts/Draws.h"

namespace ZoneServerLib::Scripting::Cards {

class CardBase : public ICardScript, public BattleScript {
 public:
  void OnEquip() override;
  void OnUnequip() override;
  // Restores a running cooldown from the buff that marks it.
  void OnEnteredMap() final;
  BattleEvents Events() const override { return AnsweredEvents(); }
  void OnApply(Ptr<FieldObject> relation, std::string_view msgId, Ptr<MessageBase> msgBody) override {
    if (User()) Answer(relation, msgId, msgBody);
  }

 protected:
  // The buff that marks the card's cooldown, if it has one.
  virtual Str BuffName() const { return ""; }

  IESObject& IES() const { return *Self()->IESObj(); }
  // Null while nobody wears it.
  Ptr<FieldObject> User() const;
  int32_t lvl() const { return Self()->Level(); }
  // The row's value for the card's level.
  double GetValue(int32_t index = 0) const;

  // Adds the buff even if the wearer resists it.
  void BuffUser(std::string_view buffName, int32_t level = 1) const;
  // The target may resist, unless the buff is forced.
  void TryBuff(FieldObject& target, std::string_view buffName) const;
  void ForceBuff(FieldObject& target, std::string_view buffName, int32_t level = 1,
                 const Dict<Str, IESProperty>& overrideProps = {}) const;
  // Enemies around the wearer, at most `count`.
  Seq<Ptr<FieldObject>> EnemiesAround(double range, int32_t count, Ptr<FieldObject> except = {}) const;

  Seq<double> BasePropValues{empty}, PropValuePerLevels{empty};

 private:
  std::vector<std::pair<Sym, double>> added_;
};

// After each effect the card rests for the row's time.
class CooldownCard : public CardBase {
 public:
  void OnUpdate(double dt) override { SetCoolDownCount(dt); }

 protected:
  Str BuffName() const final;
  bool IsReady() const;
  void SetCoolDownCount(double dt);
  void StartCooldown(int32_t level);
  void StartCooldown() { StartCooldown(lvl()); }
};

#define CARD(Name, ...) SCRIPT_CLASS(CardBase, Name __VA_OPT__(, ) __VA_ARGS__)

}  // namespace ZoneServerLib::Scripting::Cards
