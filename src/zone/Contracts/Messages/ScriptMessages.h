// The bodies that an object's script receives.
#pragma once

#include "base/Str.h"
#include "data/IES/MessageBase.h"
#include "rules/GameCommon/HitMaskUtil.h"

namespace ZoneServerLib::Messages {

struct ScriptMsgBase : IES::Message<ScriptMsgBase> {};

// A player clicked the object.
struct InteractionMessage : IES::Message<InteractionMessage, ScriptMsgBase> {
  int32_t TargetCurrQuestId = 0;
};

// The result of a hit, for the skill object or character that dealt it.
struct HitMessageResult : IES::Message<HitMessageResult, ScriptMsgBase> {
  GameCommon::HitType HitType{};
  int32_t Damage = 0, targetHandle = 0;

  bool IsCRITICAL() const { return GameCommon::HitMaskUtil::HasFlag(HitType, GameCommon::HitType::CRITICAL); }
  bool IsDodge() const { return GameCommon::HitMaskUtil::HasFlag(HitType, GameCommon::HitType::DODGE); }
  bool IsBlocking() const { return GameCommon::HitMaskUtil::HasFlag(HitType, GameCommon::HitType::BLOCK); }
  bool IsDEAD() const { return GameCommon::HitMaskUtil::HasFlag(HitType, GameCommon::HitType::DEAD); }
};

// An ability's values for a skill object.
struct ApplyAbilityMessages : IES::Message<ApplyAbilityMessages, ScriptMsgBase> {
  Str AbilityName;
  int32_t AbilityLevel = 0;
  double AbilityActivateValue = 0;
  bool AbilityActivate = false;
  int32_t AbilityReinforce = 0;
};

struct SanctumHitMessage : IES::Message<SanctumHitMessage, ScriptMsgBase> {
  int32_t damage = 0;
  Str attackerFaction;
  int32_t attackerFactionId = 0, controllorHandle = 0;
};

struct SanctumChangeMessage : IES::Message<SanctumChangeMessage, ScriptMsgBase> {
  Str attackerFaction, sanctumGroup;
};

}  // namespace ZoneServerLib::Messages
