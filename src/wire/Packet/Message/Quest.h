// Quests, dialogues, cutscenes and tutorials.
#pragma once

#include "base/Dict.h"
#include "base/Enum.h"
#include "base/Fields.h"
#include "base/Seq.h"
#include "rules/GameCommon/Fwd.h"
#include "wire/Packet/PKS_BASE.h"

namespace Packet::Message {

// id: the number of the answer, from 1, as text.
struct PKS_CZ_DIALOG_CHOICE : PKS_BASE {
  Str id;
  int32_t handle{};
  FIELDS(id, handle)
};

struct PKS_CZ_DIALOG_CANCEL : PKS_BASE {
  int32_t handle{};
  FIELDS(handle)
};

struct PKS_CZ_DIALOG_END : PKS_BASE {
  int32_t handle{};
  FIELDS(handle)
};

struct PKS_CZ_MOVIE_END : PKS_BASE {
  int32_t handle{};
  FIELDS(handle)
};

struct PKS_CZ_VIDEO_END : PKS_BASE {
  int32_t handle{};
  FIELDS(handle)
};

struct PKS_CZ_QUEST_PROGRESS_CHECK : PKS_BASE {
  NO_FIELDS
};

struct PKS_CZ_QUEST_CANCEL : PKS_BASE {
  int32_t questClassId{};
  FIELDS(questClassId)
};

// questClassId: the ingredient's.
struct PKS_CZ_CRAFT_QUEST_CANCEL : PKS_BASE {
  int32_t questClassId{};
  FIELDS(questClassId)
};

// One quest for each ingredient to gather.
struct PKS_CZ_CREATE_CRAFT_QUEST : PKS_BASE {
  struct QUEST {
    GameCommon::EIdspace TriggerIdspace{};
    int32_t TriggerId{}, TriggerCount{}, QuestTypeId{}, TargetNpcId{}, ZoneId{}, DungeonId{};
    FIELDS(TriggerIdspace, TriggerId, TriggerCount, QuestTypeId, TargetNpcId, ZoneId, DungeonId)
  };
  int32_t craftClassId{};
  Seq<QUEST> craftQuestList;
  FIELDS(craftClassId, craftQuestList)
};

struct PKS_CZ_START_SUB_QUEST : PKS_BASE {
  int32_t questId{};
  FIELDS(questId)
};

// An objective that the client watches itself was met (Quest), or the player came near a StaticNpc.
struct PKS_CZ_QUEST_EVENT_CHECK : PKS_BASE {
  GameCommon::EIdspace idspace{};
  int32_t classId{};
  FIELDS(idspace, classId)
};

struct PKS_ZC_VIDEO : PKS_BASE {
  Str VideoName;
  int32_t VideoHandle{};
  FIELDS(VideoName, VideoHandle)
};

// Quests that became available.
struct PKS_ZC_PLAYER_QUEST_UNLOCK : PKS_BASE {
  Seq<int32_t> quests;
  FIELDS(quests)
};

struct PKS_ZC_PLAYER_QUEST_END : PKS_BASE {
  ENUM(RESULT, int32_t, COMPLETE, INCOMPLETE, SKIPPED);
  RESULT Result{};
  GameCommon::EIdspace Idspace{};
  int32_t ClassId{};
  FIELDS(Result, Idspace, ClassId)
};

// Quests that another one's completion cleared.
struct PKS_ZC_PLAYER_QUEST_SKIPPED : PKS_BASE {
  Seq<int32_t> SkipQuests;
  FIELDS(SkipQuests)
};

struct PKS_ZC_PLAYER_QUEST_FAILED : PKS_BASE {
  ENUM(REASON, int32_t, UNKNOWN, TIMEOVER, ESCORT_FAIL, REMOVE_ITEM_FAIL);
  REASON Result{};
  GameCommon::EIdspace Idspace{};
  int32_t ClassId{};
  FIELDS(Result, Idspace, ClassId)
};

// questName: the quest that the dialogue starts or ends.
struct PKS_ZC_DIALOGByName : PKS_BASE {
  Str dialogName;
  int32_t npc_handle{};
  Str questName;
  int32_t dialogHandle{};
  Dict<Str, Str> args;
  FIELDS(dialogName, npc_handle, questName, dialogHandle, args)
};

// Closes a dialogue that is still open.
struct PKS_ZC_EXITDIALOG_CHECK : PKS_BASE {
  int32_t dialogHandle{}, dialogClassId{};
  FIELDS(dialogHandle, dialogClassId)
};

struct PKS_ZC_EXITMOVIE : PKS_BASE {
  int32_t moiveHandle{};
  Str movieClassName;
  FIELDS(moiveHandle, movieClassName)
};

// A step that the client made itself is done: classId is the negated one of its quest.
struct PKS_CC_LOCAL_PROGRESSCHECKER_CLEAR : PKS_BASE {
  Str idspace;
  int32_t classId{};
  bool autoStartNext{};
  FIELDS(idspace, classId, autoStartNext)
};

// The client's own quest steps changed.
struct PKS_CC_REFRESH_QUEST_UI : PKS_BASE {
  NO_FIELDS
};

struct PKS_CC_REMOVE_DIALOG_UI : PKS_BASE {
  Str dialogName;
  int32_t dialogHandle{};
  FIELDS(dialogName, dialogHandle)
};

// A row of "SyncFamilyProperties".
struct PKS_CZ_TUTORIALCLEAR : PKS_BASE {
  int32_t ClassId{};
  FIELDS(ClassId)
};

}  // namespace Packet::Message
