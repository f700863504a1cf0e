// The common interface of rows, live objects and everything else with named properties.
// Names are Keys: pass a Sym constant or a text.
#pragma once

#include "base/EnumInfo.h"
#include "data/IES/IESProperty.h"
#include "data/IES/Key.h"

namespace IES {

// (name, value) pairs in order.
using PropertyList = Seq<std::pair<Sym, IESProperty>>;

// How views read a value as a boolean: a number is true if it is 1 as an integer, a
// text and a boolean by their text. FormatError for a text that is neither.
bool ToBool(const IESProperty& value);
bool ToBoolOrDefault(const IESProperty& value, bool defaultValue);

class IIESEntity {
 public:
  virtual int32_t ClassId() const = 0;
  virtual Str ClassName() const = 0;
  virtual Str Group() const = 0;

 protected:
  ~IIESEntity() = default;
};

class IPropertyValueTypeKeywordView {
 public:
  virtual int32_t GetInt(Key key) const = 0;
  virtual int32_t GetIntOrDefault(Key key, int32_t defaultValue = 0) const = 0;
  virtual double Get(Key key) const = 0;
  virtual double GetOrDefault(Key key, double defaultValue = 0) const = 0;
  virtual Str GetString(Key key) const = 0;
  virtual Str GetStringOrDefault(Key key, std::string_view defaultValue = "") const = 0;
  virtual bool GetBool(Key key) const = 0;
  virtual bool GetBoolOrDefault(Key key, bool defaultValue = false) const = 0;

 protected:
  ~IPropertyValueTypeKeywordView() = default;
};

class IPropertyView : public IPropertyValueTypeKeywordView {
 public:
  virtual IESProperty GetProperty(Key key) const = 0;
  // The empty property if there is none.
  virtual IESProperty GetPropertyOrEmpty(Key key) const = 0;
  virtual bool ContainsKey(Key key) const = 0;
  // How typed reads keep what they parsed: replaces a value that the holder itself has. False if it has none.
  virtual bool ReplaceProperty(Key key, const IESProperty& value) const = 0;
  virtual PropertyList GetEnumerator() const = 0;
  // The holder's name in reports.
  virtual Str ToString() const = 0;

  // The member that the property's text names.
  template <class E>
  E GetEnumOrDefault(Key key, E defaultValue, bool ignoreCase = false) const {
    const auto* member = EnumInfoOf<E>().Find(GetStringOrDefault(key), ignoreCase);
    return member ? static_cast<E>(member->Value) : defaultValue;
  }
  // FormatError if it names none.
  template <class E>
  E GetEnum(Key key, bool ignoreCase = false) const {
    const auto* member = EnumInfoOf<E>().Find(GetString(key), ignoreCase);
    if (!member) ThrowNoMember(key, EnumInfoOf<E>());
    return static_cast<E>(member->Value);
  }

 protected:
  ~IPropertyView() = default;

 private:
  [[noreturn]] void ThrowNoMember(Key key, const EnumInfo& info) const;
};

class IPropertyWrite {
 public:
  // A number, a text (one that reads as a number becomes one), a boolean, a date (as whole seconds), any property.
  virtual void Set(Key key, const IESProperty& value) = 0;

 protected:
  ~IPropertyWrite() = default;
};

class IPropertyTable : public IPropertyView, public IPropertyWrite {
 protected:
  ~IPropertyTable() = default;
};

}  // namespace IES
