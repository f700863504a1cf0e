// Dialogues, triggers, quests and the fog on maps.
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "rules/GameCommon/Idspace.h"
#include "rules/Kv7Quest/Quests.h"
#include "rules/ServiceCommon/PropNames.h"
#include "rules/ServiceCommon/TableNames.h"
#include "wire/Packet/Message/Movement.h"
#include "wire/Packet/Message/Reward.h"
#include "zone/Combat/FocFind.h"
#include "zone/Combat/FocTaskScheduler.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Messages/QuestMessages.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Objects/FocFieldItem.h"
#include "zone/Objects/FocWarper.h"
#include "zone/Quests/FocMapFog.h"
#include "zone/Quests/FocQuestCommon.h"
#include "zone/Quests/FocQuestCraft.h"
#include "zone/Quests/FocQuestMain.h"
#include "zone/Quests/FocQuestSub.h"
#include "zone/Requests/Ask.h"

namespace ZoneServerLib::ClientPacketDispatchers {

using namespace Packet::Message;
using namespace ServiceCommon::IESNames;
using IES::IESTableManager::GetClass;
using Logger::Log::Error;

// Gives null both when there is no player and when the player lacks the component, so callers need
// a single test before they use the result.
template <class T>
static T* Find(Ptr<FieldObject> player) {
  return player ? player->GetComp<T>() : nullptr;
}

// Signals a task of the player's that waits for this answer.
static void Signal(Ptr<FieldObject> player, std::string_view signal, int32_t handle) {
  // An answer for a player without a scheduler is dropped silently.
  if (auto* tasks = Find<FocTaskScheduler>(player)) tasks->Signal(signal, handle);
}

// The choice's own id is the signal's name, while the four answers below send fixed names. The
// scheduler receives these strings as they stand, so a renamed one reaches it as a different
// signal.
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_DIALOG_CHOICE& request) { Signal(Player(), request.id, request.handle); }
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_DIALOG_CANCEL& request) { Signal(Player(), "cancel", request.handle); }
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_DIALOG_END& request) { Signal(Player(), "dialog_end", request.handle); }
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_MOVIE_END& request) { Signal(Player(), "movie_end", request.handle); }
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_VIDEO_END& request) { Signal(Player(), "video_end", request.handle); }

// The tags are tested in order and the first match wins: a target tagged both FieldItem and Warp
// is clicked as an item only. If the matching part is null, nothing is clicked and no later branch
// is tried. The quest id matters to NPCs alone.
static void SwitchClick(FieldObject& player, FieldObject& target, int32_t questId) {
  if (target.HasTag(EFOTag::FieldItem)) {
    if (auto item = target.FieldItem()) item->Click(player);
  } else if (target.HasTag(EFOTag::Warp)) {
    if (auto warper = target.Warper()) warper->Click(player);
  } else if (target.HasTag(EFOTag::Npc) || target.HasTag(EFOTag::StaticNpc)) {
    if (auto npc = target.Find()) npc->Click(player, questId);
  }
}

// Handles are worked through in the order the client sent them, each against the map the player is
// on at that moment. After a click that moves the player, the remaining handles are looked up on
// the new map.
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_FIELDOBJECT_TRIGGER& request) {
  constexpr double kReach = 50;
  const auto player = Player();
  for (const int32_t handle : request.targetHandles) {
    // Read first, because the click may take the player to another map.
    const auto map = player ? player->CurrentMap() : nullptr;
    // A null player also yields a null map, so this test covers the uses of player below. It ends
    // the whole request, whereas a bad target only skips to the next handle.
    if (!map) return;
    const Ptr<FieldObject> target = map->GetFieldObject(handle);
    // The reach is inclusive: a target at distance 50 is clicked, one at 50.1 is skipped. The null
    // test has to come first, because the later conditions read the target.
    if (!target || target == player || target->Position().DistanceTo(player->Position()) > kReach) continue;
    NotifyClickMessage message;
    // Taken before the click, so the message carries the name the target had when it was chosen.
    message.TargetName = target->ClassName();
    SwitchClick(*player, *target, request.targetCurrQuestId);
    // Sent for each target within reach, even if SwitchClick found nothing on it to click.
    player->OnReceiveQuestMsg(player, QuestMsg::NotifyClick, &message);
  }
}

void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_QUEST_CANCEL& request) {
  if (auto* quests = Find<FocQuestSub>(Player())) quests->CancelQuest(request.questClassId);
}
// The id is the item that triggers the checker, not a row of the Quest table: creation below
// passes a TriggerId to the same method, and the validator looks both up in the Item table.
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_CRAFT_QUEST_CANCEL& request) {
  if (auto* quests = Find<FocQuestCraft>(Player())) quests->CancelProgressChecker(request.questClassId);
}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_START_SUB_QUEST& request) {
  if (auto* quests = Find<FocQuestSub>(Player())) quests->OnStartQuestReceive(request.questId);
}

// The message lives on this function's stack and is passed by address, so a receiver that needs it
// after the call must copy what it wants.
static void Notify(Ptr<FieldObject> player, MsgId id, const Str& target) {
  if (!player) return;
  NotifyProgressMessage message;
  message.ClassNameOfTarget = target;
  player->OnReceiveQuestMsg(player, id, &message);
}

// With another craft in progress, the checkers that don't belong to the new recipe are cancelled
// first and all quests are created afterwards. With the same craft, each quest is handled alone:
// replaced if its trigger is already tracked, otherwise created at once.
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_CREATE_CRAFT_QUEST& request) {
  auto* const crafts = Find<FocQuestCraft>(Player());
  if (!crafts) return;
  const auto craft = GetClass(TableNames::Craft, request.craftClassId);
  if (!craft) return Error("OnPacketReceive(PKS_CZ_CREATE_CRAFT_QUEST)", "not found craft : {0}", request.craftClassId);

  // Runs after a cancellation too, so it holds the craft's row itself and takes the player and the
  // component afresh from the dispatcher, as either may be gone by then.
  const auto create = [craft](ClientPacketDispatcher& self, const Seq<FocQuestCraft::Quest>& quests) {
    const auto player = self.Player();
    if (auto* mine = Find<FocQuestCraft>(player))
      for (const auto& quest : quests) mine->CreateProgressChecker(craft->ClassId(), quest);
    Notify(player, QuestMsg::NotifyCraftQuestStarted, craft->ClassName());
    Notify(player, QuestMsg::NotifyCraftGroupStarted, craft->Group());
  };
  // For example, with craft 7 in progress and 9 requested, the checkers outside recipe 9 are
  // cancelled and the callback creates the whole list. The list is copied because the request is
  // only a reference.
  if (crafts->CurrentCraftClassId() != request.craftClassId) {
    return Ask(crafts->CancelProgressCheckersWithoutCertainRecipe(request.craftClassId),
               [create, quests = request.craftQuestList](ClientPacketDispatcher& self) { create(self, quests); });
  }
  for (const auto& quest : request.craftQuestList) {
    if (crafts->ContainsProgressChecker(quest.TriggerId)) {
      // Old and new checker share a TriggerId, so the new one is created in the callback rather
      // than next to the cancellation.
      Ask(crafts->CancelProgressChecker(quest.TriggerId), [create, quest](ClientPacketDispatcher& self) { create(self, {quest}); });
    } else {
      crafts->CreateProgressChecker(request.craftClassId, quest);
    }
  }
  // An empty list creates no checker and leaves just the two notifications.
  create(*this, {});
}

static void QuestTriggerEvent(Ptr<FieldObject> player, int32_t classId) {
  const auto quest = GetClass(TableNames::Quest, classId);
  if (!quest) return Error("QuestTriggerEvent()", "not found quest : {0}", classId);
  if (!player) return;
  // Sub quests are the default, and a row marked as a main quest switches to the other component.
  // Both are used through their common base from here on.
  Ptr<FocQuestCommon> quests = player->QuestSub();
  if (quest->GetBoolOrDefault(PropNames::MainQuest)) quests = player->QuestMain();

  const Str type = quest->GetStringOrDefault(PropNames::QuestType);
  if (type == "EnterRegion" || type == "EscortNpc" || type == "WarpRegion") {
    if (quests) quests->RegionQuestCheck(classId);
  } else if (type == "DialogShow") {
    // The trigger is chosen by the player's class name, so one quest can lead to different
    // dialogues.
    if (quests) quests->QuestDialogShow(classId, Kv7Quest::PropertyLoader::GetTrigger(*quest, player->ClassName()));
  } else if (type == "HaveItem") {
    // This type and OpenUI go through a quest message instead of the component, so they work even
    // when quests is null. Types not listed here do nothing.
    Notify(player, QuestMsg::NotifyHaveItemClearVerification, quest->ClassName());
  } else if (type == "OpenUI") {
    Notify(player, QuestMsg::NotifyOpenUI, quest->ClassName());
  }
}

static void StaticNpcEventCheck(Ptr<FieldObject> player, int32_t classId) {
  const auto npc = GetClass(TableNames::StaticNpc, classId);
  if (!npc) return Error("StaticNpcEventCheck", "not found StaticNpc : {0}", classId);
  // A substring is enough, so a longer category that contains the word matches as well. The
  // message is null: whoever handles enterRegion gets no data with it.
  if (player && npc->Category().view().find("RegionChecker") != std::string_view::npos)
    player->OnReceiveQuestMsg(player, QuestMsg::enterRegion, nullptr);
}

// Ids of other spaces are ignored without a log entry.
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_QUEST_EVENT_CHECK& request) {
  if (request.idspace == GameCommon::EIdspace::Quest) QuestTriggerEvent(Player(), request.classId);
  if (request.idspace == GameCommon::EIdspace::StaticNpc) StaticNpcEventCheck(Player(), request.classId);
}

void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_MAPFOG& request) {
  const auto player = Player();
  auto* fog = Find<FocMapFog>(player);
  // A non-null fog implies a player, which is why the player can be used in the second half of the
  // condition.
  if (fog && player->CurrentMap()) fog->RequestMapFog(request.mapZoneId);
}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_MAPFOG_TRIGGER& request) {
  const auto player = Player();
  auto* fog = Find<FocMapFog>(player);
  // The map's id comes from the player's current map; the client names only the fog group.
  if (fog && player->CurrentMap()) fog->RequestMapFogCheck(player->CurrentMap()->ClassId(), request.mapFogGroupId);
}

}  // namespace ZoneServerLib::ClientPacketDispatchers
