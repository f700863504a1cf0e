/*
 * Turns the enemy and friend lists of the table into a square matrix of flags, so that a relation
 * costs array accesses instead of a search through lists. Names become small numbers by way of
 * their Sym index; the row is the faction that views, the column the one viewed. The matrix is
 * shared state, built by the first query that needs it or by Reload. Looking up a name by id and
 * listing all ids or names bypass it and read the table directly.
 */
#include "rules/GameCommon/FactionTable.h"

#include <vector>

#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "rules/GameCommon/Enums.h"
#include "rules/ServiceCommon/TableNames.h"

namespace GameCommon::FactionTable {
namespace {

using ServiceCommon::IESNames::TableNames::Faction;

// Separate bits, because one faction may list the same target as enemy and as friend, and the cell
// then holds both.
enum View : uint8_t { kHostile = 1, kFriendly = 2 };

// Every name in the table has a number, and each faction has a row of views on all names.
struct Factions {
  std::vector<uint16_t> numbers;  // by Sym::Index; 0 is a name that the table doesn't hold
  std::vector<int32_t> ids;       // by number
  std::vector<uint8_t> views;
  // Starts at 1 since number 0 stands for unknown names. Row and column 0 of the matrix are never
  // filled, so an unknown faction gets no view on anybody and nobody has one on it.
  size_t count = 1;

  uint16_t NumberOf(IES::Key faction) const {
    // The table may have been read, and made the name known, after the key was looked up.
    const Sym name = faction.Name() ? faction.Name() : Sym::Find(faction.Text());
    return name.Index() < numbers.size() ? numbers[name.Index()] : 0;
  }
  uint16_t Add(Sym name) {
    if (name.Index() >= numbers.size()) numbers.resize(name.Index() + 1);
    uint16_t& number = numbers[name.Index()];
    if (!number) number = static_cast<uint16_t>(count++);
    return number;
  }
};
Factions factions;

bool Init() {
  // Filled views are the mark that the table has been read. A failed attempt leaves them empty, so
  // the next query tries again.
  if (!factions.views.empty()) return true;
  const auto table = IES::IESTableManager::GetTable(Faction);
  if (!table || !table->Count()) {
    Logger::Log::Fatal("FactionTable", "FactionTable is Empty. check the \"faction.xml\"");
    return false;
  }
  struct Listed {
    uint16_t faction, target;
    View view;
  };
  // The pairs are collected first because the width of the matrix is known only after every name
  // has its number.
  std::vector<Listed> all;
  for (const auto row : table->Rows()) {
    const uint16_t faction = factions.Add(Sym(row->ClassName()));
    for (const Str& name : GetStringArray(*row, "EnemyFactions")) all.push_back({faction, factions.Add(Sym(name)), kHostile});
    for (const Str& name : GetStringArray(*row, "FriendFactions")) all.push_back({faction, factions.Add(Sym(name)), kFriendly});
  }
  factions.views.resize(factions.count * factions.count);
  // With a count of 4, faction 2 listing target 3 sets cell 2 * 4 + 3 = 11. The opposite view,
  // cell 3 * 4 + 2 = 14, stays as it is.
  for (const Listed& listed : all) factions.views[listed.faction * factions.count + listed.target] |= listed.view;
  // Names that are only listed by others and have no row of their own keep -1, and so does number
  // 0, which makes GetFactionID give -1 for unknown names.
  factions.ids.assign(factions.count, -1);
  for (const auto row : table->Rows()) factions.ids[factions.NumberOf(row->ClassName())] = row->ClassId();
  return true;
}

uint8_t ViewOf(IES::Key faction, IES::Key target) {
  if (!Init()) return 0;
  return factions.views[factions.NumberOf(faction) * factions.count + factions.NumberOf(target)];
}

}  // namespace

bool Reload() {
  // The old matrix is dropped before reading. If that fails, nothing of it remains, and the
  // queries find no views until a later attempt succeeds.
  factions = {};
  return Init();
}

bool IsHostile(IES::Key faction, IES::Key target_faction) { return ViewOf(faction, target_faction) & kHostile; }
bool IsFriendly(IES::Key faction, IES::Key target_faction) { return ViewOf(faction, target_faction) & kFriendly; }

Relation GetRelation(IES::Key faction, IES::Key targetFaction) {
  // A faction is its own friend whatever the table says, even if the table doesn't hold it. Names
  // are compared only if the first key has one: two different unknown texts would both have a null
  // name and look equal. IsFriendly lacks this shortcut and goes by the lists alone.
  if (faction.Name() ? faction.Name() == targetFaction.Name() : faction.Text() == targetFaction.Text()) return Relation::Friend;
  const uint8_t view = ViewOf(faction, targetFaction);
  return view & kHostile ? Relation::Enemy : view & kFriendly ? Relation::Friend : Relation::Neutral;
}

Str GetFactionName(int32_t faction_id) {
  const auto row = IES::IESTableManager::GetClass(Faction, faction_id);
  return row ? row->ClassName() : "None";
}

int32_t GetFactionID(IES::Key faction_name) { return Init() ? factions.ids[factions.NumberOf(faction_name)] : -1; }

Seq<int32_t> GetFactionIDs() {
  Seq<int32_t> ids(base::empty);
  if (const auto table = IES::IESTableManager::GetTable(Faction)) {
    for (const auto row : table->Rows()) ids.Add(row->ClassId());
  }
  return ids;
}

Seq<Str> GetFactionNames() {
  Seq<Str> names(base::empty);
  if (const auto table = IES::IESTableManager::GetTable(Faction)) {
    for (const auto row : table->Rows()) names.Add(row->ClassName());
  }
  return names;
}

}  // namespace GameCommon::FactionTable
