/*
 * Sells buffs to players for the resource points they hold in the sanctum war. Buy looks the item
 * up and lets Refuse check it; only if no error comes back does it apply the buffs, take the price
 * and note the time of use. An error is a short text that goes to the buyer, and an empty one
 * means that the sale may go on. Times of use are kept by class id, for a single player or a whole
 * team, and UsesOf picks the right record for both the check and the entry.
 */
#include "zone/Scripts/Map/SanctumWarShop.h"

#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Contracts/NoticeHelper.h"
#include "zone/Engine/Client.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Scripting/SanctumWarExtensions.h"

namespace ZoneServerLib::Scripting::Maps {

using Logger::Log::Debug;

static constexpr std::string_view kLogger = "SanctumWarShop";
static const Sym kResourcePoint{"SanctumWarResourcePoint"};

// Returns null and fills error if the item's type or the player's faction doesn't fit.
SanctumWarShop::Uses* SanctumWarShop::UsesOf(FieldObject& pc, const IESClass& item, Str& error) {
  const Str type = item.GetStringOrDefault("CoolDownType");
  if (type == "Self") return &players_[pc.Handle()];
  if (type != "Team") {
    Debug(kLogger, "invalid cooldown type. {0}", type);
    error = "invalid_cooldownType";
    return nullptr;
  }
  const Str faction = pc.Faction();
  // Tested before the lookup, so only the factions of the war get a record.
  if (Kv7::Script::SanctumWarExtensions::FindTeam(faction) >= 0) return &teams_[faction];
  Debug(kLogger, "invalid faction. {0} ", faction);
  error = "invalid_faction";
  return nullptr;
}

// Returns the reason of the first check that fails, or an empty text. It takes no points and notes
// no use.
Str SanctumWarShop::Refuse(FieldMap& map, FieldObject& pc, const IESClass& item) {
  const double now = map.GetEngine()->Timestamp(), start = map.GetOrDefault("SanctumWarSequence_StartTimestamp");
  const int32_t availableTime = item.GetIntOrDefault("AvailableTime");
  // With a start at 1000 and an AvailableTime of 300, the item is refused until 1300.
  if (availableTime > 0 && start > 0 && now - start < availableTime) {
    Debug(kLogger, "fail. wait to AvailableTime. {0}", item.ClassId());
    return "failed_availableTime";
  }
  for (const Str& buff : GetStringArray(item, "ShopBuffGroup"))
    if (pc.HasBuff(buff)) {
      Debug(kLogger, "already has buff group. {0}", buff);
      return "failed_hasBuffGroup";
    }
  // Items without a cooldown skip this, so their CoolDownType doesn't matter.
  if (const int32_t coolDown = item.GetIntOrDefault("CoolDown"); coolDown > 0) {
    Str error = "";
    const Uses* uses = UsesOf(pc, item, error);
    if (!uses) return error;
    const auto last = uses->find(item.ClassId());
    // Last used at 1000 with a cooldown of 60, an item is refused at 1059 and sold again at 1060.
    if (last != uses->end() && now - last->second < coolDown) {
      Debug(kLogger, "remain cooldown. {0} < {1}", now - last->second, coolDown);
      return "failed_remainCooldown";
    }
  }
  const int32_t price = item.GetIntOrDefault("ResourcePoint"), held = pc.GetIntOrDefault(kResourcePoint);
  if (price >= 1 && held < price) {
    Debug(kLogger, "not enough resource point. {0} < {1}", held, price);
    return "failed_resourcePoint";
  }
  return "";
}

void SanctumWarShop::Apply(FieldMap& map, FieldObject& pc, const IESClass& item) {
  const Str buff = item.GetStringOrDefault("ShopBuffName"), link = Format("[{0}:{1}]", "SanctumWarShop", item.ClassId());
  const BuffHelper::BuffOptions options{.buffLevel = item.GetIntOrDefault("ShopBuffLevel"), .applyType = "Force"};
  Debug(kLogger, "Use SanctumWar Shop Item {0}, Buff: {1}", item.ClassName(), buff);
  const auto client = pc.Client();
  const Str family = client ? client->FamilyName() : Str("");
  // An item can name several targets, each served in turn; unknown ones are passed over.
  for (const Str& target : GetStringArray(item, "ShopBuffTarget")) {
    if (target == "Self") {
      BuffHelper::AddWithApply(&pc, buff, options);
      NoticeHelper::SendNotice_Me(&pc, "SanctumWar_Shop_SelfMsg", {link});
      continue;
    }
    const bool isAlly = target == "Ally";
    if (!isAlly && target != "Enemy") continue;
    for (const auto other : map.GetFieldPlayer()) {
      // The buyer is left out, since only the target Self is meant to reach them.
      if (other->Handle() == pc.Handle() || !pc.IsEffectiveByRelation(other, isAlly ? "Party" : "Enemy")) continue;
      BuffHelper::AddWithApply(&pc, other, buff, options);
      NoticeHelper::SendNotice_Me(other, isAlly ? "SanctumWar_Shop_AllyMsg" : "SanctumWar_Shop_EnemyMsg", {family, link});
    }
  }
}

bool SanctumWarShop::Buy(FieldMap& map, FieldObject& pc, int32_t classId) {
  const auto item = IES::IESTableManager::GetClass("SanctumWarShop", classId);
  if (!item) Debug(kLogger, "SanctumWar_ShopBuy - not found SanctumWarShop : {0}", classId);
  // Refuse needs a real item, so a missing one gets its error here.
  Str error = item ? Refuse(map, pc, *item) : Str("invalid_classId");
  if (!error.empty()) {
    pc.SendSanctumWarShopItemUsed(classId, 0, error);
    return false;
  }
  Apply(map, pc, *item);
  // Refuse made sure that the player holds at least the price, so paying it doesn't lead below 0.
  if (const int32_t price = item->GetIntOrDefault("ResourcePoint"); price > 0)
    Kv7::Script::SanctumWarExtensions::SanctumWar_SetResourcePoint(pc, pc.GetIntOrDefault(kResourcePoint) - price);
  // There is no time of use to keep or to send for such an item.
  if (item->GetIntOrDefault("CoolDown") <= 0) return true;

  // Refuse has already been through UsesOf for this item and buyer, which is why its result is
  // used without a test for null.
  const double now = map.GetEngine()->Timestamp();
  (*UsesOf(pc, *item, error))[classId] = now;
  if (item->GetStringOrDefault("CoolDownType") == "Self") {
    pc.SendSanctumWarShopItemUsed(classId, now, "");
    return true;
  }
  // A team's cooldown binds all its members, so each of them is told the new time, the buyer
  // included.
  for (const auto player : map.GetFieldPlayer())
    if (player->Faction() == pc.Faction()) player->SendSanctumWarShopItemUsed(classId, now, "");
  return true;
}

}  // namespace ZoneServerLib::Scripting::Maps
