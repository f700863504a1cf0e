/*
 * Keeps a list of handles and damage on an NPC, and carries out warps. AddContribution fills the
 * list, RemoveContribution prunes it against the map, and GetContributionOrderByDescending sorts a
 * copy. Sorting does not prune, so a caller that wants only those still present has to remove the
 * others first.
 */
#include "zone/Contracts/FieldObjectExtensions.h"

#include <algorithm>
#include <vector>

#include "base/Numbers.h"
#include "foundation/Logger/Log.h"
#include "wire/Packet/Message/World.h"
#include "zone/Combat/FocFieldCharMove.h"
#include "zone/Contracts/Messages/MapMessages.h"
#include "zone/Engine/Client.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Contracts::FieldObjectExtensions {

void AddContribution(Ptr<FieldObject> self, Ptr<FieldObject> fo, double damage) {
  if (!self || !fo || !self->HasTag(EFOTag::Npc)) return;
  if (fo->HasTag(EFOTag::Fellow)) {
    const int32_t employer = fo->GetIntOrDefault("HandleOfEmployer");
    if (employer == 0) {
      Logger::Log::Warn("FieldObjectExtensions", "SetBattleContribution. Fellow Owner NotFound {0}, fellow:{1}", employer, fo->ToString());
      return;
    }
    const auto map = fo->CurrentMap();
    // From here on the employer stands in for the fellow, so the tag tests below see the employer.
    // If it is gone, the damage is dropped.
    fo = map ? map->GetFieldObject(employer) : nullptr;
    if (!fo) return;
  }
  // An NPC's damage goes to the caster that it names. Whatever is neither player nor NPC is summed
  // under handle 0.
  const int32_t handle = fo->HasTag(EFOTag::PC) ? fo->Handle() : fo->HasTag(EFOTag::Npc) ? fo->GetIntOrDefault("SkillCasterHandle") : 0;
  auto list = self->ContributionList();
  // Each hit becomes an integer before it is added, so fractions do not build up over several
  // hits.
  list.Edit()[handle] += ToInt(damage);
}

void RemoveContribution(FieldObject& self) {
  const auto map = self.CurrentMap();
  auto list = self.ContributionList();
  // The loop runs over a copy because Remove changes the list. Without a map, every entry goes.
  for (auto& [handle, damage] : list.Copy())
    if (!map || !map->GetFieldObject(handle)) list.Remove(handle);
}

Seq<std::pair<int32_t, int32_t>> GetContributionOrderByDescending(FieldObject& self) {
  const auto list = self.ContributionList();
  std::vector<std::pair<int32_t, int32_t>> sorted(list.begin(), list.end());
  // Stable, so equal damage keeps the list's order: 50, 80, 50 gives 80, then the first 50, then
  // the second.
  std::stable_sort(sorted.begin(), sorted.end(), [](auto& a, auto& b) { return a.second > b.second; });
  return Seq<std::pair<int32_t, int32_t>>(sorted);
}

void Warp(FieldObject& fo, bool offmesh, Vec2 dest, Vec2 look, const WarpDestMessage& message) {
  const auto mobility = fo.Mobility();
  // On the mesh the move is direct: there is no fade, and the message is not used.
  if (!offmesh) {
    if (mobility) mobility->WarpToDest(dest, look);
    return;
  }
  if (const auto client = fo.Client()) {
    Packet::Message::PKS_ZC_FADE_IN_OUT fade;
    fade.outDuration = fade.waitTime = 1;
    client->SendPacket(fade);
  }
  if (mobility) mobility->SetWarp(message.range, {message.targetPosX, message.targetPosY}, dest, look);
}

}  // namespace ZoneServerLib::Contracts::FieldObjectExtensions
