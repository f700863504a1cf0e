/*
 * Handles NPCs that act when somebody comes near, answer clicks or are escorted. The first kind is
 * driven by its row, where each filled column switches on one effect on entering the map, on
 * coming into range or on death. A click arrives as a script message, is narrowed down to a player
 * with a valid body, and then starts a quest or shows the NPC's own dialogue; both end in the
 * player's dialogue manager. The escorted NPC passes its messages through the same path first and
 * then turns some into notices, limited by a clock.
 */
#include "zone/Scripts/Npc/Talkers.h"

#include <limits>

#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/Collections.h"
#include "foundation/Util/RAND.h"
#include "foundation/Util/Time.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/NoticeHelper.h"
#include "zone/Quests/FocDialogManager.h"
#include "zone/Scripting/QuestUtil.h"
#include "zone/Scripting/ScriptDialog.h"
#include "zone/Scripting/ScriptUtil.h"
#include "zone/Scripts/Npc/NpcTools.h"

namespace ZoneServerLib::Scripting::Npc {

using IES::IESTableManager::GetClass;
using ScriptLib::ScriptDialog::GetBasicDialog;
using ScriptLib::ScriptDialog::GetClickMovie;

// For statues and the like.

static constexpr std::string_view kInvulnerable_infinity = "Invulnerable_infinity";

const EnterInRangeNpc::Row EnterInRangeNpc::kNothing;

// Looked up by handle on each call, so entering the map and dying both work with what the handle
// leads to at that moment.
Ptr<FieldObject> EnterInRangeNpc::OwnerObject() { return Neighbour(*Self, Self->GetIntOrDefault("OwnerHandle")); }

void EnterInRangeNpc::OnEnteredMap() {
  if (!row->EnteredOwnerBuff.empty()) GiveBuff(Self, OwnerObject(), row->EnteredOwnerBuff, row->EnteredOwnerBuffLevel);
  if (!row->EnteredTarget.empty() && !row->EnteredTargetBuff.empty())
    GiveBuff(Self, Neighbour(*Self, row->EnteredTarget), row->EnteredTargetBuff);
  if (!row->Invulnerable_infinityTarget.empty()) GiveBuff(Self, Neighbour(*Self, row->Invulnerable_infinityTarget), kInvulnerable_infinity);
  // The name is a condition here, not a target: the NPC becomes invulnerable only if that
  // neighbour is present when it enters the map.
  if (!row->Invulnerable_infinitySelf.empty() && Neighbour(*Self, row->Invulnerable_infinitySelf))
    GiveBuff(Self, Self, kInvulnerable_infinity);
}

// Takes back the owner's buff and the target's invulnerability, under the same conditions under
// which OnEnteredMap gave them. NpcBase::OnDead is not called.
float EnterInRangeNpc::OnDead(Ptr<FieldObject>) {
  if (!row->EnteredOwnerBuff.empty()) BuffHelper::TryRemove(OwnerObject(), row->EnteredOwnerBuff);
  if (!row->Invulnerable_infinityTarget.empty())
    BuffHelper::TryRemove(Neighbour(*Self, row->Invulnerable_infinityTarget), kInvulnerable_infinity);
  const Str next = Self->GetStringOrDefault("EventEndNpc");
  // A successor is optional, so a missing row is no error and nothing is logged.
  if (GetClass("Npc", next)) ScriptLib::Util::CreateNPC(*Self->CurrentMap(), next, Self->Position(), 0, Self->Level());
  return 0;
}

void EnterInRangeNpc::OnEnterInRange(Ptr<FieldObject> target) {
  // Only players get the buff; the test is the same on leaving, so that each buff given here is
  // matched by a removal.
  if (!row->InRangeBuff.empty() && PlayerOf(target)) GiveBuff(Self, target, row->InRangeBuff);
}
void EnterInRangeNpc::OnLeaveInRange(Ptr<FieldObject> target) {
  if (!row->InRangeBuff.empty() && PlayerOf(target)) BuffHelper::TryRemove(target, row->InRangeBuff);
}

SCRIPT(EnterInRangeNpc);

// Clicks and dialogues.

void TalkableNpc::OnScriptMessage(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<ScriptMsgBase> msgBody) {
  if (msgId != ScriptMsg::click) return;
  const auto pc = PlayerOf(ObjectOf(sender));
  const auto message = IES::As<InteractionMessage>(msgBody);
  if (pc && message) ProcessClickMsg(*pc, *message);
}

void TalkableNpc::ProcessClickMsg(FieldObject& pc, const InteractionMessage& message) {
  // A quest that fits goes before the dialogue. Without one, an NPC that lacks the DialogExtend
  // property doesn't react to the click.
  if (const auto quest = QuestExtensions::GetAutoCompleteQuest(pc, *Self, message.TargetCurrQuestId)) {
    OnTriggerQuest_click(pc, *quest);
  } else if (Self->ContainsKey("DialogExtend")) {
    OnRecv_click(pc);
  }
}

void TalkableNpc::OnTriggerQuest_click(FieldObject& pc, const IESClass& quest) {
  Str dialog = quest.GetStringOrDefault("StartDialog");
  // A quest without a common dialogue may have one per job, looked up by the player's class name.
  // If that is missing too, the name stays empty and is passed on like that.
  if (dialog.empty()) dialog = Util::GetOrDefault(IES::GetStringDictionary(quest, "StartDialog_Job"), pc.ClassName(), Str(""));
  if (const auto dialogs = pc.DialogManager())
    dialogs->AddDialogMovie(Self->Handle(), dialog, quest.GetStringOrDefault("StartMovie"), {}, false, quest.ClassName(), true, {},
                            Self->GetStringOrDefault("DialogExtend"));
}

void TalkableNpc::OnRecv_click(FieldObject& pc) {
  Str name = Self->GetStringOrDefault("DialogExtend");
  // The property can be there and empty. The class name then serves as the key, with a warning,
  // but only if the DialogExtend table has such a row.
  if (name.empty()) {
    name = Self->ClassName();
    Logger::Log::Warn("Npc script", "Npc({0}) wasn't set the dialog extend column.", name);
    if (!GetClass("DialogExtend", name)) return;
  }
  ShowDialogAndMovieWithoutTrigger(pc, GetBasicDialog(&pc, name), GetClickMovie(&pc, name));
}

void TalkableNpc::ShowDialogAndMovieWithoutTrigger(FieldObject& pc, std::string_view dialog, std::string_view movie) {
  if (const auto dialogs = pc.DialogManager()) dialogs->AddDialogMovie(Self->Handle(), dialog, movie, {}, false, {}, false);
}

SCRIPT(TalkableNpc);

// Escorts.

// Tells the player where to go, at intervals.
NPC(EscortNpc, TalkableNpc) {
  void OnInitialize() override {
    TalkableNpc::OnInitialize();
    Self->Set("EscortNpc", true);
  }
  void OnScriptMessage(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<ScriptMsgBase> msgBody) override {
    TalkableNpc::OnScriptMessage(sender, msgId, msgBody);
    // Clicks are handled first, in or out of a quest; guiding is for the time of the quest only.
    if (Self->GetBoolOrDefault("IsInQuest")) GuideMsgLogic(msgId);
  }

 private:
  void GuideMsgLogic(std::string_view msgId) {
    const double now = Util::Time::GetAppTime();
    if (now - savedTime < 2) return;
    // Saved before a notice is looked for, so a message that has none also uses up the interval
    // and can hold back the next one.
    savedTime = now;
    const Str notice = GuideNotice(msgId);
    if (!notice.empty()) NoticeHelper::SendNoticeBroadcastRange(Self, notice);
  }
  Str GuideNotice(std::string_view msgId) {
    Seq<Str> own{empty};
    bool isSilent = false;
    if (const auto table = IES::IESTableManager::GetTable("NoticeMsg"); table && table->ContainsByGroup(msgId)) {
      for (const auto& row : table->GetByGroup(msgId)) {
        // Rows of a group apply only to the NPCs they list, so others in the same group fall
        // through to the default texts.
        if (!IES::GetStringArray(*row, "NpcClassName").Contains(Self->ClassName())) continue;
        own.Add(row->ClassName());
        // One row with an empty message silences the NPC for the whole group, even if other rows
        // have a text. That is how the defaults below can be switched off for an NPC.
        isSilent |= row->GetStringOrDefault("Message").empty();
      }
    }
    if (isSilent) return "";
    // With several rows of its own, the NPC picks one at random.
    if (!own.empty()) return own[_generator.RangeInt(0, static_cast<int32_t>(own.size()))];
    if (msgId == ScriptMsg::letsMove) return "EscortMsg_1";
    if (msgId == ScriptMsg::monsterNearBy) return "EscortMsg_2";
    if (msgId == ScriptMsg::playerFaraway) return "EscortMsg_3";
    return "";
  }

  // Makes the difference to the first time infinite, so the first message is never held back.
  double savedTime = -std::numeric_limits<double>::infinity();
  Util::RANDInstance _generator;
};

NPC(EscortNpc1, TalkableNpc) {
  void OnUpdate(double elapsedTime) override {
    TalkableNpc::OnUpdate(elapsedTime);
    // Refills HP on each update, so damage doesn't add up from one update to the next.
    Self->HP(Self->MaxHP());
  }
};

}  // namespace ZoneServerLib::Scripting::Npc
