// A game instance over a row: calculated properties come first, then its own values, then
// the row's.
//
// A calculated property is a formula that runs when it is read and something that it reads
// has changed. Its inputs are recorded on its first run, or given as a graph. Objects
// form trees, and a formula can sum a property over the children.
#pragma once

#include <vector>

#include "base/Event.h"
#include "data/IES/DependencyGraph.h"
#include "data/IES/IESClass.h"
#include "data/IES/IIESWatchTarget.h"

namespace IES {

class IESObject final : public Counted, public IIESEntity, public IPropertyTable, public IIESWatchTarget {
 public:
  using CPDelegate = double (*)(IESObject&);

  explicit IESObject(const Ref<IESClass>& baseClass = nullptr) : baseClass_(baseClass) {}
  IESObject(const IESObject&) = delete;
  ~IESObject();

  // Shown in reports.
  Ptr<MessageTarget> Owner() const { return owner_; }
  void Owner(Ptr<MessageTarget> value) { owner_ = value.get(); }
  Ptr<IESClass> GetBaseClass() const { return baseClass_; }
  // Invalidates nothing.
  void SetBaseClass(const Ref<IESClass>& row);
  // Of the row; 0 and empty without one.
  int32_t ClassId() const override;
  Str ClassName() const override;
  Str Group() const override;
  Str Category() const;
  const Str& IdSpace() const;

  bool ContainsKey(Key key) const override;
  // A missing property is reported if logOnFailure is set.
  bool TryGetMember(Key key, IESProperty& result, bool logOnFailure = true) const;
  // Strict reads report a missing property and throw IESPropertyNotFoundException; a
  // number's also throw it for a value of another kind.
  IESProperty GetProperty(Key key) const override;
  IESProperty GetPropertyOrEmpty(Key key) const override;
  double Get(Key key) const override;
  double GetOrDefault(Key key, double defaultValue = 0) const override;
  int32_t GetInt(Key key) const override;
  int32_t GetIntOrDefault(Key key, int32_t defaultValue = 0) const override;
  int64_t GetLong(Key key) const;
  int64_t GetLongOrDefault(Key key, int64_t defaultValue = 0) const;
  Str GetString(Key key) const override;
  Str GetStringOrDefault(Key key, std::string_view defaultValue = "") const override;
  bool GetBool(Key key) const override;
  bool GetBoolOrDefault(Key key, bool defaultValue = false) const override;
  DateTime GetDateTime(Key key) const;
  DateTime GetDateTimeOrDefault(Key key) const;

  // InvalidOperationError for a calculated property.
  void Set(Key key, const IESProperty& value) override { TrySetMember(key, value); }
  // False if the value was the same.
  bool TrySetMember(Key key, const IESProperty& value);
  // Removes the object's own value; raises no event.
  void Remove(Key key);
  void ClearProperties();
  void ClearAll();
  bool ReplaceProperty(Key key, const IESProperty& value) const override;

  // Every value that is set or computed anew and differs.
  PropertyValueChangedEvent& PropertyValueChanged() override { return changed_; }
  PropertyList InstanceProperties() const override;
  // The row's own properties, the calculated ones, the object's own; a name comes once for each holder.
  PropertyList GetEnumerator() const override;
  Seq<Sym> EnumerateKeys() const;
  ValueType TypeOf(Key key) const;
  Str DescribeSource(Key key) const;
  // A new object without a row that has all values as its own.
  Ref<IESObject> Flatten() const;
  void DeepCopy(IESObject& result) const;
  bool CheckValidator(Key key, const IESProperty& value) const;
  Str ToString() const override;

  // Calculated properties.
  void AddCP(Key name, CPDelegate formula);
  bool IsCP(Key name) const { return FindCP(name.Name()) >= 0; }
  Seq<Sym> CalculatedProperties() const;
  // Of a calculated property, whether its value is current; else whether there is such a property.
  bool IsValid(Key name) const;
  void RecalcCP(Key name);
  void RecalcCP(const Seq<Sym>& names);

  // Give all objects of a kind the same graphs, or graphs over the same map.
  void SetDependencyGraph(const Ref<IDependencyGraph>& inner);
  void SetDependencyGraph(const Ref<IDependencyGraph>& inner, const Ref<IDependencyGraph>& child);
  Ref<IDependencyGraph> InnerDependencyGraph() const;
  Ref<IDependencyGraph> ChildDependencyGraph() const;
  Seq<Sym> GetDependentsOf(Key name) const { return InnerDependencyGraph()->GetDependents(name.Name()); }
  Seq<Sym> GetDependentsInChildren(Key name) const { return ChildDependencyGraph()->GetDependents(name.Name()); }
  Str DumpGraph() const;

  // The tree.
  Ptr<IESObject> GetParent() const { return parent_ ? parent_->object : nullptr; }
  const Seq<Ref<IESObject>>& GetChildren() const { return children_; }
  Seq<Ref<IESObject>> GetChildren(std::string_view idspace) const;
  void AddChild(const Ref<IESObject>& child);
  void RemoveChild(const Ref<IESObject>& child);
  // Marks the formulas that depend on the child's properties for a new run.
  void UpdateChild(const Ref<IESObject>& child);
  // Records that the running formula reads the key of the children.
  double GetInChildren(Key key, const Seq<Str>& filters, const Func<double(Key, const Seq<Str>&)>& func) const;
  // The sum over the children that have the key, of the given idspaces if there are any.
  double GetInChildrenSum(Key key, const Seq<Str>& filters = {}) const;
  double CalcGetInChildrenSum(Key key, const Seq<Str>& filters = {}) const;

 private:
  class Formulas;
  class Reach;
  struct Holders;
  // Flags of 64 calculated properties.
  struct Flags {
    uint64_t isValid = 0, isRecorded = 0, isRunning = 0;
  };
  // How children find their parent as long as it lives.
  struct Anchor {
    IESObject* object;
  };

  int64_t FindCP(Sym name) const;
  const IESProperty* Find(Sym name, IESProperty& calculated) const;
  bool Has(Sym name) const;
  const IESProperty& Require(Key key, IESProperty& calculated) const;
  [[noreturn]] void ThrowNotFound(Key key) const;
  void ReportNotFound(Key key) const;
  IESProperty Calculate(int64_t place);
  void Record(Sym name) const;
  void RecordInChildren(Key key) const;
  void MarkRecorded(const IDependencyGraph& graph);
  bool SetInvalid(Sym name);
  const Reach* FixedReach();
  void Clear(const uint64_t* mask);
  void Invalidate(Sym name);
  void InvalidateWithSelf(Sym name);
  void Walk(Sym name, bool withSelf);
  void InvalidateParent(Sym name) const;
  Seq<Ref<IESObject>> ChildrenWith(Sym name) const;
  void NamesChanged(Sym name) const;

  Ref<IESClass> baseClass_;
  MessageTarget* owner_ = nullptr;
  Ref<Anchor> anchor_, parent_;
  Seq<Ref<IESObject>> children_{empty};
  mutable Ref<Holders> holders_;
  PropertyMap instance_;

  const Formulas* formulas_ = nullptr;
  std::vector<IESProperty> cached_;  // by the formulas' places; empty until there was a good result
  std::vector<Flags> flags_;
  std::vector<Sym> recorders_;  // whose reads are being recorded, the innermost last
  mutable Ref<IDependencyGraph> innerGraph_, childGraph_;
  Ref<const Reach> reach_;  // of the inner graph, if it is fixed

  PropertyValueChangedEvent changed_;
};

}  // namespace IES
