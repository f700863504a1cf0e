/*
 * Fills a map with objects from the rows of a spawn table. Loading turns usable rows into groups
 * with their limits, interval, anchors, condition and property overrides. On an update the manager
 * goes round the groups until one makes a spawn attempt, which ends the round. A group is ready
 * when it has room, its timer has run out and its condition holds; it then picks an anchor and a
 * point near it on the navigation mesh, and creates the object there. Anchor positions are worked
 * out at the first due spawn, not while loading.
 */
#include "zone/Maps/Mongen.h"

#include <algorithm>

#include "base/Numbers.h"
#include "base/Text.h"
#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/ChromeProfileAspect/ChromeProfileManager.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/RAND.h"
#include "foundation/Util/Vec3.h"
#include "zone/Contracts/Enums.h"
#include "zone/Contracts/FOCreationSettings.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Objects/FocSynchronize.h"
#include "zone/Scripting/FieldMapExtensions.h"

namespace ZoneServerLib {

using Logger::Log::Error;

namespace {

const Sym kNpc{"Npc"}, kStaticNpc{"StaticNpc"}, kCollectingResource{"CollectingResource"}, kFaction{"Faction"}, kAnchorPos{"AnchorPos"},
    kAnchorDir{"AnchorDir"};

// Whether the column of a group's row belongs to the group rather than to its objects.
bool IsOfGroup(Sym name) {
  static const Sym names[] = {Sym("SpawnClassName"),  Sym("AnchorList"),  Sym("RespawnIntervalRange"),
                              Sym("ConcurrentLimit"), Sym("RandomAngle"), Sym("SpawnRange"),
                              Sym("Script"),          Sym("Name")};
  return std::find(std::begin(names), std::end(names), name) != std::end(names);
}

// In the client a column of its own counts, if there is one.
Sym LocalColumn(const IESClass& row, bool isLocal, Sym plain, Sym local) { return isLocal && row.ContainsKey(local) ? local : plain; }

}  // namespace

void Mongen::Init(IESClass& baseClass, IESClass& genClass, const Seq<Ptr<IESClass>>& anchorInfoList) {
  static const Sym limit{"ConcurrentLimit"}, localLimit{"ConcurrentLimit_Local"}, totalLimit{"TotalSpawnLimit_Local"},
      interval{"RespawnIntervalRange"}, localInterval{"RespawnIntervalRange_Local"};
  const bool isLocal = map_.GetEngine()->IsLocal();
  const bool isLiving = genClass.Category() == kNpc || genClass.Category() == kCollectingResource;

  spawnIdspace_ = baseClass.Idspace();
  spawnClassName_ = baseClass.ClassName();
  overridingProperties_ = Ref<IESObject>::New();
  for (const auto& [name, value] : genClass.GetEnumerator())
    if (!IsOfGroup(name)) overridingProperties_->Set(name, value);

  concurrentLimit_ = genClass.GetIntOrDefault(LocalColumn(genClass, isLocal, limit, localLimit));
  // A row without a limit, or with 0, means one object, except for Npc and CollectingResource,
  // where 0 stands and nothing spawns.
  if (concurrentLimit_ == 0 && !isLiving) concurrentLimit_ = 1;
  totalSpawnLimit_.reset();
  if (isLocal && genClass.ContainsKey(totalLimit) && (spawnIdspace_ == kNpc || spawnIdspace_ == kCollectingResource))
    totalSpawnLimit_ = genClass.GetInt(totalLimit);
  totalSpawnCount_ = 0;
  nextSpawnTime_ = respawnTimer_ = 0;
  if (const Sym column = LocalColumn(genClass, isLocal, interval, localInterval); genClass.ContainsKey(column))
    respawnInterval_ = GetDoubleRange(genClass, column);
  spawnRange_ = static_cast<float>(genClass.GetOrDefault("SpawnRange"));
  anchors_ = anchorInfoList;
  anchorPositions_.clear();
  propertyName_ = genClass.GetStringOrDefault("ConditionName");
  propertyValue_ = genClass.GetStringOrDefault("ConditionValue");
  predicate_ = genClass.GetStringOrDefault("ConditionPredicate");
  anchorSelection_ = genClass.GetEnumOrDefault("AnchorSelection", AnchorSelection::Rotate);
}

void Mongen::InitAnchorPositions() {
  for (const auto anchor : anchors_) {
    const Vec3 place = GetVec3(*anchor, kAnchorPos);
    // The slot is added before the search and stays, empty, if that fails, so that positions and
    // anchors keep the same indexes.
    PathFinder::NavigationPoint& nearest = anchorPositions_.emplace_back().emplace();
    if (map_.CalcNearNavPointUnsafe({place, 0}, nearest)) continue;
    anchorPositions_.back().reset();
    Error("Mongen",
          "앵커 위치가 유효하지 않습니다.\n수정해주시기 바랍니다.\nzoneName {0}, anchorGroup {1}, pos {2}. Nobody can walk at this anchor.",
          map_.Name(), anchor->Group(), place);
  }
}

bool Mongen::OnUpdate(double deltaTime) {
  // A full group returns before its timer advances, so the wait for a replacement starts when a
  // place becomes free and not when the last object was made.
  if (concurrentCount_ >= concurrentLimit_ || (totalSpawnLimit_ && totalSpawnCount_ >= *totalSpawnLimit_)) return false;
  respawnTimer_ += deltaTime;
  // The wait must be exceeded, not just reached: with a wait of 10 and steps of 5 the timer passes
  // at 15. The wait of a new group is 0, so it is due at its first update with time in it.
  if (nextSpawnTime_ >= respawnTimer_) return false;
  if (anchorPositions_.empty()) InitAnchorPositions();
  // The timer isn't reset here, so a group whose condition fails stays due and needs no new wait
  // once it holds.
  if (anchors_.empty() || !IsValidCondition()) return false;
  respawnTimer_ = 0;
  nextSpawnTime_ = GetRandomRespawnTime();

  // An anchor off the mesh counts as used, too, so that the next anchor gets its turn.
  const size_t anchor = SelectAnchor();
  lastAnchor_ = anchor;
  // False lets the manager go on to the next group in the same update; no count has changed yet.
  if (!anchorPositions_[anchor]) return false;
  PathFinder::NavigationPoint place;
  if (!map_.FindRandomPointAroundCircle(*anchorPositions_[anchor], spawnRange_, place)) {
    place = *anchorPositions_[anchor];
    Error("Mongen", "not valid position in NavMesh. zoneName {0}, posToSpawn {1}", map_.Name(), place);
  }
  // An attempt takes a place, whether or not something comes of it.
  ++concurrentCount_;
  ++totalSpawnCount_;
  if (spawnIdspace_ != kNpc && spawnIdspace_ != kCollectingResource && spawnIdspace_ != kStaticNpc) {
    Error("Mongen", "Invalid idspace :{0}", spawnIdspace_);
  } else if (const auto made = GenerateNpcOrStaticNpc(place, anchors_[anchor]->GetOrDefault(kAnchorDir))) {
    // The link is weak, so an object doesn't keep a cleared group alive.
    made->Generator = weak_from_this();
  }
  return true;
}

// A group with an incomplete condition is unrestricted. Strings know only eq and ne; numbers are
// compared as integers, so with ge a property of 5 passes a value of 3. An unknown predicate, or a
// property that is neither string nor number, fails.
bool Mongen::IsValidCondition() const {
  if (propertyName_.empty() || propertyValue_.empty() || predicate_.empty()) return true;
  const IESProperty property = map_.GetPropertyOrEmpty(propertyName_);
  if (property.Type() == IES::ValueType::String)
    return predicate_ == "eq" ? property.GetString() == propertyValue_ : predicate_ == "ne" && property.GetString() != propertyValue_;
  if (!property.IsNumber()) return false;
  double number = 0;
  TryParse(propertyValue_, number);
  const int32_t a = ToInt(property.Get()), b = ToInt(number);
  return predicate_ == "eq"   ? a == b
         : predicate_ == "ne" ? a != b
         : predicate_ == "gt" ? a > b
         : predicate_ == "lt" ? a < b
         : predicate_ == "ge" ? a >= b
                              : predicate_ == "le" && a <= b;
}

double Mongen::GetRandomRespawnTime() const {
  double rate = 0;
  if (const auto boss = map_.FieldBossInfo(); boss->FieldBossEnable)
    if (const auto phase = IES::IESTableManager::GetClass("FieldBossSPK", Format("Phase{0}", std::min(1, boss->SPKPhase))))
      rate = phase->GetIntOrDefault("RegenRate") / 100.0;
  // The rate stretches both ends of the range: with a RegenRate of 50, a range of 10 to 20 becomes
  // 15 to 30. Without an enabled boss or a matching phase row the rate is 0 and the range stands.
  return Util::RAND::Range(respawnInterval_.min * (1 + rate), respawnInterval_.max * (1 + rate));
}

size_t Mongen::SelectAnchor() const {
  switch (anchorSelection_) {
    case AnchorSelection::Rotate:
      // With three anchors the turns go 0, 1, 2, 0. The caller must rule out an empty list, as a
      // remainder by 0 is undefined.
      return lastAnchor_ ? (*lastAnchor_ + 1) % anchors_.size() : 0;
    case AnchorSelection::Randomize:
      return Util::RAND::RangeInt(0, static_cast<int32_t>(anchors_.size()));
  }
  return 0;
}

Ptr<FieldObject> Mongen::GenerateNpcOrStaticNpc(const PathFinder::NavigationPoint& posToSpawn, double dirToSpawn) {
  const ChromeProfileAspect::ChromeProfileAttribute profile("Mongen", "GenerateNpcOrStaticNpc");
  FOCreationSettings settings;
  settings.OverridingPropertiesEarly = Ptr(overridingProperties_.get());
  const auto row = IES::IESTableManager::GetClass(spawnIdspace_, spawnClassName_);
  const auto made = FieldMapExtensions::AddFieldObject(map_, spawnIdspace_, row, {posToSpawn, dirToSpawn}, &settings);
  if (!made) return nullptr;
  if (overridingProperties_->ContainsKey(kFaction))
    if (auto sync = made->Synchronize()) sync->UpdateFactionPacketInfo();
  // A property that the object already has wins; the extension only adds those that are absent.
  if (const Str dialog = row->GetStringOrDefault("DialogExtend"); !dialog.empty())
    if (const auto extension = IES::IESTableManager::GetClass("DialogExtend", dialog))
      for (const auto& [name, value] : extension->GetEnumerator())
        if (!made->ContainsKey(name)) made->Set(name, value);
  return made;
}

namespace World {

static constexpr std::string_view kLogger = "MongenManager";

void MongenManager::LoadMongen(IESTable& genTable) {
  ClearMongens();
  idspace_ = genTable.Id;
  fileName_ = genTable.FileName;
  for (const auto row : genTable.Rows()) {
    if (row->Category() == "Apc") continue;
    try {
      LoadMongen(genTable, *row);
    } catch (const std::exception& error) {  // of a value that can't be read: the land does without that group
      Error(kLogger, "{0} - {1} at {2}", row->ClassName(), error.what(), genTable.FileName);
    }
  }
}

void MongenManager::LoadMongen(IESTable& genTable, IESClass& genCls) {
  const Str& idspace = genCls.Category();
  // These rows describe no spawn; anchors are reached through the groups that name them in
  // AnchorList.
  if (Contains(idspace, "Action_") || idspace == "Anchor" || idspace == "OffMeshLink") return;
  if (!IES::IESTableManager::Contains(idspace))
    return Error(kLogger, "{0} - Invalid Table Name - {1} at {2}", genCls.ClassName(), idspace, genTable.FileName);
  const Str name = genCls.GetString("SpawnClassName");
  const auto base = IES::IESTableManager::GetClass(idspace, name);
  if (!base) return Error(kLogger, "{0} - Invalidate Monster Spawn - {1}.{2} at {3}", genCls.ClassName(), idspace, name, genTable.FileName);
  if (map_.GetEngine()->IsLocal() && !base->GetBoolOrDefault("IsLocalGen", true)) return;

  Seq<Ptr<IESClass>> anchors{empty};
  for (const Str& group : GetStringArray(genCls, "AnchorList")) {
    if (!genTable.ContainsByGroup(group)) {
      Error("Spawn", "Empty AnchorGroup {0}", group);
      // An unknown anchor group doesn't drop the row. If no anchor is left at all, the group is
      // still added, but its OnUpdate doesn't spawn.
      continue;
    }
    for (const auto anchor : genTable.GetByGroup(group)) anchors.Add(anchor);
  }
  // The group must be owned by a shared pointer, or weak_from_this in its OnUpdate would give an
  // empty link.
  const auto mongen = std::make_shared<Mongen>(map_);
  mongen->Init(*base, genCls, anchors);
  Add(mongen);
}

void MongenManager::ClearMongens() {
  mongens_.clear();
  fileName_ = idspace_ = {};
}

void MongenManager::OnUpdate(double dtSec) {
  const ChromeProfileAspect::ChromeProfileAttribute profile("MongenManager", "OnUpdate");
  // The size is read again on each pass, so the remainder below stays valid if the list shrinks or
  // empties meanwhile.
  for (size_t i = 0; i < mongens_.size(); ++i) {
    const size_t index = (lastUpdateIndex_ + i) % mongens_.size();
    // It may change the groups.
    const auto mongen = mongens_[index];
    if (!mongen->OnUpdate(dtSec)) continue;
    // The next update starts with this same group, so one whose interval is 0 can fill up to its
    // limit before the others get a turn.
    lastUpdateIndex_ = index;
    return;
  }
}

}  // namespace World

}  // namespace ZoneServerLib
