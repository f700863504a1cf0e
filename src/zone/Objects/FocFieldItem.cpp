#include "zone/Objects/FocFieldItem.h"

namespace ZoneServerLib {

FocFieldItem::FocFieldItem() {}
FocFieldItem::~FocFieldItem() {}
void FocFieldItem::Init(Ptr<IESClass> baseClass) {}
Ptr<ItemInstance> FocFieldItem::ItemInst() const { return {}; }
void FocFieldItem::Click(FieldObject& taker) {}
void FocFieldItem::OnUpdate(double elapsedTime) {}
void FocFieldItem::OnDispose() {}

}  // namespace ZoneServerLib
