// Which objects a player sees: all in the sectors around it that its quests allow.
#include <algorithm>
#include <optional>

#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/Range.h"
#include "rules/ServiceCommon/PropNames.h"
#include "wire/Packet/Message/Combat.h"
#include "wire/Packet/Message/FieldObject.h"
#include "zone/Combat/FocBuffInventory.h"
#include "zone/Combat/FocFieldSkill.h"
#include "zone/Contracts/SkillUseInfo.h"
#include "zone/Engine/Client.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Engine/SharedPacket.h"
#include "zone/Items/CompanionInstance.h"
#include "zone/Items/FocFamilyCompanions.h"
#include "zone/Items/FocFamilyVidarus.h"
#include "zone/Items/VidaruInstance.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Objects/FocSynchronize.h"
#include "zone/Quests/FocQuestMain.h"
#include "zone/Quests/FocQuestSub.h"

namespace ZoneServerLib::Components::Basic {

using namespace Packet::Message;
namespace Prop = ServiceCommon::IESNames::PropNames;

namespace {

constexpr std::string_view kLogger = "FocSynchronize";
// The most objects in one packet.
constexpr size_t kMaxAddList = 50;
// The status a companion must have for its packets to go to players.
constexpr int32_t kSummoned = 2;
const Sym kIsInQuest("IsInQuest"), kPcHandle("PcHandle"), kDefaultState("DefaultVisibleState"), kMainState("EndQuestVisibleState"),
    kSubState("EndSubQuestVisibleState");

// The sector and its neighbours. A player in it sees the objects in all of them.
std::vector<Sector*> BlockAround(Ptr<Sector> middle) {
  // No sector means an empty block. An object that enters the map thus has nothing to leave, and
  // one that goes away has nothing new to see.
  if (!middle) return {};
  std::vector<Sector*> block = middle->Around();
  block.push_back(middle.get());
  return block;
}

std::vector<Sector*> Without(const std::vector<Sector*>& block, const std::vector<Sector*>& other) {
  // Keeps the sectors found only in the first block. If a sector has eight neighbours, a step to
  // the side leaves two blocks of nine with six in common, so three remain in each direction.
  std::vector<Sector*> rest;
  for (Sector* sector : block)
    if (std::find(other.begin(), other.end(), sector) == other.end()) rest.push_back(sector);
  return rest;
}

Ptr<VidaruInstance> VidaruOf(FieldObject& fo) {
  auto vidarus = fo.VidaruInventory();
  // Null both for an object without the component and for one with nothing equipped.
  return vidarus ? vidarus->EquipVidaru() : nullptr;
}

Ref<PKS_ZC_IESOBJECT_ADD> CompanionOf(FieldObject& fo, bool clear) {
  const auto companion = fo.EquippedCompanion();
  if (!companion || companion->Status() != kSummoned) return nullptr;
  const auto packet = Ref<PKS_ZC_IESOBJECT_ADD>::New();
  packet->ownerHandle = fo.Handle();
  packet->obj = companion->GetAddPacket(clear);
  return packet;
}

Ref<PKS_ZC_IESOBJECT_ADD_LIST> BuffsOf(FieldObject& fo, std::string_view visibility) {
  auto buffs = fo.Buffs();
  // The visibility selects the list: "global" is sent to whoever sees the object, "self" just to
  // its own player.
  return buffs ? buffs->GetBuffListPacket(visibility) : nullptr;
}

void SendSpawned(Client& client, FieldObject& fo, double timestamp) {
  auto skill = fo.FieldSkill();
  if (!skill) return;
  const auto use = skill->SkillUseInfo();
  const auto data = skill->SkillInfo();
  PKS_ZC_SKILLOBJECT_SPAWNED packet;
  packet.handle = fo.Handle();
  packet.ownerHandle = skill->OwnerHandle();
  // 0 if there is no use info or it names no main target.
  packet.targetHandle = use ? use->MainTargetHandle.Value().value_or(0) : 0;
  packet.sx = static_cast<float>(fo.Position().X);
  packet.sy = static_cast<float>(fo.Position().Y);
  packet.firedAngle = static_cast<float>(skill->FiredAngle());
  packet.classId = fo.ClassId();
  packet.timestamp = timestamp;
  packet.remainLifeTime = skill->GetRemainTime();
  packet.SkillDataClassId = data ? data->ClassId() : 0;
  client.SendPacket(packet);
}

}  // namespace

// This object has moved to another sector.

void FocSynchronize::OnSectorChanged(Ptr<Sector> oldSector, Ptr<Sector> newSector) {
  try {
    const Sectors before = BlockAround(oldSector), now = BlockAround(newSector);
    // Sectors in both blocks appear in neither list, so players and objects there get no packets
    // for this move.
    const Sectors removed = Without(before, now), added = Without(now, before);
    // HideObjects and ShowObjects use the client unchecked and rely on this test.
    if (Parent()->Client()) {
      HideObjects(removed);
      ShowObjects(added);
    }
    // Without an old sector the object has just appeared, and its own player must be sent its info
    // too.
    ShowTo(added, !oldSector);
    HideFrom(removed);
  } catch (const std::exception& error) {
    // Stops the exception here, so the caller goes on even if a part of the packets wasn't sent.
    Logger::Log::Error(kLogger, "OnSectorChanged - {0}", error.what());
  }
}

// Sends this object's info to the players in the sectors.
void FocSynchronize::ShowTo(const Sectors& added, bool isNew) {
  FieldObject& fo = *Parent();
  // Built when the first player who may see the object turns up, then reused for the others. If
  // there is none, nothing is built.
  std::optional<SharedPacket> info, buffs, vidaru, companion;
  // Declared outside the lambda so that the packets live as long as the shared ones made from
  // them.
  Ref<PKS_ZC_IESOBJECT_ADD_LIST> buffList;
  Ref<PKS_ZC_IESOBJECT_ADD> vidaruAdd, companionAdd;
  const auto prepare = [&] {
    // Refreshes action, move and partner before the info is packed, since they may have changed
    // without a broadcast.
    UpdateActionPacketInfo();
    UpdateMovePacketInfo();
    UpdatePartnerPacketInfo();
    // Relies on the loop having checked packetInfo_ before it calls prepare.
    info.emplace(*PacketInfo());
    if ((buffList = BuffsOf(fo, "global"))) buffs.emplace(*buffList);
    // Vidaru and companion are sent for player characters only.
    if (!fo.HasTag(EFOTag::PC)) return;
    const auto equipped = VidaruOf(fo);
    if ((vidaruAdd = equipped ? equipped->GetAddPacket() : nullptr)) vidaru.emplace(*vidaruAdd);
    if ((companionAdd = CompanionOf(fo, true))) companion.emplace(*companionAdd);
  };

  for (Sector* sector : added) {
    // Goes through a copy, so that a change of the sector's player list during sending can't break
    // the loop.
    for (FieldObject* player : std::vector(sector->Players())) {
      // The object's own player already has this info, unless the object is new.
      if (player == &fo && !isNew) continue;
      auto viewer = player->Synchronize();
      // The viewer's quests decide, not this object's. A player without a synchronize component
      // sees the object, and it doesn't count as quest related.
      const auto sight = viewer ? viewer->GetVisibleStateByQuest(fo) : Visibility{true, false};
      if (!sight.isVisible || !packetInfo_) continue;
      if (!info) prepare();
      const auto client = player->Client();
      info->SendTo(client);
      // isQuestRelated is true only if there is a viewer, so no null check is needed. Remembering
      // the handle keeps ShowObjects and OnSectorRefreshByQuest from adding the object a second
      // time.
      if (sight.isQuestRelated) viewer->TryAddFieldObjectViewSet(fo.Handle());
      if (buffs) buffs->SendTo(client);
      if (player == &fo && client)
        if (const auto own = BuffsOf(fo, "self")) client->SendPacket(*own);
      if (vidaru) vidaru->SendTo(client);
      if (companion) companion->SendTo(client);
    }
  }
}

void FocSynchronize::HideFrom(const Sectors& removed) {
  if (removed.empty()) return;
  FieldObject& fo = *Parent();
  PKS_ZC_FIELDOBJECT_LEAVE leave;
  leave.handle = fo.Handle();
  // One shared packet serves all receivers, as in ShowTo.
  SharedPacket shared(leave);
  std::optional<SharedPacket> vidaru, companion;
  const auto equipped = fo.HasTag(EFOTag::PC) ? VidaruOf(fo) : nullptr;
  const auto summoned = fo.HasTag(EFOTag::PC) ? fo.EquippedCompanion() : nullptr;
  const auto vidaruRemove = equipped ? equipped->GetRemovePacket() : nullptr;
  // The same status test as in CompanionOf, so that the removal matches what was shown.
  const auto companionRemove = summoned && summoned->Status() == kSummoned ? summoned->GetRemovePacket() : nullptr;
  if (vidaruRemove) vidaru.emplace(*vidaruRemove);
  if (companionRemove) companion.emplace(*companionRemove);

  for (Sector* sector : removed) {
    for (FieldObject* player : std::vector(sector->Players())) {
      const auto client = player->Client();
      // Sent without asking about visibility by quests, so it can also reach a player who was not
      // shown the object.
      shared.SendTo(client);
      // A handle left in the set would count as still shown, and the object wouldn't be added when
      // it comes back.
      if (auto viewer = player->Synchronize()) viewer->fieldObjectViewSet_.Remove(fo.Handle());
      if (vidaru) vidaru->SendTo(client);
      if (companion) companion->SendTo(client);
    }
  }
}

void FocSynchronize::ForgetInSector(Sector& sector) {
  // Sends no packet and just clears the handle from the view sets. The neighbours are included
  // because players there see into this sector too.
  for (Sector* near : BlockAround(&sector))
    for (FieldObject* player : near->Players())
      if (auto viewer = player->Synchronize()) viewer->fieldObjectViewSet_.Remove(Parent()->Handle());
}

// This player has moved to another sector.

void FocSynchronize::HideObjects(const Sectors& removed) {
  auto& client = *Parent()->Client();
  const bool isLocal = GetEngine()->IsLocal();
  PKS_ZC_VIEW_REFRESH refresh;
  for (Sector* sector : removed) {
    for (FieldObject* fo : sector->Objects()) {
      // Field skills have a despawn packet of their own and stay out of the refresh.
      if (fo->HasTag(EFOTag::FieldSkill)) {
        PKS_ZC_SKILLOBJECT_DESPAWNED gone;
        gone.handle = fo->Handle();
        client.SendPacket(gone);
        continue;
      }
      // Companion and vidaru have their own handles and a separate list, so removing the player
      // character alone would not cover them.
      if (fo->HasTag(EFOTag::PC)) {
        if (const auto companion = fo->EquippedCompanion()) refresh.RemovedClientObjectHandleList.Add(companion->Handle());
        if (const auto vidaru = VidaruOf(*fo)) refresh.RemovedClientObjectHandleList.Add(vidaru->Handle());
      }
      if (!fo->Synchronize()) continue;
      // An NPC that a quest spawned for the player stays visible.
      if (isLocal && fo->HasTag(EFOTag::Npc) && fo->GetBoolOrDefault(kIsInQuest) && fo->ContainsKey(kPcHandle)) continue;
      refresh.removedObjectHandleList.Add(fo->Handle());
      // Allows ShowObjects to add the object again when this player returns.
      fieldObjectViewSet_.Remove(fo->Handle());
    }
  }
  if (!refresh.removedObjectHandleList.empty() || !refresh.RemovedClientObjectHandleList.empty()) client.SendPacket(refresh);
}

void FocSynchronize::ShowObjects(const Sectors& added) {
  FieldObject& self = *Parent();
  auto& client = *self.Client();
  PKS_ZC_VIEW_REFRESH refresh;
  // Collected here and sent after the last refresh, so that the client knows an object before it
  // gets its buffs.
  std::vector<Ref<PKS_ZC_IESOBJECT_ADD_LIST>> buffs;
  // Sends what has been gathered and starts an empty refresh. Does nothing if both lists are
  // empty, so it may be called at any point.
  const auto send = [&] {
    if (refresh.addList.empty() && refresh.AddClientObjectHandleList.empty()) return;
    client.SendPacket(refresh);
    refresh = PKS_ZC_VIEW_REFRESH();
  };
  for (Sector* sector : added) {
    for (FieldObject* fo : sector->Objects()) {
      const auto sight = GetVisibleStateByQuest(*fo);
      // The player's own object is left out here; ShowTo sends it when it first appears.
      if (!sight.isVisible || fo == &self) continue;
      if (fo->HasTag(EFOTag::FieldSkill)) {
        SendSpawned(client, *fo, Timestamp());
        continue;
      }
      if (fo->HasTag(EFOTag::PC)) {
        if (const auto companion = CompanionOf(*fo, false)) refresh.AddClientObjectHandleList.Add(*companion);
        const auto vidaru = VidaruOf(*fo);
        if (const auto packet = vidaru ? vidaru->GetAddPacket() : nullptr) refresh.AddClientObjectHandleList.Add(*packet);
      }
      auto sync = fo->Synchronize();
      const auto info = sync ? sync->PacketInfo() : nullptr;
      if (!info) continue;
      // Brings the packets up to date before they are copied into the list. Objects without an
      // action agent keep what their packets hold.
      if (fo->ActionAgent()) {
        sync->UpdateActionPacketInfo();
        sync->UpdateMovePacketInfo();
        sync->UpdatePartnerPacketInfo();
      }
      try {
        // Fills the property list if this object hasn't been shown with one yet.
        sync->ForceUpdateIESPacketInfo();
      } catch (const std::exception&) {  // it has been told: its row lacks a number. The player sees the others, and himself
        continue;
      }
      // Skips objects the client already has. Just quest related ones are remembered here, as they
      // are the ones that can appear or vanish without a sector change.
      if (!fieldObjectViewSet_.contains(fo->Handle())) {
        refresh.addList.Add(*info);
        if (sight.isQuestRelated) TryAddFieldObjectViewSet(fo->Handle());
      }
      if (refresh.addList.size() > kMaxAddList) send();
      if (auto list = BuffsOf(*fo, "global")) buffs.push_back(std::move(list));
    }
  }
  // Sends the rest that didn't fill a packet.
  send();
  for (const auto& list : buffs)
    if (!list->objects.empty()) client.SendPacket(*list);
}

bool FocSynchronize::TryAddFieldObjectViewSet(int32_t handle) {
  if (!Parent()->Client()) return false;
  // The size is only reported; the handle is added all the same.
  if (fieldObjectViewSet_.size() > 100)
    Logger::Log::Error(kLogger, "Too Many Count. (_fieldObjectViewSet count:{0}. Check the logic.)", fieldObjectViewSet_.size());
  // True only if the handle is new, which OnSectorRefreshByQuest takes as the sign that the object
  // must be sent.
  return fieldObjectViewSet_.Add(handle);
}

// Visibility by quests.

void FocSynchronize::ShowNpcAll(bool value) {
  if (value == showNpcAll_) return;
  showNpcAll_ = value;
  // Applies the switch at once to the sectors around the player. The text is used only for
  // logging.
  OnSectorRefreshByQuest("Cheat");
}

FocSynchronize::Visibility FocSynchronize::GetVisibleStateByQuest(FieldObject& fo) {
  FieldObject& viewer = *Parent();
  // The rules below apply to NPCs seen by a player. Anything else is visible and not quest
  // related, so a quest refresh leaves it alone.
  if ((!fo.HasTag(EFOTag::Npc) && !fo.HasTag(EFOTag::StaticNpc)) || !viewer.Client() || fo.Client()) return {true, false};
  if (showNpcAll_) return {true, true};
  // A following NPC is shown only to its employer. For the employer the later rules still apply.
  if (fo.HasTag(EFOTag::FollowNpc) && fo.GetIntOrDefault(Prop::HandleOfEmployer) != viewer.Handle()) return {false, true};
  if (!questVisibleState_.empty())
    if (const bool* isVisible = questVisibleState_.Find(fo.ClassName())) return {*isVisible, true};

  const auto sync = fo.Synchronize();
  if (!sync || sync->isConstVisible_) return {true, false};
  // The answer is kept per table row, so NPCs that share a row share one result and the quest
  // columns are read once.
  const IESClass* row = fo.IES()->GetBaseClass().get();
  if (const bool* isVisible = objVisibleState_.Find(row)) return {*isVisible, true};
  const bool isVisible = IsVisibleDependOnCompletedQuest(fo);
  // Valid for the current zone and completed quests only. RefreshVisibleListByCurrQuest must run
  // when either changes, or the old answer stays.
  objVisibleState_.Add(row, isVisible);
  return {isVisible, true};
}

bool FocSynchronize::IsVisibleDependOnCompletedQuest(FieldObject& fo) {
  // Visible unless the default state or a completed quest says otherwise.
  bool isVisible = true;
  const Str zone = fo.CurrentMap() ? fo.CurrentMap()->ClassName() : Str();
  if (fo.ContainsKey(kDefaultState)) {
    const auto states = GetStringBoolDictionary(fo, kDefaultState);
    if (const bool* state = states.Find(zone)) isVisible = *state;
  }
  // Goes through the zone's entries up to the first whose quest isn't completed; the one before that decides.
  const auto judge = [&](FocQuestCommon& quests, Sym column) {
    // Suppose the zone's entries are A false, B true and C false. With A and B completed and C
    // not, the state becomes false, then true, and the walk ends at C: visible. The order of the
    // entries therefore matters, and an unknown quest ends the walk too.
    for (const auto& [where, name, state] : GetStringBoolTupleArray(fo, column)) {
      if (where != zone) continue;
      const auto quest = IES::IESTableManager::GetClass("Quest", name);
      if (!quest || !quests.IsCompletedQuest(quest->ClassId())) return;
      isVisible = state;
    }
  };
  FieldObject& viewer = *Parent();
  // Sub quests are looked at only if the main quests don't apply, because the component or the
  // column is absent. The two are not combined.
  if (auto main = viewer.QuestMain(); main && fo.ContainsKey(kMainState)) {
    judge(*main, kMainState);
  } else if (auto sub = viewer.QuestSub(); sub && fo.ContainsKey(kSubState)) {
    judge(*sub, kSubState);
  }
  return isVisible;
}

void FocSynchronize::RefreshVisibleListByCurrQuest() {
  FieldObject& viewer = *Parent();
  if (!viewer.Client() || showNpcAll_) return;
  // Cleared before the map is checked, so that no answers from an earlier zone remain while the
  // player is between maps.
  questVisibleState_.clear();
  objVisibleState_.clear();
  if (!viewer.CurrentMap()) return;
  const Str zone = viewer.CurrentMap()->ClassName();
  // An NPC is visible if any quest shows it.
  const auto merge = [&](const Seq<std::pair<Str, bool>>& states) {
    // A name not yet listed starts as false, so the first entry sets the state. If one quest gives
    // false and another true, the result is true in either order.
    for (const auto& [name, isVisible] : states) questVisibleState_[name] |= isVisible;
  };
  // Main and sub quests go into the same table. Nothing is sent here; OnSectorRefreshByQuest
  // passes the difference to the client.
  if (auto main = viewer.QuestMain()) merge(main->GetNpcVisibleData(zone));
  if (auto sub = viewer.QuestSub()) merge(sub->GetNpcVisibleData(zone));
}

void FocSynchronize::OnSectorRefreshByQuest(std::string_view questName) {
  FieldObject& viewer = *Parent();
  const auto client = viewer.Client();
  if (!client) return;
  if (!viewer.CurrentMap())
    return Logger::Log::Warn(kLogger, "SectorRefresh requested by quest{0} before entering map(or initialized)", questName);

  PKS_ZC_VIEW_REFRESH refresh;
  // Takes the sector from the player's present position, with its neighbours, so it covers the
  // same block as a sector change.
  for (Sector* sector : BlockAround(viewer.CurrentMap()->GetSector(viewer.Position()))) {
    for (FieldObject* fo : sector->Objects()) {
      const auto sight = GetVisibleStateByQuest(*fo);
      auto sync = fo->Synchronize();
      // Objects that don't depend on quests are handled by sector changes and skipped here.
      if (!sight.isQuestRelated || !sync || !sync->packetInfo_) continue;
      if (!sight.isVisible) {
        // Remove succeeds only for a handle in the set, so the client isn't told to remove
        // something that wasn't recorded as shown. An object already shown is likewise not added
        // again below.
        if (fieldObjectViewSet_.Remove(fo->Handle())) refresh.removedObjectHandleList.Add(fo->Handle());
      } else if (TryAddFieldObjectViewSet(fo->Handle())) {
        refresh.addList.Add(*sync->PacketInfo());
      }
    }
  }
  // A refresh that changes nothing sends no packet.
  if (!refresh.addList.empty() || !refresh.removedObjectHandleList.empty()) client->SendPacket(refresh);
}

}  // namespace ZoneServerLib::Components::Basic
