/*
 * Counts a player's progress towards achievements, shows it to the client at once and reports it
 * to the service in batches. Events are matched with rows of the table "Achievement" and become
 * sums or maxima waiting in batch_, while _achievements holds the service's own values. What the
 * client sees combines the two. A timer or a save starts a batch; its answer moves the amounts
 * into _achievements, and a failure puts them back to wait. Counts that the service keeps itself
 * go straight into _achievements. Reward claims take a separate path, one at a time.
 */
#include "zone/Quests/FocAchievement.h"

#include <algorithm>

#include "base/Text.h"
#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "rules/PureFormula/ItemUtil.h"
#include "rules/ServiceCommon/Services.h"
#include "services/WebGameService/Achievements.h"
#include "services/WebGameService/Commands.h"
#include "wire/Packet/Message/Achievement.h"
#include "wire/Packet/Message/DataObject.h"
#include "zone/Combat/AbilityInstance.h"
#include "zone/Combat/FocAbilityInventory.h"
#include "zone/Combat/JobInstance.h"
#include "zone/Contracts/IPersistencyClient.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Items/FamilyProperty.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Objects/LookupModule.h"
#include "zone/Quests/QuestRewards.h"

namespace ZoneServerLib::Components::Basic {

using namespace Packet::Message;
using IES::IESTableManager::GetClass;
using Logger::Log::Error;

static constexpr std::string_view kLogger = "FocAchievement";
using Web::Models::AchievementIds::FellowRankUp, Web::Models::AchievementIds::FellowTotalCount;

// Merges a failed batch into what has been counted since. Sums add up: 5 sent and 2 waiting give
// 7. Maxima don't: 8 sent and 10 waiting give 10.
void FocAchievement::Amounts::PutBack(const Amounts& sent) {
  sums.PutBack(sent.sums);
  for (const auto& [id, value] : sent.maxima) maxima[id] = std::max(maxima[id], value);
}

// Keeps the watched names as Sym to compare them directly with the names in change events, and
// subscribes only if there are some.
void FocAchievement::OnAdded() {
  for (const Str& name : GetEngine()->LookupModule().GetCharProperties_FocAchievement()) watched_.push_back(Sym(name));
  if (watched_.empty()) return;
  // The handler ignores the old and new values of the event, since UpdateCharPropertyAchievement
  // reads the property itself. The filter spares other properties the table lookup.
  propertyChanges_ = Parent()->IES()->PropertyValueChanged().Subscribe([this](Sym name, const IESProperty&, const IESProperty&) {
    if (std::find(watched_.begin(), watched_.end(), name) != watched_.end()) UpdateCharPropertyAchievement(name.view());
  });
}
// The handler holds a bare `this`, so the subscription must not outlive the component.
void FocAchievement::OnRemoved() { propertyChanges_.End(); }

// The player's achievements.

void FocAchievement::Set(const AchievementModel& achievement) {
  // Replaces the whole entry with the service's. Amounts in batch_ are untouched, and Shown still
  // adds them.
  _achievements[achievement.ClassId] = {achievement.ClassId, achievement.CurrentLevel, achievement.RewardLevel, achievement.Value};
}

static void AddLevel(PKS_ZC_ACHIEVEMENT_UPDATE_LEVEL& levels, const AchievementModel& achievement) {
  auto& level = levels.AchievementLevelList.Edit()[achievement.ClassId];
  level.Level = achievement.CurrentLevel;
  // The same test as AchievementInstance::Completed, applied to the service's model.
  level.IsComplete = achievement.CurrentLevel == achievement.RewardLevel;
}

// Stores the service's achievements, then sends the client their levels and after that their
// values. An empty list sends nothing.
void FocAchievement::Load(const Seq<AchievementModel>& achievements) {
  if (achievements.empty()) return;
  PKS_ZC_ACHIEVEMENT_UPDATE_LEVEL levels;
  std::vector<int32_t> ids;
  for (const AchievementModel& achievement : achievements) {
    // Has to happen before SendValues, which reads the stored entries through Shown.
    Set(achievement);
    AddLevel(levels, achievement);
    ids.push_back(achievement.ClassId);
  }
  Parent()->SendPacket(levels);
  SendValues(ids);
}

// Builds the index on first use and returns the rows of one type, or a shared empty list. The
// index isn't changed once it is filled, so the references and pointers handed out stay valid. If
// the table is missing, the index stays empty and the next call tries again.
const std::vector<FocAchievement::Source>& FocAchievement::SourcesOf(std::string_view sourceType) {
  static const std::vector<Source> none;
  if (sources_.empty()) {
    const auto table = IES::IESTableManager::GetTable("Achievement");
    for (const auto row : table ? table->Rows() : IES::RowList()) {
      const Str value = row->GetStringOrDefault("SourceValue"), checkType = row->GetStringOrDefault("CheckType");
      const std::string_view text = Trim(value);
      // Splits at the first colon and drops whatever follows a second one: "Grade:Boss:2" gives
      // the kind "Grade" and the word "Boss". Text without a colon becomes the kind, with an empty
      // word and hasWord false.
      const size_t colon = text.find(':');
      const bool hasWord = colon != text.npos;
      const std::string_view word = hasWord ? text.substr(colon + 1) : "";
      sources_[row->GetStringOrDefault("SourceType")].push_back(
          {row->ClassId(), value, text.substr(0, colon), word.substr(0, word.find(':')), hasWord, checkType == "Max", checkType == "Sum"});
    }
  }
  const auto* sources = sources_.Find(sourceType);
  return sources ? *sources : none;
}

// Compares the full "SourceValue", colon included, and returns the first match in the table's
// order.
const FocAchievement::Source* FocAchievement::Find(std::string_view sourceType, std::string_view sourceValue) {
  for (const Source& source : SourcesOf(sourceType))
    if (source.value == sourceValue) return &source;
  return nullptr;
}

// Adds the stored value and both pending sums, then takes the largest of that and the pending
// maxima. Stored 10, sent 3 and waiting 2 show 15; a waiting maximum of 20 shows 20. Without the
// sent part, the client's number would drop while a batch is under way.
int32_t FocAchievement::Shown(int32_t id) const {
  const auto* achievement = _achievements.Find(id);
  const int32_t sum = (achievement ? achievement->Value : 0) + batch_.Sent.sums.Of(id) + batch_.Waiting.sums.Of(id);
  return std::max({sum, batch_.Sent.maxima.Of(id), batch_.Waiting.maxima.Of(id)});
}

void FocAchievement::SendValues(const std::vector<int32_t>& ids) {
  if (ids.empty()) return;
  PKS_ZC_ACHIEVEMENT_UPDATE_VALUE values;
  for (const int32_t id : ids) values.AchievementValueList.Set(id, Shown(id));
  Parent()->SendPacket(values);
}

// Events that are counted.

void FocAchievement::AddCachedMaxValue(int32_t id, int32_t value) {
  // A value counts only if it beats the stored value and both pending maxima. With 10 stored and
  // 12 sent, 12 is ignored and 13 waits. An unknown id counts as 0.
  const auto* achievement = _achievements.Find(id);
  if ((achievement ? achievement->Value : 0) >= value) return;
  if (std::max(batch_.Sent.maxima.Of(id), batch_.Waiting.maxima.Of(id)) >= value) return;
  // Can overwrite without comparing, because the checks above have shown that the value is larger
  // than the waiting one.
  batch_.Waiting.maxima[id] = value;
  SendValues({id});
}

// The client sees the new total right away; the service gets the amount with the next batch.
void FocAchievement::AddCachedSumValue(int32_t id, int32_t amount) {
  batch_.Waiting.sums[id] += amount;
  SendValues({id});
}

// Changes the service's value directly, for amounts it already knows. It creates a missing entry,
// so callers also use it with 0 just to make sure that there is one.
void FocAchievement::AddStored(int32_t id, int32_t amount) {
  auto& achievement = _achievements[id];
  achievement.ClassId = id;
  achievement.Value += amount;
}

// The row's "CheckType" decides how the amount is used. A row that is neither "Max" nor "Sum"
// counts nothing here.
void FocAchievement::UpdateAchievement(std::string_view sourceType, std::string_view sourceValue, int32_t amount) {
  const Source* source = Find(sourceType, sourceValue);
  if (!source) return;
  if (source->isMax) AddCachedMaxValue(source->classId, amount);
  if (source->isSum) AddCachedSumValue(source->classId, amount);
}

// Records the property's present value as a maximum, so a later drop of the property doesn't lower
// the achievement.
void FocAchievement::UpdateCharPropertyAchievement(std::string_view propName) {
  const Source* source = Parent() ? Find("CharProperty", propName) : nullptr;
  if (source) AddCachedMaxValue(source->classId, Parent()->GetIntOrDefault(propName));
}

void FocAchievement::UpdateJobPropertyAchievement(std::string_view propName) {
  const auto job = Parent() ? Parent()->CurrentJob() : nullptr;
  const Source* source = job ? Find("JobProperty", propName) : nullptr;
  if (source) AddCachedMaxValue(source->classId, job->GetIntOrDefault(propName));
}

// Recounts the whole inventory, so it reports totals and not increments. Three abilities at levels
// 0, 3 and 5, with only the last at its maximum, give 2 learned and 1 complete.
void FocAchievement::UpdateAbilityAchievement() {
  const auto inventory = Parent() ? Parent()->AbilityInventory() : nullptr;
  if (!inventory) return;
  int32_t learned = 0, complete = 0;
  for (const auto& ability : inventory->Abilities()) {
    learned += ability->Level() != 0;
    complete += ability->IsMaxLevel();
  }
  UpdateAchievement("CharProperty", "AbilityLevel", learned);
  UpdateAchievement("CharProperty", "AbilityMaxLevel", complete);
}

// Adds the amount to all rows that fit, where Find would stop at the first.
void FocAchievement::UpdateKillOfNpcAchievement(std::string_view word, int32_t amount) {
  for (const Source& source : SourcesOf("KillCountOfNpc"))
    if (source.hasWord && source.kind == "Grade" && source.word == word) AddCachedSumValue(source.classId, amount);
}

void FocAchievement::UpdateDungeonAchievement(std::string_view category, int32_t type) {
  // Other categories don't count here. For these two, `type` is looked up as a class id, and the
  // class name found is the "SourceValue" to match.
  if (category != "RankingDungeon" && category != "SanctumWar") return;
  const auto row = GetClass("DungeonCategory", type);
  const Source* source = row ? Find("ClearOfDungeon", row->ClassName()) : nullptr;
  if (source) AddCachedSumValue(source->classId, 1);
}

void FocAchievement::UpdateGetItemAchievement(std::string_view itemType, std::string_view group, int32_t count) {
  const std::string_view condition = PureFormula::ItemUtil::GetAchievementItemCondition(group);
  // Equipment and cards whose group has the condition "Equip" also fit a row that names just the
  // item type, without a colon.
  const bool isPlain = (itemType == "Equip" || itemType == "Card") && condition == "Equip";
  // For the item type "None" the group itself is the word to match; for other types it is the
  // group's condition.
  const std::string_view word = itemType == "None" ? group : condition;
  for (const Source& source : SourcesOf("GetItem")) {
    const bool fits = (isPlain && source.value == itemType) || (source.hasWord && source.kind == itemType && source.word == word);
    // The return ends the search, so one item counts for the first fitting row only.
    if (fits) return AddCachedSumValue(source.classId, count);
  }
}

static std::string_view CraftKindOf(std::string_view extend) {
  if (extend == "Weapon") return "Weapon";
  if (extend == "Shirts" || extend == "Pants" || extend == "Boots" || extend == "Gloves") return "Armor";
  if (extend == "Necklace" || extend == "Bracelet") return "Accessory";
  // Cuts at the first underscore, so "BossCard" and names such as "BossCard_A" are the same kind.
  // Anything else has no kind.
  return extend.substr(0, extend.find('_')) == "BossCard" ? "BossCard" : "";
}

// One craft can count twice: "Boots" adds 1 to the row "CraftItem:Armor" and 1 to
// "CraftItem:Normal", which takes every craft.
void FocAchievement::UpdateCraftAchievement(std::string_view itemExtendName) {
  const std::string_view kind = CraftKindOf(itemExtendName);
  const auto& sources = SourcesOf("CraftItem");
  const auto source = std::find_if(sources.begin(), sources.end(), [&](const Source& each) {
    // The check for an empty kind keeps an unknown item from matching a row that has nothing after
    // its colon.
    return !kind.empty() && each.hasWord && each.kind == "CraftItem" && each.word == kind;
  });
  if (source != sources.end()) AddCachedSumValue(source->classId, 1);
  if (const Source* any = Find("CraftItem", "CraftItem:Normal")) AddCachedSumValue(any->classId, 1);
}

// The service counts these itself.

void FocAchievement::UpdateFurnitureAchievement(int32_t count) {
  std::vector<int32_t> ids;
  for (const Source& source : SourcesOf("BarrackShop")) {
    // Stored directly, because batching these as well would report to the service what it has
    // already counted.
    AddStored(source.classId, count);
    ids.push_back(source.classId);
  }
  SendValues(ids);
}

void FocAchievement::SyncFellowTotalCountAchievement(int32_t value) {
  // Makes sure the entry exists and has its ClassId. The value is a total, so the next line sets
  // it instead of adding.
  AddStored(FellowTotalCount, 0);
  _achievements[FellowTotalCount].Value = value;
  SendValues({FellowTotalCount});
}

void FocAchievement::SyncFellowRankUpAchievement() {
  AddStored(FellowRankUp, 1);
  SendValues({FellowRankUp});
}

// Sending the counts to the service.

void FocAchievement::OnUpdate(double elapsedTime) {
  if (!_updateTimer.Update(elapsedTime)) return;
  _updateTimer.Reset();
  // While a batch is under way this round is skipped; calling anyway would line up another batch
  // behind it. On failure Batch has already put the amounts back, so logging is enough and a later
  // round retries them.
  if (!batch_.IsSending()) UpdateChangedAchievement().Catch([](const std::exception& error) { Error(kLogger, "{0}", error.what()); });
}

Promise<> FocAchievement::UpdateChangedAchievement() {
  // Without a persistency client nothing is taken from the batch, so the amounts keep waiting.
  if (!Quest::PersistencyOf(Parent())) return Promise<>::Resolved();
  const auto ask = [](FocAchievement& self, Amounts& sent) {
    Dict<int32_t, int32_t> updates{empty};
    for (const auto& [id, value] : sent.maxima) updates.Set(id, value);
    // An id has one entry in the request: if it has a maximum, too, its sum goes with the next batch.
    for (const auto& [id, amount] : Quest::Counts(sent.sums)) {
      // The loop runs over a copy, since Remove changes sent.sums. With a maximum of 20 and a sum
      // of 3 for id 7, the request holds 20 and the 3 waits.
      if (updates.contains(id)) {
        self.batch_.Waiting.sums[id] += amount;
        // Left in both places, the amount would show twice, and a failed batch would put it back
        // twice.
        sent.sums.Remove(id);
      } else {
        updates.Set(id, amount);
      }
    }
    return Quest::PersistencyOf(self.Parent())->Send(Web::QueryUpdateAchievementCount{updates});
  };
  // Batch has emptied Sent before this runs, so the amounts must now be stored or queued again, or
  // they would vanish from Shown.
  const auto apply = [](FocAchievement& self, const Web::QueryUpdateAchievementCount::Response& answer, const Amounts& sent) {
    std::vector<int32_t> ids;
    for (const auto& [id, value] : answer.SuccessList) {
      const bool isMax = sent.maxima.contains(id);
      if (!isMax && !sent.sums.contains(id)) continue;
      // For a sum the answer's value is added to the stored one. For a maximum this only ensures
      // the entry, and the next line sets the value.
      self.AddStored(id, isMax ? 0 : value);
      if (isMax) self._achievements[id].Value = value;
      ids.push_back(id);
    }
    for (const auto& [id, value] : answer.FailedList) {
      // Queues the refused values again. `ask` left each id in only one of the two maps, so at
      // most one of these lines applies. Both send the client its value themselves.
      if (sent.maxima.contains(id)) self.AddCachedMaxValue(id, value);
      if (sent.sums.contains(id)) self.AddCachedSumValue(id, value);
    }
    self.SendValues(ids);
  };
  // Passes a pointer to the member, so that Send can find the batch again through the living
  // component once an answer arrives.
  return Quest::Batch<FocAchievement, Amounts>::Send(*this, &FocAchievement::batch_, ask, apply);
}

// Rewards.

void FocAchievement::Reward(const Seq<int32_t>& achievements, bool all) {
  const auto persistency = Quest::PersistencyOf(Parent());
  // An empty list claims nothing, even with `all` set. A claim made while another is running is
  // dropped, not queued.
  if (achievements.empty() || !persistency || _runningReward) return;
  _runningReward = true;
  const auto later = Quest::Later(*this);
  persistency->Send(Web::AchievementReward{achievements, all})
      .Then([later](const Web::AchievementReward::Response& answer) {
        const auto self = Quest::Living(later);
        if (!self) return;
        // Cleared before the early return below, so that a closed client doesn't leave claims
        // blocked.
        self->_runningReward = false;
        if (self->ClientDisposed()) return Error(kLogger, "Client Disposed");
        FieldObject& player = *self->Parent();
        PKS_ZC_ACHIEVEMENT_REWARD reply;
        reply.RewardBonusTP = answer.RewardBonusTp;
        reply.RewardFamilyExp = answer.RewardFamilyExp;
        if (!answer.UpdateAchievements.IsNull()) {
          PKS_ZC_ACHIEVEMENT_UPDATE_LEVEL levels;
          for (const auto& [id, achievement] : answer.UpdateAchievements) {
            self->Set(achievement);
            AddLevel(levels, achievement);
            reply.Achivements.Add(achievement.ClassId);
          }
          player.SendPacket(levels);
        }
        if (answer.CurrentCash) player.SetCash(*answer.CurrentCash);
        if (auto family = player.FamilyProps(); family && answer.CurrentFamilyExp) {
          family->SetLevel(player.Buffs(), *answer.CurrentFamilyExp, true);
          family->ProcessUnlock(answer.AddUnlocks);
          PKS_ZC_FAMILY_PROPERTY_CHANGE change;
          change.Key = PKS_ZC_FAMILY_PROPERTY_CHANGE::Property::FAMILY_POINT;
          change.Value = *answer.CurrentFamilyExp;
          player.SendPacket(change);
        }
        // The reply lists what TakeFamilyItems returned, summed up, and not the answer's raw list.
        if (!answer.RewardFamilyItems.IsNull())
          reply.RewardFamilyItems = Quest::SumOf(Quest::TakeFamilyItems(player, answer.RewardFamilyItems));
        if (!answer.RewardCharacterTitles.IsNull()) {
          PKS_ZC_CHARACTERTITLE titles;
          titles.Titles = reply.RewardTitles = answer.RewardCharacterTitles;
          player.SendPacket(titles);
        }
        reply.ErrorCode = PKS_ZC_ACHIEVEMENT_REWARD::EErrorCode::Ok;
        // Sent last, after the packets for levels, family points and titles, so the client has the
        // new state when the reply arrives.
        player.SendPacket(reply);
      })
      .Catch([later](const std::exception& error) {
        // Errors thrown while the answer is handled end up here too. Without this reset, all
        // further claims would be turned away.
        if (const auto self = Quest::Living(later)) self->_runningReward = false;
        Error(kLogger, "AchievementReward - {0}", error.what());
      });
}

}  // namespace ZoneServerLib::Components::Basic
