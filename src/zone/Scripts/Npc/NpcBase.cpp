/*
 * Gives NPC scripts their common behaviour from setup to death. Owner sets Self, on which the rest
 * relies, so it has to come before OnInitialize. Messages enter through OnRecv and
 * OnReceiveScriptMsg, which deal with recalculation themselves and hand the rest to methods that
 * scripts can override. A hit leaves its data in lastHit_, and OnDead lets KillRewards read it.
 */
#include "zone/Scripts/Npc/NpcBase.h"

#include "base/Errors.h"
#include "data/IES/IESObject.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/RAND.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/DependencyGraphs.h"
#include "zone/Combat/FieldCharBase.h"
#include "zone/Contracts/Messages/HitMessage.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Messages/ScriptMessages.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Scripts/Npc/KillRewards.h"

namespace ZoneServerLib::Scripting::Npc {

void NpcBase::Owner(Ptr<IMessageTarget> value) {
  // A null value is accepted and clears Self. Any other target that isn't a character throws
  // before the owner is changed.
  const Ptr<FieldObject> character = dynamic_cast<FieldObject*>(value.get());
  if (value && !character) throw InvalidCastError();
  INpcScript::Owner(value);
  Self = character;
}

void NpcBase::OnInitialize() {
  FieldCharBase::SetFieldCharCP(*Self);
  FieldCharBase::SetFieldCharBaseProperty(*Self);
  Self->SetPacketPropertyCategory("Npc");
  SetNpcBaseProperty();
  using namespace Kv7::CP::DependencyGraphs;
  Install(*Self->IES(), Npc_inner(), Npc_child());
}

void NpcBase::SetNpcBaseProperty() {
  Self->Set("Peaceful", 1);
  Self->Set("AggroTarget", 0);
  Self->Set("genPosX", Self->Position().X);
  Self->Set("genPosY", Self->Position().Y);
  Self->Set("OwnerHandle", 0);
  // A handle that is already there is kept, whereas the values around it are reset regardless.
  if (!Self->ContainsKey("HandleOfSummoner")) Self->Set("HandleOfSummoner", 0);
  Self->Set("HitCount", 0);
  Self->Set("Stamina", 0);
  Self->RegenHpInterval(3);
}

void NpcBase::OnUpdate(double) { FieldCharBase::HPUpdate(*Self); }

float NpcBase::OnDead(Ptr<FieldObject> killer) {
  constexpr float kDefaultDisappearTime = 2;
  // The object lives for this one call, so its references to the NPC can't outlast it, and boosts
  // and caps are worked out afresh for each kill.
  KillRewards(*this, killer).Give();
  return kDefaultDisappearTime;
}

// Messages.

bool NpcBase::Recalculates(std::string_view msgId) {
  // True means that the message is used up, so overrides of OnMessage and OnScriptMessage don't
  // get to see these two.
  if (msgId == ScriptMsg::recalcStat) {
    ReCalcCP();
  } else if (msgId == ScriptMsg::recalcSkillBase) {
    ReCalcSkills();
  } else {
    return false;
  }
  return true;
}

void NpcBase::OnRecv(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {
  if (!Recalculates(msgId)) OnMessage(sender, msgId, msgBody);
}
void NpcBase::OnReceiveScriptMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<ScriptMsgBase> msgBody) {
  if (!Recalculates(msgId)) OnScriptMessage(sender, msgId, msgBody);
}

void NpcBase::OnMessage(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {
  if (msgId == FieldBattleMsg::hit) {
    const auto hit = IES::As<HitMessage>(msgBody);
    if (!hit) return;
    // Stored before the script reacts, replacing the previous hit. Ticks below leave it alone, so
    // the rewards go by the latest real hit even if a tick kills.
    lastHit_ = LastHit{hit->IsTargetKill, hit->IsCritical, hit->damageType};
    OnReceiveHit(sender, *hit);
  } else if (msgId == FieldBattleMsg::DOT) {
    if (const auto tick = IES::As<DOTMessage>(msgBody)) OnReceiveHit(sender, *tick);
  } else if (msgId == ServerMsg::enteredMap) {
    MetaBuffInitialize();
  }
}

void NpcBase::ReCalcCP() {
  static const Sym stats[] = {Sym("AttackPower"),    Sym("HealPower"), Sym("Defense"),      Sym("MoveSpeed"),
                              Sym("AttackSpeed"),    Sym("MaxTargetRange"), Sym("MaxHP"),   Sym("Accuracy"),
                              Sym("Dodge"),          Sym("BlockingIgnore"), Sym("Blocking"), Sym("BlockingDamageRatio"),
                              Sym("CriticalHit"),    Sym("CriticalResist"), Sym("CriticalTrueDamage")};
  // Reading a stat computes it anew if its inputs have changed, and tells the clients.
  for (const Sym stat : stats) Self->IES()->GetOrDefault(stat);
}

void NpcBase::MetaBuffInitialize() {
  const auto add = [this](const Str& name, int32_t level, const Dict<Str, IESProperty>& props = {}) {
    BuffHelper::AddWithApply(Self, name, {.buffLevel = level, .applyType = "Force", .overrideProps = props});
  };
  if (Self->ContainsKey("BuffSet")) {
    const auto buffs = IES::GetStringIntDictionary(*Self, "BuffSet");
    const auto lifeTimes = IES::GetIntArray(*Self, "BuffSetLifeTime");
    // The lifetimes are read by a running index, so there must be one for each buff. A mismatch
    // also skips the random buff below.
    if (!buffs.empty() && buffs.size() != lifeTimes.size()) {
      Logger::Log::Error("NpcBase", "Length of BuffList and BuffListLifeTime Dismatch: {0}({1})", Self->ClassName(),
                         Self->GetStringOrDefault("Name"));
      return;
    }
    size_t i = 0;
    // The pairing relies on the dictionary being walked in the order in which the lifetimes are
    // listed.
    for (const auto& [name, level] : buffs) add(name, level, {{"LifeTime", lifeTimes[i++]}});
  }
  if (!Self->ContainsKey("RandomBuffSet")) return;
  const auto choices = IES::GetStringIntDictionary(*Self, "RandomBuffSet");
  if (choices.empty()) return;
  auto chosen = choices.begin();
  // The draw is the number of steps from the first entry: with three entries, a draw of 2 ends at
  // the last. The number beside each name is the buff's level, not a weight. An empty set had to
  // be ruled out above, as there would be no entry to use.
  for (int32_t skipped = Util::RAND::RangeInt(0, static_cast<int32_t>(choices.size())); skipped > 0; --skipped) ++chosen;
  add(chosen->first, chosen->second);
}

SCRIPT(NpcBase);

}  // namespace ZoneServerLib::Scripting::Npc
