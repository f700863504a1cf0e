/*
 * Turns click messages into calls on the script and puts its dialogues in the player's queue.
 * Owner must have set Self before a click arrives, since the click handling dereferences it. A
 * question runs as a coroutine that holds the script only weakly, so it ends quietly once the
 * script or its map is gone. OnAnswer gets the player's choice, and what it returns is the next
 * question.
 */
#include "zone/Scripts/StaticNpc/StaticNpcBase.h"

#include "base/Errors.h"
#include "base/Routine.h"
#include "data/IES/IESClass.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "zone/Combat/FocTaskScheduler.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Quests/FocDialogManager.h"
#include "zone/Scripting/QuestUtil.h"
#include "zone/Scripting/ScriptDialog.h"
#include "zone/Scripts/Npc/NpcTools.h"

namespace ZoneServerLib::Scripting::StaticNpc {

void StaticNpcBase::Owner(Ptr<IMessageTarget> value) {
  const auto object = ObjectOf(value);
  // A null owner passes; any other must be a FieldObject. The throw comes before the base class
  // and Self are set, so a refused owner leaves both as they were.
  if (value && !dynamic_cast<FieldObject*>(value.get())) throw InvalidCastError();
  IStaticNpcScript::Owner(value);
  Self = object;
}

void StaticNpcBase::OnReceiveScriptMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<ScriptMsgBase> msgBody) {
  if (msgId != ScriptMsg::click) return;
  const auto pc = PlayerOf(ObjectOf(sender));
  const auto message = IES::As<InteractionMessage>(msgBody);
  if (pc && message) ProcessClickMsg(*pc, *message);
}

void StaticNpcBase::ProcessClickMsg(FieldObject& pc, const InteractionMessage& message) {
  if (const auto quest = QuestExtensions::GetAutoCompleteQuest(pc, *Self, message.TargetCurrQuestId)) {
    OnTriggerQuest_click(pc, *quest);
  } else {
    OnRecv_click_dialog(pc);
  }
  // Runs after either branch, so a script that acts here also acts on clicks that went to a quest.
  OnRecv_click_action(pc);
}

void StaticNpcBase::OnTriggerQuest_click(FieldObject& pc, const IESClass& quest) {
  const auto dialogs = pc.DialogManager();
  if (!dialogs) return;
  if (!QuestUtil::HasQuestItem(pc, quest.ClassName())) {
    dialogs->AddDialogMovie(Self->Handle(), "QuestComplete_Error_1", {}, {}, false, quest.ClassName(), false);
    return;
  }
  Str dialog = quest.GetStringOrDefault("StartDialog");
  // The dialogues by job are read only if the quest has no common one. Without an entry for the
  // player's class the text stays empty and is passed on so.
  if (dialog.empty()) {
    const auto ofJobs = IES::GetStringDictionary(quest, "StartDialog_Job");
    if (const Str* found = ofJobs.Find(pc.ClassName())) dialog = *found;
  }
  dialogs->AddDialogMovie(Self->Handle(), dialog, quest.GetStringOrDefault("StartMovie"), {}, false, quest.ClassName(), true, {},
                          Self->GetStringOrDefault("DialogExtend"));
}

// Dialogues.

void StaticNpcBase::ShowDialogAndMovieWithoutTrigger(FieldObject& pc) {
  ShowDialogAndMovieWithoutTrigger(pc, ScriptLib::ScriptDialog::GetBasicDialog(&pc, Self->ClassName()),
                                   Self->GetStringOrDefault("ClickMovie"));
}
void StaticNpcBase::ShowDialogAndMovieWithoutTrigger(FieldObject& pc, std::string_view text, std::string_view movie) {
  if (const auto dialogs = pc.DialogManager()) dialogs->AddDialogMovie(Self->Handle(), text, movie, {}, false, {}, false);
}

// Takes its parameters by value: the coroutine outlives the call that made it, and references
// would dangle after the first co_yield.
static Routine<Ref<ts::ITask>> Talk(std::weak_ptr<StaticNpcBase> npc, Ptr<FieldObject> pc, Str question) {
  // The deleter of here_ does nothing, so a locked pointer can't keep the script alive. The raw
  // pointer is good only until the next co_yield and must be looked up again after it.
  const auto find = [&npc] {
    const auto script = npc.lock();
    return script && script->Self->CurrentMap() ? script.get() : nullptr;
  };
  ScriptLib::DialogScope dialog;
  while (!question.empty()) {
    auto* asking = find();
    if (!asking) co_return;
    auto choice =
        ScriptLib::ScriptDialog::WaitForChoice(dialog.DialogSelect(pc, asking->Self->Handle(), question, {}, asking->Arguments()));
    co_yield choice;
    auto* asked = find();
    if (!asked) co_return;
    question = asked->OnAnswer(*pc, question, choice->Result);
  }
}

void StaticNpcBase::Ask(FieldObject& pc, const Str& question) {
  const auto dialogs = pc.DialogManager();
  if (!dialogs) return;
  dialogs->AddTask(question, {}, [npc = std::weak_ptr(here_), player = Ptr<FieldObject>(&pc), question] { return Talk(npc, player, question); });
}
void StaticNpcBase::AskNow(FieldObject& pc, const Str& question) {
  // Goes to the player's own tasks and not through the dialog manager, so dialogues that wait
  // there don't hold it up.
  pc.Tasks()->AddTask([npc = std::weak_ptr(here_), player = Ptr<FieldObject>(&pc), question] { return Talk(npc, player, question); });
}

Seq<Str> StaticNpcBase::ClickDialog() const { return IES::GetStringArray(*Self, "ClickDialog"); }

SCRIPT(StaticNpcBase);

}  // namespace ZoneServerLib::Scripting::StaticNpc
