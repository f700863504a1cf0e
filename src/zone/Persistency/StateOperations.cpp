// The operations that change the player's state.
#include "base/Numbers.h"
#include "foundation/Logger/Log.h"
#include "zone/Contracts/IBuff.h"
#include "zone/Contracts/IFieldObject.h"
#include "zone/Contracts/IFocFamilyCash.h"
#include "zone/Contracts/IJobInstance.h"
#include "zone/Persistency/Operations.h"

namespace ZoneServerLib::Persistency::Local {

using Web::Models::Persistency::BuffData;

// Shared by Renew's debug lines and the errors of the renewal callbacks below, so they all appear
// under one logger name.
static constexpr char kLogger[] = "LocalPersistencyClient";

// While a command waits its numbers may change. True if this one did.
template <class T>
static bool Renew(T& value, T newest, const char* operation, const char* name) {
  // An equal value is neither logged nor written, and the false tells callers that figures derived
  // from it can stay as they are. T is deduced from both arguments, so the command's field and the
  // getter's result must have exactly the same type, or the call doesn't compile.
  if (value == newest) return false;
  // Has to come before the assignment, because it prints the old value beside the new one.
  Logger::Log::Debug(kLogger, "{0} - {1} Updated. {2} -> {3}", operation, name, value, newest);
  value = newest;
  return true;
}

// The empty second argument means that there is no renewal callback. The false after it is used
// where a refusal should reach the caller as an ordinary answer; see CompleteQuest and
// UpdateCharacterJobChange.
Promise<Web::QueryAFK::Response> Self::GetAFK() { return Query(Ref<Web::QueryAFK>::New(), {}, false); }
// Queues the numbers as given, together with a callback that brings them up to date from the
// character. The callback captures the same command that Query receives, so its edits change the
// waiting command itself. `exp` and `level` are captured only for the error message.
Promise<Web::QueryUpdateCharacterExp::Response> Self::UpdateCharacterExp(int32_t addLevel, int32_t level, int64_t addExp, int64_t exp,
                                                                         const Func<Ptr<IFieldObject>()>& getChar) {
  const auto command = Ref<Web::QueryUpdateCharacterExp>::New(addLevel, level, addExp, exp);
  return Query(command, [command, exp, level, getChar] {
    constexpr char kName[] = "UpdateCharacterExp";
    // An empty getChar counts as a missing character, so calling it is never attempted.
    const auto owner = getChar ? getChar() : nullptr;
    // Returns before any renewal, so the command keeps the numbers it was queued with.
    if (!owner) return Logger::Log::Error(kLogger, "{0} - not found character. exp:{1}, level:{2}", kName, exp, level);
    // AddExp is derived again only if Exp has changed; otherwise the caller's addExp stands. With
    // OrgExp 100 and Exp now 250, AddExp becomes 150, replacing the queued amount rather than
    // adding to it.
    if (Renew(command->Exp, owner->Exp(), kName, "Exp")) command->AddExp = owner->Exp() - owner->OrgExp();
    // Renew overwrites command->Level, so the queued level has to be kept for the difference
    // below.
    const int32_t before = command->Level;
    // Here the queued amount is extended, not replaced. A command queued with level 10 and
    // addLevel 1, for a character who is now at level 12, ends with AddLevel 1 + 2 = 3.
    if (Renew(command->Level, owner->Level(), kName, "Level")) command->AddLevel += command->Level - before;
  });
}
// Has no renewal callback: the command carries the position passed at the time of the call.
Promise<Web::QueryUpdateCharacterLocation::Response> Self::UpdateCharacterLocation(int32_t mapId, float x, float y) {
  return Query(Ref<Web::QueryUpdateCharacterLocation>::New(mapId, x, y));
}
Promise<Web::QueryUpdateCharacterHpMp::Response> Self::UpdateCharacterHpMp(int32_t hp, int32_t mp) {
  return Query(Ref<Web::QueryUpdateCharacterHpMp>::New(hp, mp));
}
// Works like UpdateCharacterExp, but both numbers are read from the family's cash object, and
// neither is calculated from the other.
Promise<Web::QueryUpdateFamilyGameMoney::Response> Self::UpdateCharacterGameMoney(int32_t resultMoney, int32_t addMoney,
                                                                                  const Func<Ptr<IFieldObject>()>& getChar) {
  const auto command = Ref<Web::QueryUpdateFamilyGameMoney>::New(resultMoney, addMoney);
  return Query(command, [command, resultMoney, addMoney, getChar] {
    constexpr char kName[] = "UpdateCharacterGameMoney";
    const auto owner = getChar ? getChar() : nullptr;
    // Folds three cases into one null: no getter, no character, and a character without family
    // cash. The check below then covers them all.
    const auto cash = owner ? owner->FamilyCash() : nullptr;
    if (!cash) return Logger::Log::Error(kLogger, "{0} - not found character. resultMoney:{1}, addMoney{2}", kName, resultMoney, addMoney);
    // The two renewals are independent and their results are ignored. An unchanged total of 500
    // doesn't stop AddMoney from being renewed, for example from 20 to 0.
    Renew(command->ResultMoney, cash->GameMoney(), kName, "GameMoney");
    Renew(command->AddMoney, cash->GetAddGameMoney(), kName, "AddGameMoney");
  });
}
// Packs the item's id, class, id space and properties into one new DbIESObject, which the command
// then holds.
Promise<Web::QueryCreateCharacterItem::Response> Self::CreateCharacterItem(uint64_t itemGuid, int32_t itemClassId, const Str& itemIdSpace,
                                                                           const Dict<Str, int32_t>& itemProps, bool needLearnCraft) {
  const auto item = Ref<DbIESObject>::New();
  item->Guid = itemGuid;
  item->ClassId = itemClassId;
  item->Idspace = itemIdSpace;
  // The copy gives the command its own properties, so changes that the caller makes to itemProps
  // afterwards don't reach an item that is still waiting.
  item->Props = itemProps.Copy();
  return Query(Ref<Web::QueryCreateCharacterItem>::New(needLearnCraft, item));
}
Promise<Web::QueryDeleteCharacterItem::Response> Self::DeleteCharacterItem(uint64_t itemGuid, int32_t itemId, int32_t dungeonId) {
  return Query(Ref<Web::QueryDeleteCharacterItem>::New(itemGuid, itemId, dungeonId));
}
Promise<Web::QueryEquipCharacterItem::Response> Self::EquipCharacterItem(int32_t itemClassId, uint64_t itemGuid, int32_t slotPos,
                                                                         int32_t itemLevel, int32_t itemReinforce) {
  return Query(Ref<Web::QueryEquipCharacterItem>::New(itemClassId, itemGuid, slotPos, itemLevel, itemReinforce));
}
Promise<Web::QueryUnEquipCharacterItem::Response> Self::UnequipCharacterItem(int32_t itemClassId, uint64_t itemGuid, int32_t itemLevel,
                                                                             int32_t itemReinforce) {
  return Query(Ref<Web::QueryUnEquipCharacterItem>::New(itemClassId, itemGuid, itemLevel, itemReinforce));
}
// Passes false like GetAFK, so a caller has to look at the answer to learn whether the merge was
// accepted.
Promise<Web::QueryMergetCharacterItem::Response> Self::MergeCharacterItem(uint64_t srcItem, uint64_t destItem) {
  return Query(Ref<Web::QueryMergetCharacterItem>::New(srcItem, destItem), {}, false);
}
Promise<Web::QueryAddCharacterItemCount::Response> Self::AddCharacterItemCount(uint64_t itemGuid, int32_t itemClassId, int32_t addCount,
                                                                               bool consumed, bool needLearnCraft, int32_t dungeonId) {
  return Query(Ref<Web::QueryAddCharacterItemCount>::New(itemGuid, itemClassId, addCount, consumed, needLearnCraft, dungeonId));
}
// The false lets a refusal through as an answer, and the step after it turns that refusal into an
// error. Callers therefore get a rejected promise, not an answer with Success unset.
Promise<Web::QueryUpdateCharacterJobChange::Response> Self::UpdateCharacterJobChange(int32_t nextJob, int32_t nextJobLevel) {
  return Query(Ref<Web::QueryUpdateCharacterJobChange>::New(nextJob, nextJobLevel), {}, false)
      .Then([](const Web::QueryUpdateCharacterJobChange::Response& answer) {
        // Without this throw, a refused job change would settle like a successful one.
        if (!answer.Success) throw Error("resp");
        return answer;
      });
}
// Queues the job's progress with a callback that renews it from the job instance, as
// UpdateCharacterExp does from the character.
Promise<Web::QueryUpdateCharacterJobProps::Response> Self::UpdateCharacterJobExp(int32_t classId, int32_t prev, int32_t next,
                                                                                 int32_t addExp, int32_t jobExp,
                                                                                 int32_t jobLastStanceClassId,
                                                                                 const Func<Ptr<IJobInstance>()>& getJob) {
  // The command's order differs from the parameters': addExp and jobExp come first, then next
  // before prev. All six are int32_t, so the compiler wouldn't notice a swap.
  const auto command = Ref<Web::QueryUpdateCharacterJobProps>::New(classId, addExp, jobExp, next, prev, jobLastStanceClassId);
  return Query(command, [command, jobExp, next, getJob] {
    constexpr char kName[] = "UpdateCharacterJobExp";
    const auto job = getJob ? getJob() : nullptr;
    // As above, a missing job leaves the queued numbers alone. `next` is logged as the job level.
    if (!job) return Logger::Log::Error(kLogger, "{0} - not found job instance. jobExp:{1}, jobLevel:{2}", kName, jobExp, next);
    // Only these three fields are renewed, each read straight from the job. The class id, the
    // previous level and the last stance stay as they were queued.
    Renew(command->AddExp, job->AddedJobExp(), kName, "AddJobExp");
    Renew(command->JobExp, job->JobExp(), kName, "JobExp");
    Renew(command->JobLevel, job->JobLevel(), kName, "JobLevel");
  });
}
Promise<Web::QueryUpdateCharacterJobStance::Response> Self::UpdateCharacterJobStance(int32_t classId, int32_t jobLastStanceClassId) {
  return Query(Ref<Web::QueryUpdateCharacterJobStance>::New(classId, jobLastStanceClassId));
}
Promise<Web::QueryRestoreMainQuest::Response> Self::RestoreMainQuest() { return Query(Ref<Web::QueryRestoreMainQuest>::New()); }
// Returns a plain Promise<>, so the caller can wait for the end and see a failure, but doesn't
// receive the service's response.
Promise<> Self::UpdateQuestTriggerCount(int32_t progressClassId, int32_t addCount) {
  return Query(Ref<Web::QueryUpdateProgressCount>::New(progressClassId, addCount));
}
Promise<Web::QueryCompleteProgress::Response> Self::CompleteQuest(int32_t classId) {
  return Query(Ref<Web::QueryCompleteProgress>::New(classId), {}, false);  // a refusal is an answer, too
}
Promise<Web::QueryOnEndDungeonClearQuest::Response> Self::OnEndDungeonClearQuest(int32_t dungeonId) {
  return Query(Ref<Web::QueryOnEndDungeonClearQuest>::New(dungeonId));
}
Promise<> Self::CancelQuest(int32_t classId, bool saveDB, bool interaction) {
  return Query(Ref<Web::QueryCancelProgress>::New(classId, saveDB, interaction));
}
// The caller lends its object by const reference while the command needs a Ref, so a new
// DbIESObject is built from it.
Promise<> Self::InsertOrUpdateCraftProgress(int32_t progressClassId, const Str& progressIdSpace, const DbIESObject& dbIESObject) {
  return Query(Ref<Web::QueryUpdateCraftProgress>::New(Ref<DbIESObject>::New(dbIESObject)));
}
Promise<> Self::CancelCraftQuest(int32_t classId) { return Query(Ref<Web::QueryCancelCraftProgress>::New(classId)); }
// Turns the live buffs into plain records at the time of the call.
Promise<Web::QuerySaveBuff::Response> Self::SaveBuff(const Seq<Ptr<IBuff>>& buffList) {
  const auto command = Ref<Web::QuerySaveBuff>::New();
  // Starts as an explicitly empty list, so that a player without buffs still sends a list, with
  // nothing in it.
  command->BuffList = Seq<BuffData>(empty);
  // Takes numbers, not pointers, so a buff that ends or changes while the command waits has no
  // effect on what is saved.
  for (const auto buff : buffList)
    command->BuffList.Add({.ClassId = buff->ClassId(), .Level = buff->Level(), .Duration = ToInt(buff->DurationTime())});
  return Query(command);
}
// Copies the cooldowns, so that the caller may go on changing its own dictionary while the command
// waits. SaveGroupItemGlobalCooldown does the same.
Promise<> Self::SaveSkillCooldown(const Dict<int32_t, int32_t>& cooldownList) {
  return Query(Ref<Web::QuerySaveSkillCooldown>::New(cooldownList.Copy()), {}, false);
}
Promise<> Self::SaveGroupItemGlobalCooldown(const Dict<int32_t, int32_t>& cooldownList) {
  return Query(Ref<Web::QuerySaveGroupItemCooldown>::New(cooldownList.Copy()), {}, false);
}
Promise<Web::QueryFindDistrictObj::Response> Self::FindDistrictObj(int32_t classId, int32_t wikiId, int32_t wikiCol) {
  return Query(Ref<Web::QueryFindDistrictObj>::New(classId, wikiId, wikiCol));
}
Promise<Web::QuerySubQuestStart::Response> Self::StartSubQuest(int32_t questId) {
  return Query(Ref<Web::QuerySubQuestStart>::New(questId));
}
Promise<Web::QuerySubQuestAdd::Response> Self::AddSubQuest(const Seq<int32_t>& quests) {
  return Query(Ref<Web::QuerySubQuestAdd>::New(quests));
}
Promise<Web::QueryStatueWarp::Response> Self::WarpStatue(int32_t zone) { return Query(Ref<Web::QueryStatueWarp>::New(zone)); }
Promise<Web::QueryVidaruBoxOpen::Response> Self::VidaruBoxOpen(int32_t vidaruBoxId) {
  return Query(Ref<Web::QueryVidaruBoxOpen>::New(vidaruBoxId));
}
Promise<Web::QueryVidaruPresentItem::Response> Self::VidaruPresent(int32_t vidaruId, int32_t vidaruPresentId, int32_t count) {
  return Query(Ref<Web::QueryVidaruPresentItem>::New(vidaruId, vidaruPresentId, count));
}
Promise<Web::QueryVidaruRankUp::Response> Self::VidaruRankUp(int32_t vidaruId) { return Query(Ref<Web::QueryVidaruRankUp>::New(vidaruId)); }
// Carries both sides of a swap: the one to equip, and the previous one with its level and rank.
Promise<Web::QueryVidaruEquip::Response> Self::VidaruEquip(int32_t vidaruId, int32_t prevVidaruId, int32_t vidaruLevel, int32_t vidaruRank,
                                                           int32_t prevVidaruLevel, int32_t prevVidaruRank, int32_t unequipType) {
  // The command groups id, level and rank for each side, while the parameters put both ids first.
  // The arguments (7, 3, 20, 2, 15, 1, 0) are passed on as (7, 20, 2, 3, 15, 1, 0).
  return Query(
      Ref<Web::QueryVidaruEquip>::New(vidaruId, vidaruLevel, vidaruRank, prevVidaruId, prevVidaruLevel, prevVidaruRank, unequipType));
}
// Flattens the outer dictionary into a list with one entry per category. For example, {1: {10: 2},
// 2: {20: 1, 21: 4}} gives two entries, the second holding both of its pages.
Promise<Web::QueryUpdatePlayWiki::Response> Self::UpdatePlayWiki(const Dict<uint8_t, Dict<int32_t, int32_t>>& wiki) {
  const auto command = Ref<Web::QueryUpdatePlayWiki>::New();
  command->WikiList = Seq<Web::QueryUpdatePlayWiki::PlayWiki>(empty);
  // The inner dictionaries are copied one by one, so the waiting command doesn't depend on the
  // caller's.
  for (const auto& [category, pages] : wiki) command->WikiList.Add({category, pages.Copy()});
  return Query(command);
}
Promise<Web::QueryUpdateAchievementCount::Response> Self::UpdateAchievementCount(const Dict<int32_t, int32_t>& updateList) {
  return Query(Ref<Web::QueryUpdateAchievementCount>::New(updateList));
}
Promise<Web::QueryUpdateDailyQuest::Response> Self::UpdateDailyQuest(const Dict<int32_t, int32_t>& updateList) {
  return Query(Ref<Web::QueryUpdateDailyQuest>::New(updateList));
}
Promise<Web::QueryUpdateMapfog::Response> Self::UpdateMapFog(int32_t zoneId, const Seq<int32_t>& updateData, bool toBeCompleted) {
  return Query(Ref<Web::QueryUpdateMapfog>::New(zoneId, updateData, toBeCompleted));
}
Promise<Web::QueryUpdateMasterAchievement::Response> Self::UpdateMasterAchievement(int32_t seasonIdx,
                                                                                   const Dict<int32_t, int32_t>& updateList) {
  return Query(Ref<Web::QueryUpdateMasterAchievement>::New(seasonIdx, updateList));
}
// This and the two methods after it take the same arguments in the same order and differ only in
// the command they create. contentsId, jobId and point are all int32_t, so their order needs care.
Promise<Web::QueryUpdateDailyRankingPoint::Response> Self::UpdateDailyRankingPoint(int32_t contentsId, const Str& charName, int32_t jobId,
                                                                                   int32_t point) {
  return Query(Ref<Web::QueryUpdateDailyRankingPoint>::New(contentsId, charName, jobId, point));
}
Promise<Web::QueryUpdateHighScoreRankingPoint::Response> Self::UpdateHighScoreRankingPoint(int32_t contentsId, const Str& charName,
                                                                                           int32_t jobId, int32_t point) {
  return Query(Ref<Web::QueryUpdateHighScoreRankingPoint>::New(contentsId, charName, jobId, point));
}
Promise<Web::QueryUpdatePeriodRankingPoint::Response> Self::UpdatePeriodRankingPoint(int32_t contentsId, const Str& charName, int32_t jobId,
                                                                                     int32_t point) {
  return Query(Ref<Web::QueryUpdatePeriodRankingPoint>::New(contentsId, charName, jobId, point));
}

}  // namespace ZoneServerLib::Persistency::Local
