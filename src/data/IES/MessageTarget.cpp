#include "data/IES/MessageTarget.h"

#include "base/DateTime.h"
#include "base/Format.h"
#include "data/IES/IESObject.h"
#include "foundation/ChromeProfileAspect/ChromeProfileManager.h"

namespace IES {

MessageTarget::MessageTarget() : MessageTarget(Ref<IESObject>::New()) {}
MessageTarget::MessageTarget(Ptr<IESClass> row) : MessageTarget(Ref<IESObject>::New(row)) {}
MessageTarget::MessageTarget(const Ref<IESObject>& object) { IES(object); }
MessageTarget::~MessageTarget() { IES(nullptr); }

void MessageTarget::IES(const Ref<IESObject>& object) {
  // The former object may live on, and must not refer to this owner any more.
  if (ies_ && ies_->Owner() == this) ies_->Owner(nullptr);
  ies_ = object;
  if (ies_) ies_->Owner(this);
}

void MessageTarget::SendMsg(Ptr<MessageTarget> target, std::string_view msgId, Ptr<MessageBase> msgBody) {
  if (target && !StopSend) target->HandleMsg(this, msgId, msgBody);
}
void MessageTarget::HandleMsg(Ptr<MessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {
  if (StopReceive) return;
  const ChromeProfileAspect::ChromeProfileAttribute profile("MessageTarget", "HandleMsg");
  OnReceiveMsg(sender, msgId, msgBody);
  if (handler_) handler_->OnRecv(sender, msgId, msgBody);
}

int32_t MessageTarget::ClassId() const { return ies_->ClassId(); }
Str MessageTarget::ClassName() const { return ies_->ClassName(); }
Str MessageTarget::Group() const { return ies_->Group(); }
bool MessageTarget::ContainsKey(Key key) const { return ies_->ContainsKey(key); }
IESProperty MessageTarget::GetProperty(Key key) const { return ies_->GetProperty(key); }
IESProperty MessageTarget::GetPropertyOrEmpty(Key key) const { return ies_->GetPropertyOrEmpty(key); }
double MessageTarget::Get(Key key) const { return ies_->Get(key); }
double MessageTarget::GetOrDefault(Key key, double defaultValue) const { return ies_->GetOrDefault(key, defaultValue); }
int32_t MessageTarget::GetInt(Key key) const { return ies_->GetInt(key); }
int32_t MessageTarget::GetIntOrDefault(Key key, int32_t defaultValue) const { return ies_->GetIntOrDefault(key, defaultValue); }
int64_t MessageTarget::GetLong(Key key) const { return ies_->GetLong(key); }
int64_t MessageTarget::GetLongOrDefault(Key key, int64_t defaultValue) const { return ies_->GetLongOrDefault(key, defaultValue); }
Str MessageTarget::GetString(Key key) const { return ies_->GetString(key); }
Str MessageTarget::GetStringOrDefault(Key key, std::string_view defaultValue) const { return ies_->GetStringOrDefault(key, defaultValue); }
bool MessageTarget::GetBool(Key key) const { return ies_->GetBool(key); }
bool MessageTarget::GetBoolOrDefault(Key key, bool defaultValue) const { return ies_->GetBoolOrDefault(key, defaultValue); }
DateTime MessageTarget::GetDateTime(Key key) const { return ies_->GetDateTime(key); }
void MessageTarget::Set(Key key, const IESProperty& value) { ies_->TrySetMember(key, value); }
bool MessageTarget::ReplaceProperty(Key key, const IESProperty& value) const { return ies_->ReplaceProperty(key, value); }
PropertyList MessageTarget::GetEnumerator() const { return ies_->GetEnumerator(); }
// Without the live object's text, which names its owner.
Str MessageTarget::ToString() const { return Format("{0}.{1}({2})", ies_->IdSpace(), ClassName(), ClassId()); }

}  // namespace IES
