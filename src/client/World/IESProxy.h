// The base of every client object that mirrors a row of a data table with values of its own: field objects, buffs,
// items, skills, quests. Reads see the object's values first, then the row's. The zone writes the former.
#pragma once

#include "base/Event.h"
#include "client/Fwd.h"
#include "data/IES/IESClass.h"
#include "data/IES/IIESWatchTarget.h"

namespace Packet::Message {
struct PKS_ZC_PROPERTY;
}

namespace ClientLib {

using IES::IESClass;
using IES::IESProperty;
using IES::IESTable;
using IES::Key;

class IESProxy : public Counted, public IES::IIESEntity, public IES::IPropertyTable, public IES::IIESWatchTarget {
 public:
  const Ref<IESClass> BaseClass;  // may be absent
  const int32_t Handle;           // by which the zone names the object; 0 for those that it doesn't

  IESProxy(Ptr<IESClass> baseClass, int32_t handle) : BaseClass(baseClass), Handle(handle) {}
  IESProxy(const IESProxy&) = delete;
  virtual ~IESProxy() = default;

  // Of the row; 0 and empty without one.
  const Str& IdSpace() const { return BaseClass ? BaseClass->Idspace() : kNoText; }
  int32_t ClassId() const final { return BaseClass ? BaseClass->ClassId() : 0; }
  Str ClassName() const final { return BaseClass ? BaseClass->ClassName() : kNoText; }
  Str Group() const final { return BaseClass ? BaseClass->Group() : kNoText; }
  const Str& Category() const { return BaseClass ? BaseClass->Category() : kNoText; }
  // "Name" with the names of other properties in braces filled in.
  Str Name() const;
  void Name(const Str& value) { Set("Name", value); }

  bool TryGetMember(Key key, IESProperty& value) const;
  // Strict reads throw NullError for a key that is empty or nowhere to be found.
  IESProperty GetProperty(Key key) const final;
  IESProperty GetPropertyOrEmpty(Key key) const final;
  bool ContainsKey(Key key) const final;
  double Get(Key key) const final { return GetProperty(key).Get(); }
  double GetOrDefault(Key key, double defaultValue = 0) const final;
  int32_t GetInt(Key key) const final;
  int32_t GetIntOrDefault(Key key, int32_t defaultValue = 0) const final;
  Str GetString(Key key) const final { return GetProperty(key).GetString(); }
  Str GetStringOrDefault(Key key, std::string_view defaultValue = "") const final;
  bool GetBool(Key key) const final;
  // False for an empty key, whatever the default.
  bool GetBoolOrDefault(Key key, bool defaultValue = false) const final;
  DateTime GetDateTime(Key key) const;
  // Parsed once; empty for a value that is no text or list.
  Seq<Str> GetStringArray(Key key, std::string_view separators = {}) const;
  IES::StringPair GetStringStringOrDefault(Key key, std::string_view defaultKey, std::string_view defaultValue) const;

  // Each write raises PropertyValueChanged, also one that changes nothing. The old value is the object's own or the
  // empty one, never the row's.
  void SetProperty(Key key, const IESProperty& value);
  void Set(Key key, const IESProperty& value) final { SetProperty(key, value); }
  // Keeps the parsed form of a value that was read: no event, and in the row if the value came from there.
  bool ReplaceProperty(Key key, const IESProperty& value) const final;
  IES::PropertyValueChangedEvent& PropertyValueChanged() final { return changed_; }

  // The object's own values, then the row's: a name may come twice.
  IES::PropertyList GetEnumerator() const final;
  // The object's own values; absent if it never had one.
  IES::PropertyList InstanceProperties() const final;
  void ForEachProperties(const Func<void(Sym, const IESProperty&)>& action) const;

  // Takes over what the zone reports.
  virtual void LoadProperties(const Seq<Packet::Message::PKS_ZC_PROPERTY>& list);
  Str ToString() const override;

 private:
  static const Str kNoText;

  IES::PropertyMap own_;
  IES::PropertyValueChangedEvent changed_;
};

}  // namespace ClientLib
