/*
 * Turns the materials that a craft still lacks into steps, feeds them with item messages and keeps
 * the service informed. New and stored steps wait in _addList until OnUpdate puts them into
 * _progressCheckers and starts them; ended ones wait in _removeList and leave the map in the next
 * update. Requests are answered later, so the handlers first check that this component and the
 * very same step are still there. _progressStartedValue remembers the count last handed to the
 * service, which lets SaveData send only what changed.
 */
#include "zone/Quests/FocQuestCraft.h"

#include <algorithm>

#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "rules/GameCommon/Idspace.h"
#include "rules/ServiceCommon/PropNames.h"
#include "rules/ServiceCommon/TableNames.h"
#include "services/WebGameService/QuestNames.h"
#include "services/WebGameService/StoredItem.h"
#include "zone/Contracts/IPersistencyClient.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Objects/LookupModule.h"
#include "zone/Quests/ProgressCheckerCraft.h"
#include "zone/Quests/QuestOwner.h"
#include "zone/Scripting/ProgressCheckerBase.h"

namespace ZoneServerLib::Components {

using namespace ServiceCommon::IESNames;
using enum ProgressCheckerState;
using Components::Quest::Later;
using Components::Quest::NamesOf;
using Components::Quest::PersistencyOf;
using IES::IESTableManager::GetClass;
using Logger::Log::Error;
using NonFieldObjects::ProgressCheckerCraft;

constexpr char kLogger[] = "FocQuestCraft", kIdspace[] = "CraftQuest";

FocQuestCraft::FocQuestCraft() = default;
FocQuestCraft::~FocQuestCraft() = default;

void FocQuestCraft::OnDispose() {
  _addList.clear();
  _progressCheckers.clear();
}

// Compares the pointer and not just the class id: a step can be replaced by another one for the
// same material, and a late answer or an old entry in _removeList must not touch its successor.
bool FocQuestCraft::IsListed(const Checker& checker) const {
  const Checker* listed = _progressCheckers.Find(checker->ClassId());
  return listed && *listed == checker;
}

// A copy that shares ownership, so the loops go on undisturbed and the steps stay alive even if a
// call on a step changes the map.
std::vector<FocQuestCraft::Checker> FocQuestCraft::Checkers() const {
  std::vector<Checker> checkers;
  for (const auto& [id, checker] : _progressCheckers) checkers.push_back(checker);
  return checkers;
}

int32_t FocQuestCraft::CurrentCraftClassId() { return _progressCheckers.empty() ? 0 : (*_progressCheckers.begin()).second->CraftId(); }
// Counts steps that still wait in _addList, which is how LoadProgressChecker notices two records
// with the same id in one batch.
bool FocQuestCraft::ContainsProgressChecker(int32_t triggerId) {
  return _progressCheckers.contains(triggerId) ||
         std::any_of(_addList.begin(), _addList.end(), [&](const Checker& checker) { return checker->ClassId() == triggerId; });
}

// New steps.

void FocQuestCraft::CreateProgressChecker(int32_t craftClassId, const Quest& quest) { AddProgressChecker(craftClassId, quest, true, {}); }

void FocQuestCraft::AddProgressChecker(int32_t craftId, const Quest& quest, bool isNew, const Dict<Str, int32_t>& props) {
  const auto thing = GetClass(EnumName(quest.TriggerIdspace), quest.TriggerId);
  if (!thing)
    return Error(kLogger, "{0} - OverwriteProgressCheckerArchetype - not found ingredientIdspace : {1}, {2}", NamesOf(Parent()),
                 quest.TriggerIdspace, quest.TriggerId);
  // With a trigger_count of 5, a player who has 5 gets no step; one who has 4 gets a step whose
  // row still says 5, not the missing 1. If Items() is null the check is skipped.
  if (Parent()->Items() && Parent()->ItemCount(thing->ClassName()) >= quest.TriggerCount) return;
  const auto type = GetClass("QuestType", quest.QuestTypeId);
  if (!type) return Error(kLogger, "{0} class not found - idspace:{1}, classid:{2}", NamesOf(Parent()), "QuestType", quest.QuestTypeId);

  // The step's row is made up here under the material's own name and class id, so the map can hold
  // only one step per material.
  auto row = Ref<IESClass>::New(thing->ClassName(), thing->ClassId());
  row->CustomTableId = kIdspace;
  row->Set("QuestName", kIdspace);
  row->Set(PropNames::RepeatableCountLimit, true);
  row->Set("Value", 0);
  row->Set(PropNames::CraftId, craftId);
  row->Set(PropNames::trigger_id, quest.TriggerId);
  row->Set(PropNames::trigger_count, quest.TriggerCount);
  row->Set(PropNames::QuestTypeId, quest.QuestTypeId);
  row->Set(PropNames::TargetId, quest.TargetNpcId);
  row->Set(PropNames::ZoneId, quest.ZoneId);
  row->Set(PropNames::DungeonId, quest.DungeonId);
  row->Set(PropNames::QuestType, type->ClassName());
  row->Set(PropNames::trigger, thing->ClassName());
  const auto checker = std::make_shared<ProgressCheckerCraft>(row, *Parent(), std::make_shared<Scripting::ProgressCheckerBase>(), isNew);
  checker->UpdateProgressValue(props);
  _addList.push_back(checker);
}

void FocQuestCraft::LoadProgressChecker(const Seq<DbIESObject>& checkers) {
  for (const DbIESObject& record : checkers) {
    if (ContainsProgressChecker(record.ClassId)) {
      Error(kLogger, "{0} - Duplicate ClassId : {1} is skipped. ", NamesOf(Parent()), record.ClassId);
      continue;
    }
    const int32_t typeId = record.GetOrDefault("QuestTypeId", 0);
    const auto type = GetClass("QuestType", typeId);
    Quest quest;
    if (!type) {
      Logger::Log::Warn("LoadProgressChecker", "{0} class not found - idspace:{1}, classid:{2}", NamesOf(Parent()), "QuestType", typeId);
    } else if (!record.Props.contains("CraftId") || !record.Props.contains("trigger_count") ||
               !TryParseEnum(type->GetStringOrDefault(PropNames::TargetType), quest.TriggerIdspace)) {
      Error(kLogger, "{0} - incomplete craft quest {1} is skipped.", NamesOf(Parent()), record.ClassId);
    } else {
      // The record's class id is the material's, as AddProgressChecker wrote it into the row. The
      // table to look it up in comes from the TargetType of the quest type.
      quest.TriggerId = record.ClassId;
      quest.TriggerCount = record.GetOrDefault("trigger_count", 0);
      quest.QuestTypeId = typeId;
      quest.TargetNpcId = record.GetOrDefault("TargetId", 0);
      quest.ZoneId = record.GetOrDefault("ZoneId", 0);
      quest.DungeonId = record.GetOrDefault("dungeonId", 0);
      // The step starts again, whatever its stored state.
      Dict<Str, int32_t> props = record.Props;
      props.Set("Status", static_cast<int32_t>(WaitingForStart));
      AddProgressChecker(record.GetOrDefault("CraftId", 0), quest, false, props);
    }
  }
}

void FocQuestCraft::OnUpdate(double) {
  // Removals come first: if a step was ended and a new one for the same material was queued since
  // the last update, the old one must go before the new one takes its place. std::exchange empties
  // each list beforehand, so entries that are queued during a loop wait for the next update.
  for (const Checker& checker : std::exchange(_removeList, {})) {
    if (!IsListed(checker)) continue;
    _progressCheckers.Remove(checker->ClassId());
    _progressStartedValue.Remove(checker->ClassId());
  }
  for (const Checker& checker : std::exchange(_addList, {})) {
    _progressCheckers[checker->ClassId()] = checker;
    // The baseline for UpdateDb_Value, which sends nothing until the count differs from it.
    _progressStartedValue[checker->ClassId()] = checker->Value();
    StartProgressChecker(checker);
  }
  for (const Checker& checker : Checkers()) {
    // Completion also sends QueryCancelCraftProgress. The step remains in the map for the Update()
    // below and leaves it in the next OnUpdate.
    if (checker->State() == WaitingForCompletion_1) CancelOrCompleteProgressChecker(checker, true, false);
    checker->Update();
  }
}

// The client is told of the step once it is stored.
void FocQuestCraft::StartProgressChecker(const Checker& checker) {
  const auto persistency = PersistencyOf(Parent());
  if (!checker->Start() || !persistency) return;
  const auto self = Later(*this);
  persistency->Send(Web::QueryUpdateCraftProgress{Ref<DbIESObject>::New(checker->GetDbIESObject())})
      .Done(
          [=] {
            const auto quests = self.lock();
            // The step may have been cancelled or replaced while the request was under way.
            if (quests && quests->Parent() && quests->IsListed(checker) && !checker->IsCancel()) checker->ProgressChecker_InitRx();
          },
          [=](const std::exception& error) {
            Error(kLogger, "Fail to Start craft progressChecker : {0}", error.what());
            const auto quests = self.lock();
            // The request to store the step failed, so it is cancelled with excludePromise set and
            // no second request goes out for it.
            if (quests && quests->Parent() && quests->IsListed(checker) && !checker->IsCancel())
              quests->CancelOrCompleteProgressChecker(checker, false, true);
          });
}

// Ending steps.

Promise<> FocQuestCraft::CancelOrCompleteProgressChecker(const Checker& checker, bool complete, bool excludePromise) {
  if (complete) {
    checker->Complete();
  } else {
    checker->Cancel();
  }
  // Until the next update the step can still be found by its id, so callers have to look at
  // IsCancel() or the state before they end it again.
  _removeList.push_back(checker);
  const auto persistency = PersistencyOf(Parent());
  if (excludePromise || !persistency) return Promise<>::Resolved();
  // The Catch turns a failure into a log entry. The returned promise then resolves either way, and
  // one refusal doesn't fail a Promise::All over several cancels.
  return persistency->Send(Web::QueryCancelCraftProgress{checker->ClassId()}).Catch([](const std::exception& error) {
    Error(kLogger, "CancelProgressCheckerDb error - {0}", error.what());
  });
}

Promise<> FocQuestCraft::CancelProgressChecker(int32_t triggerId) {
  std::erase_if(_addList, [&](const Checker& checker) { return checker->ClassId() == triggerId; });
  const Checker* found = _progressCheckers.Find(triggerId);
  const Checker checker = found ? *found : nullptr;
  // Without this test a second call before the next update would send the request twice.
  if (!checker || checker->IsCancel() || checker->State() == Completed) return Promise<>::Resolved();
  return CancelOrCompleteProgressChecker(checker, false, false);
}

Promise<> FocQuestCraft::CancelProgressCheckersWithoutCertainRecipe(int32_t craftClassId) {
  Seq<Promise<>> cancels{empty};
  std::erase_if(_addList, [&](const Checker& checker) { return checker->CraftId() != craftClassId; });
  // If craft 7 is given, a step of craft 7 stays, while one of craft 9 is cancelled with a request
  // of its own.
  for (const Checker& checker : Checkers())
    if (checker->CraftId() != craftClassId) cancels.Add(CancelProgressChecker(checker->ClassId()));
  return Promise<>::All(cancels);
}

// Messages and counts.

void FocQuestCraft::OnReceiveMsg(Ptr<IMessageTarget>, std::string_view msgId, Ptr<MessageBase> msgBody) {
  if (!msgBody || _progressCheckers.empty()) return;
  // Message ids are first mapped to trigger types; messages of other types don't reach the steps.
  const Str triggerType = GetEngine()->LookupModule().GetTriggerType(msgId);
  if (triggerType != "Gather_Item" && triggerType != "Have_Item") return;
  for (const Checker& checker : Checkers()) checker->OnRecvMessage(triggerType, msgBody);
}

Promise<> FocQuestCraft::UpdateDb_Value(const Checker& checker) {
  const auto persistency = PersistencyOf(Parent());
  int32_t* stored = _progressStartedValue.Find(checker->ClassId());
  // If 2 is stored and the count is 3, the step is sent and 3 is noted before the answer comes, so
  // another call at the same count sends nothing.
  if (!persistency || !stored || checker->IsCancel() || checker->State() == Completed || checker->Value() == *stored)
    return Promise<>::Resolved();
  *stored = checker->Value();
  return persistency->Send(Web::QueryUpdateCraftProgress{Ref<DbIESObject>::New(checker->GetDbIESObject())});
}

Promise<> FocQuestCraft::SaveData() {
  Seq<Promise<>> saves{empty};
  for (const Checker& checker : Checkers()) saves.Add(UpdateDb_Value(checker));
  return Promise<>::All(saves);
}

}  // namespace ZoneServerLib::Components
