// The changes of both skill records.
#include "base/Text.h"
#include "zone/Combat/SkillData.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Contracts/SkillPropertyInfo.h"
#include "zone/Contracts/SkillUseInfo.h"

namespace ZoneServerLib::Contracts {

namespace {

// Types without an unset state always have a value, so a change to 0 or false is taken over too.
// The overloads below handle the types that can be unset.
template <class T>
bool HasValue(const T&) {
  return true;
}
template <class T>
bool HasValue(const std::optional<T>& value) {
  return value.has_value();
}
bool HasValue(const Str& value) { return !value.IsNull(); }
template <class T>
bool HasValue(const Seq<T>& value) {
  return !value.IsNull();
}

// Copies a member if it counts as changed and is set. A Level changed to 3 replaces the target's;
// one changed to an unset optional leaves it alone.
template <class T>
void TakeOver(Tracked<T>& to, const Tracked<T>& from) {
  const T& value = from;
  if (from.IsChanged() && HasValue(value)) to = value;
}

// Visits the members of `changes` and finds each one's counterpart at the same byte offset in
// `record`. Both must therefore be of exactly the type Record.
template <class Record>
void OverrideBy(Record& record, const Record& changes) {
  // The same member of the record with the changes.
  const auto twin = [&]<class T>(const T& member) -> T& {
    const auto offset = reinterpret_cast<const char*>(&member) - reinterpret_cast<const char*>(&changes);
    return *reinterpret_cast<T*>(reinterpret_cast<char*>(&record) + offset);
  };
  auto take = [&](const char*, const auto&... from) { (TakeOver(twin(from), from), ...); };
  // fields() isn't const, hence the cast; `take` receives the members as const and doesn't write
  // to them.
  const_cast<Record&>(changes).fields(take);
}

template <class Record>
void ForgetChanges(Record& record) {
  auto forget = [](const char*, auto&... field) { (field.ForgetChange(), ...); };
  record.fields(forget);
}

template <class Record>
Dict<Str, bool> ListChanges(const Record& record) {
  Dict<Str, bool> list{empty};
  auto add = [&](const char* names, auto&... field) {
    // One visit may name several members, as in "Level, SkillAttribute, AbilitySkillObject". The
    // names must stand in the order of the fields; Trim drops the space after each comma.
    const auto each = Split(names, ",");
    size_t i = 0;
    auto one = [&](const auto& f) {
      if (f.WasEverChanged()) list.Set(Trim(each[i]), f.IsChanged());
      // Counts unchanged fields as well, or later ones would get the wrong names.
      ++i;
    };
    (one(field), ...);
  };
  const_cast<Record&>(record).fields(add);
  return list;
}

// Serves both SkillInstance and SkillData, which need a getter for each entry of SkillNumbers.def.
// AbilitySkillObject isn't set here.
template <class Skill>
void TakeNumbers(SkillPropertyInfo& info, Skill& skill) {
  info.Level = 1;
  info.SkillAttribute = skill.SkillAttribute();
#define SKILL_BONUS(Type, Name) info.Name = skill.Name();
#include "zone/Contracts/SkillNumbers.def"
}

}  // namespace

SkillPropertyInfo::SkillPropertyInfo(SkillInstance& skill) {
  TakeNumbers(*this, skill);
  // Without this, Override would treat the character's plain numbers as changes and write them
  // over the target's.
  ForgetChanges(*this);
}
SkillPropertyInfo::SkillPropertyInfo(const SkillData& use) { TakeNumbers(*this, use); }

SkillPropertyInfo::SkillPropertyInfo(const SkillPropertyInfo& info, bool ignoreChange) : SkillPropertyInfo(info) {
  if (ignoreChange) ForgetChanges(*this);
}

Dict<Str, bool> SkillPropertyInfo::ChangedList() const { return ListChanges(*this); }
void SkillPropertyInfo::Override(const SkillPropertyInfo& changes) { OverrideBy(*this, changes); }

SkillUseInfo::SkillUseInfo(const SkillUseInfo& info, bool ignoreChange) : SkillUseInfo(info) {
  if (ignoreChange) ForgetChanges(*this);
}

Dict<Str, bool> SkillUseInfo::ChangedList() const { return ListChanges(*this); }
void SkillUseInfo::Override(const SkillUseInfo& changes) { OverrideBy(*this, changes); }

}  // namespace ZoneServerLib::Contracts
