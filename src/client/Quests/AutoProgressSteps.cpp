// Makes automatic play's step for an objective: from its row, and from the places that the zone's table gives.
//
// A zone's table is named like the zone. Its rows of the categories "Npc", "StaticNpc" and "CollectingResource" say what
// spawns at which groups of places; all other rows are the places.
#include "client/Account/CraftInventory.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/ProgressTypes.h"
#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "data/IES/TryGet.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/StringParserNew.h"
#include "rules/PureFormula/CraftUtil.h"
#include "rules/PureFormula/ItemUtil.h"

namespace ClientLib {

using IES::IESTableManager::GetClass;
using Shared::AutoProgressData;
using Util::Vec2;
using Type = AutoProgressData::AutoProgressType;
namespace Types = Shared::ProgressTypes;

namespace {

// Steps work on the ground plane, so an anchor's height is dropped and its X and Z become the X
// and Y of the place.
Vec2 PlaceOf(const IESClass& anchor) { return IES::GetVec3(anchor, "AnchorPos").XZ(); }

// Whatever the tables lack is left out.
class Places {
 public:
  // The table stays null if the zone is unknown or has no table of its own. The methods below then
  // find no places, and a step can still be made without them.
  explicit Places(int32_t zoneId) {
    const auto zone = GetClass("Zone", zoneId);
    if (zone && IES::IESTableManager::Contains(zone->ClassName())) table_ = IES::IESTableManager::GetTable(zone->ClassName());
  }

  // Joins spawn rows to places through their groups. If a row for the class lists groups A and B
  // with 3 and 2 anchors, the result has 5 places. Two rows that name the same group give its
  // places twice, since nothing is filtered here. Without a table Spawns is empty, so the loop
  // body never touches it.
  std::vector<Vec2> Of(const Str& className, std::string_view category) const {
    std::vector<Vec2> places;
    for (const auto spawn : Spawns(category))
      if (spawn->GetStringOrDefault("SpawnClassName") == className)
        for (const Str& group : IES::GetStringArray(*spawn, "AnchorList"))
          for (const auto anchor : table_->GetByGroup(group)) places.push_back(PlaceOf(*anchor));
    return places;
  }
  // Looks at rows of every category, unlike Of. The first row with this class decides: if its
  // first group has no anchors, the result is absent and later rows aren't tried.
  std::optional<Vec2> FirstOf(const Str& className) const {
    if (!table_) return std::nullopt;
    for (const auto row : table_->Rows())
      if (row->GetStringOrDefault("SpawnClassName") == className) return FirstPlace(*row);
    return std::nullopt;
  }
  // One place for each group of places with NPCs.
  std::vector<Vec2> OfAllNpcs() const {
    std::vector<Vec2> places;
    // Only the first group of a row counts as its key. Rows with the lists {A, B}, {A} and {B}
    // give two places, the first anchor of A and the first of B; the second row is skipped because
    // A was taken already.
    OrderedSet<Str> groups;
    for (const auto spawn : Spawns("Npc"))
      if (const auto anchors = IES::GetStringArray(*spawn, "AnchorList"); !anchors.empty() && groups.Add(anchors[0]))
        if (const auto place = FirstPlace(*spawn)) places.push_back(*place);
    return places;
  }

 private:
  IES::RowList Spawns(std::string_view category) const { return table_ ? table_->GetByCategory(category) : IES::RowList(); }
  // Needs a table, which both callers have made sure of. Absent if the row lists no group or if
  // its first group has no anchors.
  std::optional<Vec2> FirstPlace(const IESClass& spawn) const {
    const auto groups = IES::GetStringArray(spawn, "AnchorList");
    const auto anchors = groups.empty() ? IES::RowList() : table_->GetByGroup(groups[0]);
    return anchors.empty() ? std::nullopt : std::optional(PlaceOf(*anchors[0]));
  }

  Ptr<IES::IESTable> table_;
};

// Logs and gives null, so that a case can end with it in one return. Where the result is dropped,
// as in FindAll and Talk, it is just a log entry and the step goes on.
Ref<AutoProgressData> Fail(const char* message) {
  Logger::Log::Error("GenerateAutoProgressData", message);
  return nullptr;
}
Ref<AutoProgressData> Invalid() { return Fail("Invalid Data"); }

// Decides both whether a count of 0 is refused and whether the count is copied to the step. A type
// that isn't listed needs a goal.
bool NeedsGoal(Type type) {
  using enum Type;
  switch (type) {
    case TriggerNpc:
    case DungeonClear:
    case EnterZone:
    case Craft:
    case CraftGroup:
    case JobChange:
      return false;
    default:
      return true;
  }
}

// The caller gives the first three members; the trigger and the places are then initialized from
// them, so they must stay declared after them. Without a target zone the places come from the zone
// that the player is in. The client must have a player, because some steps read its class and job
// without a check.
struct Generator {
  const ProgressChecker& checker;
  Client& client;
  const std::optional<int32_t> zoneId;
  const Str trigger = checker.Trigger();
  const Places places{zoneId.value_or(client.ZoneId())};

  // The places of each class that the names give. Names without a row in the table are an error.
  template <class Names>
  bool FindAll(Types::Places& found, const Names& names, const char* table, bool skipsUnknown = false) const {
    // The table's name serves as the spawn category too. A known name without any anchors still
    // gets an entry, with an empty list, so success means that the names are known and not that
    // there is a place to go to. On false, found may be partly filled, and the callers drop the
    // step.
    for (const Str& name : names) {
      if (GetClass(table, name)) {
        found[name] = places.Of(name, table);
      } else if (skipsUnknown) {
        Invalid();
      } else {
        return false;
      }
    }
    return !found.empty() || skipsUnknown;
  }
  // "Target" with or without counts, which the zone minds. Others read it so, too, and the row keeps what was read last.
  std::vector<Str> CountedTargets() const {
    std::vector<Str> names;
    for (const auto& [name, count] : IES::GetStringIntDictionary(checker, "Target")) names.push_back(name);
    return names;
  }
  // By the character's class.
  Str TriggerByJob() const {
    // Empty if the player's class has no entry. Craft then leaves its items empty, and JobChange
    // makes no step.
    const auto byClass = IES::GetStringDictionary(checker, "trigger_job");
    const Str* name = byClass.Find(client.Player->ClassName());
    return name ? *name : Str("");
  }

  template <class Step>
  Ref<Step> KillAnywhere() const {
    const auto step = Ref<Step>::New();
    step->AllNpcAnchors = places.OfAllNpcs();
    return step;
  }

  // The zone's table is asked for the place first, then the objects in view, whose position is
  // where the NPC stands now. If neither knows it, the place stays absent and the step is still
  // made.
  Ref<AutoProgressData> Talk() const {
    const auto step = Ref<Types::TriggerNpc>::New();
    step->IsApc = checker.GetStringOrDefault("FollowApc") == trigger;
    step->TriggerNpcInfo = {trigger, places.FirstOf(trigger)};
    if (!step->TriggerNpcInfo.second) {
      if (const auto npc = client.GetFieldObject([this](FieldObject& fo) { return fo.ClassName() == trigger; })) {
        step->TriggerNpcInfo.second = npc->Position();
      } else if (!step->IsApc && checker.BaseClass->ContainsKey("EventPosition")) {
        Invalid();  // but the event's places lead there
      }
    }
    // The places could fall back on the current zone, but this step is refused without a zone of
    // its own.
    if (!zoneId) return Fail("Invalid Data: Target Zone Not Specified");
    for (const Str& zone : IES::GetStringArray(checker, "FollowApcZone")) step->FollowApcZone.push_back(zone);
    // A row in "Npc" wins over one of the same name in "StaticNpc". If there is neither,
    // DialogExtend keeps its default.
    auto npc = IES::IESTableManager::TryGetClass("Npc", trigger);
    if (!npc) npc = GetClass("StaticNpc", trigger);
    if (npc) step->DialogExtend = npc->GetStringOrDefault("DialogExtend");
    return step;
  }

  Ref<AutoProgressData> Escort() const {
    const auto step = Ref<Types::EscortNpc>::New();
    step->NpcName = trigger;
    // An event position holds a place in X and Y and a range in Z: (120, 40, 25) gives the range
    // 25 here and the place (120, 40) in GenerateAutoProgressData. Both lists are read from the
    // same array in the same order, so equal indexes belong together.
    for (const Util::Vec3& position : IES::GetVec3Array(checker, "EventPosition")) step->Range.push_back(position.Z);
    if (step->Range.empty() && checker.QuestType == "ProtectNpc") step->Range = {3};
    return step;
  }

  // The group's recipes that the player knows, and whose result the player's job can wear.
  Ref<AutoProgressData> CraftOfGroup() const {
    const auto step = Ref<Types::CraftGroup>::New();
    const auto crafts = IES::IESTableManager::GetTable("Craft");
    const auto job = client.Player->JobClass;
    // Without the table or the job the step is made with no items, not refused.
    if (!crafts || !job) return step;
    for (const auto craft : crafts->GetByGroup(trigger)) {
      if (!client.CraftInventory->GetCraftByClassId(craft->ClassId())) continue;
      const auto item = GetClass("Item", PureFormula::CraftUtil::GetCraftFirstResultItem(*craft));
      // These are the class names of craft rows, while the Craft step stores the name from
      // "trigger_job" in the same field.
      if (item && PureFormula::ItemUtil::IsEquipOfJob(*job, *item)) step->CraftItems.push_back(craft->ClassName());
    }
    return step;
  }

  // Fills in what differs by type; the shared fields are set by GenerateAutoProgressData
  // afterwards. Null means no step, and some cases give it without a log entry.
  Ref<AutoProgressData> Make(Type type) const {
    switch (type) {
      case Type::TriggerNpc:
        return Talk();
      case Type::KillAny:
        return KillAnywhere<Types::KillAny>();
      case Type::KillZone:
        return KillAnywhere<Types::KillZone>();
      case Type::KillNpc: {
        if (!IES::IESTableManager::TryGetClass("Npc", trigger)) return Invalid();
        const auto step = Ref<Types::KillNpc>::New();
        step->TargetInfo = {trigger, places.Of(trigger, "Npc")};
        return step;
      }
      case Type::KillGroup: {
        const auto step = Ref<Types::KillGroup>::New();
        // The trigger is a list of names here. One unknown name refuses the whole step, and so
        // does an empty list.
        if (!FindAll(step->TargetInfos, Util::StringParserNew::ToStringArraySafe(trigger), "Npc")) return Invalid();
        return step;
      }
      case Type::GatherStack: {
        const auto step = Ref<Types::GatherStack>::New();
        if (!FindAll(step->KillTargetInfos, CountedTargets(), "Npc")) return Invalid();
        return step;
      }
      case Type::GatherItem: {
        const auto step = Ref<Types::GatherItem>::New();
        // The result is ignored on purpose: unknown targets are logged and left out, and the
        // item's name alone is enough for a step.
        FindAll(step->KillTargetInfos, CountedTargets(), "Npc", true);
        step->ItemClassName = trigger;
        return step;
      }
      case Type::CollectStack: {
        const auto step = Ref<Types::CollectStack>::New();
        if (!FindAll(step->CollectTargetInfos, CountedTargets(), "CollectingResource")) return Invalid();
        return step;
      }
      case Type::EnterZone: {
        const auto zone = GetClass("Zone", trigger);
        if (!zone) return Invalid();
        const auto step = Ref<Types::EnterZone>::New();
        // The trigger names the zone to enter, so the target is set here and the caller must not
        // overwrite it.
        step->TargetZoneId = zone->ClassId();
        return step;
      }
      case Type::EnterRegion:
      case Type::WarpRegion:
        return Ref<Types::EnterRegion>::New();
      case Type::EscortNpc:
        return Escort();
      case Type::DungeonClear: {
        const auto step = Ref<Types::DungeonClear>::New();
        step->DungeonClassName = trigger;
        return step;
      }
      case Type::Craft: {
        const auto step = Ref<Types::Craft>::New();
        if (const Str item = TriggerByJob(); !item.empty()) step->CraftItems = {item};
        return step;
      }
      case Type::CraftGroup:
        return CraftOfGroup();
      case Type::LevelUp:
        return Ref<Types::ItemLevel>::New();
      case Type::JobChange: {
        const Str name = TriggerByJob();
        if (name.empty()) return nullptr;  // any job will do, or another hero's
        const auto job = GetClass("Job", name);
        if (!job) return Invalid();
        const auto step = Ref<Types::JobChange>::New();
        step->JobToChange = job->ClassId();
        return step;
      }
      default:
        return nullptr;
    }
  }
};

// Whether the quest's own places are to be visited first.
bool HasEventPositions(Type type) {
  using enum Type;
  // For the types named here "EventPosition" isn't read, and their steps keep an empty list of
  // event positions.
  return type != GatherItem && type != EnterZone && type != Craft && type != CraftGroup && type != LevelUp && type != JobChange;
}

}  // namespace

// The player is checked before the Generator is built, since that relies on it. Null covers a
// missing player, a row without a trigger type, a missing goal and a step that Make refused.
Ref<AutoProgressData> ProgressChecker::GenerateAutoProgressData() const {
  if (!client_.Player) {
    Logger::Log::Warn("ProgressChecker", "Fail to Generate Auto Progress Data. Player is null");
    return nullptr;
  }
  const auto type = GetTriggerType();
  if (!type) return nullptr;
  const int32_t goal = GetIntOrDefault("trigger_count");
  // A KillNpc row with a count of 0 ends here, while a DungeonClear row with 0 goes on.
  if (goal == 0 && NeedsGoal(*type)) return Fail("Not specified goal");
  const Ref<AutoProgressData> step = Generator{*this, client_, GetTargetZoneId()}.Make(*type);
  if (!step) return nullptr;
  if (*type != Type::EnterZone) step->TargetZoneId = GetTargetZoneId();
  if (NeedsGoal(*type)) step->Goal = goal;
  step->ProgressInfo = {IdSpace(), ClassId()};
  // WarpRegion was made as an EnterRegion step, so its type is changed to match.
  step->ProgressType = *type == Type::WarpRegion ? Type::EnterRegion : *type;
  if (HasEventPositions(*type))
    for (const Util::Vec3& position : IES::GetVec3Array(*this, "EventPosition")) step->EventPositions.emplace_back(position.X, position.Y);
  return step;
}

}  // namespace ClientLib
