// The base of all scripts of NPCs that don't fight: villagers, boards, warps, and objects that control what happens around them.
// A click shows the dialogue of the quest that it completes, or else calls the script:
//
//   STATIC_NPC(Guide) {
//     void OnRecv_click_dialog(FieldObject& pc) override { Ask(pc, "Guide_question"); }
//     Str OnAnswer(FieldObject& pc, const Str& question, const Str& answer) override {
//       return answer == "1" ? "Guide_more" : "";
//     }
//   };
#pragma once

#include <memory>

#include "base/Dict.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "zone/Contracts/Messages/ScriptMessages.h"
#include "zone/Contracts/Scripting/IStaticNpcScript.h"
#include "zone/Contracts/Scripting/ScriptClass.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Scripting::StaticNpc {

class StaticNpcBase : public IStaticNpcScript {
 public:
  using IStaticNpcScript::Owner;
  // Only static NPCs can have such a script.
  void Owner(Ptr<IMessageTarget> value) override;
  void OnReceiveScriptMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<ScriptMsgBase> msgBody = {}) override;

  // A player's choice in a dialogue that Ask has opened: "1", "2" ... Returns the dialogue that follows, or "".
  virtual Str OnAnswer(FieldObject& pc, const Str& question, const Str& answer) { return ""; }
  // Values for the names in braces in the question's text.
  virtual Dict<Str, Str> Arguments() { return {}; }

  Ptr<FieldObject> Self;

 protected:
  // On a click that is for no quest.
  virtual void OnRecv_click_dialog(FieldObject& pc) {}
  // After every click.
  virtual void OnRecv_click_action(FieldObject& pc) {}
  // On a click that completes a step of the quest.
  virtual void OnTriggerQuest_click(FieldObject& pc, const IESClass& quest);

  // Shows one of the NPC's usual dialogues with its movie, or those named, after all that already waits for the player.
  void ShowDialogAndMovieWithoutTrigger(FieldObject& pc);
  void ShowDialogAndMovieWithoutTrigger(FieldObject& pc, std::string_view text, std::string_view movie = {});
  void Ask(FieldObject& pc, const Str& question);
  // Asks at once, whatever else waits for the player.
  void AskNow(FieldObject& pc, const Str& question);

  // The dialogues of the row.
  Seq<Str> ClickDialog() const;

 private:
  void ProcessClickMsg(FieldObject& pc, const InteractionMessage& message);

  // Expires with the script: dialogues may last longer.
  const std::shared_ptr<StaticNpcBase> here_{this, [](StaticNpcBase*) {}};
};

#define STATIC_NPC(Name, ...) SCRIPT_CLASS(::ZoneServerLib::Scripting::StaticNpc::StaticNpcBase, Name __VA_OPT__(, ) __VA_ARGS__)

}  // namespace ZoneServerLib::Scripting::StaticNpc
