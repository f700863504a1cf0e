/*
 * Keeps the row of a quest that is to start by itself: the constructor climbs from the given quest
 * to its root, if that has a checker, and BaseClass goes down again to the step that it is at.
 */
#include "frontend/quests/QuestState.h"

#include "client/Quests/ProgressChecker.h"
#include "client/Quests/ProgressCheckers.h"
#include "client/Session/Client.h"
#include "frontend/kit/Client.h"

namespace UI {

AutoStartQuestData::AutoStartQuestData(Ptr<IES::IESClass> quest, int32_t allowedSkip)
    : allowedSkipQuest(allowedSkip), baseClass_(quest), expireTime_(DateTime::Now() + TimeSpan::FromSeconds(15)) {
  if (!quest) return;
  const auto root = GetRootProgressChecker(client(), quest->Idspace(), quest->ClassId());
  if (root) baseClass_ = root->BaseClass.get();
}

// Looked up at each call, as the step may change while the quest waits; without a checker the
// stored row is given.
Ptr<IES::IESClass> AutoStartQuestData::BaseClass() const {
  if (!baseClass_) return nullptr;
  const auto subject = GetSubjectProgressChecker(client(), baseClass_->Idspace(), baseClass_->ClassId());
  return subject ? subject->BaseClass.get() : baseClass_.get();
}

}  // namespace UI
