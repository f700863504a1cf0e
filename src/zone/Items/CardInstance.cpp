/*
 * Gives a card its own property object, made from its class row, and passes equipping, updates,
 * map entry and battle messages on to the script that the row may name.
 */
#include "zone/Items/CardInstance.h"

#include "data/IES/IESClass.h"
#include "zone/Contracts/Scripting/ICardScript.h"
#include "zone/Scripting/ScriptProxy.h"

namespace ZoneServerLib {

static const Sym kCoolDownTime{"CoolDownTime"};

CardInstance::CardInstance(GameEngine& engine, ItemInstance& item, IESClass& row, uint64_t guid, int32_t level)
    : iesObject_(Ref<IESObject>::New(&row)), guid_(guid), level_(level) {
  const Str script = row.GetStringOrDefault("SubScript");
  script_ = script.empty() ? nullptr : Scripting::NewScript<Scripting::ICardScript>(engine, script);
  // Without a script events_ stays 0 and the notices below do nothing.
  if (!script_) return;
  script_->Self(this);
  script_->Parent(&item);
  // Asked once, after the script knows its card and item, and kept from then on.
  events_ = script_->Events();
}
CardInstance::~CardInstance() = default;

double CardInstance::CoolTime() const { return iesObject_->GetOrDefault(kCoolDownTime); }
void CardInstance::CoolTime(double seconds) { iesObject_->Set(kCoolDownTime, seconds); }
void CardInstance::TakeCoolTime(const CardInstance& other) {
  // Another card that has no cooldown left changes nothing, so this card keeps its own.
  if (other.IsCoolingDown()) CoolTime(other.CoolTime());
}
void CardInstance::OnEquip() {
  if (script_) script_->OnEquip();
}
void CardInstance::OnUnequip() {
  if (script_) script_->OnUnequip();
}
void CardInstance::OnUpdate(double dt) {
  if (script_) script_->OnUpdate(dt);
}
void CardInstance::OnEnteredMap() {
  if (script_) script_->OnEnteredMap();
}
void CardInstance::Apply(Ptr<FieldObject> relation, std::string_view msgId, Ptr<MessageBase> msgBody) {
  if (script_) script_->OnApply(relation, msgId, msgBody);
}

}  // namespace ZoneServerLib
