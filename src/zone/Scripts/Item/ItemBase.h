// The base of all items' scripts: the numbers of a new item, and which boxes may be opened.
//
//   ITEM(DeleteBuffGroup) {
//     ItemUseResponse OnUse() override { ... }   // only SUCCESS uses up the item
//   };
#pragma once

#include "rules/GameCommon/Enums.h"
#include "zone/Contracts/Scripting/IItemScript.h"
#include "zone/Contracts/Scripting/ScriptClass.h"
#include "zone/Fwd.h"
#include "zone/Items/ItemInstance.h"

namespace ZoneServerLib::Scripting::Item {

using GameCommon::ItemUseResponse;

class ItemBase : public IItemScript {
 public:
  void OnCreate() override;
  ItemUseResponse OnUse() override { return ItemUseResponse::SUCCESS; }
  bool OnTake(Ptr<FieldObject> receiver) override { return true; }
  void OnRecalcCp() final;
  // False for a box with a companion that the player has already.
  bool IsUsableWebItem(const Seq<int32_t>& choices) final;

 protected:
  // The character that has, uses or takes the item.
  Ptr<FieldObject> User() const { return Self()->User(); }
  bool UseItemLevelCheck() const;
};

// An item that lies on the ground for a while.
class FieldItemBase : public ItemBase {
 public:
  void OnCreate() override;
  void OnUpdate(Ptr<FieldObject> owner, double dt) override;

 private:
  double m_elapsedTime = 0, m_lifeTime = 0;
};

#define ITEM(Name, ...) SCRIPT_CLASS(ItemBase, Name __VA_OPT__(, ) __VA_ARGS__)

}  // namespace ZoneServerLib::Scripting::Item
