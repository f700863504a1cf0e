#include "data/IES/IESClass.h"

#include <algorithm>
#include <vector>

#include "base/Event.h"
#include "base/Numbers.h"
#include "data/IES/IESCallback.h"
#include "data/IES/IESException.h"
#include "data/IES/IESParseOptions.h"
#include "data/IES/IESTable.h"
#include "data/IES/Inheritance.h"
#include "data/IES/MissingValues.h"

namespace IES {
namespace {

int32_t instanceCount = 0;

Str OtherKind(Key key) { return Format("프로퍼티의 타입이 일치하지 않음. key :{0}. The value is of another type.", key.Text()); }

}  // namespace

struct IESClass::Events {
  base::Event<NotifyProperty> added, removed;
};

// What was found for each inherited property that was asked for; null if there is none.
struct IESClass::Inherited {
  struct Cell {
    Sym name;
    const IESProperty* value;
  };
  uint32_t made = inheritance, used = 0;
  std::vector<Cell> cells = std::vector<Cell>(8);

  Cell& At(Sym name) {
    size_t at = name.Hash() & (cells.size() - 1);
    while (cells[at].name && cells[at].name != name) at = (at + 1) & (cells.size() - 1);
    return cells[at];
  }
  void Add(Sym name, const IESProperty* value) {
    if (++used * 2 > cells.size()) {
      std::vector<Cell> old(cells.size() * 2);
      old.swap(cells);
      for (const Cell& cell : old)
        if (cell.name) At(cell.name) = cell;
    }
    At(name) = {name, value};
  }
};

IESClass::IESClass() : IESClass(Str(), Str(), Str(), Str(), 0) {}
IESClass::IESClass(const Str& className, int32_t classId) : IESClass(Str(), Str(), Str(), className, classId) {}
IESClass::IESClass(int32_t classId) : IESClass(Str(), Str(), Str(), Str(), classId) {}
IESClass::IESClass(const Str& category, const Str& className, int32_t classId) : IESClass(category, Str(), Str(), className, classId) {}
IESClass::IESClass(const Str& category, const Str& group, const Str& className, int32_t classId)
    : IESClass(category, Str(), group, className, classId) {}
IESClass::IESClass(const Str& category, const Str& subCategory, const Str& group, const Str& className, int32_t classId)
    : classId_(classId), className_(className), group_(group), category_(category), subCategory_(subCategory) {
  ++instanceCount;
}
IESClass::~IESClass() {
  delete inherited_;
  delete events_;
  // A long line of parents must not be freed by as deep a recursion.
  static std::vector<Seq<Ref<IESClass>>> waiting;
  static bool isFreeing = false;
  if (extendParents_.empty()) return;
  waiting.push_back(extendParents_);
  extendParents_ = nullptr;
  if (std::exchange(isFreeing, true)) return;
  while (!waiting.empty()) {
    const auto parents = std::move(waiting.back());
    waiting.pop_back();
  }
  isFreeing = false;
}

int32_t IESClass::InstanceCount() noexcept { return instanceCount; }
const Str& IESClass::Idspace() const { return table_ && !table_->Id.IsNull() ? table_->Id : CustomTableId; }

const IESProperty* IESClass::FindInherited(Sym name) const {
  if (!name) return nullptr;
  if (!inherited_ || inherited_->made != inheritance) {
    delete std::exchange(inherited_, nullptr);
    inherited_ = new Inherited;
  }
  if (const auto& cell = inherited_->At(name); cell.name) return cell.value;
  const IESProperty* value = nullptr;
  WalkParents([&](const IESClass& parent) {
    value = parent.properties_.Find(name);
    return value ? Walk::Stop : Walk::Up;
  });
  inherited_->Add(name, value);
  return value;
}

// Depth first: a parent with all its ancestry, then the next one. Each row comes once,
// which keeps the walk short where many rows share their ancestors.
template <class Visit>
void IESClass::WalkParents(Visit visit) const {
  std::vector<const IESClass*> open;
  OrderedSet<const IESClass*> seen;
  const auto openParents = [&](const IESClass& row) {
    for (size_t i = row.extendParents_.size(); i-- > 0;) open.push_back(row.extendParents_[i].get());
  };
  openParents(*this);
  while (!open.empty()) {
    const IESClass& row = *open.back();
    open.pop_back();
    if (!seen.Add(&row)) continue;
    const Walk next = visit(row);
    if (next == Walk::Stop) return;
    if (next == Walk::Up) openParents(row);
  }
}

// A property or a parent was added or removed.
void IESClass::Changed() {
  if (isExtended_) ++inheritance;
}

const IESProperty& IESClass::Require(Key key) const {
  if (key.IsNull()) throw NullError("key는 null 일 수 없습니다. The name is missing.");
  const IESProperty* value = Told(*this, key.Name(), Find(key.Name()));
  if (!value || IESProperty::IsEmpty(*value)) {
    if (onNeededValue) onNeededValue(*this, key.Name());
    throw IESPropertyNotFoundException(Str(key.Text()));
  }
  return *value;
}

bool IESClass::ContainsKey(Key key) const { return Find(key.Name()); }

bool IESClass::TryGetProperty(Key key, IESProperty& result) const {
  const IESProperty* value = Told(*this, key.Name(), Find(key.Name()));
  result = value ? *value : IESProperty();
  return value;
}

IESProperty IESClass::GetPropertyOrEmpty(Key key) const {
  IESProperty result;
  TryGetProperty(key, result);
  return result;
}

IESProperty IESClass::GetProperty(Key key) const { return Require(key); }

ValueType IESClass::TypeOf(Key key) const {
  const Sym name = key.Name();
  if (const IESProperty* own = properties_.Find(name)) return own->Type();
  ValueType type = ValueType::Invalid;
  // A parent's empty value hides those above it, but not the next parent's.
  WalkParents([&](const IESClass& parent) {
    const IESProperty* value = parent.properties_.Find(name);
    if (value) type = value->Type();
    return !value ? Walk::Up : type == ValueType::Invalid ? Walk::Aside : Walk::Stop;
  });
  return type;
}

double IESClass::Get(Key key) const {
  const IESProperty& value = Require(key);
  if (!value.IsNumber()) throw InvalidOperationError(OtherKind(key));
  return value.Get();
}
double IESClass::GetOrDefault(Key key, double defaultValue) const {
  const IESProperty* value = Told(*this, key.Name(), Find(key.Name()));
  return value && value->IsNumber() ? value->Get() : defaultValue;
}

int32_t IESClass::GetInt(Key key) const { return ToInt(RequireNumber(key)); }
int32_t IESClass::GetIntOrDefault(Key key, int32_t defaultValue) const {
  const IESProperty* value = Told(*this, key.Name(), Find(key.Name()));
  return value && value->IsNumber() ? ToInt(value->Get()) : defaultValue;
}
int64_t IESClass::GetLong(Key key) const { return ToInt64(RequireNumber(key)); }
int64_t IESClass::GetLongOrDefault(Key key, int64_t defaultValue) const {
  const IESProperty* value = Told(*this, key.Name(), Find(key.Name()));
  return value && value->IsNumber() ? ToInt64(value->Get()) : defaultValue;
}
double IESClass::RequireNumber(Key key) const {
  const IESProperty& value = Require(key);
  if (!value.IsNumber()) throw IESTypeMismatchException(OtherKind(key));
  return value.Get();
}

Str IESClass::GetString(Key key) const { return Require(key).GetString(); }
Str IESClass::GetStringOrDefault(Key key, std::string_view defaultValue) const {
  const IESProperty* value = Told(*this, key.Name(), Find(key.Name()));
  return value && !IESProperty::IsEmpty(*value) ? value->GetString() : Str(defaultValue);
}

bool IESClass::GetBool(Key key) const { return ToBool(Require(key)); }
bool IESClass::GetBoolOrDefault(Key key, bool defaultValue) const {
  const IESProperty* value = Told(*this, key.Name(), Find(key.Name()));
  return value ? ToBoolOrDefault(*value, defaultValue) : defaultValue && !key.IsNullOrEmpty();
}

void IESClass::SetProperty(Key key, const IESProperty& value) {
  if (key.IsNull()) throw ArgumentNullError("key");
  const Sym name = key.Intern();
  if (properties_.Find(name)) throw IESClassPropertyDuplicationException(name);
  properties_.Add(name, value);
  Changed();
  if (events_) events_->added.Raise({this, name, value});
}

void IESClass::ReplaceProperty(Key key, const IESProperty& value) {
  if (events_ && properties_.Find(key.Name())) events_->removed.Raise({this, key.Name(), {}});
  IESProperty* own = properties_.Find(key.Name());
  if (!own) return SetProperty(key, value);
  *own = value;
  if (events_) events_->added.Raise({this, key.Name(), value});
}

bool IESClass::ReplaceProperty(Key key, const IESProperty& value) const {
  IESProperty* own = properties_.Find(key.Name());
  if (own) *own = value;
  return own;
}

bool IESClass::RemoveProperty(Key key) {
  if (!properties_.Remove(key.Name())) return false;
  Changed();
  if (events_) events_->removed.Raise({this, key.Name(), {}});
  return true;
}

void IESClass::SetProperties(const Sym* names, IESProperty* values, uint32_t count) {
  if (!properties_.empty() || events_) {
    for (uint32_t i = 0; i < count; ++i) SetProperty(names[i], values[i]);
    return;
  }
  properties_ = PropertyMap(names, values, count);
  Changed();
}

void IESClass::Extend(const Seq<Ref<IESClass>>& parents) {
  extendParents_ = nullptr;
  for (const auto& parent : parents) {
    bool closesRing = parent.get() == this;
    // A row that none extends is nobody's ancestor.
    if (isExtended_ && !closesRing) {
      parent->WalkParents([&](const IESClass& ancestor) {
        closesRing = &ancestor == this;
        return closesRing ? Walk::Stop : Walk::Up;
      });
    }
    if (closesRing) {
      IESCallback::Error(ToString(), "{0} can't extend {1}, which extends it", ToString(), parent->ToString());
      continue;
    }
    parent->isExtended_ = true;
    extendParents_.Add(parent);
  }
  delete std::exchange(inherited_, nullptr);
  Changed();
}

PropertyList IESClass::GetEnumerator() const {
  PropertyList list{empty};
  list.Reserve(properties_.size());
  for (auto [name, value] : properties_) list.Add({name, value});
  return list;
}

void IESClass::Foreach(const Func<void(Sym, const IESProperty&)>& callback) const {
  for (const auto& [name, value] : GetEnumerator()) callback(name, value);
}

void IESClass::SortedForeach(const Func<void(Sym, const IESProperty&)>& callback) const {
  PropertyList list = GetEnumerator();
  auto all = list.Edit();
  std::sort(all.begin(), all.end(), [](const auto& a, const auto& b) { return a.first.view() < b.first.view(); });
  for (const auto& [name, value] : list) callback(name, value);
}

void IESClass::ForeachWithExtends(const Func<void(Sym, const IESProperty&)>& callback) const {
  for (const auto& parent : extendParents_) parent->Foreach(callback);
  Foreach(callback);
}

Ref<IESClass> IESClass::Clone() const {
  auto clone = Ref<IESClass>::New(category_, group_, className_, classId_);
  clone->extendParents_ = extendParents_;
  clone->table_ = table_;
  for (auto [name, value] : properties_) clone->properties_.Add(name, value);
  return clone;
}

void IESClass::MergeClass(const IESClass& other, const IESParseOptions& options) {
  other.ForeachWithExtends([&](Sym name, const IESProperty& value) {
    if (!ContainsKey(name)) {
      SetProperty(name, value);
    } else if (options.PropertyResolver == IESParseOptions::ResolveAction::Replace) {
      ReplaceProperty(name, value);
    }
  });
}

bool IESClass::CheckValidator(Key key, const IESProperty& prop) const { return !table_ || table_->IsValidProp(key, {}, prop); }

Str IESClass::ToString() const { return Format("{0}.{1}({2})", Idspace(), className_, classId_); }

base::Event<IESClass::NotifyProperty>& IESClass::PropertyAdded() {
  if (!events_) events_ = new Events;
  return events_->added;
}
base::Event<IESClass::NotifyProperty>& IESClass::PropertyRemoved() {
  if (!events_) events_ = new Events;
  return events_->removed;
}

}  // namespace IES
