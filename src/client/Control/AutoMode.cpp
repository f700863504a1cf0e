#include "client/Control/AutoMode.h"

#include <algorithm>

#include "client/Account/Character.h"
#include "client/Account/ItemInventory.h"
#include "client/Control/Movement.h"
#include "client/Control/PlayerInput.h"
#include "client/Control/SkillRequests.h"
#include "client/Control/Targeting.h"
#include "client/Quests/AutoProgressManager.h"
#include "client/Quests/QuestLog.h"
#include "client/Session/ZoneRequests.h"
#include "client/World/FieldMap.h"
#include "client/World/FieldObject.h"
#include "foundation/Logger/Log.h"
#include "rules/PureFormula/ItemUtil.h"
#include "rules/ServiceCommon/GameNames.h"

namespace ClientLib {

void AutoPlay::Mode(PlayerAutoMode value) {
  using enum PlayerAutoMode;
  const PlayerAutoMode old = mode_;
  if (value == old) return;
  const Ref<FieldMap> dungeon = client_.IsDungeon() ? client_.CurrentFieldMap : nullptr;
  const Ref<FieldObject> player = client_.Player;
  if (value == None) {
    if (player && player->IsAlive()) {
      client_.Movement->Stop();
      isTargetToDrop_ = true;
    }
    if (old != AutoCombat) {
      client_.AutoProgressManager->ClearCurrentAutoProgress();
      if (dungeon) dungeon->EndAutoDungeon();
    }
    mode_ = value;
    LetGoOfChargeSkills(client_);
  } else {
    if (value == AutoCombat && old != AutoProgress && player) center_ = player->Position();
    client_.Targets->Clear();
    EndPlayerInputMode(client_);
    mode_ = value;
    if (value == AutoProgress) return;
  }
  client_.Quests->AllowSkipQuestId(0);
  if (value == AutoDungeon && dungeon) dungeon->StartAutoDungeon();
}

void AutoPlay::Fight() {
  if (client_.Player) center_ = client_.Player->Position();
  Mode(PlayerAutoMode::AutoCombat);
}
void AutoPlay::Fight(Util::Vec2 center) {
  center_ = center;
  Mode(PlayerAutoMode::AutoCombat);
}

Util::Vec2 AutoPlay::Center() const {
  if (center_) return *center_;
  return client_.Player ? client_.Player->Position() : Util::Vec2();
}

void AutoPlay::LeaveZone(bool toField) {
  goesOn_ = toField && IsFollowing() && !client_.AutoProgressManager->TakeJourneyAlong();
  if (!toField) Stop();
}

void AutoPlay::DropTarget() {
  const Ref<FieldObject> player = client_.Player;
  if (!isTargetToDrop_ || !player || !player->IsAlive() || player->IsInAttack() || !player->ActionRequest.empty()) return;
  client_.Targets->Choose(0);
  isTargetToDrop_ = false;
}

void AutoPlay::Forget(Ended what) {
  center_.reset();
  if (what == Ended::Zone) return;
  mode_ = PlayerAutoMode::None;
  isTargetToDrop_ = false;
  if (what == Ended::Stay) return;
  lastQuest_ = {};
  foughtFor_ = 0;
  goesOn_ = false;
}

bool NeedToContinueAuto(const Client& client) {
  if (!client.Player) return false;
  const auto target = client.Targets->Main();
  return (target && target->IsAlive() && client.Player->IsEffectiveByRelation(*target, "Enemy")) || MostThreatenTarget(client) ||
         NearestFieldItem(client);
}

bool AutoItemEquip(Client& client) {
  const auto groups = ServiceCommon::IESNames::ItemNames::GetEquipGroup();  // a group's index is its slot
  const auto points = [](const ItemInstance& item) { return item.GetOrDefault("OverAllPoint"); };
  const auto job = client.Player ? client.Player->JobClass : nullptr;
  std::vector<Ref<ItemInstance>> best(groups.size());
  for (const auto& item : *client.ItemInventory) {
    const auto group = std::ranges::find(groups, item->GetStringOrDefault("Group").view());
    if (!job || group == groups.end() || !PureFormula::ItemUtil::IsEquipOfJob(*job, *item->BaseClass)) continue;
    auto& bestOfGroup = best[static_cast<size_t>(group - groups.begin())];
    if (points(*item) > (bestOfGroup ? points(*bestOfGroup) : 0)) bestOfGroup = item;
  }
  for (size_t slot = 0; slot < best.size(); ++slot) {
    const auto& item = best[slot];
    if (!item || client.Character->SlotOf(item) != -1) continue;
    const int32_t free = client.Character->FreeSlotFor(item);
    const int32_t* wornHandle = client.Character->EquipSlots().Find(static_cast<int32_t>(slot));
    const auto worn = wornHandle ? client.ItemInventory->FindByHandle(*wornHandle) : nullptr;
    if (free == -1 && (!worn || points(*worn) >= points(*item))) continue;
    Logger::Log::Debug("", "Requesting Equip Item..: {0}", item->ClassName());
    ReqZoneItemEquip(client, item->Handle, free == -1 ? item->EquipSlotRange.min : free);
    return true;
  }
  return false;
}

}  // namespace ClientLib
