#include "frontend/terminal/Story.h"

#include <algorithm>

#include "base/Format.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "rules/GameCommon/Idspace.h"
#include "wire/Packet/Message/Combat.h"
#include "wire/Packet/Message/Reward.h"
#include "wire/Packet/SetHandler.h"

namespace Terminal {

using namespace Packet::Message;
using GameCommon::HitType;

Str Describe(const ClientLib::FieldObject& fo) { return Format("{0} (level {1})", fo.Name, fo.Level()); }

Story::Story(ClientLib::Client& client, Func<void(const Str&)> tell) : client_(client), tell_(std::move(tell)) {
  client_.AddPacketHandler(*this);
}
Story::~Story() { client_.RemovePacketHandler(*this); }

Str Story::NameOf(int32_t handle) const {
  const auto fo = client_.GetFieldObject(handle);
  return fo ? fo->Name : Str("Somebody");
}

void Story::OnPacketReceive(const PKS_ZC_FIELDOBJECT_DAMAGE& pks) {
  const auto is = [&](HitType type) { return (pks.hitType & static_cast<int32_t>(type)) != 0; };
  int32_t damage = pks.damage;
  for (const int32_t extra : pks.ExtraDamages) damage += extra;
  const Str attacker = NameOf(pks.attackerHandle), target = NameOf(pks.mainTargetHandle);
  if (is(HitType::HEAL)) {
    if (damage > 0) tell_(Format("{0} recovers {1} HP.", target, damage));
    return;
  }
  if (is(HitType::MPHEAL)) return;
  if (is(HitType::MISS) || is(HitType::DODGE)) {
    tell_(Format("{0} misses {1}.", attacker, target));
    return;
  }
  // The target's HP follow in a packet of their own.
  const auto victim = client_.GetFieldObject(pks.mainTargetHandle);
  const float left = victim ? std::max(victim->HP() - static_cast<float>(damage), 0.f) : 0;
  tell_(Format("{0} {1} {2} for {3}{4}: {5} HP left.", attacker, is(HitType::CRITICAL) ? "hits hard, and strikes" : "strikes", target,
               damage, is(HitType::BLOCK) ? " through the guard" : "", left));
}

void Story::OnPacketReceive(const PKS_ZC_REWARD& pks) {
  std::string gains;
  const auto add = [&](const Str& gain) { gains += (gains.empty() ? "" : ", ") + std::string(gain); };
  for (const auto& property : pks.rewardProperties) {
    if (property.propId == GameCommon::EPropId::Exp) add(Format("{0} experience", property.value));
    if (property.propId == GameCommon::EPropId::JobExp) add(Format("{0} job experience", property.value));
    if (property.propId == GameCommon::EPropId::GameMoney) add(Format("{0} gold", property.value));
  }
  for (const auto& [classId, count] : pks.rewardItems) {
    const auto item = IES::IESTableManager::GetClass("Item", classId);
    add(Format("{0} x {1}", count, item ? IES::GetName(*item) : Format("item {0}", classId)));
  }
  if (!gains.empty()) tell_(Format("You gain {0}.", gains));
}

}  // namespace Terminal
