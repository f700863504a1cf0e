/*
 * Answers reads of an object's properties from its formulas, its own values and the row under it,
 * in that order. A formula's result is cached with a mark; its first run records the names it
 * reads as edges of a dependency graph, and a write follows those edges to clear marks, so that
 * the next read runs the formula again. A second graph links the children's properties to the
 * parent's formulas. Objects that add the same formulas in the same order share one line of them,
 * whose places index the cached values and flags, so all must change together.
 */
#include "data/IES/IESObject.h"

#include <cmath>
#include <memory>

#include "base/Errors.h"
#include "base/Numbers.h"
#include "data/IES/DateTimeConverter.h"
#include "data/IES/IESCallback.h"
#include "data/IES/IESException.h"
#include "data/IES/IESTable.h"
#include "data/IES/Inheritance.h"
#include "data/IES/MessageTarget.h"
#include "data/IES/MissingValues.h"
#include "data/IES/PropertyLayout.h"

namespace IES {
namespace {

// More steps than this mean a ring.
constexpr int kMaxSteps = 1000;

// So few children are asked one by one.
constexpr size_t kFew = 8;

// The bit of a place within its word; place / 64 picks the word, so place 70 is bit 6 of word 1.
constexpr uint64_t Bit(int64_t place) noexcept { return uint64_t{1} << (place & 63); }

}  // namespace

// For each name, every calculated property that a walk from it over a fixed graph
// reaches, so that a change clears them all at once.
class IESObject::Reach : public Counted {
 public:
  using Masks = std::vector<uint64_t>;

  Reach(const DependentsByName& graph, const Formulas& formulas);

  // Compares the size and the address of the first entry instead of the contents, so an equal
  // graph with entries of its own doesn't match, while two empty ones do.
  bool IsOf(const DependentsByName& graph) const {
    return graph.size() == graph_.size() && (graph.empty() || &*graph.begin() == &*graph_.begin());
  }
  // Null if only a walk can tell: it would be too long or meet an unknown name.
  const uint64_t* FromDependents(Sym name, bool& isKey) const {
    const int64_t key = keys_->Find(name);
    isKey = key >= 0;
    return isKey ? Mask(fromKey_[static_cast<size_t>(key)]) : nullptr;
  }
  const uint64_t* FromItself(int64_t place) const { return Mask(fromPlace_[static_cast<size_t>(place)]); }

 private:
  static constexpr uint32_t kWalk = ~0u;

  // The formulas that depend on a name: the steps of a walk through them, and their mask.
  struct Behind {
    int steps = kMaxSteps + 1;  // while it is being looked at, so that a ring never ends
    Masks mask;
  };
  const Behind& Look(Sym name, const Formulas& formulas, OrderedMap<Sym, std::unique_ptr<Behind>>& known) const;
  uint32_t Keep(const Behind& behind, int64_t itself);
  const uint64_t* Mask(uint32_t at) const { return at == kWalk ? nullptr : &masks_[at]; }

  const DependentsByName graph_;
  const size_t words_;
  PropertyLayout* keys_;
  std::vector<uint32_t> fromKey_, fromPlace_;  // in masks_, or kWalk
  Masks masks_;
};

// A line of formulas as objects of one kind add them. Objects with the same line share it;
// lines are made by code, so there are few, and they stay.
class IESObject::Formulas {
 public:
  static const Formulas& None() {
    static const Formulas& none = *new Formulas(nullptr, Sym(), nullptr);
    return none;
  }
  // Returns the line that is longer by one formula. An existing continuation is found by name and
  // formula, so objects that add the same ones in the same order end at the same pointer. The name
  // is checked against the whole line only when a new continuation is made.
  const Formulas& With(Sym name, CPDelegate formula) const {
    for (const auto& next : next_)
      if (next->name_ == name && next->formula_ == formula) return *next;
    for (const Formulas* each = this; each; each = each->before_)
      if (each->name_ == name) throw ArgumentError(Format("An item with the same key has already been added. Key: {0}", name));
    return *next_.emplace_back(new Formulas(this, name, formula));
  }

  uint32_t size() const noexcept { return size_; }
  int64_t Find(Sym name) const { return Names().Find(name); }
  Sym Name(int64_t place) const { return Names().names()[place]; }
  // Reads formulas_ without making it, so Find or Name must have been called on this line before.
  CPDelegate At(int64_t place) const { return formulas_[static_cast<size_t>(place)]; }

  // Keeps the masks of up to four graphs and overwrites them in turn: the fifth graph takes the
  // place of the first. The returned Ref keeps a replaced one alive for its holder.
  Ref<const Reach> ReachOf(const DependentsByName& graph) const {
    for (const auto& reach : reaches_)
      if (reach && reach->IsOf(graph)) return reach;
    return reaches_[nextReach_++ % std::size(reaches_)] = Ref<Reach>::New(graph, *this);
  }

 private:
  Formulas(const Formulas* before, Sym name, CPDelegate formula)
      : before_(before), name_(name), formula_(formula), size_(before ? before->size_ + 1 : 0) {}

  // The index is made when something is looked up: not for the lines that only lead to longer ones.
  const PropertyLayout& Names() const { return names_ ? *names_ : MakeNames(); }
  const PropertyLayout& MakeNames() const {
    std::vector<Sym> names(size_);
    formulas_.resize(size_);
    for (const Formulas* each = this; each->size_; each = each->before_) {
      names[each->size_ - 1] = each->name_;
      formulas_[each->size_ - 1] = each->formula_;
    }
    return *(names_ = PropertyLayout::Of(names.data(), size_));
  }

  const Formulas* before_;
  const Sym name_;
  const CPDelegate formula_;
  const uint32_t size_;
  mutable std::vector<std::unique_ptr<const Formulas>> next_;
  mutable PropertyLayout* names_ = nullptr;
  mutable std::vector<CPDelegate> formulas_;
  mutable Ref<const Reach> reaches_[4];
  mutable uint32_t nextReach_ = 0;
};

IESObject::Reach::Reach(const DependentsByName& graph, const Formulas& formulas) : graph_(graph), words_((formulas.size() + 63) / 64) {
  OrderedMap<Sym, std::unique_ptr<Behind>> known;
  std::vector<Sym> keys;
  for (const auto& [key, dependents] : graph) {
    keys.push_back(key);
    fromKey_.push_back(Keep(Look(key, formulas, known), -1));
  }
  keys_ = PropertyLayout::Of(keys.data(), static_cast<uint32_t>(keys.size()));
  for (int64_t place = 0; place < formulas.size(); ++place) fromPlace_.push_back(Keep(Look(formulas.Name(place), formulas, known), place));
}

// Adds up the masks of the formulas behind a name, by recursion. Steps are counted as Walk would
// take them, so a formula reached by two ways counts twice: if B and C read A, and C reads B, then
// C has 0 steps, B has 1 and A has (1 + 1) + (1 + 0) = 3.
const IESObject::Reach::Behind& IESObject::Reach::Look(Sym name, const Formulas& formulas,
                                                       OrderedMap<Sym, std::unique_ptr<Behind>>& known) const {
  const auto [found, isNew] = known.TryAdd(name, std::make_unique<Behind>());
  Behind& behind = **found;
  if (!isNew) return behind;
  Masks mask(words_);
  int steps = 0;
  if (const Seq<Sym>* dependents = graph_.Find(name)) {
    for (Sym dependent : *dependents) {
      const int64_t place = formulas.Find(dependent);
      const Behind& next = Look(dependent, formulas, known);
      steps = place < 0 ? kMaxSteps + 1 : std::min(steps + 1 + next.steps, kMaxSteps + 1);
      // An unknown formula name, a ring or too long a walk leaves the entry at 1001 steps, which
      // makes each name that leads here give up too. Walk then throws when such a name changes.
      if (steps > kMaxSteps) return behind;
      mask[static_cast<size_t>(place / 64)] |= Bit(place);
      for (size_t i = 0; i < words_; ++i) mask[i] |= next.mask[i];
    }
  }
  behind = {steps, std::move(mask)};
  return behind;
}

uint32_t IESObject::Reach::Keep(const Behind& behind, int64_t itself) {
  if (behind.steps + (itself >= 0) > kMaxSteps) return kWalk;
  const size_t at = masks_.size();
  masks_.insert(masks_.end(), behind.mask.begin(), behind.mask.end());
  if (itself >= 0) masks_[at + static_cast<size_t>(itself / 64)] |= Bit(itself);
  return static_cast<uint32_t>(at);
}

// The children that have a property, for each one that was summed: most children have few
// of the hundreds that a player's formulas ask for.
struct IESObject::Holders : Counted {
  // The lists hold for one value of inheritance only; ChildrenWith drops them all when it has
  // moved on.
  uint32_t made = inheritance;
  OrderedMap<Sym, Seq<Ref<IESObject>>> byName;
};

IESObject::~IESObject() {
  // Children hold the anchor and not the object, so this is how they learn that their parent is
  // gone.
  if (anchor_) anchor_->object = nullptr;
}

void IESObject::SetBaseClass(const Ref<IESClass>& row) {
  baseClass_ = row;
  NamesChanged(Sym());
}

int32_t IESObject::ClassId() const { return baseClass_ ? baseClass_->ClassId() : 0; }
Str IESObject::ClassName() const { return baseClass_ ? baseClass_->ClassName() : Str(""); }
Str IESObject::Group() const { return baseClass_ ? baseClass_->Group() : Str(""); }
Str IESObject::Category() const { return baseClass_ ? baseClass_->Category() : Str(""); }
const Str& IESObject::IdSpace() const {
  static const Str none = "";
  return baseClass_ ? baseClass_->Idspace() : none;
}

// Reads.

int64_t IESObject::FindCP(Sym name) const { return formulas_ ? formulas_->Find(name) : -1; }

// The value under the name, or null; `calculated` may hold it.
const IESProperty* IESObject::Find(Sym name, IESProperty& calculated) const {
  const IESProperty* found;
  // A formula hides a value of the same name in the object or its row, even while it has still to
  // be run.
  if (const int64_t place = FindCP(name); place >= 0) {
    if (flags_[static_cast<size_t>(place / 64)].isValid & Bit(place)) {
      found = &cached_[static_cast<size_t>(place)];
    } else {
      // The result comes back by value because running a formula can clear or enlarge cached_; the
      // caller's variable keeps it alive as long as the returned pointer needs it.
      calculated = const_cast<IESObject*>(this)->Calculate(place);
      found = &calculated;
    }
  } else {
    found = instance_.Find(name);
    if (!found && baseClass_) found = Told(*baseClass_, name, baseClass_->Find(name), true);
  }
  // Comes after Calculate, whose Run has by then taken its own name off recorders_, so back() is
  // again the formula that asked.
  if (found && !recorders_.empty()) Record(name);
  return found;
}

bool IESObject::Has(Sym name) const { return FindCP(name) >= 0 || instance_.Find(name) || (baseClass_ && baseClass_->Find(name)); }

// The formula that is being recorded reads the name.
void IESObject::Record(Sym name) const { InnerDependencyGraph()->Add(name, recorders_.back()); }

bool IESObject::ContainsKey(Key key) const {
  // Also a name that is missing: the formula depends on whether it comes.
  if (!recorders_.empty() && !key.IsNullOrEmpty()) Record(key.Intern());
  return Has(key.Name());
}

void IESObject::ReportNotFound(Key key) const {
  IESCallback::Error(ToString(), "Not found Property : {0} - {1} - {2}", owner_ ? owner_->ToString() : Str("[NO_OWNER]"), ClassId(),
                     key.Text());
}
void IESObject::ThrowNotFound(Key key) const { throw IESPropertyNotFoundException(owner_ ? owner_->ToString() : Str(), key.Text()); }

// Gives a reference to a stored value or to the caller's calculated, which must therefore outlive
// its use. On a missing name the hook is told first, then the error is reported, though not for an
// empty key, and ThrowNotFound ends the function.
const IESProperty& IESObject::Require(Key key, IESProperty& calculated) const {
  const IESProperty* found = Find(key.Name(), calculated);
  if (found) return *found;
  if (onNeededValue && baseClass_) onNeededValue(*baseClass_, key.Name());
  if (!key.IsNullOrEmpty()) ReportNotFound(key);
  ThrowNotFound(key);
}

bool IESObject::TryGetMember(Key key, IESProperty& result, bool logOnFailure) const {
  IESProperty calculated;
  const IESProperty* found = Find(key.Name(), calculated);
  if (!found && logOnFailure && !key.IsNullOrEmpty()) ReportNotFound(key);
  result = found ? *found : IESProperty();
  return found;
}

IESProperty IESObject::GetProperty(Key key) const {
  IESProperty calculated;
  return Require(key, calculated);
}
IESProperty IESObject::GetPropertyOrEmpty(Key key) const {
  IESProperty result;
  TryGetMember(key, result, false);
  return result;
}

double IESObject::Get(Key key) const {
  IESProperty calculated;
  const IESProperty& value = Require(key, calculated);
  if (!value.IsNumber()) ThrowNotFound(key);
  return value.Get();
}
double IESObject::GetOrDefault(Key key, double defaultValue) const {
  IESProperty calculated;
  const IESProperty* value = Find(key.Name(), calculated);
  return value && value->IsNumber() ? value->Get() : defaultValue;
}
int32_t IESObject::GetInt(Key key) const { return ToInt(Get(key)); }
int32_t IESObject::GetIntOrDefault(Key key, int32_t defaultValue) const {
  IESProperty calculated;
  const IESProperty* value = Find(key.Name(), calculated);
  return value && value->IsNumber() ? value->GetInt() : defaultValue;
}
int64_t IESObject::GetLong(Key key) const {
  IESProperty calculated;
  const IESProperty& value = Require(key, calculated);
  if (!value.IsNumber()) ThrowNotFound(key);
  return value.GetLong();
}
int64_t IESObject::GetLongOrDefault(Key key, int64_t defaultValue) const {
  IESProperty calculated;
  const IESProperty* value = Find(key.Name(), calculated);
  return value && value->IsNumber() ? value->GetLong() : defaultValue;
}
Str IESObject::GetString(Key key) const {
  IESProperty calculated;
  return Require(key, calculated).GetString();
}
Str IESObject::GetStringOrDefault(Key key, std::string_view defaultValue) const {
  IESProperty calculated;
  const IESProperty* value = Find(key.Name(), calculated);
  return value ? value->GetString() : Str(defaultValue);
}
bool IESObject::GetBool(Key key) const {
  IESProperty calculated;
  return ToBool(Require(key, calculated));
}
bool IESObject::GetBoolOrDefault(Key key, bool defaultValue) const {
  IESProperty calculated;
  const IESProperty* value = Find(key.Name(), calculated);
  return value ? ToBoolOrDefault(*value, defaultValue) : defaultValue && !key.IsNullOrEmpty();
}
DateTime IESObject::GetDateTime(Key key) const { return DateTimeConverter::SecondsToDateTime(GetInt(key)); }
DateTime IESObject::GetDateTimeOrDefault(Key key) const { return DateTimeConverter::SecondsToDateTime(GetIntOrDefault(key)); }

// Writes.

bool IESObject::TrySetMember(Key key, const IESProperty& value) {
  if (key.IsNull()) throw ArgumentNullError("key");
  const Sym name = key.Intern();
  // Checked before anything changes: a stored value would stay hidden behind the formula.
  if (FindCP(name) >= 0) throw InvalidOperationError("cp에는 값을 넣을 수 없음. A formula decides this value.");
  IESProperty old;
  const IESProperty now(value);
  if (IESProperty* own = instance_.Find(name)) {
    if (*own == now) return false;
    old = static_cast<IESProperty&&>(*own);
    *own = now;
  } else {
    instance_.Add(name, now);
    NamesChanged(name);
  }
  Invalidate(name);
  InvalidateParent(name);
  // Raised last, so a handler that reads a formula gets it run on the new value. For a name that
  // the object didn't hold, old is empty even if the row has a value.
  changed_.Raise(name, old, now);
  return true;
}

void IESObject::Remove(Key key) {
  const Sym name = key.Name();
  if (FindCP(name) >= 0) throw InvalidOperationError("cp는 초기화할 수 없음. A formula decides this value.");
  instance_.Remove(name);
  NamesChanged(name);
  Invalidate(name);
  InvalidateParent(name);
}

void IESObject::ClearProperties() {
  instance_ = PropertyMap();
  NamesChanged(Sym());
}

void IESObject::ClearAll() {
  // Has to come first: it finds the parent's lists through parent_, which is cleared below.
  NamesChanged(Sym());
  baseClass_ = nullptr;
  owner_ = nullptr;
  parent_ = nullptr;
  children_ = Seq<Ref<IESObject>>(empty);
  holders_ = nullptr;
  instance_ = PropertyMap();
  formulas_ = nullptr;
  reach_ = nullptr;
  cached_.clear();
  flags_.clear();
  recorders_.clear();
  if (innerGraph_) innerGraph_->Clear();
  if (childGraph_) childGraph_->Clear();
  changed_.~PropertyValueChangedEvent();
  new (&changed_) PropertyValueChangedEvent;
}

bool IESObject::ReplaceProperty(Key key, const IESProperty& value) const {
  const Sym name = key.Name();
  if (FindCP(name) >= 0) return false;
  if (IESProperty* own = instance_.Find(name)) return *own = value, true;
  const IESClass* row = baseClass_.get();
  return row && row->ReplaceProperty(key, value);
}

// The whole object.

PropertyList IESObject::InstanceProperties() const {
  PropertyList list{empty};
  for (auto [name, value] : instance_) list.Add({name, value});
  return list;
}

PropertyList IESObject::GetEnumerator() const {
  PropertyList list{empty};
  if (baseClass_) {
    list = baseClass_->GetEnumerator();
    for (Sym name : CalculatedProperties()) list.Add({name, Get(name)});
  }
  for (auto [name, value] : instance_) list.Add({name, value});
  return list;
}

Seq<Sym> IESObject::EnumerateKeys() const {
  Seq<Sym> names{empty};
  for (auto [name, value] : instance_) names.Add(name);
  for (Sym name : CalculatedProperties()) names.Add(name);
  if (baseClass_) {
    for (auto [name, value] : baseClass_->Properties())
      if (FindCP(name) < 0 && !instance_.Find(name)) names.Add(name);
  }
  return names;
}

ValueType IESObject::TypeOf(Key key) const {
  if (IsCP(key)) return ValueType::Number;
  if (const IESProperty* own = instance_.Find(key.Name())) return own->Type();
  return baseClass_ ? baseClass_->TypeOf(key) : ValueType::Invalid;
}

Str IESObject::DescribeSource(Key key) const {
  if (instance_.Find(key.Name())) return "Instance";
  if (IsCP(key)) return "Calculated";
  return baseClass_ && baseClass_->ContainsKey(key) ? "Inherited" : "[UNKNOWN]";
}

// Makes a copy without row or formulas: each result is stored as a plain number and no longer
// follows its inputs.
Ref<IESObject> IESObject::Flatten() const {
  const auto flat = Ref<IESObject>::New();
  for (Sym name : EnumerateKeys())
    if (IESProperty value; TryGetMember(name, value)) flat->TrySetMember(name, value);
  return flat;
}

void IESObject::DeepCopy(IESObject& result) const {
  result.NamesChanged(Sym());
  result.parent_ = parent_;
  result.baseClass_ = baseClass_;
  // The children keep parent_ on this object's anchor, so ChildrenWith finds them not to be the
  // result's and makes no lasting lists for it.
  result.children_ = children_;
  result.holders_ = nullptr;
  for (const auto& [name, value] : InstanceProperties())
    if (!result.IsCP(name)) result.TrySetMember(name, value);
  if (!formulas_) return;

  // The result's own formulas first, in their order, with this object's in place of those of the same name.
  const Formulas* formulas = &Formulas::None();
  // Places below had keep their names, so the result's cached values needn't be moved. With A and
  // B in the result and B and C here, the line becomes A, B, C, where B has this object's formula;
  // had is 2 and C gets place 2.
  const int64_t had = result.formulas_ ? result.formulas_->size() : 0;
  for (int64_t i = 0; i < had; ++i) {
    const Sym name = result.formulas_->Name(i);
    const int64_t place = FindCP(name);
    formulas = &formulas->With(name, place < 0 ? result.formulas_->At(i) : formulas_->At(place));
  }
  for (int64_t i = 0; i < formulas_->size(); ++i)
    if (result.FindCP(formulas_->Name(i)) < 0) formulas = &formulas->With(formulas_->Name(i), formulas_->At(i));
  result.formulas_ = formulas;
  result.NamesChanged(Sym());
  result.reach_ = nullptr;
  result.cached_.resize(formulas->size());
  result.flags_.resize((formulas->size() + 63) / 64);

  Seq<Sym> different;
  for (int64_t i = 0; i < formulas_->size(); ++i) {
    const Sym name = formulas_->Name(i);
    const int64_t place = result.FindCP(name);
    // Carries one bit between places that can differ: for i 1 and place 65, bit 1 of word 0 goes
    // to bit 1 of word 1. isRunning isn't carried over, as it belongs to a run on this object.
    const auto copyFlag = [&](uint64_t Flags::*flag) {
      uint64_t& to = result.flags_[static_cast<size_t>(place / 64)].*flag;
      const bool isSet = flags_[static_cast<size_t>(i / 64)].*flag & Bit(i);
      to = isSet ? to | Bit(place) : to & ~Bit(place);
    };
    const IESProperty& value = cached_[static_cast<size_t>(i)];
    IESProperty& copy = result.cached_[static_cast<size_t>(place)];
    if (place < had && copy.Get() != value.Get()) different.Add(name);
    copy = value;
    copyFlag(&Flags::isValid);
    copyFlag(&Flags::isRecorded);
  }
  // Where the two objects disagreed, the copied value isn't relied on: the mark is cleared and the
  // read runs the formula on the result. This waits until all values are copied, as a formula may
  // read the others.
  for (Sym name : different) {
    result.SetInvalid(name);
    IESProperty value;
    result.TryGetMember(name, value, false);
  }
}

bool IESObject::CheckValidator(Key key, const IESProperty& value) const { return !baseClass_ || baseClass_->CheckValidator(key, value); }

Str IESObject::ToString() const {
  return Format("[{0}]_[{2} : {1}] ( owned by - {3} )", IdSpace(), ClassName(), ClassId() ? Str(std::to_string(ClassId())) : Str("UNKNOWN"),
                owner_ ? owner_->ToString() : Str("UNKNOWN"));
}

// Calculated properties.

void IESObject::AddCP(Key name, CPDelegate formula) {
  formulas_ = &(formulas_ ? *formulas_ : Formulas::None()).With(name.Intern(), formula);
  reach_ = nullptr;
  cached_.emplace_back();
  // Rounded up to whole words: 64 formulas need (64 + 63) / 64 = 1, and 65 need 2. The new
  // formula's bits are 0, so its first read runs and records it.
  flags_.resize((formulas_->size() + 63) / 64);
  NamesChanged(name.Name());
}

Seq<Sym> IESObject::CalculatedProperties() const {
  Seq<Sym> names{empty};
  for (int64_t i = 0; formulas_ && i < formulas_->size(); ++i) names.Add(formulas_->Name(i));
  return names;
}

bool IESObject::IsValid(Key name) const {
  if (const int64_t place = FindCP(name.Name()); place >= 0) return flags_[static_cast<size_t>(place / 64)].isValid & Bit(place);
  return instance_.Find(name.Name()) || (baseClass_ && baseClass_->properties_.Find(name.Name()));
}

// False if it is no calculated property.
bool IESObject::SetInvalid(Sym name) {
  const int64_t place = FindCP(name);
  if (place >= 0) flags_[static_cast<size_t>(place / 64)].isValid &= ~Bit(place);
  return place >= 0;
}

void IESObject::RecalcCP(Key name) {
  if (SetInvalid(name.Name())) Get(name);
}
void IESObject::RecalcCP(const Seq<Sym>& names) {
  for (Sym name : names) RecalcCP(name);
}

IESProperty IESObject::Calculate(int64_t place) {
  // The formula or a handler may drop the last reference held elsewhere.
  const Ref<IESObject> alive(this);
  const auto at = static_cast<size_t>(place);
  // Taken out now because the formula may clear the object; for the same reason the lambda below
  // looks the flags up again on each use.
  const Sym name = formulas_->Name(place);
  const auto flags = [&]() -> Flags& { return flags_[at / 64]; };
  // Catches a ring also when it goes through other formulas: A reads B, B reads A, and A's bit is
  // still set.
  if (flags().isRunning & Bit(place)) throw InvalidOperationError(Format("The formula for property '{0}' reads itself", name));

  // Removes the marks of the formula's run at its end, also after an exception.
  struct Run {
    IESObject& object;
    size_t at, recorders = object.recorders_.size();
    Run(IESObject& o, size_t place, Sym name) : object(o), at(place) {
      Flags& flags = object.flags_[at / 64];
      flags.isRunning |= Bit(static_cast<int64_t>(at));
      // Only a formula that isn't recorded yet puts its name down, so its reads become edges in
      // one run and later runs rely on them.
      if (!(flags.isRecorded & Bit(static_cast<int64_t>(at)))) object.recorders_.push_back(name);
    }
    ~Run() {
      if (at < object.cached_.size()) object.flags_[at / 64].isRunning &= ~Bit(static_cast<int64_t>(at));
      if (object.recorders_.size() > recorders) object.recorders_.resize(recorders);
    }
  };
  double result;
  {
    // Ends before the result is stored, so that a handler below can read this property without the
    // exception for a self-read.
    const Run run(*this, at, name);
    result = formulas_->At(place)(*this);
  }
  if (at >= cached_.size()) return {};  // it has cleared the object

  const IESProperty old = cached_[at];
  // An infinite or undefined result is reported and the former value kept. The mark is set all the
  // same, so the formula isn't run again on each read, only once the mark is cleared.
  if (std::isfinite(result)) {
    cached_[at] = result;
  } else {
    IESCallback::Error(ToString(), "The formula for property '{0}' is no correct", name);
  }
  flags().isRecorded |= Bit(place);
  flags().isValid |= Bit(place);
  const IESProperty now = cached_[at];
  // RecalcCP clears a single mark, so the formulas that read this one learn of a new value here. A
  // reader that is just running loses its mark as well, but sets it at its own end.
  if (old.Get() != now.Get()) {
    Invalidate(name);
    InvalidateParent(name);
    changed_.Raise(name, old, now);
  }
  return now;
}

// Graphs.

Ref<IDependencyGraph> IESObject::InnerDependencyGraph() const {
  if (!innerGraph_) innerGraph_ = Ref<DependencyGraph>::New();
  return innerGraph_;
}
Ref<IDependencyGraph> IESObject::ChildDependencyGraph() const {
  if (!childGraph_) childGraph_ = Ref<DependencyGraph>::New();
  return childGraph_;
}

void IESObject::SetDependencyGraph(const Ref<IDependencyGraph>& inner) {
  if (!inner) throw ArgumentNullError("innerDependencyGraph");
  innerGraph_ = inner;
  reach_ = nullptr;
  MarkRecorded(*inner);
}
void IESObject::SetDependencyGraph(const Ref<IDependencyGraph>& inner, const Ref<IDependencyGraph>& child) {
  SetDependencyGraph(inner);
  if (!child) throw ArgumentNullError("childDependencyGraph");
  childGraph_ = child;
  MarkRecorded(*child);
}
// A formula whose name is a key of the graph counts as recorded and adds no edges of its own when
// it runs. Only formulas that are already there are looked at, so one that AddCP adds later is
// still recorded in its first run.
void IESObject::MarkRecorded(const IDependencyGraph& graph) {
  for (int64_t i = 0; formulas_ && i < formulas_->size(); ++i)
    if (graph.ContainsKey(formulas_->Name(i))) flags_[static_cast<size_t>(i / 64)].isRecorded |= Bit(i);
}

Str IESObject::DumpGraph() const {
  std::string text = "digraph G {\n";
  for (Sym name : EnumerateKeys())
    for (Sym dependent : GetDependentsOf(name)) text += Format("{0}->{1}\n", name, dependent);
  return text + "}\n";
}

// Null while the graph isn't fixed or there is no formula; the callers then walk. Made on the
// first need, because formulas and graph can be set in either order.
const IESObject::Reach* IESObject::FixedReach() {
  if (!reach_ && innerGraph_ && formulas_) {
    if (const DependentsByName* graph = innerGraph_->Fixed()) reach_ = formulas_->ReachOf(*graph);
  }
  return reach_.get();
}

void IESObject::Clear(const uint64_t* mask) {
  // Needs a mask of as many words as flags_ has, which is why each change of formulas_ drops
  // reach_.
  for (Flags& flags : flags_) flags.isValid &= ~*mask++;
}

// Marks the formulas that read the property for a new run.
void IESObject::Invalidate(Sym name) {
  if (!innerGraph_) return;
  if (const Reach* reach = FixedReach()) {
    bool isKey;
    const uint64_t* mask = reach->FromDependents(name, isKey);
    if (mask) Clear(mask);
    // Without a mask, a name that is no key has no readers and is done; a key still needs the
    // walk, which throws if it meets a ring or an unknown formula.
    if (mask || !isKey) return;
  }
  Walk(name, false);
}

void IESObject::InvalidateWithSelf(Sym name) {
  const int64_t place = FindCP(name);
  const Reach* reach = place < 0 ? nullptr : FixedReach();
  if (const uint64_t* mask = reach ? reach->FromItself(place) : nullptr) {
    Clear(mask);
  } else {
    Walk(name, true);
  }
}

void IESObject::Walk(Sym name, bool withSelf) {
  // Shared by all objects to spare allocations, so nothing inside the loop may start another walk,
  // and two threads must not walk at once.
  static std::vector<Sym> open;
  open.clear();
  const auto openDependents = [&](Sym of) {
    if (!innerGraph_) return;
    for (Sym dependent : innerGraph_->GetDependents(of)) open.push_back(dependent);
  };
  if (withSelf) {
    open.push_back(name);
  } else {
    openDependents(name);
  }
  // Names aren't remembered, so one that is reached by two ways is opened twice. The 1000th step
  // still passes and the next throws; marks cleared until then stay cleared.
  for (int steps = 1; !open.empty(); ++steps) {
    if (steps > kMaxSteps) {
      throw Error(Format("innerDependency loop count exceeded 1000. {0}.{1} : prop: {2}", IdSpace(), ClassName(), name));
    }
    const Sym next = open.back();
    open.pop_back();
    if (!SetInvalid(next)) ThrowKeyNotFound(next);
    openDependents(next);
  }
}

// The tree.

void IESObject::InvalidateParent(Sym name) const {
  const Ptr<IESObject> parent = GetParent();
  if (!parent || !parent->childGraph_) return;
  // The key is the child's property and the dependents are the parent's formulas, which have to be
  // cleared themselves and not only what reads them.
  for (Sym dependent : parent->childGraph_->GetDependents(name)) parent->InvalidateWithSelf(dependent);
}

void IESObject::AddChild(const Ref<IESObject>& child) {
  if (!anchor_) anchor_ = Ref<Anchor>::New(this);
  // A child that comes from another parent makes that one drop its lists, which works only while
  // parent_ still points there.
  if (child->parent_ != anchor_) child->NamesChanged(Sym());
  child->parent_ = anchor_;
  children_.Add(child);
  if (holders_) {
    for (auto& [name, children] : holders_->byName)
      if (child->Has(name)) children.Add(child);
  }
  UpdateChild(child);
}

void IESObject::RemoveChild(const Ref<IESObject>& child) {
  const Ref<IESObject> kept = child;  // the list may hold the caller's reference
  if (kept->parent_ != anchor_) kept->NamesChanged(Sym());
  kept->parent_ = nullptr;
  children_.Remove(kept);
  if (holders_) {
    for (auto& [name, children] : holders_->byName)
      if (!children.empty()) children.Remove(kept);
  }
  UpdateChild(kept);
}

void IESObject::UpdateChild(const Ref<IESObject>& child) {
  if (!childGraph_) return;
  const auto update = [&](Sym key, const Seq<Sym>& dependents) {
    if (!child->ContainsKey(key)) return;
    for (Sym dependent : dependents) InvalidateWithSelf(dependent);
  };
  if (const DependentsByName* graph = childGraph_->Fixed()) {
    for (const auto& [key, dependents] : *graph) update(key, dependents);
  } else {
    for (Sym key : childGraph_->GetKeys()) update(key, childGraph_->GetDependents(key));
  }
}

Seq<Ref<IESObject>> IESObject::GetChildren(std::string_view idspace) const {
  Seq<Ref<IESObject>> children{empty};
  for (const auto& child : children_)
    if (child->IdSpace() == idspace) children.Add(child);
  return children;
}

double IESObject::GetInChildren(Key key, const Seq<Str>& filters, const Func<double(Key, const Seq<Str>&)>& func) const {
  if (!func) throw ArgumentNullError("func");
  RecordInChildren(key);
  return func(key, filters);
}
void IESObject::RecordInChildren(Key key) const {
  // An edge is made even if no child has the property yet, so that a child which is added later
  // with it clears the formula's mark.
  if (!recorders_.empty()) ChildDependencyGraph()->Add(key.Intern(), recorders_.back());
}

double IESObject::GetInChildrenSum(Key key, const Seq<Str>& filters) const {
  RecordInChildren(key);
  return CalcGetInChildrenSum(key, filters);
}

// Adds up the property over the children that have it; an empty filter list lets all of them in.
// Children with 5, 7 and no value give 12. Makes no edge, unlike GetInChildrenSum.
double IESObject::CalcGetInChildrenSum(Key key, const Seq<Str>& filters) const {
  double sum = 0;
  // The list is held by value, since a child's formula may change the tree or the lists while the
  // loop runs.
  for (const Seq<Ref<IESObject>> children = ChildrenWith(key.Name()); const auto& child : children) {
    if (filters.empty() || filters.Contains(child->IdSpace())) sum += child->Get(key);
  }
  return sum;
}

Seq<Ref<IESObject>> IESObject::ChildrenWith(Sym name) const {
  if (holders_ && holders_->made != inheritance) holders_ = nullptr;
  if (holders_) {
    if (const auto* known = holders_->byName.Find(name)) return *known;
  }
  Seq<Ref<IESObject>> found{empty};
  // From nine children on the answer is kept, also an empty one; up to eight are asked each time.
  bool areOurs = children_.size() > kFew;
  for (const auto& child : children_) {
    if (child->Has(name)) found.Add(child);
    areOurs = areOurs && child->parent_ == anchor_;  // another parent would hear of their new names
    // The flag otherwise stands for a row that others inherit from; here it marks a row on whose
    // names the answer depends.
    if (child->baseClass_) child->baseClass_->isExtended_ = true;
  }
  if (areOurs) {
    if (!holders_) holders_ = Ref<Holders>::New();
    holders_->byName.Add(name, found);
  }
  return found;
}

// The object has gained or lost the name, which its parent's lists must tell; the null name stands for all.
void IESObject::NamesChanged(Sym name) const {
  const Ptr<IESObject> parent = GetParent();
  // Without lists there is nothing to correct; a dropped one is made again when next asked for.
  if (!parent || !parent->holders_) return;
  if (name) {
    parent->holders_->byName.Remove(name);
  } else {
    parent->holders_ = nullptr;
  }
}

}  // namespace IES
