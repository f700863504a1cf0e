#include "zone/Objects/FocFieldItem.h"

#include "data/IES/IESClass.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Items/ItemInstance.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib {

void FocFieldItem::Init(Ptr<IESClass> baseClass) { item_ = ItemFactory::CreateFieldItemInstance(*GetEngine(), baseClass->ClassName()); }
Ptr<ItemInstance> FocFieldItem::ItemInst() const { return item_.get(); }

void FocFieldItem::Click(FieldObject& taker) {
  // Taken out first, so that a second click in the same frame finds no item.
  if (const auto item = std::exchange(item_, nullptr)) {
    item->OnTaken(&taker);
    item->Dispose();
  }
  if (const auto map = Parent() ? Parent()->CurrentMap() : nullptr) map->RemoveFieldObject(*Parent(), true);
}

void FocFieldItem::OnUpdate(double elapsedTime) {
  // A copy of the pointer, because the script may remove the item.
  if (const auto item = item_) item->OnUpdate(Parent(), elapsedTime);
}

void FocFieldItem::OnDispose() {
  if (const auto item = std::exchange(item_, nullptr)) item->Dispose();
}

}  // namespace ZoneServerLib
