// One row of a data table: its identity, its own properties, and the rows that it
// extends, from which it inherits what it doesn't hold itself.
//
// A row that was got from a registered table stays valid. Keep any other one with a
// Ref<IESClass>, which can be made from a plain pointer.
#pragma once

#include "base/Ref.h"
#include "base/Seq.h"
#include "data/IES/Fwd.h"
#include "data/IES/IPropertyView.h"
#include "data/IES/PropertyMap.h"

namespace pugi {
class xml_node;
}
namespace base {
template <class Signature>
class Func;
template <class... Args>
class Event;
}  // namespace base

namespace IES {

class IESClass final : public Counted, public IIESEntity, public IPropertyView, public IPropertyWrite {
 public:
  struct NotifyProperty {
    Ptr<IESClass> Sender;
    Sym Name;
    IESProperty Value;  // the empty one for a removal
  };

  IESClass();
  explicit IESClass(const Str& className, int32_t classId = 0);
  explicit IESClass(int32_t classId);
  IESClass(const Str& category, const Str& className, int32_t classId);
  IESClass(const Str& category, const Str& group, const Str& className, int32_t classId);
  IESClass(const Str& category, const Str& subCategory, const Str& group, const Str& className, int32_t classId);
  IESClass(const IESClass&) = delete;
  ~IESClass();

  // The setters don't move the row in the indexes of its table.
  int32_t ClassId() const override { return classId_; }
  void ClassId(int32_t value) { classId_ = value; }
  Str ClassName() const override { return className_; }
  void ClassName(const Str& value) { className_ = value; }
  Str Group() const override { return group_; }
  void Group(const Str& value) { group_ = value; }
  const Str& Category() const { return category_; }
  void Category(const Str& value) { category_ = value; }
  const Str& SubCategory() const { return subCategory_; }
  void SubCategory(const Str& value) { subCategory_ = value; }
  // The table that holds the row, or null.
  Ptr<IESTable> Table() const { return table_; }
  // The table's id, or CustomTableId for a row without one.
  const Str& Idspace() const;
  // How many rows were ever made.
  static int32_t InstanceCount() noexcept;

  // Own properties, then those of the extended rows: the first one with all that it inherits, then the next.
  bool ContainsKey(Key key) const override;
  bool TryGetProperty(Key key, IESProperty& result) const;
  IESProperty GetPropertyOrEmpty(Key key) const override;
  // Strict reads throw IESPropertyNotFoundException if the value is missing or empty.
  IESProperty GetProperty(Key key) const override;
  ValueType TypeOf(Key key) const;
  double Get(Key key) const override;
  double GetOrDefault(Key key, double defaultValue = 0) const override;
  int32_t GetInt(Key key) const override;
  int32_t GetIntOrDefault(Key key, int32_t defaultValue = 0) const override;
  int64_t GetLong(Key key) const;
  int64_t GetLongOrDefault(Key key, int64_t defaultValue = 0) const;
  Str GetString(Key key) const override;
  Str GetStringOrDefault(Key key, std::string_view defaultValue = "") const override;
  bool GetBool(Key key) const override;
  // False for an empty key, whatever the default.
  bool GetBoolOrDefault(Key key, bool defaultValue = false) const override;

  // Adds a property. IESClassPropertyDuplicationException if the row has it itself.
  void SetProperty(Key key, const IESProperty& value);
  void Set(Key key, const IESProperty& value) override { SetProperty(key, value); }
  // Adds or replaces it.
  void ReplaceProperty(Key key, const IESProperty& value);
  // Through the view, a typed read's cache: replaces what the row has itself, without an event.
  bool ReplaceProperty(Key key, const IESProperty& value) const override;
  bool RemoveProperty(Key key);
  // Many at once; takes the values away.
  void SetProperties(const Sym* names, IESProperty* values, uint32_t count);

  void Extend(const Seq<Ref<IESClass>>& parents);
  const Seq<Ref<IESClass>>& ExtendParents() const { return extendParents_; }

  // The row's own properties in order, as (name, value).
  const PropertyMap& Properties() const { return properties_; }
  uint32_t PropertyCount() const { return properties_.size(); }
  PropertyList GetEnumerator() const override;
  void Foreach(const Func<void(Sym, const IESProperty&)>& callback) const;
  void SortedForeach(const Func<void(Sym, const IESProperty&)>& callback) const;
  // The parents' own properties first; what several hold comes once for each.
  void ForeachWithExtends(const Func<void(Sym, const IESProperty&)>& callback) const;

  // Without subcategory, CustomTableId and AutoGenClassId; in no index of the table.
  Ref<IESClass> Clone() const;
  void MergeClass(const IESClass& other, const IESParseOptions& options);
  // As attributes: first the listed properties, also inherited ones, then the row's others.
  void SaveProperty(pugi::xml_node element, const Seq<Str>& propertyPriority = {}, bool sorting = true) const;
  bool CheckValidator(Key key, const IESProperty& prop) const;
  Str ToString() const override;  // Item.Sword(100)

  // Made when first asked for.
  base::Event<NotifyProperty>& PropertyAdded();
  base::Event<NotifyProperty>& PropertyRemoved();

  Str CustomTableId = "[[NO TABLE]]";
  // The reader gave the id, not the file.
  bool AutoGenClassId = false;

 private:
  friend class IESTable;
  friend class IESObject;
  struct Events;
  struct Inherited;
  enum class Walk { Up, Aside, Stop };

  // The value that the row or the first parent in line holds, or null.
  const IESProperty* Find(Sym name) const {
    const IESProperty* own = properties_.Find(name);
    return own || extendParents_.empty() ? own : FindInherited(name);
  }
  const IESProperty* FindInherited(Sym name) const;
  const IESProperty& Require(Key key) const;
  double RequireNumber(Key key) const;
  template <class Visit>
  void WalkParents(Visit visit) const;
  void Changed();

  int32_t classId_ = 0;
  bool isExtended_ = false;  // some row inherits from this one
  Str className_, group_, category_, subCategory_;
  IESTable* table_ = nullptr;
  PropertyMap properties_;
  Seq<Ref<IESClass>> extendParents_;
  mutable Inherited* inherited_ = nullptr;
  Events* events_ = nullptr;
};

}  // namespace IES
