// The field's objects come, change and go; blows, buffs, death, and what it brings.
#include "client/Account/ItemInventory.h"
#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTable.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "frontend/dungeons/DungeonState.h"
#include "frontend/dungeons/QueueState.h"
#include "frontend/effects/ClientUtil.h"
#include "frontend/effects/DropItem.h"
#include "frontend/effects/SkillAreaIndicator.h"
#include "frontend/field/Agent.h"
#include "frontend/field/FieldObjectGenerator.h"
#include "frontend/field/ZoneBuilder.h"
#include "frontend/hud/DeadScreen.h"
#include "frontend/hud/HudState.h"
#include "frontend/hud/UIWindow_Hud.h"
#include "frontend/items/ItemState.h"
#include "frontend/kit/Popups.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/kit/Text.h"
#include "frontend/quests/QuestState.h"
#include "frontend/rules/Voices.h"
#include "frontend/session/Events.h"
#include "frontend/session/ZelkorNetworkHandler.h"
#include "frontend/shell/ZelkorUtil.h"
#include "frontend/tools/RecordPlayData.h"
#include "frontend/windows/UIGlobal.h"
#include "rules/GameCommon/Enums.h"
#include "rules/GameCommon/Idspace.h"
#include "wire/Packet/Message/Character.h"
#include "wire/Packet/Message/Combat.h"
#include "wire/Packet/Message/DataObject.h"
#include "wire/Packet/Message/FieldObject.h"
#include "wire/Packet/Message/Movement.h"
#include "wire/Packet/Message/Quest.h"
#include "wire/Packet/Message/Reward.h"

using namespace Packet::Message;
using namespace FieldObjectGenerator;
using GameCommon::HitType;
using IES::IESTableManager::GetByCategory;

namespace {

constexpr double kExtraInterval = 0.08;  // seconds between the numbers of one blow

// Each is a number that flies up. A blow's category is the same again and again.
const IES::RowList& HitFontsOf(const Str& category) {
  static std::pair<Str, IES::RowList> last[2];  // of the blow, and of what follows it
  auto& [name, rows] = last[category == "CommonEvent"];
  if (name == category && !name.IsNull()) return rows;
  name = category;
  rows = IES::RowList{empty};
  for (const auto& row : GetByCategory("SkillObjectEvent", category))
    if (row->GetStringOrDefault("EventType") == "HitFont") rows.Add(row);
  return rows;
}

// The layers of colour that a buff may lay over its owner.
struct BuffColor {
  const char* column;
  Colorize::Type type;
  Util::Vec3 otherwise;
  float alpha;
};
constexpr BuffColor kBuffColors[] = {{"Grayscale", Colorize::Type::Grayscale, {}, 1},
                                     {"AdditiveColor", Colorize::Type::Additive, {}, 1},
                                     {"MultiplyColor", Colorize::Type::Multiply, {1, 1, 1}, 1},
                                     {"FresnelColor", Colorize::Type::Fresnel, {}, 2}};

engine::Color ColorOf(const ClientLib::BuffInstance& buff, const BuffColor& layer) {
  if (layer.type == Colorize::Type::Grayscale) {
    const float grey = static_cast<float>(buff.GetOrDefault(layer.column));
    return {grey, grey, grey, grey};
  }
  engine::Color color = ZelkorUtil::ToColor(IES::GetVec3(buff, layer.column, layer.otherwise));
  color.a = layer.alpha;
  return color;
}

}  // namespace

// Objects that come into view and leave it.

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_FIELDOBJECT_INFO& packet) { FieldObjectInfoAdd(packet.handle); }
void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_FIELDOBJECT_LEAVE& packet) { FieldObjectInfoRemove(packet.handle); }
void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_VIEW_REFRESH& packet) {
  for (const int32_t handle : packet.removedObjectHandleList) FieldObjectInfoRemove(handle, true);
  for (const auto& object : packet.addList) FieldObjectInfoAdd(object.handle);
  for (const int32_t handle : packet.RemovedClientObjectHandleList) RemoveFollower(handle);
  for (const auto& object : packet.AddClientObjectHandleList) AddFollower(object.obj->handle);
}

// Numbers over the targets of hits.
void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_FIELDOBJECT_DAMAGE& packet) {
  const int32_t event = packet.SkillobjectEventClassId;
  const auto row = IES::IESTableManager::GetClass("SkillObjectEvent", event ? event : 1);
  if (!row || !client_.GetFieldObject(packet.mainTargetHandle)) return;
  constexpr int32_t kNotOfNothing = static_cast<int32_t>(HitType::BLOCK) | static_cast<int32_t>(HitType::CRITICAL);
  UI_DamageInfo info;
  info.attacker_handle = packet.attackerHandle, info.target_handle = packet.mainTargetHandle;
  info.damage = packet.damage, info.subdamage = packet.subdamage;
  info.hitType = HitType{packet.damage ? packet.hitType : packet.hitType & ~kNotOfNothing};
  info.damageBoost = static_cast<float>(packet.damageBoost);
  info.BoostConditionActive = packet.BoostConditionActive;
  info.SkillobjectEventClassId = event;
  info.UnscaledTime = packet.timestamp;
  info.DamageEventList = HitFontsOf(row->Category());
  info.hitCount = static_cast<int32_t>(info.DamageEventList.size());
  hudState().damageList.push_back(info);
  if (info.DamageEventList.empty()) return;

  info.UnscaledTime += info.DamageEventList.back()->GetOrDefault("EventTime");
  info.subdamage = 0, info.damageBoost = 0;
  for (const int32_t damage : packet.ExtraDamages) {
    info.damage = damage;
    info.UnscaledTime += kExtraInterval;
    info.DamageEventList = HitFontsOf("CommonEvent");
    info.hitCount = static_cast<int32_t>(info.DamageEventList.size());
    hudState().damageList.push_back(info);
  }
}

// Coins that hop out of the ground. The more there are of them, the more figures their number has.
void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_REWARD& packet) {
  const auto from = GetAgent(packet.targetHandle), player = GetAgent(client_.PlayerHandle);
  for (const auto& reward : packet.rewardProperties) {
    if (reward.propId != GameCommon::EPropId::GameMoney) continue;
    const float amount = static_cast<float>(reward.value);
    itemState().NewItemLog.Add("GameMoney", 0, static_cast<int32_t>(amount));
    if (!from) continue;
    size_t coins = std::min<size_t>(Str(Format("{0}", amount)).size(), 10);
    if (packet.LuckyFinish) {
      coins = 20;
      if (player) {
        EffectSystem::Create("eff_LuckyFinish", {.Target = &player->Object(), .IsAttached = true, .Layer = 8});
        RareItemDropMsgPopup(Text(1746), 2);
        hudState().chatSystemList.push_back({"", Text(1746), DateTime::Now()});
      }
    }
    const engine::Vector3 place = ClientUtil::GetGroundPosition(from->Position());
    for (size_t i = 0; i < coins; ++i) DropItem::Add("UI/Icon/Goods/", "ic_mo_silverm", place, "", .6f);
  }
  if (!packet.rewardItems.empty() && client_.ItemInventory->InventoryCount() >= client_.ItemInventory->ItemInventoryMaxSlots())
    Toast(Text(1531), 2);
}

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_FIELDOBJECT_IES& packet) {
  if (packet.handle == 0) return;
  const auto agent = GetAgent(packet.handle);
  for (const auto& property : packet.properties) {
    if (property.propId != GameCommon::EPropId::Peaceful || !agent || !agent->actor) continue;
    const bool isPeaceful = property.value > 0 && agent->Info->Faction() != "Fellow";
    agent->actor->ChangeAnimationParameter(Kv7AnimatorParameters::ISINTOWN, isPeaceful || ZoneBuilder::IsTown());
    break;
  }
  packet.handle == client_.PlayerHandle ? PlayerObjectPropertyChangedEventHandler(packet) : FieldObjectPropertyChangedEventHandler(packet);
}

// Dialogues.

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_FIELDOBJECT_TRIGGER& packet) {
  if (GetAgent(packet.handleOfRespondent)) Hud::OpenGreeting(packet.handleOfRespondent);
}
void ZelkorNetworkHandler::OnPacketReceive(const PKS_CC_REMOVE_DIALOG_UI&) { questState().OpenDialogText = false; }
void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_DIALOGByName& packet) {
  if (packet.dialogName.empty()) questState().OpenDialogText = false;
}

// The player's death.

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_PLAYER_DEAD&) {
  questState().selectedQuest = nullptr;
  if (dungeonState().isQueueing) MatchingCancel("dead");
  SkillAreaIndicator::Hide();
  RecordPlayData::SaveCharInfo("== 캐릭터 사망 ==");
}
void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_PLAYER_RESURRECTION_RESULT& packet) {
  using enum PKS_ZC_PLAYER_RESURRECTION_RESULT::RESULT;
  if (packet.result == SUCCESS) {
    if (UIGlobal::IsOpen("UIWindow_Dead")) UIGlobal::CloseFocusWindow();
    PlayPCVoice("battle_pc_selfrevive");
  } else if (packet.result == FAILED || packet.result == FAILED_RESPAWN_TIME || packet.result == FAILED_SOUL_CRYSTAL) {
    DeadScreen::OnFailed(packet.respawnWaitTime);
  }
}

// Buffs, as their owners show them.

void ZelkorNetworkHandler::AddBuffEffect(const ClientLib::Events::FieldObjectBuffEventArgs& e) {
  const auto agent = GetAgent(e.OwnerHandle);
  if (!e.BuffInstance || !agent || !agent->actor) return;
  const ClientLib::BuffInstance& buff = *e.BuffInstance;
  agent->ApplyBuffEffect(buff);
  using enum Actor::BuffAnimState;
  if (buff.ContainsKey("ChangeActorPreset"))
    agent->ChangeActorPreset(buff.GetStringOrDefault("ChangeActorPreset"));
  else if (buff.ContainsKey("AnimNameAtStart"))
    agent->actor->PlayBuffAnimation(buff, AnimNameAtStart);
  else if (buff.ContainsKey("AnimNameAtDuration"))
    agent->actor->PlayBuffAnimation(buff, AnimNameAtDuration);
  if (buff.ContainsKey("ChangeHeadPreset")) agent->ChangeHead(buff.GetStringOrDefault("ChangeHeadPreset"));
  for (const BuffColor& layer : kBuffColors)
    if (buff.ContainsKey(layer.column)) agent->ColorizeActor(static_cast<int32_t>(layer.type), buff.Handle, ColorOf(buff, layer));
}

void ZelkorNetworkHandler::RemoveBuffEffect(const ClientLib::Events::FieldObjectBuffEventArgs& e) {
  const auto agent = GetAgent(e.OwnerHandle);
  if (!e.BuffInstance || !agent) return;
  const ClientLib::BuffInstance& buff = *e.BuffInstance;
  agent->RemoveBuffEffect(buff.Handle);
  if (buff.GetBoolOrDefault("IsAttach")) {
    agent->EndAttach();
  } else if (buff.GetStringOrDefault("TargetState") == "ATTACHED") {
    agent->EndAttached();
    if (const auto carrier = GetAgent(agent->Info->AttachInfo.AttachCasterHandle)) carrier->RemoveAttachedFieldObjectHandle(e.OwnerHandle);
  }
  if (buff.ContainsKey("ChangeActorPreset")) agent->ChangeActorPreset("");
  for (const BuffColor& layer : kBuffColors)
    if (buff.ContainsKey(layer.column)) agent->DecolorizeActor(static_cast<int32_t>(layer.type), buff.Handle);
  if (buff.ContainsKey("ChangeHeadPreset")) agent->ChangeHead("");
}
