// The buffs of a field object, and what they forbid it.
#include <algorithm>

#include "client/Control/SkillManager.h"
#include "client/Control/Targeting.h"
#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "foundation/Logger/Log.h"
#include "wire/Packet/Message/DataObject.h"

namespace ClientLib {

using GameCommon::BuffHidingType;

namespace {

// An error in an event's listener must not stop the game.
template <class... Args>
void Tell(const base::Event<const Events::FieldObjectBuffEventArgs&>& event, const Events::FieldObjectBuffEventArgs& args,
          std::string_view message, const Args&... messageArgs) {
  try {
    event(args);
  } catch (const std::exception& error) {
    Logger::Log::Error("FieldObject", message, error.what(), messageArgs...);
  }
}

}  // namespace

void FieldObject::AddBuff(const Packet::Message::PKS_ZC_IESOBJECT& message) {
  const auto found = std::ranges::find(BuffList, message.handle, [](const auto& buff) { return buff->Handle; });
  const bool isNew = found == BuffList.end();
  const Ref<BuffInstance> buff = isNew ? BuffFactory::CreateInstance(message.classid, message.handle) : *found;
  if (!buff) return;
  if (IsMyPlayer() && (buff->UnableToAttack() || buff->UnusableActiveSkill())) client_.SkillManager->ReservedSkill = nullptr;
  buff->LoadProperties(message.properties);

  if (isNew) {
    BuffList.push_back(buff);
    ++HidingCount(buff->HidingType);
    const Events::FieldObjectBuffEventArgs args{.OwnerHandle = Handle, .BuffInstance = buff};
    if (IsAgentInitialized) {
      Tell(OnAddBuff, args, "AddBuff({1}) event callback error. {0}", buff->ClassName());
    } else {
      unusedBuffs_.push_back(args);
    }
  }
  if (buff->IgnoreTargeting() && client_.Targets->MainHandle() == Handle) {
    client_.Targets->Choose(0);
    client_.Targets->Touch(0);
    client_.Targets->EndChase();
  }
}

void FieldObject::UpdateBuff(const Packet::Message::PKS_ZC_IESOBJECT& message) {
  const auto found = std::ranges::find(BuffList, message.handle, [](const auto& buff) { return buff->Handle; });
  if (found == BuffList.end()) return;
  const Ref<BuffInstance> buff = *found;
  buff->LoadProperties(message.properties);
  Tell(OnUpdateBuff, {.OwnerHandle = Handle, .BuffInstance = buff}, "UpdateBuff event callback error. {0}");
}

void FieldObject::RemoveBuff(int32_t handle) {
  const auto found = std::ranges::find(BuffList, handle, [](const auto& buff) { return buff->Handle; });
  if (found != BuffList.end()) RemoveBuff(Ref<BuffInstance>(*found));
}

void FieldObject::RemoveBuff(const Ref<BuffInstance>& buff) {
  if (!std::erase(BuffList, buff)) return;
  // If OnAddBuff wasn't raised for it yet, it isn't any more.
  std::erase_if(unusedBuffs_, [&](const auto& held) { return held.BuffInstance == buff; });
  --HidingCount(buff->HidingType);
  Tell(OnRemoveBuff, {.OwnerHandle = Handle, .BuffInstance = buff}, "RemoveBuff event callback error. {0}");
}

void FieldObject::RemoveAllBuff() {
  for (const auto& buff : std::vector(BuffList))
    Tell(OnRemoveBuff, {.OwnerHandle = Handle, .BuffInstance = buff}, "RemoveAllBuff event callback error. {0}");
  BuffList.clear();
  unusedBuffs_.clear();
}

void FieldObject::ResetBuffEvent() {
  OnAddBuff.Clear();
  OnUpdateBuff.Clear();
  OnRemoveBuff.Clear();
}

void FieldObject::LateInit() {
  IsAgentInitialized = true;
  for (const auto& held : std::exchange(unusedBuffs_, {})) OnAddBuff(held);
}

int32_t& FieldObject::HidingCount(BuffHidingType type) {
  static int32_t none;
  return type == BuffHidingType::Invisible      ? InvisibleCount
         : type == BuffHidingType::Shadow       ? ShadowCount
         : type == BuffHidingType::Translucence ? TranslucenceCount
                                                : none;
}

void FieldObject::UpdateBuffProperties() {
  if (!ActionFSM) return;  // items and skill objects
  PrevHidingType = HidingType;
  HidingType = InvisibleCount >= 1      ? BuffHidingType::Invisible
               : ShadowCount >= 1       ? BuffHidingType::Shadow
               : TranslucenceCount >= 1 ? BuffHidingType::Translucence
                                        : BuffHidingType::None;
}

bool FieldObject::AnyBuff(bool (BuffInstance::*flag)() const) const {
  return std::ranges::any_of(BuffList, [flag](const auto& buff) { return ((*buff).*flag)(); });
}

bool FieldObject::HasBuff(std::string_view className) const {
  return std::ranges::any_of(BuffList, [&](const auto& buff) { return buff->ClassName() == className; });
}
bool FieldObject::HasBuff(int32_t classId) const {
  return std::ranges::any_of(BuffList, [&](const auto& buff) { return buff->ClassId() == classId; });
}
bool FieldObject::HasBuffTag(std::string_view tag) const {
  return std::ranges::any_of(BuffList, [&](const auto& buff) { return buff->BuffTags().Contains(tag); });
}

bool FieldObject::HasStackBuff(const std::pair<Str, int32_t>& nameAndStacks) const {
  if (nameAndStacks.first.empty()) return true;
  const auto buff = std::ranges::find(BuffList, nameAndStacks.first, [](const auto& each) { return each->ClassName(); });
  return buff != BuffList.end() && (*buff)->StackCount() >= nameAndStacks.second;
}

bool FieldObject::IsForbidden(bool (BuffInstance::*flag)() const, Ptr<const SkillInstance> skill) const {
  const Str name = skill ? skill->ClassName() : Str("");
  bool isForbidden = false;
  for (const auto& buff : BuffList) {
    if (!((*buff).*flag)()) continue;
    if (buff->CheckIgnoreUnusableActiveSkill(name)) return false;
    isForbidden = true;
  }
  return isForbidden;
}

}  // namespace ClientLib
