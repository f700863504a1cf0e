/*
 * Turns what the zone reports into lines of text for whoever passed `tell`. Damage packets are
 * gathered in blows_ by attacker and target: the first blow is told at once, later ones are held
 * back and summed until kPause has gone by or the target falls. Sums that no further blow brings
 * out are told when a property packet arrives, and the same packet shows a new level.
 */
#include "frontend/terminal/Story.h"

#include <algorithm>
#include <utility>

#include "base/Format.h"
#include "client/Session/WorldClock.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "rules/GameCommon/Idspace.h"
#include "wire/Packet/Message/Combat.h"
#include "wire/Packet/Message/FieldObject.h"
#include "wire/Packet/Message/Reward.h"
#include "wire/Packet/SetHandler.h"

namespace Terminal {

using namespace Packet::Message;
using GameCommon::HitType;

// In seconds: in a long fight blows are told together, and after so long without one it is over.
static constexpr double kPause = 8;

Str Describe(const ClientLib::FieldObject& fo) { return Format("{0} (level {1})", fo.Name, fo.Level()); }

// The client is given a reference to this object, so it has to outlive the story, and the
// destructor takes the handler off again.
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
  const auto victim = client_.GetFieldObject(pks.mainTargetHandle);
  if (!victim || is(HitType::MPHEAL)) return;
  int32_t damage = pks.damage;
  // A blow with extra damages still counts as one, with their sum.
  for (const int32_t extra : pks.ExtraDamages) damage += extra;
  // The object's HP follow in a packet of their own.
  const float hp = victim->HP(), all = victim->MaxHP();
  if (is(HitType::HEAL)) {
    constexpr float kByItself = 0.05f;  // wounds heal slowly, which goes without saying
    // At 1000 HP a heal of 40 goes untold, and one of 60 is told.
    if (static_cast<float>(damage) > all * kByItself) tell_(Format("{0} recovers {1} HP.", victim->Name, damage));
    return;
  }
  const Str attacker = NameOf(pks.attackerHandle);
  if (is(HitType::MISS) || is(HitType::DODGE)) return tell_(Format("{0} misses {1}.", attacker, victim->Name));

  const Fighters fighters{pks.attackerHandle, pks.mainTargetHandle};
  // A new pair starts with ToldAt at -1, which lets its first blow through below.
  Blows& blows = blows_[fighters];
  ++blows.Count;
  blows.Damage += damage;
  // The client's HP are still those from before the blow. Cut off at 0, so that exactly 0 means a
  // dead target.
  blows.Left = std::max(hp - static_cast<float>(damage), 0.f);
  blows.At = client_.Clock->Now();
  // Told at 100, blows at 103 and 106 are only counted; one at 109 is told as three.
  if (blows.Left > 0 && blows.ToldAt >= 0 && client_.Clock->Now() < blows.ToldAt + kPause) return;
  // What others did to the fallen, or the fallen to others, is told before the last blow. The
  // present pair must be left out: `blows` refers to its entry and is used below.
  if (blows.Left == 0)
    TellRest([&](const Fighters& others, const Blows&) {
      return others != fighters && (others.first == fighters.second || others.second == fighters.second);
    });
  if (blows.Count > 1) {
    Tell(fighters, blows);
  } else {
    tell_(Format("{0} {1} {2} for {3}{4}: {5} HP left.", attacker, is(HitType::CRITICAL) ? "hits hard, and strikes" : "strikes",
                 victim->Name, damage, is(HitType::BLOCK) ? " through the guard" : "", blows.Left));
  }
  // The entry stays, with no blows but the time of the line, so that the next ones wait.
  blows = {.ToldAt = client_.Clock->Now()};
}

void Story::Tell(const Fighters& fighters, const Blows& blows) const {
  tell_(Format(blows.Count > 1 ? "{0} strikes {1} {2} times for {3}: {4} HP left." : "{0} strikes {1} for {3}: {4} HP left.",
               NameOf(fighters.first), NameOf(fighters.second), blows.Count, blows.Damage, blows.Left));
}

void Story::TellRest(const Func<bool(const Fighters&, const Blows&)>& isOver) {
  std::erase_if(blows_, [&](auto& each) {
    auto& [fighters, blows] = each;
    if (!isOver(fighters, blows)) return false;
    // An entry without blows has been told already and goes silently.
    if (blows.Count > 0) Tell(fighters, blows);
    return true;
  });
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
    // An item that the tables don't know is told by its number.
    add(Format("{0} {1}", count, item ? IES::GetName(*item) : Format("item {0}", classId)));
  }
  if (!gains.empty()) tell_(Format("{0} gains {1}.", client_.Player->Name, gains));
}

void Story::OnPacketReceive(const PKS_ZC_FIELDOBJECT_IES&) {
  if (!client_.Player) return;
  // ToldAt counts too, because At is 0 after a line. With the entry gone, the next blow is told at
  // once.
  TellRest([&](const Fighters&, const Blows& blows) { return client_.Clock->Now() > std::max(blows.At, blows.ToldAt) + kPause; });
  // level_ is 0 until the player is first seen, so the level at the start isn't told as a rise.
  const int32_t level = client_.Player->Level(), before = std::exchange(level_, level);
  if (before > 0 && level > before) tell_(Format("{0} reaches level {1}.", client_.Player->Name, level));
}

}  // namespace Terminal
