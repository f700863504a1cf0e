/*
 * Translates table and property numbers to names and back through arrays. Each enumeration has one
 * Index, built from its member list when first asked for and kept until the program ends; the four
 * public functions only pick the right one.
 */
#include "rules/GameCommon/Idspace.h"

#include <vector>

#include "base/EnumInfo.h"
#include "data/IES/NameSource.h"

namespace GameCommon {
namespace {

const IES::NameSource kProperties("property",
                                  [](std::string_view, std::string_view name) { return EnumInfoOf<EPropId>().Find(name) != nullptr; });

// Both ways of looking up, in arrays: names by number and numbers by the name's index.
template <class E>
struct Index {
  std::vector<Sym> names;
  std::vector<E> members;

  Index() {
    for (const EnumInfo::Member& member : EnumInfoOf<E>().Members()) {
      const Sym name(member.Name);
      // A name is stored at its position in the list, not at its value, so Name() is right only
      // while the members count up from 0 without gaps.
      names.push_back(name);
      // Indexes of names that belong to no member are filled with zero, which is None.
      if (members.size() <= name.Index()) members.resize(name.Index() + 1);
      members[name.Index()] = static_cast<E>(member.Value);
    }
  }
  static const Index& Get() {
    static const Index index;
    return index;
  }
  Sym Name(E member) const {
    const auto number = static_cast<size_t>(member);
    return number < names.size() ? names[number] : Sym();
  }
  E Member(Sym name) const { return name.Index() < members.size() ? members[name.Index()] : E::None; }
};

}  // namespace

Sym NameOf(EIdspace idspace) { return Index<EIdspace>::Get().Name(idspace); }
Sym NameOf(EPropId id) { return Index<EPropId>::Get().Name(id); }
EIdspace IdspaceOf(Sym name) { return Index<EIdspace>::Get().Member(name); }
EPropId PropIdOf(Sym name) { return Index<EPropId>::Get().Member(name); }

}  // namespace GameCommon
