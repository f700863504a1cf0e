// The battle events of ApplyMsg, and the knock-back messages, as numbers: a hit
// raises some twenty of them for all buffs, abilities and items of both sides, so scripts that
// don't handle an event must be skipped quickly.
#pragma once

#include <cstdint>
#include <string_view>

// In the order in which ApplyMsg describes them.
#define BATTLE_EVENTS(X)        \
  X(Attack)                     \
  X(TakeDamage)                 \
  X(Attack_AfterHitCheck)       \
  X(TakeDamage_AfterHitCheck)   \
  X(Attack_IsCritical)          \
  X(TakeDamage_IsCritical)      \
  X(Attack_AfterCalc)           \
  X(TakeDamage_AfterCalc)       \
  X(Attack_NoDamage)            \
  X(TakeDamage_NoDamage)        \
  X(Attack_BeforeKill)          \
  X(TakeDamage_BeforeDeath)     \
  X(Attack_Kill)                \
  X(TakeDamage_Death)           \
  X(Attack_End)                 \
  X(TakeDamage_End)             \
  X(TakeDamage_Last)            \
  X(Attack_Knockback)           \
  X(AddBuff)                    \
  X(ReceiveBuff)                \
  X(AddBuff_AfterException)     \
  X(ReceiveBuff_AfterException) \
  X(AddBuff_AfterSuccess)       \
  X(ReceiveBuff_AfterSuccess)   \
  X(Heal)                       \
  X(ReceiveHeal)                \
  X(ItemHeal)                   \
  X(ReceiveItemHeal)            \
  X(UseHealingItem)             \
  X(UseActiveSkill)             \
  X(CreateSkillObj)             \
  X(FSMAttack_StartSkill)       \
  X(FSMAttack_EndSkill)         \
  X(RewardValuesKiller)         \
  X(RewardValuesDead)           \
  X(RideCompanion)              \
  X(TakeOffCompanion)           \
  X(LevelUpCompanion)           \
  X(knockback_direction)        \
  X(knockback_location)

namespace ZoneServerLib::Scripting {

#define BATTLE_EVENT(E) E,
enum class BattleEvent : uint8_t { BATTLE_EVENTS(BATTLE_EVENT) None };
#undef BATTLE_EVENT

// A bit for each event.
using BattleEvents = uint64_t;
constexpr BattleEvents Bit(BattleEvent event) noexcept { return BattleEvents{1} << static_cast<int32_t>(event); }

// None for any other message.
BattleEvent FindBattleEvent(std::string_view msgId) noexcept;

}  // namespace ZoneServerLib::Scripting
