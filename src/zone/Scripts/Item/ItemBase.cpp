/*
 * Gives a new item its first numbers, brings the computed properties of equipment up to date, and
 * decides by level or box contents whether an item may be used. FieldItemBase builds on this for
 * items on the ground: its OnCreate reads a lifetime, and its OnUpdate adds up the time passed and
 * ends the owner once that is reached.
 */
#include "zone/Scripts/Item/ItemBase.h"

#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "rules/PureFormula/ItemTypes.h"
#include "rules/ServiceCommon/PropNames.h"
#include "zone/Combat/ItemCp.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Scripting::Item {

using namespace ServiceCommon::IESNames;

SCRIPT(ItemBase);
SCRIPT(FieldItemBase);

void ItemBase::OnCreate() {
  ItemInstance& item = *Self();
  item.Set(PropNames::Level, 1);
  switch (item.ItemType()) {
    case ItemTypes::PLAYER_EQUIPMENT:
      ItemCp::Bind(*item.IES());
      item.Set(PropNames::Reinforce, 0);
      break;
    // These two types stack, so a new one is a stack of one. The potions log a count below 1 as
    // fatal.
    case ItemTypes::NONE:
    case ItemTypes::CONSUME:
      item.Set(PropNames::StackCount, 1);
      break;
    default:
      break;
  }
  for (const Sym name : {PropNames::NoEffect, PropNames::BindOnChar, PropNames::BindOnFamily}) item.Set(name, 0);
}

// Reading a computed property that is out of date computes it anew, and tells the client.
void ItemBase::OnRecalcCp() {
  if (Self()->ItemType() != ItemTypes::PLAYER_EQUIPMENT) return;
  using namespace PropNames;
  static const Sym kOrder[] = {Strength,     Agility,  Constitution,  Dexterity,   Intelligence,       Willpower, AttackPower, Defense,
                               MoveSpeed,    AttackSpeed, MaxHP,      MaxMP,       RegenHP,            CriticalHit, CriticalTrueDamage,
                               Accuracy,     Dodge,    Blocking,      CriticalResist, BlockingIgnore, BlockingDamageRatio, OverAllPoint};
  // The values are dropped, as the reading itself does the work. OverAllPoint comes last, after
  // the others are fresh.
  for (const Sym name : kOrder) Self()->GetOrDefault(name);
}

bool ItemBase::UseItemLevelCheck() const {
  const int32_t maxLevel = Self()->GetIntOrDefault("UsableMaxLevel");
  // 0 means no limit. The limit itself still passes: with 50, level 50 may use the item and 51 may
  // not.
  return maxLevel == 0 || maxLevel >= User()->Level();
}

bool ItemBase::IsUsableWebItem(const Seq<int32_t>& choices) {
  const auto player = User() ? User() : nullptr;
  const Str kind = Self()->GetStringOrDefault("BoxKind");
  const bool isChoice = kind == "Choice";
  if (!player || (!isChoice && kind != "All")) return true;
  const Sym group = isChoice ? PropNames::ItemBoxGroupChoice : PropNames::ItemBoxGroupAll;
  const auto table = IES::IESTableManager::GetTable(group.Text());
  if (!table) return true;
  // A choice box is refused only for a companion among the chosen rows, an "All" box for one in
  // any row of its group.
  for (const auto row : table->GetByCategory(Self()->GetStringOrDefault(group)))
    if (row->GetStringOrDefault(PropNames::RewardType) == "Companion" && (!isChoice || choices.Contains(row->GetIntOrDefault("Index"))) &&
        player->HasCompanion(row->GetStringOrDefault(PropNames::RewardClassName)))
      return false;
  return true;
}

void FieldItemBase::OnCreate() {
  ItemBase::OnCreate();
  m_lifeTime = Self()->GetOrDefault("FieldItemLifeTime", 60);
}

void FieldItemBase::OnUpdate(Ptr<FieldObject> owner, double dt) {
  m_elapsedTime += dt;
  // The time adds up over updates, so the item goes at the first update that reaches the lifetime,
  // not at the exact moment.
  if (m_lifeTime <= m_elapsedTime) owner->Suicide();
}

}  // namespace ZoneServerLib::Scripting::Item
