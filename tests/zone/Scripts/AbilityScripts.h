// A player who learns one ability after another, and a wolf:
//
//   Learn("Smite_ReduceDefence", 2);
//   EXPECT_EQ(Hit(ApplyMsg::Attack).ReduceDefenseRatio, 0.8);
#pragma once

#include <gtest/gtest.h>

#include "base/Format.h"
#include "tests/support/Fight.h"
#include "zone/Combat/AbilityInstance.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/BuffInstance.h"
#include "zone/Combat/FocAbilityInventory.h"
#include "zone/Contracts/Messages/BattleMessages.h"
#include "zone/Contracts/Messages/HitMessage.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Fwd.h"

namespace Tests {

struct AbilityScripts : testing::Test {
  Fight fight;
  ZoneServerLib::FieldObject &player = fight.Player, &wolf = fight.Wolf;
  ZoneServerLib::FocAbilityInventory& abilities = *player.AbilityInventory();

  AbilityScripts() { fight.Run(0.2); }

  // Gives the player an ability with a new row; it replaces the last one.
  ZoneServerLib::AbilityInstance& Learn(std::string_view script, int32_t level, std::string_view columns = "SkillName='{Smash}'") {
    abilities.RemoveAbility(id_);
    ++id_;
    fight.Data.Add(Format("<idspace id='Ability' partial='true'><class ClassId='{0}' ClassName='New{0}' Script='{1}' {2}/></idspace>", id_,
                          script, columns));
    abilities.UpdateAbility(id_, level);
    return *abilities.Abilities().back();
  }
  // Adds rows of buffs, each tagged with its own name.
  void AddBuffs(std::initializer_list<std::string_view> names, std::string_view columns = "") {
    for (const std::string_view name : names)
      fight.Data.Add(Format("<idspace id='Buff' partial='true'><class ClassId='{0}' ClassName='{1}' BuffType='Buff' BuffTag='{{{1}}}' "
                            "BuffGroup='{1}' BuffRank='1' IsOverRide='true' {2}/></idspace>",
                            ++id_, name, columns));
  }
  Ptr<ZoneServerLib::BuffInstance> Give(ZoneServerLib::FieldObject& to, std::string_view buff, int32_t level = 1) {
    ZoneServerLib::Scripting::BuffHelper::AddWithApply(&to, buff, {.buffLevel = level, .applyType = "Force"});
    return to.FindBuff(buff);
  }

  // Raises a battle event with the wolf as the other party, and returns the message's body afterwards.
  template <class Message>
  Message Tell(std::string_view event, Message message) {
    player.ApplyAbilities(&wolf, event, &message);
    return message;
  }
  // The same for a hit of the skill "Smash".
  ZoneServerLib::Messages::HitMessage Hit(std::string_view event, void (*change)(ZoneServerLib::Messages::HitMessage&) = [](auto&) {}) {
    ZoneServerLib::Messages::HitMessage hit;
    hit.SkillName = hit.SkillObjectName = "Smash";
    change(hit);
    return Tell(event, hit);
  }

 private:
  int32_t id_ = 300;
};

}  // namespace Tests
