/*
 * Looks up objectives in the quest log and keeps local steps in line with their roots. Reported
 * objectives are in Attached() and local steps in Steps(); a local step is tied to its root by the
 * negated class id and the suffix on the root's idspace. Local steps come and go through AddLocal
 * and RemoveLocal, which change the log, automatic play and the waiting for items together, in a
 * fixed order. UpdateProgressChecker adds dungeon steps from the frame loop.
 */
#include "client/Quests/ProgressCheckers.h"

#include "client/Quests/AutoProgressManager.h"
#include "client/Quests/CurrentQuest.h"
#include "client/Quests/HaveItems.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/QuestLog.h"
#include "client/World/FieldMap.h"
#include "client/World/FieldObject.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "services/WebGameService/QuestNames.h"
#include "wire/Packet/Message/Quest.h"

namespace ClientLib {

using WebGameService::Contracts::Models::Quest::ProgressCheckerState;

namespace {

// Both keys are needed: craft quests use the class ids of items, which may equal those of quests.
Ptr<ProgressChecker> Attached(const Client& client, const Str& idspace, int32_t classId) {
  return First(client.Quests->Attached(),
               [&](const ProgressChecker& checker) { return checker.ClassId() == classId && checker.IdSpace() == idspace; });
}
Ptr<ProgressChecker> LocalOf(const Client& client, const Str& rootIdspace, int32_t rootClassId) {
  return First(client.Quests->Steps(), [&](const ProgressChecker& checker) {
    // Quest 120 owns the step with idspace Quest_AutoCreatedCustomTable and class id -120. The
    // test with starts_with has to come before substr, which throws when the idspace is shorter
    // than the root's.
    const std::string_view idspace = checker.IdSpace();
    return checker.ClassId() == -rootClassId && idspace.starts_with(rootIdspace) &&
           idspace.substr(rootIdspace.size()) == ProgressChecker::CustomTableSuffix;
  });
}

}  // namespace

// Looking up progress checkers.

Ptr<ProgressChecker> FindProgressChecker(const Client& client, const Str& idspace, int32_t classId) {
  const auto isIt = [&](const ProgressChecker& checker) { return checker.ClassId() == classId && checker.IdSpace() == idspace; };
  const auto attached = First(client.Quests->Attached(), isIt);
  return attached ? attached : First(client.Quests->Steps(), isIt);
}

Ptr<ProgressChecker> GetProgressChecker(const Client& client, const Str& idspace, int32_t classId) {
  if (classId >= 0) return Attached(client, idspace, classId);
  return First(client.Quests->Steps(), [=](const ProgressChecker& checker) { return checker.ClassId() == classId; });
}

Ptr<ProgressChecker> GetChildProgressChecker(const Client& client, const Str& idspace, int32_t classId) {
  const auto checker = Attached(client, idspace, classId);
  // QuestExtend names the Group of the quest that follows. An empty name stops here, or it would
  // match the first quest without a group.
  const Str group = checker ? checker->BaseClass->GetStringOrDefault("QuestExtend") : Str();
  if (group.empty()) return nullptr;
  return First(client.Quests->Attached(), [&](const ProgressChecker& each) { return each.Group() == group; });
}

Ptr<ProgressChecker> GetRootProgressChecker(const Client& client, const Str& idspace, int32_t classId) {
  // A local step's root is looked for under Quest, whatever idspace is given: -120 leads to Quest
  // 120.
  if (classId < 0) return Attached(client, "Quest", -classId);
  const auto checker = Attached(client, idspace, classId);
  const Str group = checker ? checker->Group() : Str();
  if (group.empty()) return nullptr;
  // The same link read backwards: the quest whose QuestExtend is this one's Group.
  return First(client.Quests->Attached(), [&](const ProgressChecker& each) { return each.GetStringOrDefault("QuestExtend") == group; });
}

Ptr<ProgressChecker> GetSubjectProgressChecker(const Client& client, const Str& idspace, int32_t classId) {
  const auto local = First(client.Quests->Steps(), [=](const ProgressChecker& checker) { return checker.ClassId() == -classId; });
  return local ? local : GetChildProgressChecker(client, idspace, classId);
}

// Handlers for the zone's reports.

void OnAddProgressChecker(Client& client, const Str& idspace, int32_t classId) {
  RefreshLocalProgressCheckerByRootQuest(client, idspace, classId);
  RefreshProgressCheckers(client);
  if (const Ref<FieldMap> map = client.CurrentFieldMap) map->AddQuest(idspace, classId);
}

namespace {

// Doesn't look for a step that is there already, so callers make sure of that first: they search
// with LocalOf or remove the old one.
void AddLocal(Client& client, const IESClass& rootQuest) {
  const auto checker = ProgressCheckerFactory::CreateLocalInstance(rootQuest.Idspace(), rootQuest.ClassId(), client);
  if (!checker) return;
  client.Quests->AddStep(checker);
  client.AutoProgressManager->SetAutoProgressStatus(checker->GenerateAutoProgressData());
  CheckHaveItemSteps(client);
}

void RemoveLocal(Client& client, Ref<ProgressChecker> checker) {
  if (!checker) return;
  // Automatic play is told before the log drops the step, and the items are checked after that,
  // because the next waiting step is reported only when this one is gone.
  client.AutoProgressManager->FinishAutoProgress(checker->IdSpace(), checker->ClassId());
  client.Quests->RemoveStep(checker);
  CheckHaveItemSteps(client);
}

bool MayHaveLocal(const ProgressChecker& checker) {
  return checker.State() == ProgressCheckerState::Started && ProgressCheckerFactory::IsLocalInstAddable(checker);
}

}  // namespace

void OnUpdateProgressChecker(Client& client, const Str& idspace, int32_t classId) {
  const auto checker = Attached(client, idspace, classId);
  if (checker && checker->State() != ProgressCheckerState::Started) RemoveLocal(client, LocalOf(client, idspace, classId));
}

void OnRemoveQuest(Client& client, const Str& idspace, int32_t classId) {
  RemoveLocal(client, LocalOf(client, idspace, classId));
  // It may be a step of the client's own for that quest, whose idspace begins with the quest's.
  if (client.Quests->CurrentId() != classId || !client.Quests->Current().idspace.view().starts_with(idspace)) return;
  client.Quests->Current({});
  ResetCurrQuest(client);
}

// Local steps.

Ptr<ProgressChecker> TryGetLocalProgressChecker(Client& client, const IESClass& rootQuest) {
  const auto root = Attached(client, rootQuest.Idspace(), rootQuest.ClassId());
  if (!root || !MayHaveLocal(*root)) return nullptr;
  if (const auto local = LocalOf(client, root->IdSpace(), root->ClassId())) return local;
  AddLocal(client, *root->BaseClass);
  // Looked up again because AddLocal returns nothing and may have made no step.
  return LocalOf(client, root->IdSpace(), root->ClassId());
}

void RefreshLocalProgressCheckerByRootQuest(Client& client, const Str& rootIdspace, int32_t rootClassId) {
  // The old step goes first, even when the root is gone or can't have a new one.
  RemoveLocal(client, LocalOf(client, rootIdspace, rootClassId));
  const auto root = Attached(client, rootIdspace, rootClassId);
  if (root && MayHaveLocal(*root)) AddLocal(client, *root->BaseClass);
}

void RefreshLocalProgressChecker(Client& client, const Str& localIdspace, int32_t localClassId) {
  // Quest_AutoCreatedCustomTable and -120 become Quest and 120. An idspace without the suffix is
  // used whole.
  RefreshLocalProgressCheckerByRootQuest(
      client, localIdspace.view().substr(0, localIdspace.view().find(ProgressChecker::CustomTableSuffix)), -localClassId);
}

void ClearLocalProgressChecker(Client& client, const Str& idspace, int32_t classId, bool autoStartNextQuest) {
  Packet::Message::PKS_CC_LOCAL_PROGRESSCHECKER_CLEAR packet;
  packet.idspace = idspace;
  packet.classId = classId;
  packet.autoStartNext = autoStartNextQuest;
  client.ReceiveVirtualPacket(packet);
}

void UpdateProgressChecker(Client& client, double) {
  const auto& player = client.Player;
  if (!player || !player->IsMyPlayer() || !client.CurrentFieldMap || client.CurrentFieldMap->IsDungeon()) return;
  for (const auto& checker : client.Quests->Attached()) {
    if (checker->QuestType != "DungeonClear" || checker->State() != ProgressCheckerState::Started ||
        LocalOf(client, checker->IdSpace(), checker->ClassId()))
      continue;
    const auto entrances = IES::GetVec3Array(*checker, "EventPosition");
    if (entrances.empty()) continue;
    // The third number is the radius of the entrance, and squares are compared to spare the square
    // root. With radius 5, an offset of 3 and 4 gives 25 <= 25 and counts as there. Only the first
    // entrance is measured here, while DungeonRow tests all of them.
    const auto& [x, y, radius] = entrances[0];
    if (player->Position().SqrDistanceTo({x, y}) <= radius * radius) continue;
    const size_t count = client.Quests->Steps().size();
    AddLocal(client, *checker->BaseClass);
    // An unchanged count means that no step was made, so the next quest gets its turn. After a
    // success the method returns, so one call adds at most one step.
    if (client.Quests->Steps().size() == count) continue;
    client.ReceiveVirtualPacket(Packet::Message::PKS_CC_REFRESH_QUEST_UI());
    return;
  }
}

}  // namespace ClientLib
