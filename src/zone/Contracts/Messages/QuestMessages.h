// Messages that begin and end quests, and events that quest steps wait for.
#pragma once

#include <optional>

#include "base/Seq.h"
#include "base/Str.h"
#include "data/IES/MessageBase.h"
#include "foundation/Util/Vec2.h"

namespace ZoneServerLib::Messages {

// Shared by four ids: startQuestByScript, startQuestByDialog, acceptQuestByDialog and
// startQuestByQuestGroupMgr. Only the id tells where the request came from.
struct StartQuestMessage : IES::Message<StartQuestMessage> {
  Str questName;
  // True unless the sender clears it.
  bool saveDb = true;
};

// Sent with both startedQuest and completedQuest. The body holds no state, so a receiver must tell
// the two apart by the id.
struct ChangedQuestStateMessage : IES::Message<ChangedQuestStateMessage> {
  Str questName, groupName;
};

struct CompleteProgressCheckerMessage : IES::Message<CompleteProgressCheckerMessage> {
  Str category, completeProgClassName;
  int32_t npcHandle = 0;
};

// Body of QuestMsg::cancelQuestByGroupMgr, whose text is "cancel_QuestGroup".
struct CancelGroupQuestMessage : IES::Message<CancelGroupQuestMessage> {
  Str ParentQuest, groupName;
  bool Dispose = false;
};

struct NotifyUnlockQuestMessage : IES::Message<NotifyUnlockQuestMessage> {
  Seq<int32_t> quests;
};

// Target is the item, skill, map or other row that the event is about.
struct NotifyProgressMessage : IES::Message<NotifyProgressMessage> {
  Str ClassNameOfTarget;
};

struct ItemCountUpdateMessage : IES::Message<ItemCountUpdateMessage> {
  // The only way to fill the message, as both fields are const. The cast does the work of
  // std::move on the by-value parameter.
  ItemCountUpdateMessage(Str classNameOfTarget, int32_t addCount)
      : ClassNameOfTarget(static_cast<Str&&>(classNameOfTarget)), AddCount(addCount) {}

  // Const members also rule out assigning one message to another; build a new one instead.
  // Removing three items is an AddCount of -3.
  const Str ClassNameOfTarget;
  const int32_t AddCount;  // negative for a removal
};

struct NotifyItemEquippedMessage : IES::Message<NotifyItemEquippedMessage> {
  Str ClassNameOfTarget;
};

struct NotifyItemCraftedMessage : IES::Message<NotifyItemCraftedMessage> {
  Str ClassNameOfTarget;
};

// Carries the level alone, so a step that waits for it cannot tell which item rose.
struct NotifyItemLevelUpMessage : IES::Message<NotifyItemLevelUpMessage> {
  int32_t level = 0;
};

struct NotifyLevelUpMessage : IES::Message<NotifyLevelUpMessage> {
  int32_t Level = 0;
};

struct NotifyJobChangedMessage : IES::Message<NotifyJobChangedMessage> {
  Str NewJobName, prevJobName;
  Seq<Str> JobList;  // all that the character has
};

struct NotifyDungeonMessage : IES::Message<NotifyDungeonMessage> {
  Str DungeonClassName;
};

// Used for NotifyWarpRegion and NotifyEnteredRegion. It names no region; a receiver has only the
// position to go by.
struct NotifyRegionMessage : IES::Message<NotifyRegionMessage> {
  Util::Vec2 CharacterPosition;
};

struct NotifyEscortNpcMessage : IES::Message<NotifyEscortNpcMessage> {
  Util::Vec2 CharacterPosition, NpcPosition;
  // Empty means no index, which is distinct from index 0.
  std::optional<int32_t> CheckIndex;
};

struct NotifyTriggerNpcMessage : IES::Message<NotifyTriggerNpcMessage> {
  Str NpcName, QuestName, NpcDialogExtend;
};

struct NotifyNpcKillMessage : IES::Message<NotifyNpcKillMessage> {
  Str ClassNameOfTarget, ZoneName;
  bool isLocal = false;  // killed in the client's own zone
};

struct NotifyClickMessage : IES::Message<NotifyClickMessage> {
  Str TargetName;
};

}  // namespace ZoneServerLib::Messages
