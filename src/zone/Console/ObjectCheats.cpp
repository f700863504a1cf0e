// Commands that create and remove objects on the operator's map.
#include "base/Text.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "data/IES/PropertyDictionaryView.h"
#include "foundation/Util/StringParserNew.h"
#include "navigation/PathFinder/NavInfo.h"
#include "services/WebGameService/StoredItem.h"
#include "zone/Combat/FocNavigator.h"
#include "zone/Console/Cheats.h"
#include "zone/Console/SpawnPlaces.h"
#include "zone/Contracts/FOCreationSettings.h"
#include "zone/Items/FocCraftInventory.h"
#include "zone/Items/FocItemInventory.h"
#include "zone/Objects/FocSynchronize.h"
#include "zone/Scripting/FieldMapExtensions.h"

namespace ZoneServerLib {

// Looks up where a zone spawns a class. The zone's class name is also the name of its own table,
// whose rows hold both spawns and anchors. Only the first row for the class is considered: if it
// has no anchor, the result is empty even if a later row has one.
std::optional<Vec2> Console::GetGenPosition(std::string_view zoneName, std::string_view spawnClassName) {
  const auto zone = IES::IESTableManager::GetClass("Zone", zoneName);
  if (!zone || !IES::IESTableManager::Contains(zone->ClassName())) return std::nullopt;
  const auto table = IES::IESTableManager::GetTable(zone->ClassName());
  for (const auto& row : table->Rows()) {
    if (row->GetStringOrDefault("SpawnClassName") != spawnClassName) continue;
    const auto anchors = IES::GetStringArray(*row, "AnchorList");
    if (anchors.empty()) return std::nullopt;
    // The anchor's name is a group in the same table; the first row of that group gives the place.
    const auto places = table->GetByGroup(anchors[0]);
    if (places.empty()) return std::nullopt;
    // Positions in the table have a height, which the map's flat coordinates leave out.
    return IES::GetVec3(*places[0], "AnchorPos").XZ();
  }
  return std::nullopt;
}

namespace Cheats {

using IES::IESTableManager::GetClass;
using Logger::Log::Error;
using Logger::Log::Warn;

namespace {

constexpr char kModule[] = "CheatHandlerModule", kHandler[] = "CheatHandler";

// The operator's place, with an offset.
std::optional<PosInfo> PlaceBeside(FieldObject& fo, Vec2 offset = {}) {
  PosInfo place;
  if (auto navigator = fo.Navigator()) {
    // The navigator knows the polygon it stands on, so no search of the mesh is needed.
    place.pos = {navigator->AgentPos() + offset.XOY(), navigator->PolyId()};
    return place;
  }
  // Without a navigator, a random point within the object's own radius has to do, and `offset`
  // plays no part.
  if (fo.CurrentMap()->FindRandomPointAroundCircle({fo.Position(), 0}, fo.Radius(), place.pos)) return place;
  Error(kHandler, "Invalid posToCreate");
  return std::nullopt;
}

// Marks what a command creates with its summoner's handle and a "Cheat" property.
IES::PropertyDictionaryView SummonedBy(FieldObject& fo) { return {{"HandleOfSummoner", fo.Handle()}, {"Cheat", "true"}}; }
IES::PropertyDictionaryView SummonedBy(FieldObject& fo, double level) {
  auto properties = SummonedBy(fo);
  properties.Add("Level", level);
  return properties;
}

Ptr<FieldObject> Create(FieldObject& fo, std::string_view type, Ptr<IESClass> row, const PosInfo& place, IES::PropertyDictionaryView early,
                        IES::PropertyDictionaryView late = {}) {
  // The settings point at the two parameters, which live until this call returns; the settings
  // mustn't be kept beyond it.
  FOCreationSettings settings;
  settings.OverridingPropertiesEarly = &early;
  settings.OverridingProperties = &late;
  return FieldMapExtensions::AddFieldObject(*fo.CurrentMap(), type, row, place, &settings);
}

void CreateNpcs(FieldObject& fo, const CheatLine& line, const IES::RowList& rows, int32_t count) {
  // Word 2 is the level, 1 if left out, and word 4 the offset from the operator. A category of 3
  // rows with a count of 2 creates 6 NPCs, all at the same place.
  const Str offset = line.Text(4);
  const auto place = PlaceBeside(fo, offset.empty() ? Vec2() : Util::StringParserNew::ToVec2(offset));
  if (!place) return;
  for (const auto& row : rows)
    for (int32_t i = 0; i < count; ++i) Create(fo, "Npc", row, *place, SummonedBy(fo, line.Real(2, 1)));
}

void CreateBeside(FieldObject& fo, const char* type, std::string_view className) {
  // The marks go in as late properties here, whereas CreateNpcs passes them, with the level, as
  // early ones.
  if (const auto place = PlaceBeside(fo)) Create(fo, type, GetClass(type, className), *place, {}, SummonedBy(fo));
}

// Creates the object as near as the mesh allows.
void CreateAt(FieldObject& fo, const CheatLine& line, const char* type, const IES::PropertyDictionaryView& early,
              const IES::PropertyDictionaryView& late) {
  const auto row = GetClass(type, line.Text(1));
  if (!row) {
    Warn(kModule, "Client Sent '{0}' cheat message, yet could not locate class that account asked. Input was : {1}", line.Command,
         line.Text(1));
    return;
  }
  Vec2 wanted;
  // Bad input throws FormatError; it is caught here so that the warning can show what was typed.
  try {
    wanted = Util::StringParserNew::ToVec2(line.MustText(2));
  } catch (const FormatError&) {
    Warn(kModule, "Client Sent '{0}' cheat message, yet the format of position was not correct. Input was : {1}", line.Command,
         line.Text(2));
    return;
  }
  PosInfo place;
  // The typed position has no height, so the search starts at height 0 and fills in the point on
  // the mesh.
  fo.CurrentMap()->CalcNearNavPoint({wanted, 0}, place.pos);
  Create(fo, type, row, place, early, late);
}

void TakeItems(FieldObject& fo, const CheatAnswer& answer) {
  // The items go in first: they are kept even if the operator has no craft inventory and the
  // function ends below.
  fo.Items()->ReflectionItems(answer.CreatedItems, answer.UpdatedItems, true);
  auto crafts = fo.CraftInventory();
  if (!crafts) return;
  Seq<Str> names{empty};
  // Created and changed items both count, as either list may hold one that teaches a recipe. An
  // item whose class isn't in the table is passed over.
  for (const auto* items : {&answer.CreatedItems, &answer.UpdatedItems})
    for (const auto& item : *items)
      if (const auto row = GetClass("Item", item.ClassId)) names.Add(row->ClassName());
  if (crafts->NeedLearnFromItem(names)) crafts->AddRecipeFromItem(names);
}

}  // namespace

CHEAT(createitem) {
  const int32_t id = Util::StringParserNew::ToIntOrDefault(line.MustText(1));
  const auto row = GetClass("Item", id);
  // Unknown items and those of the "Instant" group are turned down here, before the service is
  // asked to create anything.
  if (!row) return Error(kModule, "createitem error - not found item : {0}", id);
  if (row->GetStringOrDefault("Group") == "Instant") return Warn(kModule, "createitem warn - instant group not support : {0}", id);
  Ask<FocItemInventory>(fo, line, Always, [](FieldObject& owner, auto&, const CheatAnswer& answer) { TakeItems(owner, answer); });
}
ANSWER(createitemat, Always, FocItemInventory) { TakeItems(fo, answer); }

CHEAT(createmonster) {
  IES::RowList rows;
  rows.Add(GetClass("Npc", line.Text(1)));
  CreateNpcs(fo, line, rows, line.Int(3));
}
CHEAT(createnpccategory) { CreateNpcs(fo, line, IES::IESTableManager::GetByCategory("Npc", line.Text(1)), line.Int(3, 1)); }

CHEAT(createallnpcincurrentmap) {
  constexpr double kAround = 5;
  // A set, because the zone's table may list the same NPC for many spawns: ten rows for one class
  // still create one NPC.
  OrderedSet<Str> names;
  for (const auto& row : IES::IESTableManager::GetByCategory(fo.CurrentMap()->ClassName(), "Npc"))
    if (const Str name = row->GetStringOrDefault("SpawnClassName"); !name.empty()) names.Add(name);
  for (const Str& name : names) {
    PosInfo place;
    // Each NPC gets its own random point within 5 of the operator. If none is found, this one is
    // logged and the loop goes on with the next.
    if (!fo.CurrentMap()->FindRandomPointAroundCircle({fo.Position(), 0}, kAround, place.pos)) {
      Error(kHandler, "Invalid posToCreate - {0}", name);
    } else if (const auto npc = Create(fo, "Npc", GetClass("Npc", name), place, SummonedBy(fo, line.Real(2, 1)))) {
      // All of them face the same way; the vector is scaled to length 1 first.
      npc->LookDirection(Vec2(-1, 1).Normalize());
    }
  }
}

// Players stay: one taken off its map would still be connected, and would lose what it has won since the last save.
CHEAT(removefieldobject) {
  FieldMap& map = *fo.CurrentMap();
  if (EqualsIgnoreCase(line.MustText(1), "all")) {
    // Walks a copy, because removing an object changes the map's own list.
    for (const auto& each : std::vector(map.Objects()))
      if (!each->HasTag(EFOTag::PC)) map.RemoveFieldObject(*each, true);
    return;
  }
  const auto target = map.GetFieldObject(line.Int(1));
  if (!target) return;
  auto& object = *target;
  // With "true" the object is put into its dead state instead of being removed. It stays on the
  // map, so this branch takes players too.
  if (EqualsIgnoreCase(line.Text(2), "true")) {
    object.SetStateTrigger(GameCommon::ACTIONFSMSTATE::DEAD);
  } else if (!object.HasTag(EFOTag::PC)) {
    map.RemoveFieldObject(object, true);
  }
}

CHEAT(createstaticnpc) { CreateBeside(fo, "StaticNpc", line.Text(1)); }
CHEAT(createcollectingresource) { CreateBeside(fo, "CollectingResource", line.Text(1)); }
// The level is set early, the name in spawnstaticnpcat late; neither command marks a summoner.
CHEAT(spawnnpcat) { CreateAt(fo, line, "Npc", {{"Level", 1}}, {}); }
CHEAT(spawnstaticnpcat) { CreateAt(fo, line, "StaticNpc", {}, {{"Name", "SpawnedStaticNpc"}}); }

CHEAT(shownpc) {
  // Works as a switch: the present setting is read, then its opposite is set.
  if (auto sync = fo.Synchronize()) sync->ShowNpcAll(!sync->ShowNpcAll());
}
CHEAT(setfieldobjectmsg) {
  const auto target = fo.CurrentMap() ? fo.CurrentMap()->GetFieldObject(line.MustInt(1)) : nullptr;
  if (target) fo.SendMsg(target, line.MustText(2));
}
CHEAT(createfielditem) {
  if (const auto row = GetClass("Item", line.Text(1))) FieldMapExtensions::AddFieldItem(*fo.CurrentMap(), row->ClassId(), fo.Position());
}

}  // namespace Cheats
}  // namespace ZoneServerLib
