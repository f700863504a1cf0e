/*
 * Pays the player who killed a field monster. Give first asks IsRewarded, then fills caps_ where
 * private play limits rewards and boost_ from buffs, killer and map, since the reward steps read
 * both. Money and experience are committed at once in their own transactions. Most item steps only
 * collect names and counts in items_, which GiveItems hands out after the last of them. What was
 * really given is noted in message_, which goes to the killer once everything is done.
 */
#include "zone/Scripts/Npc/KillRewards.h"

#include <algorithm>
#include <array>

#include "base/Format.h"
#include "base/Numbers.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "data/IES/TryGet.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/RAND.h"
#include "rules/PureFormula/IESCache.h"
#include "rules/PureFormula/LocalRewardsLimitation.h"
#include "rules/PureFormula/Pure.h"
#include "zone/Combat/BattleFunc.h"
#include "zone/Combat/BattleMsg.h"
#include "zone/Combat/JobInstance.h"
#include "zone/Contracts/DropGenerator.h"
#include "zone/Contracts/FieldBossData.h"
#include "zone/Contracts/FieldMapCheatData.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Engine/TxCommands.h"
#include "zone/Items/FocCharInventory.h"
#include "zone/Items/FocFamilyVidarus.h"
#include "zone/Items/FocLocalRewards.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Scripting/FieldMapExtensions.h"
#include "zone/Scripts/Npc/NpcBase.h"

namespace ZoneServerLib::Scripting::Npc {

using IES::IESTableManager::GetClass;
using IES::IESTableManager::GetTable;
using PureFormula::LocalRewardsLimitation::ClampAddGameMoney;
using namespace PureFormula;

namespace {

// For comparison with chances in 1/10000.
int32_t Draw() { return DropGenerator::RangeInt(0, 10000); }

// Draws a row by the chances in the column "Ratio". Returns its value of another column, or an empty text.
Str DrawRow(std::string_view table, const Str& category, std::string_view column) {
  // A missing table counts as one without rows, so callers need to check only for an empty text.
  const auto rows = GetTable(table) ? GetTable(table)->TryGetByCategory(category) : IES::RowList();
  if (rows.empty()) return "";
  const int32_t drawn = Draw();
  double sum = 0;
  // The ratios are summed up row by row until the sum exceeds the draw. With ratios 3000 and 5000,
  // a draw of 2999 takes the first row, 3000 to 7999 the second, and from 8000 on nothing is
  // drawn.
  for (const auto& row : rows)
    if ((sum += row->GetOrDefault("Ratio")) > drawn) return row->GetStringOrDefault(column);
  return "";
}

}  // namespace

// The zone in the client has drop columns of its own.
struct DropColumn {
  const Sym Public, Local;
  explicit DropColumn(std::string_view name) : Public(name), Local(Format("{0}_Local", name)) {}
};
static const DropColumn kDropEquipItemRate("DropEquipItemRate"),
    kDropItemMaterialRate("DropItemMaterialRate"),
    kDropItemTranscendenceRate("DropItemTranscendenceRate"),
    kDropItemEnchantRate("DropItemEnchantRate"),
    kDropAbilityLevelUpRate("DropAbilityLevelUpRate"),
    kDropItemReinforceRate("DropItemReinforceRate"),
    kDropItemName("DropItemName"),
    kDropItemNameRate("DropItemNameRate");

// The NPC must have its Self by now, as it is dereferenced here. The order of the fields in the
// class matters too: map_ and isLocal_ are initialised from self_. A killer that isn't a player
// becomes null, which IsRewarded then turns down.
KillRewards::KillRewards(NpcBase& npc, Ptr<FieldObject> killer)
    : npc_(npc),
      self_(*npc.Self),
      map_(self_.CurrentMap()),
      killer_(killer && killer->HasTag(EFOTag::PC) ? killer : nullptr),
      isLocal_(self_.GetEngine()->IsLocal()) {}

void KillRewards::Give() {
  // Nothing before this check may use killer_, which can be null; everything after it relies on a
  // living player.
  if (!IsRewarded()) return;
  if (killer_->GetEngine()->IsLocal()) caps_ = killer_->LocalRewards();
  CreateBoostMessage();
  Reward_GameMoney();
  Reward_Exp();
  Reward_InstanceFieldItem();
  Reward_EquipItem();
  Reward_MarterialItem();
  Reward_DataItem();
  Reward_TermsDropItem();
  // Several steps may have added the same item, and items_ has summed the counts. This must come
  // before the message is sent, because it fills in the message's items.
  GiveItems();
  killer_->SendRewardMessage(self_.Handle(), &message_);
  const Str grade = self_.GetStringOrDefault("MonsterGrade");
  if (grade == "Elite" || grade == "StageBoss" || grade == "FieldBoss")
    if (const auto vidarus = killer_->VidaruInventory()) vidarus->EquipVidaruEmotion(true);
}

bool KillRewards::IsRewarded() {
  // The dungeon hears of the death whoever caused it, even without a killer, so this comes before
  // the killer is looked at.
  if (map_->IsInstanceZone()) {
    SetDungeonPhaseCount();
    return false;
  }
  return killer_ && killer_->IsAlive() && map_->ClassName() != "pvp_mine" && self_.GetStringOrDefault("Type") == "Monster";
}

void KillRewards::SetDungeonPhaseCount() {
  // Monsters that no dungeon module made lack the handle. A module that has left the map is not
  // found, and then nobody is told.
  if (!self_.ContainsKey("DungeonModuleHandle")) return;
  if (const auto module = map_->GetFieldObject(self_.GetInt("DungeonModuleHandle")))
    module->OnReceiveScriptMsg(&self_, ScriptMsg::dungeonPhaseCount);
}

void KillRewards::CreateBoostMessage() {
  BoostMessage message;
  // The factors are multiplied into the rewards later, so they must start at 1 to change nothing
  // when no buff applies. Both calls below work on the same message, the killer's first, so the
  // victim's buffs start from the killer's result.
  message.BoostGameMoney = message.BoostExp = message.BoostJobExp = message.BoostItemDropRate = message.BoostItemDropCount = 1;
  BattleMsg::ApplyAttackBuffAndAbility(killer_, &self_, ApplyMsg::RewardValuesKiller, &message);
  BattleMsg::ApplyDefenseBuffAndAbility(killer_, &self_, ApplyMsg::RewardValuesDead, &message);
  const FieldMapCheatData& map = *map_->CheatData();
  // The map's material factor is a percentage: 150 becomes 1.5.
  boost_ = {.gameMoney = message.BoostGameMoney,
            .exp = message.BoostExp,
            .jobExp = message.BoostJobExp,
            .itemDropCount = message.BoostItemDropCount,
            .itemDropRate = message.BoostItemDropRate,
            .addNormalItemDropRate = message.AddNormalItemDropRate,
            .addRareItemDropRate = message.AddRareItemDropRate,
            .equipItemDropRate = killer_->GetOrDefault("EquipItemDropRateBoost"),
            .materialDrop = killer_->GetOrDefault("MaterialDropBoost"),
            .rareItemDrop = killer_->GetOrDefault("RareItemDropBoost"),
            .mapMaterialDrop = map.MulFieldMatItemdrop * 0.01,
            .mapDropsAll = map.FieldMatItemDrop100};
  // Without this bonus both phase values stay 0, and a factor such as 1 + phaseDropRateBonus *
  // 0.01 comes to 1. A bonus of 50 makes it 1.5.
  if (FieldMapExtensions::SetSPKCount(*map_, self_))
    map_->FieldBossInfo()->TryGetSPKBonus(boost_.phaseExpBonus, boost_.phaseDropRateBonus);
}

// Money and experience.

void KillRewards::Reward_GameMoney() {
  double factor = boost_.gameMoney;
  const double lucky = self_.GetOrDefault("LuckyFinishProbability");
  // The test for 0 is needed because a draw of 0 would otherwise be lucky even for a monster
  // without any such chance.
  if (lucky != 0 && Draw() <= lucky) {
    message_.LuckyFinish = true;
    const auto range = IES::GetIntArrayOrDefault(self_, "LuckyFinishMulGameMoney");
    // The lucky part is added to the factor, not multiplied: a factor of 1 and a draw of 3 give 4.
    // Without a range of two numbers it adds 1, which doubles a plain factor of 1.
    factor += range.size() >= 2 ? DropGenerator::RangeInt(range[0], range[1]) : 1;
  }
  int32_t amount = Pure::GetRewardGameMoney(self_.GetIntOrDefault("RewardGameMoney", -1), killer_->Level(), self_.Level(),
                                            factor * killer_->GetOrDefault("GameMoneyBoost"));
  const auto table = GetTable("LocalRewards");
  // The cap can bring the amount down to 0, so the check for 0 has to follow it.
  if (caps_ && table) amount = ClampAddGameMoney(*table, amount, caps_->GameMoney(), killer_->Level(), killer_->TokenMulLocalRewardValue());
  if (amount == 0) {
    // Without money the player must not be told of a lucky finish either.
    message_.LuckyFinish = false;
    return;
  }
  const auto tx = Transactions::CreateTx(*killer_);
  tx->AddGameMoneyByHunt(amount);
  if (tx->Commit("Drop", "GameMoney")) message_.GameMoney = amount;
}

void KillRewards::Reward_Exp() {
  // The row for the monster's level supplies the base values of all three kinds of experience, so
  // without it none is given, not even to the fellow.
  const auto row = GetClass("ExpMon", self_.Level());
  if (!row) {
    Logger::Log::Error("NpcBase", "not found ExpMon : {0}", self_.Level());
    return;
  }
  const FieldMapCheatData& map = *map_->CheatData();
  const double killerBoost = killer_->GetOrDefault("ExpBoost");
  const int32_t exp = Pure::CalcMonsterExp(self_.GetIntOrDefault("RewardExp", -1), row->GetOrDefault("CharExp"), map.MulExp * 0.01,
                                           killerBoost * boost_.exp, boost_.phaseExpBonus);
  const int32_t jobExp = ToInt(Pure::CalcMonsterJobExp(self_.GetOrDefault("RewardJobExp", -1), row->GetOrDefault("JobExp"),
                                                       map.MulJobExp * 0.01, killerBoost * boost_.jobExp, boost_.phaseExpBonus));
  // The highest levels and the caps of private play may leave less than the beast is worth: the player is told what he got.
  const auto job = killer_->CurrentJob();
  // Both must be read before the first commit, as the message reports the difference. If the kill
  // is worth 500 but the killer goes from 900 to 1020, it says 120.
  const int64_t before = killer_->Exp(), jobBefore = job ? job->JobExp() : 0;
  // Two transactions, so that one may fail without the other.
  auto tx = Transactions::CreateTx(*killer_);
  tx->AddExpByHunt(exp);
  if (tx->Commit("Npc.OnDead", "Exp")) message_.Exp = static_cast<int32_t>(killer_->Exp() - before);
  tx = Transactions::CreateTx(*killer_);
  tx->AddJobExpByHunt(jobExp);
  if (tx->Commit("Npc.OnDead", "JobExp")) message_.JobExp = static_cast<int32_t>(job->JobExp() - jobBefore);
  Reward_FellowExp(*row);
}

void KillRewards::Reward_FellowExp(const IESClass& monsterExp) {
  const auto fellow = map_->GetFieldObject(killer_->FellowHandle());
  const auto table = GetTable("Exp");
  if (!fellow || !table) return;
  const auto family = killer_->CharInventory();
  // Without a family inventory the killer's own level is the limit for the fellow.
  const int32_t highest = family ? family->HighestLevel() : killer_->Level();
  if (fellow->Level() >= IESCache::Fellow().MaxLevel || fellow->Level() >= highest) return;
  int32_t exp = ToInt(killer_->GetOrDefault("FellowExpBoost", 1) * monsterExp.GetOrDefault("FellowExp"));
  // The fellow may catch up with the highest level but not pass it. If CalcExp gives 5000 for that
  // level, a fellow with 4800 who would gain 300 gets only 200.
  if (Pure::CalcLevel(table, fellow->Exp() + exp, "FellowExp") >= highest)
    exp = static_cast<int32_t>(Pure::CalcExp(table, highest, "FellowExp") - fellow->Exp());
  const auto tx = Transactions::CreateTx(*killer_);
  tx->AddFellowExpByHunt(exp);
  tx->Commit("Npc.OnDead", "FellowExp");
}

// Items.

const Sym& KillRewards::Of(const DropColumn& column) const { return isLocal_ ? column.Local : column.Public; }

// Dereferences caps_, so callers must test that first. An item missing from the table counts as
// used up.
int32_t KillRewards::LeftOf(std::string_view itemName) const {
  const auto item = GetClass("Item", itemName);
  return item ? caps_->GetLeftValue(LocalRewardsLimitation::GetItemType(*item)) : 0;
}

void KillRewards::Reward_InstanceFieldItem() {
  constexpr std::pair<const char*, int32_t> kInstanceItems[] = {
      {"Instant_redcrystal", 50}, {"Instant_fever", 30}, {"Instant_mspd", 20}};
  // Draws up to 1000 of 10000 go on, about one kill in ten. The item is put on the map and
  // bypasses items_, so neither the caps nor the reward message know of it.
  if (Util::RAND::RangeInt(0, 10000) > 1000) return;
  const int32_t drawn = Util::RAND::RangeInt(0, 100);
  int32_t sum = 0;
  for (const auto& [name, weight] : kInstanceItems) {
    // The weights add up to 100. Draws up to 50 take the first item, 51 to 80 the second and the
    // rest the third. If the chosen item has no row, no other is tried.
    if ((sum += weight) < drawn) continue;
    if (const auto item = IES::IESTableManager::TryGetClass("Item", name))
      FieldMapExtensions::AddFieldItem(*map_, item->ClassId(), BattleFunc::GetRandomPosition(*map_, self_.Position(), 2));
    return;
  }
}

void KillRewards::Reward_EquipItem() {
  const Sym& rate = Of(kDropEquipItemRate);
  if (!self_.ContainsKey(rate) || (caps_ && caps_->GetLeftValue("Equip_Item") < 1)) return;
  const FieldMapCheatData& map = *map_->CheatData();
  const int32_t drawn = Draw();
  // With a rate of 200, a phase bonus of 50 and all else neutral, the chance is 1.5 * 200 = 300 in
  // 10000. The drop count raises the chance here and also sets the number of pieces below. The
  // map's flag gives 10000, which no draw exceeds.
  const double chance = map.FieldEquipItemDrop100 ? 10000
                                                  : (1 + boost_.phaseDropRateBonus * 0.01) * (boost_.equipItemDropRate * self_.Get(rate)) *
                                                        boost_.itemDropCount * (map.MulFieldEquipItemDrop * 0.01);
  if (drawn > chance) return;
  const auto categories = GetTable("DropItemCategory");
  if (!categories) return;
  Str category = "";
  // Only a row with exactly the monster's level counts, and the first such row decides; there is
  // no falling back to a nearby level.
  for (const auto& row : categories->TryGetByCategory("DropCategoryLevel")) {
    if (row->GetIntOrDefault("MonLevel") != self_.Level()) continue;
    category = row->GetStringOrDefault("DropEquipCategory");
    break;
  }
  // Two draws in turn: a group from the level's category, then an item from that group. Either may
  // come out empty if its ratios leave a gap, and then nothing drops.
  const Str group = DrawRow("DropItemCategory", category, "CategoryName");
  const Str item = group.empty() ? group : DrawRow("DropItemGroup", group, "ItemName");
  if (!item.empty()) Add(item, boost_.itemDropCount);
}

void KillRewards::Reward_MarterialItem() {
  // Each material has a draw of its own, so one kill can give several of them or none.
  DropMaterial(kDropItemMaterialRate, "stoneflower_material_1");
  DropMaterial(kDropItemTranscendenceRate, "TranscendenceMaterial_Piece");
  DropMaterial(kDropItemEnchantRate, "EnchantMaterial_piece");
  DropMaterial(kDropAbilityLevelUpRate, "AbilityLevelUpCost");
  DropMaterial(kDropItemReinforceRate, "ReinforceMaterial_anvil");
}

void KillRewards::DropMaterial(const DropColumn& column, const char* itemName) {
  const double rate = self_.GetOrDefault(Of(column));
  // This must come before the chance is worked out, because mapDropsAll would otherwise give
  // materials that the monster doesn't have at all.
  if (rate == 0) return;
  if (caps_) {
    // LeftOf would quietly return 0 for an unknown name, so a wrong name is logged here first.
    if (!GetClass("Item", itemName)) {
      Logger::Log::Fatal("NpcBase", "not found item : {0}", itemName);
      return;
    }
    if (LeftOf(itemName) == 0) return;
  }
  // A rate of 400 with an item drop rate of 1.5 and a map factor of 2 makes 1200, so draws below
  // 1200 succeed.
  const double chance = boost_.mapMaterialDrop * (boost_.itemDropRate * ((1 + boost_.phaseDropRateBonus * 0.01) * rate));
  if (boost_.mapDropsAll || chance > Draw()) Add(itemName, boost_.itemDropCount);
}

void KillRewards::Reward_DataItem() {
  constexpr double kRare = 500;
  const auto names = IES::GetStringArray(self_, Of(kDropItemName), Seq<Str>(empty));
  const auto rates = IES::GetIntArrayOrDefault(self_, Of(kDropItemNameRate));
  // The two lists belong together by index. If their lengths differ, no rate can be matched to a
  // name with certainty, and nothing drops.
  if (names.size() != rates.size()) return;
  for (size_t i = 0; i < names.size(); ++i) {
    // Only this item is skipped, as others in the list may be of a type that still has something
    // left.
    if (caps_ && LeftOf(names[i]) == 0) continue;
    double chance =
        boost_.mapMaterialDrop * ((1 + boost_.phaseDropRateBonus * 0.01) * boost_.materialDrop * boost_.itemDropRate) * rates[i];
    // Decided after the map's and killer's general factors but before the rare boost. A chance of
    // 400 doubled to 800 by that boost still counts as rare and uses the rare rate for the extra
    // piece.
    const bool isRare = chance < kRare;
    if (isRare) chance *= boost_.rareItemDrop;
    const double extra = isRare ? boost_.addRareItemDropRate : boost_.addNormalItemDropRate;
    const int32_t more = extra > 0 && Draw() <= extra ? 1 : 0;
    const int32_t drawn = Draw();
    // A drop gives at least one piece even if buffs push the count to 0 or below. The extra piece
    // was drawn separately and counts only if the item itself drops.
    if (boost_.mapDropsAll || chance > drawn) Add(names[i], std::max(1, boost_.itemDropCount) + more);
  }
}

// Items that only drop under conditions on the killer and the kill.

void KillRewards::Reward_TermsDropItem() {
  const auto& hit = npc_.lastHit_;
  // An NPC that took only ticks of damage has no last hit. MeetsTerms and BonusFor dereference it
  // without asking, so they depend on this check.
  if (!hit) return;
  const auto terms = IES::GetStringArray(self_, "TermsDropItem", Seq<Str>(empty));
  // A monster without terms, or a last hit that didn't kill, ends the killer's row of kills of the
  // same kind.
  if (terms.empty() || !hit->IsTargetKill) {
    killer_->Set("PingClassId", 0);
    killer_->Set("PingPongCount", 0);
    return;
  }
  for (const Str& name : terms) {
    const auto row = GetClass("TermsDropItem", name);
    if (!row || !MeetsTerms(*row)) continue;
    // BonusFor also moves the count of kills in a row on, so it runs before the draw, whether or
    // not the item drops.
    const TermsBonus bonus = BonusFor(*row);
    // The map's factor applies to the bonus alone: 2 * 100 + 300 gives 500.
    const double chance = boost_.mapMaterialDrop * bonus.Rate + row->GetOrDefault("TermsDropItemRate");
    const int32_t drawn = Draw();
    if (!boost_.mapDropsAll && chance < drawn) continue;
    const Str item = row->GetStringOrDefault("TermsDropItem");
    Add(item, 1);
    if (bonus.CountRate >= Draw()) Add(item, 1);
  }
}

bool KillRewards::MeetsTerms(const IESClass& terms) const {
  const auto conditions = IES::GetStringArray(terms, "TermsConditionCategory", Seq<Str>(empty));
  // The first condition concerns the killer and the second the victim. Both must hold; None is met
  // by anyone, and an unknown word by no one.
  if (conditions.size() < 2) return false;
  const auto text = [&](std::string_view column) { return terms.GetStringOrDefault(column); };
  const auto isAttackerRight = [&] {
    if (conditions[0] == "AttackerBuff") return killer_->HasBuff(text("AttackerBuffName"));
    if (conditions[0] == "AttackerDamageType") return npc_.lastHit_->DamageType == BattleFunc::GetDamageTypeToString(text("AttackerDamageType"));
    return conditions[0] == "None";
  };
  const auto isSubjectRight = [&] {
    if (conditions[1] == "SubjectBuff") return self_.HasBuff(text("SubjectBuffName"));
    if (conditions[1] == "SubjectCharTag") return self_.HasTag(text("SubjectCharTag"));
    return conditions[1] == "None";
  };
  return isAttackerRight() && isSubjectRight();
}

KillRewards::TermsBonus KillRewards::BonusFor(const IESClass& terms) const {
  TermsBonus sum;
  const auto add = [&](const IESClass& bonus, double times = 1) {
    sum.Rate += times * bonus.GetOrDefault("AddDropRate");
    sum.CountRate += times * bonus.GetOrDefault("AddDropCountRate");
  };
  // The cases are rows of the same table as the terms themselves. Those of the attacker are judged
  // by SwitchTermDrop, those of the victim by name below; unknown names add nothing.
  for (const Str& name : IES::GetStringArray(terms, "AddPointAttackerCase", Seq<Str>(empty)))
    if (const auto bonus = GetClass("TermsDropItem", name); bonus && SwitchTermDrop(*bonus)) add(*bonus);
  for (const Str& name : IES::GetStringArray(terms, "AddPointSubjectCase", Seq<Str>(empty))) {
    const auto bonus = GetClass("TermsDropItem", name);
    if (!bonus) continue;
    if (name == "PerLevel") {
      // Grows with the monster's level, 30 * 5 = 150 for example, and leaves the chance of a
      // second piece alone.
      sum.Rate += self_.Level() * bonus->GetOrDefault("AddDropRate");
    } else if (name == "HitCount") {
      if (self_.GetIntOrDefault("TotalHitCount") > bonus->GetOrDefault("AccumulateHitCount")) add(*bonus);
    } else if (name == "CriticalKill") {
      if (npc_.lastHit_->IsCritical) add(*bonus);
    } else if (name == "PingPong") {
      add(*bonus, CountKillsInRow(bonus->GetIntOrDefault("MaxPingPong")));
    }
  }
  return sum;
}

// Of the same kind, after the first one.
int32_t KillRewards::CountKillsInRow(int32_t max) const {
  // Must be read before PingClassId is overwritten below. With a maximum of 2, kills of one kind
  // count 0, 1, 2, 2, and another kind starts again at 0.
  const bool isSameKind = killer_->GetIntOrDefault("PingClassId") == self_.ClassId();
  const int32_t count = isSameKind ? std::min(killer_->GetIntOrDefault("PingPongCount") + 1, max) : 0;
  killer_->Set("PingClassId", self_.ClassId());
  killer_->Set("PingPongCount", count);
  return count;
}

bool KillRewards::SwitchTermDrop(const IESClass& terms) const {
  const Str name = terms.ClassName();
  // The column is a percentage: 30 means that the killer has at most 0.3 of the full health.
  if (name == "MaxHpRatio") return BattleFunc::GetHPRatio(*killer_) <= terms.GetOrDefault("MaxHpLessRatio") * 0.01;
  if (name == "SoloPlay") return self_.EnumerateFieldCharByRelationCount(10, "PartyMate") == 0;
  if (name != "BarbaryMan") return false;
  // Holds only if nothing is worn in any of the slots 2 to 5.
  return std::ranges::none_of(std::array{2, 3, 4, 5}, [&](int32_t slot) { return bool(killer_->EquippedItem(slot)); });
}

void KillRewards::GiveItems() {
  Dict<int32_t, int32_t> given{empty};
  for (const auto& [name, count] : items_) {
    const auto row = GetClass("Item", name);
    // Only what was really created gets into the message, by class id instead of name. Unknown
    // names are passed over.
    if (row && killer_->CreateItemByHuntAndCollect(name, self_.Position(), false, count)) given.Set(row->ClassId(), count);
  }
  if (!given.empty()) message_.Items = given;
}

}  // namespace ZoneServerLib::Scripting::Npc
