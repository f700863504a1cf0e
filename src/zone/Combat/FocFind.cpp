/*
 * Handles a player's click on the object that owns this component. It first reports the object to
 * the player's wiki, by a topic that depends on the kind of object, and then passes the click to
 * the object's own script.
 */
#include "zone/Combat/FocFind.h"

#include "data/IES/IESObject.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Messages/ScriptMessages.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Quests/FocPlayWikiChecker.h"

namespace ZoneServerLib::Components::Basic {

void FocFind::Click(FieldObject& pc, int32_t targetCurrQuestId) {
  auto wiki = pc.PlayWiki();
  if (!Parent() || !pc.HasTag(EFOTag::PC) || !wiki) return;
  FieldObject& clicked = *Parent();
  if (clicked.HasTag(EFOTag::Npc)) {
    wiki->OnReceiveWikiMsg(PlayWikiMsg::MonsterWiki, clicked.ClassName());
    // The dialog entry comes on top of the monster entry, and only for an Npc whose row names a
    // dialog.
    if (const Str dialog = clicked.GetStringOrDefault("DialogExtend"); !dialog.empty())
      wiki->OnReceiveWikiMsg(PlayWikiMsg::NpcWiki, dialog);
  } else if (clicked.HasTag(EFOTag::StaticNpc)) {
    const Str category = clicked.IES()->Category();
    if (category == "Warp_statue") wiki->OnReceiveWikiMsg(PlayWikiMsg::WarpStatueWiki, clicked.ClassName());
    if (category == "StaticNPC") wiki->OnReceiveWikiMsg(PlayWikiMsg::NpcWiki, clicked.ClassName());
  }
  // The script hears of the click whatever the tags are, even if nothing was reported to the wiki.
  InteractionMessage message;
  message.TargetCurrQuestId = targetCurrQuestId;
  clicked.OnReceiveScriptMsg(&pc, ScriptMsg::click, &message);
}

}  // namespace ZoneServerLib::Components::Basic
