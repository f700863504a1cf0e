// The bosses of open fields. The players with the first hit, the last hit and the most damage are rewarded.
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Util/Time.h"
#include "zone/Combat/JobInstance.h"
#include "zone/Contracts/FieldObjectExtensions.h"
#include "zone/Contracts/Messages/BattleMessages.h"
#include "zone/Contracts/Messages/MapMessages.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Engine/Client.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Items/FocFellow.h"
#include "zone/Quests/FocRanking.h"
#include "zone/Scripts/Npc/Bosses.h"
#include "zone/Scripts/Npc/NpcTools.h"

namespace ZoneServerLib::Scripting::Npc {

using IES::IESTableManager::GetClass;

// Attackers are kept as handles, with 0 for nobody. They are gathered hit by hit and turned into
// players again at the boss's death, when rewards and the kill message are made.
NPC(FieldBossCommon, BossNpc) {
  void OnReceiveHit(Ptr<IMessageTarget> sender, DamageMessage&) override {
    const auto attacker = ObjectOf(sender);
    if (!attacker) return;
    int32_t handle = attacker->Handle();
    if (attacker->HasTag(EFOTag::Npc)) {
      // A fellow's hits count for its owner, those of other NPCs for nobody.
      const auto fellow = attacker->Fellow();
      if (!fellow) return;
      // Example: a hit by fellow 71 of player 12 is noted as 12, so the player is the one to be
      // rewarded.
      handle = fellow->OwnerHandle();
    }
    // The first hit that counts also opens the fight: the start message goes out once, as the
    // handle is no longer 0 afterwards.
    if (firstAttackerHandle == 0) {
      firstAttackerHandle = handle;
      FieldMapBossStartMessage start;
      start.firstAttackterHandle = handle;
      Describe(start);
      Self->SendMsg(Self->CurrentMap(), FieldMapMsg::fieldbossStart, &start);
    }
    // The hit has already reduced the HP.
    if (lastAttackerHandle == 0 && Self->HP() <= 0) lastAttackerHandle = handle;
  }

  float OnDead(Ptr<FieldObject> killer) override {
    BossNpc::OnDead(killer);
    // A local engine stops here, with neither rewards nor messages.
    if (Self->GetEngine()->IsLocal()) return 2;
    FieldMapBossKillMessage kill;
    Describe(kill);
    // Counted from the creation of the boss and not from the first hit. The cast drops the
    // fraction, so 75.9 becomes 75.
    kill.elapsedTimeSec = static_cast<int64_t>(Util::Time::GetAppTime() - _createTime);
    RewardAttacker(kill, firstAttackerHandle, "FirstAttackReward", kill.firstAttackerHandle, kill.firstAttackerJobId,
                   kill.firstAttackerName);
    RewardAttacker(kill, lastAttackerHandle, "LastAttackReward", kill.lastAttackerHandle, kill.lastAttackerJobId, kill.lastAttackerName);
    // Has to stay ahead of the loop, so that what it removes doesn't take up a rank.
    FieldObjectExtensions::RemoveContribution(*Self);
    int32_t rank = 0;
    for (const auto& [handle, damage] : FieldObjectExtensions::GetContributionOrderByDescending(*Self)) {
      // Entries that turn out not to be players use up their rank: if the second can't be found,
      // the third still gets the reward of rank 3. At most 30 entries are looked at.
      if (++rank > 30) break;
      const auto pc = PlayerOf(Neighbour(*Self, handle));
      if (!pc) continue;
      auto& entry = Reward(kill, *pc, "RankingReward", rank);
      entry.rank = rank;
      entry.score = damage;
    }
    const auto map = Self->CurrentMap();
    // The items have been handed out by now; an instance zone merely goes without the report.
    if (!map->IsInstanceZone()) Self->SendMsg(map, FieldMapMsg::fieldbossKill, &kill);
    return 2;
  }

 private:
  // Takes the start message as well as the kill message, which share these field names.
  void Describe(auto& message) {
    message.fieldBossHandle = Self->Handle();
    message.fieldBossId = Self->ClassId();
    message.fieldBossLevel = Self->Level();
    message.fieldBossPosX = static_cast<float>(Self->Position().X);
    message.fieldBossPosY = static_cast<float>(Self->Position().Y);
  }

  void RewardAttacker(FieldMapBossKillMessage& kill, int32_t& attacker, std::string_view reward, int32_t& handle, int32_t& jobId,
                      Str& name) {
    const auto pc = PlayerOf(Neighbour(*Self, attacker));
    if (!pc) {
      // Clears the boss's own field through the reference. The fields of the message are then left
      // as they were.
      attacker = 0;
      return;
    }
    // Rank 0 is below any "LowerRank" that isn't negative, so the first row of this reward
    // applies.
    Reward(kill, *pc, reward, 0);
    handle = attacker;
    const auto job = pc->CurrentJob();
    jobId = job ? job->ClassId() : 0;
    if (const auto client = pc->Client()) name = client->FamilyName();
  }

  // The player's one entry, which all its rewards are added to.
  static FieldBossKillUserData& EntryOf(FieldMapBossKillMessage& kill, FieldObject& pc) {
    // Creates the entry on first use and finds it again later, so a player with the first hit, the
    // last hit and a rank is listed once.
    auto& entry = kill.userList.Edit()[pc.Handle()];
    entry.user = &pc;
    return entry;
  }
  FieldBossKillUserData& Reward(FieldMapBossKillMessage& kill, FieldObject& pc, std::string_view reward, int32_t ranking) {
    const auto items = SetFieldBossRewardItem(pc, reward, ranking);
    auto& entry = EntryOf(kill, pc);
    // Added up and not replaced: 2 of an item for the first hit and 3 for the rank make 5.
    for (const auto& [id, count] : items) entry.RewardItems.Edit()[id] += count;
    return entry;
  }

  // The first row whose "LowerRank" includes the rank.
  Dict<int32_t, int32_t> SetFieldBossRewardItem(FieldObject& pc, std::string_view reward, int32_t ranking) {
    const auto table = IES::IESTableManager::GetTable("FieldBossRewards");
    if (!table) return {};
    for (const auto& row : table->TryGetByCategory(Self->CurrentMap()->ClassName())) {
      // Depends on rows in rising order. With limits of 1, 3 and 10, rank 2 passes over the first
      // row and takes the second; rank 11 finds none and gets nothing.
      if (row->SubCategory() != reward || row->GetIntOrDefault("LowerRank") < ranking) continue;
      // The points don't depend on the items: they are given even if none of those can be created.
      if (const auto ranks = pc.Ranking(); ranks && row->ContainsKey("RewardRankPoint"))
        ranks->UpdateRankingPointFieldBossKill(row->GetInt("RewardRankPoint"));
      SendRewardMessage message;
      message.Items = Dict<int32_t, int32_t>(empty);
      for (const auto& [name, count] : IES::GetStringIntDictionary(*row, "RewardItem")) {
        const auto item = GetClass("Item", name);
        // Just what was really created is reported, so an unknown item or a failed creation is
        // missing from the message and from the result.
        if (item && pc.CreateItemByHuntAndCollect(name, Self->Position(), true, count))
          message.Items.Set(item->ClassId(), count);
      }
      if (!message.Items.empty()) pc.SendRewardMessage(Self->Handle(), &message);
      return message.Items;
    }
    return {};
  }

  // Set when the script object is constructed, before any of its hooks can run.
  const double _createTime = Util::Time::GetAppTime();
  int32_t firstAttackerHandle = 0, lastAttackerHandle = 0;
};

}  // namespace ZoneServerLib::Scripting::Npc
