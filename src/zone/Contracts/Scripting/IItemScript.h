// The script of an item.
#pragma once

#include "base/Seq.h"
#include "zone/Contracts/Scripting/ScriptOf.h"

namespace ZoneServerLib::Scripting {

class IItemScript : public ScriptOf<ItemInstance> {
 public:
  using Interface = IItemScript;
  static constexpr std::string_view Category = "item";

  virtual void OnCreate() {}
  virtual void OnPostInit() {}
  virtual void OnLoaded() {}
  virtual void OnAdded(bool addedBefore) {}
  virtual void OnRemoved() {}
  virtual void OnTimeExpired() {}
  virtual void OnEnteredMap(bool equiped) {}
  virtual void OnUpdate(Ptr<FieldObject> owner, double dt) {}
  virtual void OnRecalcCp() {}

  // Whether a character that picks it up gets it.
  virtual bool OnTake(Ptr<FieldObject> receiver) { return {}; }
  virtual GameCommon::ItemUseResponse OnUse() { return {}; }
  // Whether the service may be asked to use it with these choices.
  virtual bool IsUsableWebItem(const Seq<int32_t>& choices) { return {}; }
};

}  // namespace ZoneServerLib::Scripting
