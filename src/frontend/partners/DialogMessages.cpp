// What the player's partners say about what happens: the fellow and the kupole, each with rows of its own.
#include "frontend/partners/DialogMessages.h"

#include "client/Account/Character.h"
#include "client/Account/CharacterInstances.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/FellowInventory.h"
#include "client/Account/ItemInventory.h"
#include "client/Session/Client.h"
#include "client/World/FieldMap.h"
#include "client/World/FieldObject.h"
#include "client/World/Follower.h"
#include "client/World/TaskManager.h"
#include "data/IES/IESTableManager.h"
#include "engine/Scene.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/RAND.h"
#include "frontend/hud/HudState.h"
#include "frontend/kit/Client.h"
#include "frontend/partners/DialogTriggers.h"
#include "frontend/shell/GameManager.h"
#include "rules/GameCommon/Idspace.h"
#include "wire/Packet/Message/Character.h"
#include "wire/Packet/Message/Combat.h"
#include "wire/Packet/Message/Dungeon.h"
#include "wire/Packet/Message/Item.h"
#include "wire/Packet/Message/Partner.h"
#include "wire/Packet/Message/Quest.h"
#include "wire/Packet/Message/Reward.h"
#include "wire/Packet/Message/World.h"
#include "wire/Packet/SetHandler.h"

using IES::IESTableManager::GetClass;
using namespace Packet::Message;

namespace DialogSystem {
namespace {

Str NameIn(const char* table, int32_t classId) {
  const auto row = GetClass(table, classId);
  return row ? row->ClassName() : Str("");
}

// The one that goes along with the player, and is only a picture.
Ptr<ClientLib::Follower> Vidaru() {
  const int32_t id = client().Player ? client().Player->EquipVidaruId : 0;
  if (id != 0)
    for (const auto& [handle, object] : client().Followers())
      if (object->IdSpace() == "Vidaru" && object->ClassId() == id) return object;
  return nullptr;
}

class DialogMessageManager {
 public:
  DialogMessageManager(bool isVidaru, const Str& category) : Category(category), isVidaru_(isVidaru) {
    const char* table = isVidaru ? "VidaruDialogManager" : "FellowDialogManager";
    if (IES::IESTableManager::Contains(table))
      for (const auto& row : IES::IESTableManager::GetByCategory(table, category))
        if (auto trigger = MakeTrigger(*row)) triggers_.push_back(std::move(trigger));
    client().AddPacketHandler(*this);
    if (const auto& map = client().CurrentFieldMap) BroadcastEvent({"EnterZone", map->ClassName()});
  }
  DialogMessageManager(const DialogMessageManager&) = delete;
  ~DialogMessageManager() { client().RemovePacketHandler(*this); }

  const Str Category;

  void OnUpdate(float elapsed) {
    for (const auto& trigger : triggers_) {
      if (trigger->CooldownTime > 0) trigger->CooldownTime -= elapsed;
      if (trigger->CooldownTime > 0) continue;
      try {
        if (!trigger->IsValidCondition() || Util::RAND::RangeInt(0, 100) >= trigger->Row.GetIntOrDefault("DialogChance")) continue;
        Say(trigger->Row);
        trigger->CooldownTime = 3;
      } catch (const std::exception& error) {
        Logger::Log::Error("DialogMessageManager", "{0}: {1}", trigger->Row.ClassName(), error.what());
      }
    }
  }

  // What the zone tells.
  void OnPacketReceive(const PKS_ZC_ENTER_ZONE& packet) {
    if (packet.result == PKS_ZC_ENTER_ZONE::RESULT::SUCCESS) BroadcastEvent({"EnterZone", NameIn("Zone", packet.zoneID)});
  }
  void OnPacketReceive(const PKS_ZC_PLAYER_QUEST_END& packet) {
    if (packet.Result == PKS_ZC_PLAYER_QUEST_END::RESULT::COMPLETE && packet.Idspace == GameCommon::EIdspace::Quest)
      BroadcastEvent({"QuestComplete", NameIn("Quest", packet.ClassId)});
  }
  void OnPacketReceive(const PKS_ZC_FIELDOBJECT_DAMAGE& packet) {
    const int32_t player = client().Player ? client().Player->Handle : 0, fellow = client().FamilyData->Fellows->EquipFellowHandle();
    if (packet.mainTargetHandle == player) BroadcastEvent({"TakenDamage"});
    for (const int32_t handle : {packet.mainTargetHandle, packet.attackerHandle})
      if (handle == player || (fellow > 0 && handle == fellow)) return BroadcastEvent({"InBattle"});
  }
  void OnPacketReceive(const PKS_ZC_REWARD&) { BroadcastEvent({"MonsterKill"}); }
  void OnPacketReceive(const PKS_ZC_SEQUENCE_DUNGEON& packet) {
    using enum PKS_ZC_SEQUENCE_DUNGEON::Sequence;
    const Str dungeon = NameIn("Dungeon", packet.dungeonClassId);
    if (packet.sequence == START_INFO) BroadcastEvent({"DungeonEntered", dungeon});
    if (packet.sequence == END_INFO) BroadcastEvent({"DungeonEnded", dungeon});
    if (packet.sequence == FAILED) BroadcastEvent({"DungeonLost", dungeon});
  }
  void OnPacketReceive(const PKS_ZC_EXIT_DUNGEON_ZONE&) { BroadcastEvent({"DungeonLeft"}); }
  void OnPacketReceive(const PKS_ZC_ITEM_EQUIP& packet) {
    const auto item = client().ItemInventory->FindByHandle(packet.itemHandle);
    if (item && static_cast<int32_t>(packet.result) == 0) BroadcastEvent({"ItemEquip", item->Category()});
  }
  void OnPacketReceive(const PKS_ZC_ITEM_USE_RESULT& packet) {
    const auto item = GetClass("Item", packet.classId);
    if (item && packet.result == PKS_ZC_ITEM_USE_RESULT::RESULT::SUCCESS) BroadcastEvent({"ItemUse", item->Category()});
  }
  void OnPacketReceive(const PKS_ZC_ITEM_REINFORCE_RESULT& packet) {
    BroadcastEvent({packet.Error == PKS_ZC_ITEM_REINFORCE_RESULT::EError::SUCCESS ? "ItemReinforceSuccess" : "ItemReinforceFailed"});
  }
  void OnPacketReceive(const PKS_ZC_PLAYER_DEAD&) { BroadcastEvent({"InDead"}); }
  void OnPacketReceive(const PKS_ZC_JOB_CHANGE& packet) {
    if (static_cast<int32_t>(packet.result) == 0 && client().Character->Job())
      BroadcastEvent({"JobChange", client().Character->Job()->Category()});
  }

 private:
  // Triggers that have just spoken (CooldownTime) don't listen.
  void BroadcastEvent(const Event& event) {
    for (const auto& trigger : triggers_)
      if (trigger->CooldownTime <= 0) trigger->OnReceiveEvent(event);
  }

  void Say(const IES::IESClass& trigger) {
    IES::RowList rows = IES::IESTableManager::GetByCategory("DIALOG", trigger.GetStringOrDefault("DialogTextCategory"));
    const Str how = trigger.GetStringOrDefault("CategoryType"), form = trigger.GetStringOrDefault("DialogForm");
    if (rows.empty() || !(how == "Random" || how == "Sequence")) return;
    const size_t first = how == "Random" ? Util::RAND::RangeInt(0, static_cast<int32_t>(rows.size())) : 0;
    for (size_t i = first; i < (how == "Random" ? first + 1 : rows.size()); ++i) {
      const Str text = rows[i]->GetStringOrDefault("Text1");
      if (form == "Dialog") client().TaskManager->AddDialog(-1, rows[i]->ClassName(), "", 0, {});
      if (form == "Balloon" && !(how == "Random" && IsFallen())) hudState().chatBalloonList.push_back({Speaker(), text});
      if (form == "Hint") GameManager::AppendQuestHint(rows[i]->ClassName(), 3);
    }
  }
  bool IsFallen() const {
    const auto fellow = isVidaru_ ? nullptr : client().GetFieldObject(client().FamilyData->Fellows->EquipFellowHandle());
    return fellow && !fellow->IsAlive();
  }
  // If the partner isn't there, the player speaks.
  int32_t Speaker() const {
    const auto vidaru = isVidaru_ ? Vidaru() : nullptr;
    const int32_t handle = !isVidaru_ ? client().FamilyData->Fellows->EquipFellowHandle() : vidaru ? vidaru->Handle : 0;
    return handle != 0 ? handle : client().Player ? client().Player->Handle : 0;
  }

  const bool isVidaru_;
  std::vector<std::unique_ptr<Trigger>> triggers_;
};

// Others come along, and with them their own words.
struct Partners final : engine::Component {
  void Update() override {
    const auto& fellows = client().FamilyData->Fellows;
    const auto fellow = client().Player && fellows->EquipFellowHandle() != 0 ? fellows->EquipFellow() : nullptr;
    const auto vidaru = Vidaru();
    Speak(fellow_, false, fellow ? fellow->BaseClass->GetStringOrDefault("DialogCategory") : Str(""));
    Speak(vidaru_, true, vidaru ? vidaru->GetStringOrDefault("DialogCategory") : Str(""));
  }

 private:
  using Manager = std::unique_ptr<DialogMessageManager>;
  static void Speak(Manager& manager, bool isVidaru, const Str& category) {
    if (category.empty()) return manager.reset();
    if (!manager || !(manager->Category == category)) {
      manager.reset();
      manager = std::make_unique<DialogMessageManager>(isVidaru, category);
    }
    manager->OnUpdate(engine::Time::deltaTime());
  }
  Manager fellow_, vidaru_;
};

}  // namespace

void LetPartnersSpeak(engine::GameObject& field) { field.AddComponent<Partners>(); }

}  // namespace DialogSystem
