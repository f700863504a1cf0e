/*
 * Keeps the quest that is to start by itself and sums up what the player gains. A quest is stored
 * by the row of its root and turned into its present step when BaseClass is asked, so progress
 * made in between counts.
 */
#include "frontend/session/Records.h"

#include <algorithm>

#include "client/Quests/ProgressChecker.h"
#include "client/Quests/ProgressCheckers.h"
#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "frontend/kit/Client.h"
#include "frontend/session/Events.h"

namespace UI {

AutoStartQuestData::AutoStartQuestData(Ptr<IES::IESClass> quest, int32_t allowedSkip)
    : allowedSkipQuest(allowedSkip), baseClass_(quest), expireTime_(End()) {
  // Without a quest HasData stays false, whatever the time.
  if (!quest) return;
  const auto root = GetRootProgressChecker(client(), quest->Idspace(), quest->ClassId());
  if (root) baseClass_ = root->BaseClass.get();
}

Ptr<IES::IESClass> AutoStartQuestData::BaseClass() const {
  if (!baseClass_) return nullptr;
  const auto subject = GetSubjectProgressChecker(client(), baseClass_->Idspace(), baseClass_->ClassId());
  // Without a subject the stored row itself is the answer.
  return subject ? subject->BaseClass.get() : baseClass_.get();
}

void ItemLog::Add(const Str& idspace, int32_t classId, int32_t count) {
  if (items_.empty()) start_ = DateTime::Now();
  // Idspace and class id together make a line: 3 and then 2 of one item give a single line of 5.
  const auto item = std::ranges::find_if(items_, [&](const NewItemInfo& i) { return i.classId == classId && i.IdSpace == idspace; });
  if (item != items_.end()) {
    item->Count += count;
  } else {
    items_.push_back({idspace, classId, count});
  }
  ItemLogChangedEventHandler({NewItemLogChangedEventArgs::E_EVT::ADDED});
}

// Raises no event, unlike Add.
void ItemLog::Clear() {
  items_.clear();
  start_ = DateTime::Now();
}

}  // namespace UI
