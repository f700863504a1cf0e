/*
 * Lays an object's own values over those of its table row and takes in what the zone reports. The
 * numeric reads go through GetProperty, which throws when nothing is found, or GetPropertyOrEmpty,
 * which doesn't; both rest on TryGetMember. LoadProperties writes through SetProperty, which
 * stores into own_ and then raises changed_, leaving the row alone. ReplaceProperty is the
 * exception: it writes silently and may reach into the row.
 */
#include "client/World/IESProxy.h"

#include <string>

#include "base/Errors.h"
#include "base/Format.h"
#include "base/Numbers.h"
#include "client/Session/PlaySeqLog.h"
#include "data/IES/DateTimeConverter.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "rules/GameCommon/Idspace.h"
#include "wire/Packet/Message/DataObject.h"

namespace ClientLib {

using GameCommon::EPropId;

// Static because IdSpace and Category return a reference to it when there is no row.
const Str IESProxy::kNoText = "";

Str IESProxy::Name() const { return IES::GetName(*this); }

// An own value hides the row's even if it is the empty one, since only its presence in own_ is
// tested.
bool IESProxy::TryGetMember(Key key, IESProperty& value) const {
  if (const IESProperty* own = own_.Find(key.Name())) {
    value = *own;
    return true;
  }
  if (BaseClass) return BaseClass->TryGetProperty(key, value);
  value = {};
  return false;
}

IESProperty IESProxy::GetProperty(Key key) const {
  IESProperty value;
  if (key.IsNullOrEmpty()) throw NullError("Key 값은 null 일 수 없습니다. The name is missing.");
  if (!TryGetMember(key, value)) throw NullError(Format("잘못된 Key 값 입니다 - {0}. There is no such value.", key.Text()));
  return value;
}

IESProperty IESProxy::GetPropertyOrEmpty(Key key) const {
  IESProperty value;
  TryGetMember(key, value);
  return value;
}

bool IESProxy::ContainsKey(Key key) const { return own_.Find(key.Name()) || (BaseClass && BaseClass->ContainsKey(key)); }

// A value that is stored but empty counts as missing, so the default replaces it too.
double IESProxy::GetOrDefault(Key key, double defaultValue) const {
  const IESProperty value = GetPropertyOrEmpty(key);
  return IESProperty::IsEmpty(value) ? defaultValue : value.Get();
}

int32_t IESProxy::GetInt(Key key) const { return ToInt(GetProperty(key).Get()); }

int32_t IESProxy::GetIntOrDefault(Key key, int32_t defaultValue) const {
  const IESProperty value = GetPropertyOrEmpty(key);
  return IESProperty::IsEmpty(value) ? defaultValue : value.GetInt();
}

Str IESProxy::GetStringOrDefault(Key key, std::string_view defaultValue) const {
  const IESProperty value = GetPropertyOrEmpty(key);
  return IESProperty::IsEmpty(value) ? Str(defaultValue) : value.GetString();
}

bool IESProxy::GetBool(Key key) const { return IES::ToBool(GetProperty(key)); }

bool IESProxy::GetBoolOrDefault(Key key, bool defaultValue) const {
  return !key.IsNullOrEmpty() && IES::ToBoolOrDefault(GetPropertyOrEmpty(key), defaultValue);
}

DateTime IESProxy::GetDateTime(Key key) const { return IES::DateTimeConverter::SecondsToDateTime(GetProperty(key).GetInt()); }

Seq<Str> IESProxy::GetStringArray(Key key, std::string_view separators) const {
  // Both types pass, because a text that was parsed before may have been put back as a StringArray
  // by ReplaceProperty.
  const IES::ValueType type = GetPropertyOrEmpty(key).Type();
  if (type != IES::ValueType::String && type != IES::ValueType::StringArray) return Seq<Str>(empty);
  return IES::GetStringArray(*this, key, separators);
}

IES::StringPair IESProxy::GetStringStringOrDefault(Key key, std::string_view defaultKey, std::string_view defaultValue) const {
  return IES::GetStringString(*this, key, defaultKey, defaultValue);
}

void IESProxy::SetProperty(Key key, const IESProperty& value) {
  const Sym name = key.Intern();
  IESProperty* own = own_.Find(name);
  // Both are copies taken before the write: old would otherwise be overwritten, and value may
  // refer to an entry of own_ itself. If the row says 5 and the object has no value yet, writing 7
  // reports an empty old value, not 5.
  const IESProperty old = own ? *own : IESProperty(), now = value;
  if (own) {
    *own = now;
  } else {
    own_.Add(name, now);
  }
  // Raised after the write, so a listener that reads the object sees the new value.
  changed_(name, old, now);
}

bool IESProxy::ReplaceProperty(Key key, const IESProperty& value) const {
  if (IESProperty* own = own_.Find(key.Name())) {
    *own = value;
    return true;
  }
  // Objects that share the row and have no value of their own then read the replaced one too.
  return BaseClass && static_cast<const IESClass&>(*BaseClass).ReplaceProperty(key, value);
}

IES::PropertyList IESProxy::InstanceProperties() const {
  IES::PropertyList list;
  for (auto [name, value] : own_) list.Add({name, value});
  return list;
}

IES::PropertyList IESProxy::GetEnumerator() const {
  // Own values come first, so whoever takes the first match of a name agrees with TryGetMember.
  IES::PropertyList list = InstanceProperties();
  if (BaseClass)
    for (const auto& property : BaseClass->GetEnumerator()) list.Add(property);
  return list;
}

void IESProxy::ForEachProperties(const Func<void(Sym, const IESProperty&)>& action) const {
  // Walks a copied list, so the action may call SetProperty without disturbing the loop.
  for (const auto& [name, value] : InstanceProperties()) action(name, value);
}

void IESProxy::LoadProperties(const Seq<Packet::Message::PKS_ZC_PROPERTY>& list) {
  static const Sym kJob{"Job"}, kAbility{"Ability"};
  for (const auto& property : list) {
    const Sym name = NameOf(property.propId);
    // An id without a name is logged and skipped; the rest of the list is still applied.
    if (!name || property.propId == EPropId::None) {
      Logger::Log::Error("IESProxy", "LoadProperties - invalid propId {0}.{1}", IdSpace(), property.propId);
      continue;
    }
    SetProperty(name, property.value);
    // Level is traced only for abilities, JobExp and JobLevel only for jobs; a Level on a job row
    // is stored but not traced.
    const bool isTraced = property.propId == EPropId::Level
                              ? IdSpace() == kAbility
                              : (property.propId == EPropId::JobExp || property.propId == EPropId::JobLevel) && IdSpace() == kJob;
    if (isTraced) PlaySeqLog::SetGlobalContent(Format("{0}_{1}", ClassName(), name), std::to_string(ToInt(property.value)));
  }
}

Str IESProxy::ToString() const { return Format("{0}.{1}({2})", IdSpace(), ClassName(), ClassId()); }

}  // namespace ClientLib
