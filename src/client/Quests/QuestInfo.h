// The quest and the craft that the player follows.
#pragma once

#include <cstdint>

#include "base/Str.h"

namespace ClientLib {

struct QuestInfo {
  bool isMain = false;
  int32_t classId = 0;  // 0: none; below 0: a step that the client made, of the quest with that id
  Str idspace = "", parentQuest = "";

  bool HasValue() const { return classId != 0; }
  static QuestInfo CreateQuestInfo(const Str& idspace, int32_t classId);
  friend bool operator==(const QuestInfo& a, const QuestInfo& b) { return a.classId == b.classId && a.idspace == b.idspace; }
};

struct CraftInfo {
  Str ClassName;
  int32_t ClassId = 0;

  friend bool operator==(const CraftInfo& a, const CraftInfo& b) { return a.ClassId == b.ClassId; }
};

namespace Events {
struct ChangeCurrQuestEventArgs {
  QuestInfo prevQuest, nextQuest;
};
}  // namespace Events

}  // namespace ClientLib
