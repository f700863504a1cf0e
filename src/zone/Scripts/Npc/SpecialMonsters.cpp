// Dummies to train on, gimmicks of dungeons, and NPCs that greet players.
#include "base/Format.h"
#include "base/Numbers.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/RAND.h"
#include "rules/GameCommon/Enums.h"
#include "zone/Combat/BattleFunc.h"
#include "zone/Combat/FieldBattleMessage.h"
#include "zone/Combat/HitHelper.h"
#include "zone/Contracts/NoticeHelper.h"
#include "zone/Scripting/QuestUtil.h"
#include "zone/Scripting/ScriptUtil.h"
#include "zone/Scripts/Npc/Bosses.h"
#include "zone/Scripts/Npc/NpcTools.h"
#include "zone/Scripts/Npc/Talkers.h"

namespace ZoneServerLib::Scripting::Npc {

using NoticeHelper::SendNoticeBroadcast;
using NoticeHelper::SendNoticeBroadcastRange;

// Gimmicks of dungeons.

// Strengthens more than five friends around it, and is invulnerable itself with more than nine.
NPC(infiniteObject) {
  static constexpr const char* MonsterStatusUp_AttackPower = "MonsterStatusUp_AttackPower";

  // Both limits are tested on each update, so the effects follow the crowd in both directions:
  // with six friends the others get the buff, with five they lose it.
  void OnUpdate(double elapsedTime) override {
    constexpr const char *kInvulnerable = "Invulnerable_infinity", *kNotice = "Infinite_ObjectMsg_1";
    NpcBase::OnUpdate(elapsedTime);
    const auto friends = Self->EnumerateFieldCharByRelation(10, "Friend");
    const size_t count = friends.size();
    if (count == 0) return;
    if (count > 5) {
      // The object itself is left out, and those who already have the buff don't get it again.
      for (const auto& each : friends)
        if (each != Self && !each->HasBuff(MonsterStatusUp_AttackPower)) GiveBuff(Self, each, MonsterStatusUp_AttackPower, 2);
      // Holds the notice back for a few updates, since this branch runs on each update while the
      // crowd is large enough.
      if (!CountDown(MsgCoolTime_1)) {
        SendNoticeBroadcast(Self->CurrentMap(), kNotice);
        MsgCoolTime_1 = 5;
      }
    } else {
      for (const auto& each : friends)
        if (each != Self && each->HasBuff(MonsterStatusUp_AttackPower)) BuffHelper::TryRemove(each, MonsterStatusUp_AttackPower);
    }
    // Comparing the wish with the present state makes the switch happen once per crossing: on at
    // ten, off at nine. Its notice doesn't wait for the cooldown.
    const bool isInvulnerable = Self->HasBuff(kInvulnerable);
    if (count > 9 && !isInvulnerable) {
      GiveBuff(Self, Self, kInvulnerable);
      SendNoticeBroadcast(Self->CurrentMap(), kNotice);
    } else if (count <= 9 && isInvulnerable) {
      BuffHelper::TryRemove(Self, kInvulnerable);
    }
  }

 private:
  int32_t MsgCoolTime_1 = 0;
};

// The first player to come gets one more level of the buff.
NPC(RankDungeon_Helgasercle_EventGimmick) {
  void OnUpdate(double) override {
    constexpr const char* kBuff = "RankDungeon_Helgasercle_Buff";
    // OnUpdate may still run after the trigger to DEAD, so the flag keeps a second player from
    // getting the buff.
    if (!StartCondition) return;
    const auto players = Self->CurrentMap()->EnumeratePC(Self->Position(), 2);
    if (players.empty()) return;
    const auto& pc = players[0];
    // One level above what the player has now, so several of these gimmicks add up.
    GiveBuff(Self, pc, kBuff, pc->BuffLevel(kBuff) + 1);
    StartCondition = false;
    Self->SetStateTrigger(GameCommon::ACTIONFSMSTATE::DEAD);
  }

 private:
  bool StartCondition = true;
};

NPC(start_dayOfWeekDungeon_1) {
  void OnEnteredMap() override { GiveBuff(Self, Neighbour(*Self, "statue_vakarine_dayOfWeekDungeon_1"), "Start_dayofweek_dungeon"); }
};

NPC(GimmickBuff_BossMonster, DungeonCommon) {
  float OnDead(Ptr<FieldObject> killer) override {
    const Str next = Self->GetStringOrDefault("EventEndNpc");
    // The successor is looked up among the static NPCs, not among the NPCs. A missing row is only
    // logged: the base handling of death runs either way, and its result is replaced by 2.
    if (IES::IESTableManager::GetClass("StaticNpc", next))
      ScriptLib::Util::CreateStaticNPC(*Self->CurrentMap(), next, Self->Position(), 0);
    else
      Logger::Log::Error("GimmickBuff_BossMonster", "OnDead Not Found StaticNpc ClassName {0}", next);
    DungeonCommon::OnDead(killer);
    return 2;
  }
};

// Dummies to train on.

NPC(ScareCrow) {
  void OnUpdate(double elapsedTime) override {
    NpcBase::OnUpdate(elapsedTime);
    // Waits until less than a quarter is left and then fills up everything: with 240 of 1000 HP it
    // heals 760, with 250 nothing yet.
    if (BattleFunc::GetHPRatio(*Self) < 0.25) FieldBattleMessage::HpHeal(Self, Self->MaxHP() - Self->HP(), {});
  }
};

// Strikes back.
struct HitBack : NpcBase {
  // Builds a blow of fixed shape and leaves damage and accuracy to Fill. Damage over time gets no
  // answer.
  void OnReceiveHit(Ptr<IMessageTarget> sender, DamageMessage& damage) override {
    // No answer while striking: the attacker may strike back, too.
    if (damage.IsDOT || isStriking_) return;
    // Clears the flag on leaving the function, even by an exception. Its member is a reference to
    // isStriking_, which the initializer sets to true in the same step.
    const struct Blow {
      bool& isStriking;
      ~Blow() { isStriking = false; }
    } blow{isStriking_ = true};
    HitMessage hit;
    hit.AttackerLevel = Self->Level();
    hit.AttackerHandle = hit.DOTBuffHandle = Self->Handle();
    hit.mulAtkPower = hit.hateValue = hit.installSkillBoostDamage = 1;
    hit.damageType = GameCommon::EDamageType::Melee;
    // Comes after the common values, so a derived type can replace them.
    Fill(hit);
    HitHelper::Hit(Self, ObjectOf(sender), hit);
  }

 protected:
  virtual void Fill(HitMessage& hit) = 0;
  void FillAccuracy(HitMessage& hit) {
    hit.Accuracy = Self->GetIntOrDefault("Accuracy");
    hit.BlockingIgnore = Self->GetIntOrDefault("BlockingIgnore");
  }

 private:
  bool isStriking_ = false;
};

NPC(ScareCrow_Attack, HitBack) {
 protected:
  void Fill(HitMessage& hit) override {
    // Without an attribute the blow is a token one: damage, accuracy and blocking all count 1, and
    // the NPC's own values are not used.
    if (!Self->ContainsKey("DefenderAttribute")) {
      hit.damage = hit.Accuracy = hit.BlockingIgnore = 1;
      return;
    }
    hit.WeaponAttribute = BattleFunc::GetWeaponAttributeToString(Self->GetStringOrDefault("DefenderAttribute"));
    hit.damage = Self->GetIntOrDefault("AttackPower");
    FillAccuracy(hit);
  }
};
NPC(ScareCrow_Attack_Race, HitBack) {
 protected:
  void Fill(HitMessage& hit) override {
    // The damage is fixed; only accuracy, blocking and race come from the NPC's properties.
    hit.damage = 100;
    FillAccuracy(hit);
    hit.AttackerRace = Self->GetEnumOrDefault("Race", GameCommon::ERace::None);
  }
};

// Sums up the damage until there has been no hit for a while.
NPC(ScareCrow_Damage, ScareCrow) {
  void OnReceiveHit(Ptr<IMessageTarget>, DamageMessage& damage) override {
    Damage += ToInt(damage.damage);
    // Each hit starts the wait afresh, so the sum grows as long as the hits follow closely enough.
    DurationTime = 15;
    SendNoticeBroadcastRange(Self, "scarecrow_DamageCheck_1", {Format("{0}", Damage)});
  }
  void OnUpdate(double elapsedTime) override {
    ScareCrow::OnUpdate(elapsedTime);
    CountDown(DurationTime);
    // The test of the sum makes the closing notice appear once per series; without it the notice
    // would come on each idle update.
    if (DurationTime > 0 || Damage == 0) return;
    Damage = 0;
    SendNoticeBroadcastRange(Self, "scarecrow_DamageCheck_2");
  }

 private:
  int32_t Damage = 0, DurationTime = 0;
};

// Greets once whenever players come near.
struct Greeter : NpcBase {
  void OnUpdate(double) override {
    const bool wasNear = _isNearPC;
    _isNearPC = Self->CurrentMap()->EnumeratePCCount(Self->Position(), 6) > 0;
    // Greets on the change from nobody to somebody. A second player who comes while the first is
    // still there gets no greeting; all must leave before the next one.
    if (_isNearPC && !wasNear) SendNoticeBroadcastRange(Self, Greeting());
  }

 protected:
  virtual Str Greeting() = 0;

 private:
  bool _isNearPC = false;
};

NPC(VillageNPC1, Greeter) {
 protected:
  // Gives a number from 1 to 5: a draw of 0 gives 1, 21 gives 20 / 20 + 1 = 2, and 99 gives 98 /
  // 20 + 1 = 5.
  Str Greeting() override { return Format("VillageNPC_{0}", std::max(0, _generator.RangeInt(0, 100) - 1) / 20 + 1); }

 private:
  Util::RANDInstance _generator;
};
NPC(RootCrystal, Greeter) {
  void OnUpdate(double elapsedTime) override {
    // On other maps the base isn't called at all, so the crystal neither looks for players nor
    // speaks.
    if (Self->CurrentMap()->ClassName() == "zarododu") Greeter::OnUpdate(elapsedTime);
  }

 protected:
  Str Greeting() override { return "RootCrystal"; }
};

NPC(siaul_west_soldier1, TalkableNpc) {
  void OnRecv_click(FieldObject& pc) override {
    constexpr const char* kQuest = "me01_4";
    // The quest takes precedence over the dialogue. Completing it also calls four monsters to
    // random places around a fixed point of the map.
    if (QuestExtensions::HasQuestProgressChecker(pc, kQuest)) {
      QuestUtil::AutoQuestComplete(Self, &pc, kQuest, {});
      FieldMap& map = *Self->CurrentMap();
      for (int32_t i = 0; i < 4; ++i)
        ScriptLib::Util::CreateNPC(*Self, map, "onion_zarododu_west_01", BattleFunc::GetRandomPosition(map, {68, 30.7}, 2), 0, 1);
    } else if (!Self->GetStringOrDefault("DialogExtend").empty()) {
      TalkableNpc::OnRecv_click(pc);
    }
  }
};

NPC(VillageNPC2) {};
NPC(InfiniteDungeonCommon) {};
NPC(PassiveCommon) {};
NPC(Pet) {};

}  // namespace ZoneServerLib::Scripting::Npc
