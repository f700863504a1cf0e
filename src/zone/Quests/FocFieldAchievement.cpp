/*
 * Tracks how far a player has explored each zone and claims the rewards for it. Progress isn't
 * stored here: it is counted anew from the player's wiki or, for map fog, from the caller's
 * figures. Load sends the first state to the client, and later discoveries come in through the
 * three ProcessFieldAchieve methods, which report the count and tell the service once the target
 * is reached. These methods check the connection to the service first, because Complete uses it
 * without a check. Claim marks the rewarded achievements in _rewardedList, which later reports to
 * the client include.
 */
#include "zone/Quests/FocFieldAchievement.h"

#include <algorithm>

#include "base/EnumInfo.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "rules/ServiceCommon/Services.h"
#include "services/WebGameService/AllRecords.h"
#include "wire/Packet/Message/Achievement.h"
#include "zone/Contracts/IPersistencyClient.h"
#include "zone/Items/FocCraftInventory.h"
#include "zone/Items/FocFamilyFurnitures.h"
#include "zone/Items/FocItemInventory.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Quests/FocAchievement.h"
#include "zone/Quests/FocPlayWikiChecker.h"
#include "zone/Quests/QuestOwner.h"

namespace ZoneServerLib::Components::Basic {

using namespace Packet::Message;
using IES::IESTableManager::GetClass;
using Logger::Log::Error;
using enum FocFieldAchievement::TypeName;

static constexpr std::string_view kLogger = "FocFieldAchievement", kTable = "FieldAchievement", kQuestWiki = "QuestWiki";

// Asks whether the table exists before fetching it, since a zone need not have a fog table.
// Callers treat null as a table without rows.
static Ptr<IES::IESTable> TableOrNull(std::string_view name) {
  return IES::IESTableManager::Contains(name) ? IES::IESTableManager::GetTable(name) : nullptr;
}

static IES::RowList RowsOf(std::string_view zone) {
  const auto table = TableOrNull(kTable);
  return table ? table->GetByCategory(zone) : IES::RowList();
}
// The first row of a type stands for that type in its zone; further rows of the same type are
// ignored by the callers of this function.
static Ptr<IESClass> FirstOf(std::string_view zone, FocFieldAchievement::TypeName type) {
  for (const auto row : RowsOf(zone))
    if (row->GetStringOrDefault("Type") == EnumName(type)) return row;
  return nullptr;
}

// Names the wiki category in which discoveries of a type are looked up. Map fog has none, as it is
// counted in groups, and the three quest types share one.
static std::string_view WikiOf(FocFieldAchievement::TypeName type) {
  switch (type) {
    case FindWarpStatue:
      return "WarpStatueWiki";
    case FindNpc:
      return "NpcWiki";
    case FindMonster:
      return "MonsterWiki";
    case FindCollectingResource:
      return "CollectingResourceWiki";
    case FindDistrictObj:
      return "DistrictObjWiki";
    case MapFog:
      return "";
    case MainQuest:
    case SubQuest:
    case RepeatableQuest:
      break;
  }
  return kQuestWiki;
}

static Seq<Str> ValuesOf(const IESClass& row) { return GetStringArray(row, "Value"); }
// Values are compared as whole entries, so a name that merely contains another doesn't match.
static bool Lists(const IESClass& row, std::string_view value) {
  const auto values = ValuesOf(row);
  return std::any_of(values.begin(), values.end(), [&](const Str& each) { return each == value; });
}

// The number of groups in the zone's fog.
static int32_t MapFogMaxCount(std::string_view zone) {
  // A set, because several fog rows can share a group: rows with the ids 1, 1 and 2 give a count
  // of 2.
  OrderedSet<int32_t> groups;
  if (const auto table = TableOrNull(std::string(zone) + "_mapfog"))
    for (const auto row : table->GetByCategory("MapFogData")) groups.Add(row->GetIntOrDefault("GroupID"));
  return static_cast<int32_t>(groups.size());
}

// Adds one for each listed value that the wiki has found: with 3 of 5 values known the result is
// 3. Without a wiki it is 0.
int32_t FocFieldAchievement::GetFieldAchieveCount(const IESClass& row, std::string_view wikiCategory) {
  auto wiki = Parent() ? Parent()->PlayWiki() : nullptr;
  int32_t count = 0;
  if (wiki)
    for (const Str& value : ValuesOf(row)) count += wiki->IsFind(wikiCategory, value);
  return count;
}

void FocFieldAchievement::Load(const Seq<FieldAchievementRewardInfo>& achievements, const Seq<int32_t>& mapfogCompleteList) {
  // Only rewarded ids are kept. Achievements that are complete but not rewarded are recognised
  // below by being present in the argument.
  for (const FieldAchievementRewardInfo& achievement : achievements)
    if (achievement.IsRewarded) _rewardedList.Add(achievement.FieldAchievementId);
  PKS_ZC_FIELDACHIEVEMENT_UPDATE update;
  const auto table = TableOrNull(kTable);
  for (const auto row : table ? table->Rows() : IES::RowList()) {
    const auto* type = EnumInfoOf<TypeName>().Find(row->GetStringOrDefault("Type"));
    // A row whose type isn't in the enum is skipped, so new types in the data don't stop the load.
    if (!type) continue;
    int32_t count = 0;
    if (static_cast<TypeName>(type->Value) == MapFog) {
      const auto zone = GetClass("Zone", row->Category());
      const bool isComplete =
          zone && std::any_of(mapfogCompleteList.begin(), mapfogCompleteList.end(), [&](int32_t id) { return id == zone->ClassId(); });
      // The list names complete zones only, so fog that is partly cleared keeps a count of 0 and
      // isn't part of this update.
      if (isComplete) count = MapFogMaxCount(row->Category());
    } else {
      count = GetFieldAchieveCount(*row, WikiOf(static_cast<TypeName>(type->Value)));
      // Completes it here if the last discovery was made in another zone, where the service wasn't told.
      const bool isKnown = std::any_of(achievements.begin(), achievements.end(),
                                       [&](const auto& each) { return each.FieldAchievementId == row->ClassId(); });
      // The test for a count above 0 matters for rows without values, where 0 of 0 would otherwise
      // pass as complete.
      if (!isKnown && count > 0 && count == static_cast<int32_t>(ValuesOf(*row).size()) && Quest::PersistencyOf(Parent()))
        CompleteCommon(row->ClassId());
    }
    // Rows without progress are left out to keep the packet small; the packet itself is sent even
    // if it has no entries.
    if (count > 0) update.faList.Set(row->ClassId(), {row->ClassId(), count, _rewardedList.contains(row->ClassId())});
  }
  Parent()->SendPacket(update);
}

// Progress.

void FocFieldAchievement::Report(int32_t id, int32_t count) {
  PKS_ZC_FIELDACHIEVEMENT_UPDATE update;
  update.faList.Set(id, {id, count, _rewardedList.contains(id)});
  Parent()->SendPacket(update);
}

// Sends the completion and doesn't wait for it. The handlers use only what they captured, so the
// component may be gone when the answer arrives. The caller must have checked the connection.
template <class Log>
void FocFieldAchievement::Complete(int32_t id, std::string_view kind, Log log) {
  using Answer = Web::CompleteFieldAchievement::Response;
  Quest::PersistencyOf(Parent())
      ->Send(Web::CompleteFieldAchievement{id})
      .Then([log](const Answer& answer) {
        if (answer.Result != Answer::ErrorCode::Success) log(answer.Result);
      })
      .Catch([kind](const std::exception& error) { Error(kLogger, "[{0}] CompleteFieldAchievement - {1}", kind, error.what()); });
}

void FocFieldAchievement::ProcessFieldAchieve(TypeName typeName, std::string_view value) {
  const auto map = Quest::PersistencyOf(Parent()) ? Parent()->CurrentMap() : nullptr;
  // Instance zones don't count. The comparison relies on the order of the enum: types after
  // FindDistrictObj are turned away here and have their own methods.
  if (!map || map->IsInstanceZone() || typeName > FindDistrictObj) return;
  // Without a value there is nothing to search for, so the current zone's achievement is simply
  // counted again.
  if (value.empty()) {
    if (const auto row = FirstOf(map->ClassName(), typeName)) Progress(*row, typeName);
    return;
  }
  // A value that several lands list counts in each of them.
  const auto table = TableOrNull(kTable);
  // The second test ties the row to the requested type: a row of another type that lists the same
  // value isn't the first of this type in its zone.
  for (const auto row : table ? table->Rows() : IES::RowList())
    if (Lists(*row, value) && FirstOf(row->Category(), typeName) == row) Progress(*row, typeName);
}

void FocFieldAchievement::Progress(const IESClass& row, TypeName typeName) {
  const auto target = static_cast<int32_t>(ValuesOf(row).size());
  // With a target of 0 the comparison below would hold at once and complete an achievement that
  // has no values.
  if (target == 0 || !Parent()->PlayWiki()) return;
  const int32_t id = row.ClassId(), count = GetFieldAchieveCount(row, WikiOf(typeName));
  // The client is told first, also when the count hasn't changed.
  Report(id, count);
  if (count == target) CompleteCommon(id);
}

void FocFieldAchievement::CompleteCommon(int32_t id) {
  // The handle is taken now, so the log can name the player even after the player has left.
  Complete(id, "Common", [id, pc = Parent()->Handle()](auto result) {
    Error(kLogger, "[Common] CompleteFieldAchievement Set Fail - errorCode:{0}, pc:{1}, id:{2}", result, pc, id);
  });
}

// The achievement that counts the quest.
static Ptr<IESClass> RowFor(const IESClass& quest, std::string_view zone) {
  // The order matters: a main quest of the field is settled before the repeatable limit is looked
  // at, and what remains is searched as a sub quest.
  if (quest.GetBoolOrDefault("FieldMainQuest")) return FirstOf(zone, MainQuest);
  if (quest.GetBoolOrDefault("RepeatableCountLimit")) return FirstOf(zone, RepeatableQuest);
  Ptr<IESClass> last;
  // Sub quests may be spread over several rows of a zone, so the quest must be listed in the row.
  // If more than one lists it, the last is used.
  for (const auto row : RowsOf(zone))
    if (row->GetStringOrDefault("Type") == EnumName(SubQuest) && Lists(*row, quest.ClassName())) last = row;
  return last;
}

void FocFieldAchievement::ProcessFieldAchieveQuest(std::string_view questClassName) {
  const auto quest = Quest::PersistencyOf(Parent()) ? GetClass("Quest", questClassName) : nullptr;
  if (!quest) return;
  // The zone where the quest starts takes precedence, so a quest that leads elsewhere counts for
  // its starting zone.
  const Str start = quest->GetStringOrDefault("StartZone"), zone = start.empty() ? quest->GetStringOrDefault("Zone") : start;
  const auto row = zone.empty() ? nullptr : RowFor(*quest, zone);
  // Main and repeatable rows were chosen by type alone, so the list is checked here for them. It
  // also means that the target is at least 1.
  if (!row || !Lists(*row, questClassName) || !Parent()->PlayWiki()) return;
  const int32_t id = row->ClassId(), target = static_cast<int32_t>(ValuesOf(*row).size());
  // A rewarded achievement counts as full whatever the wiki says: with 4 listed quests and 3
  // found, the client still sees 4.
  const int32_t count = _rewardedList.contains(id) ? target : GetFieldAchieveCount(*row, kQuestWiki);
  if (count > 0) Report(id, count);
  if (count != target) return;
  Complete(id, "Quest", [id, zone](auto result) { Error(kLogger, "[Quest] CompleteFieldAchievement - {0}, {1}, {2}", zone, id, result); });
}

// Works without the wiki: the caller supplies the number of groups uncovered and says whether the
// zone is complete.
void FocFieldAchievement::ProcessFieldAchieveMapFog(int32_t zoneId, int32_t curCount, bool isComplete) {
  const auto zone = Quest::PersistencyOf(Parent()) ? GetClass("Zone", zoneId) : nullptr;
  const auto row = zone ? FirstOf(zone->ClassName(), MapFog) : nullptr;
  if (!row) return;
  const int32_t id = row->ClassId();
  // On completion the number of groups in the table replaces the caller's count, the same figure
  // that Load sends for a complete zone.
  Report(id, isComplete ? MapFogMaxCount(zone->ClassName()) : curCount);
  if (!isComplete) return;
  Complete(id, "MapFog", [id, zoneId](auto result) {
    Error(kLogger, "[MapFog] CompleteFieldAchievement - zone:{0}, mapfog:{1}, errorCode:{2}", zoneId, id, result);
  });
}

// Rewards.

void FocFieldAchievement::Reward(int32_t fieldAchieveId) { Claim(false, fieldAchieveId, "RewardFieldAchievement - {0}"); }
// The id is 0 because AllReceive asks for every reward at once; the answer lists which
// achievements were rewarded.
void FocFieldAchievement::RewardAll() { Claim(true, 0, "RewardAllFieldAchievement - {0}"); }

// The log text is kept as a view until an error may arrive, so it must outlive the request. Both
// callers pass string literals.
void FocFieldAchievement::Claim(bool all, int32_t id, std::string_view logText) {
  using Answer = Web::RewardFieldAchievement::Response;
  const auto persistency = Quest::PersistencyOf(Parent());
  if (!persistency) return;
  persistency->Send(Web::RewardFieldAchievement{.FieldAchievementId = id, .AllReceive = all})
      .Then([later = Quest::Later(*this)](const Answer& answer) {
        const auto self = Quest::Living(later);
        // The player may have left or lost the client while the service was working; the answer is
        // then not applied here.
        if (!self || !self->Parent()->Client()) return;
        FieldObject& player = *self->Parent();
        PKS_ZC_FIELDACHIEVEMENT_REWARD reply;
        if (answer.Result != Answer::ErrorCode::None) {
          Error(kLogger, "RewardFieldAchievement - {0}", answer.Result);
          // The empty reply tells the client that the request has ended without rewards.
          player.SendPacket(reply);
          return;
        }
        // Done before anything else is applied, so that progress reported from now on carries the
        // rewarded mark.
        for (const int32_t rewarded : answer.FieldAchievementIds) self->_rewardedList.Add(rewarded);
        // The reply describes what was gained, while the statements after it set the player's new
        // state from separate fields of the answer.
        reply.FieldAchieveIds = answer.FieldAchievementIds;
        reply.TP = answer.RewardBonusTp;
        reply.GameMoney = answer.RewardGameMoney;
        reply.Recipes = answer.RewardRecipes;
        reply.Furnitures = answer.RewardFurniture;
        for (const auto& [name, count] : answer.RewardItems)
          if (const auto item = GetClass("Item", name)) reply.Items.Set(item->ClassId(), count);
        if (answer.Cash) player.SetCash(*answer.Cash);
        // This is the new balance and not the gain: 500 with a reward of 200 arrives as 700. An
        // absent or equal balance leaves the player's money alone.
        if (answer.GameMoney && *answer.GameMoney != player.GameMoney()) player.SetGameMoney(*answer.GameMoney);
        if (auto recipes = player.CraftInventory(); recipes && !answer.Recipes.empty()) recipes->AddRecipe(answer.Recipes);
        if (auto furnitures = player.FamilyFurnitures(); furnitures && !answer.Furnitures.empty()) furnitures->Add(answer.Furnitures);
        // Counts the entries gained in this claim, so one claim with three entries advances the
        // furniture achievement by 3.
        if (auto achievements = player.Achievement(); achievements && !answer.RewardFurniture.empty())
          achievements->UpdateFurnitureAchievement(static_cast<int32_t>(answer.RewardFurniture.size()));
        if (auto items = player.Items()) items->ReflectionItems(answer.CreateItems, answer.UpdateItems, true);
        // Sent last, when balances, recipes, furniture and items have been handed to their owners.
        player.SendPacket(reply);
      })
      .Catch([logText](const std::exception& error) { Error(kLogger, logText, error.what()); });
}

}  // namespace ZoneServerLib::Components::Basic
