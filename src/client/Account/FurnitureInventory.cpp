/*
 * Keeps the family's furniture under several indexes that all refer to the same pieces: by guid,
 * class, place, type and ability. Adding and removing must touch each index that holds the piece,
 * while a move changes only the one by place. Events fire after the indexes are up to date, so
 * handlers can look pieces up at once. Offered tasks are loaded after a whole batch is in, and the
 * time queries at the end work from the lists of products and facilities.
 */
#include "client/Account/FurnitureInventory.h"

#include <algorithm>

#include "base/Dict.h"
#include "client/Account/FamilyInfo.h"
#include "client/Session/Client.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "rules/ServiceCommon/BarrackUtil.h"
#include "services/WebGameService/Furniture.h"

namespace ClientLib::Family {

namespace BarrackUtil = ServiceCommon::Util::BarrackUtil;
using Logger::Log::Error;

namespace {

constexpr char kLogger[] = "FurnitureInventory";

// Null, with a line in the log, for a class that the tables don't know.
Ref<Furniture> Create(const Furniture::Record& record) {
  const auto row = IES::IESTableManager::GetClass("Furniture", record.ClassId);
  if (!row) {
    Error(kLogger, "not found furniture : {0}", record.ClassId);
    return nullptr;
  }
  // These tests follow the same order as the choice of a piece's Type, so that object and Type
  // agree. A premium piece gets no Type of its own and counts as Furniture or Surface.
  if (row->Category() == BarrackUtil::Facility) return Ref<Facility>::New(record, row);
  if (row->Category() == BarrackUtil::Product) return Ref<Product>::New(record, row);
  if (row->GetBoolOrDefault("Premium")) return Ref<LeveledFurniture>::New(record, row);
  return Ref<Furniture>::New(record, row);
}

Dict<Str, int32_t> Properties(const Client& client) { return Dict<Str, int32_t>(client.FamilyData->Props()); }

// An exception from the task rules ends the work on this facility only, so the rest of the batch
// still gets its tasks. Without a row for its level, a facility is offered none.
void LoadTasks(const Dict<Str, int32_t>& properties, Facility& facility) try {
  if (const auto level = facility.GetCurrentLevelTable()) facility.LoadTask(BarrackUtil::GetTask(properties, *facility.IES, *level->IES));
} catch (const std::exception& error) {
  Error(kLogger, "tasks of {0} - {1}", facility.IES->ClassName(), error.what());
}

// Goes one way only: locked tasks may open, but open ones aren't locked again and running ones
// aren't touched.
void Unlock(const Dict<Str, int32_t>& properties, Facility& facility) {
  for (const auto& [classId, task] : facility.TaskList())
    if (task->Type == ETaskType::Lock && !BarrackUtil::TaskLockCheck(*task->IES, facility.Level, properties))
      task->Type = ETaskType::Unlock;
}

template <class T>
void Drop(std::vector<Ref<T>>& list, const Furniture& piece) {
  // Compares addresses, so a piece that isn't in the list changes nothing and Remove can try every
  // list.
  std::erase_if(list, [&](const Ref<T>& each) { return each.get() == &piece; });
}

void Earliest(std::optional<DateTime>& held, DateTime offered) {
  if (!held || offered < *held) held = offered;
}
void Latest(std::optional<DateTime>& held, DateTime offered) {
  if (!held || offered > *held) held = offered;
}

}  // namespace

// Adding, removing and moving pieces of furniture.

Ref<Furniture> FurnitureInventory::Add(const Record& record) {
  // A guid that is already held keeps its old piece, and the record is dropped without an event.
  if (pieces_.Find(record.Guid)) return nullptr;
  const auto piece = Create(record);
  if (!piece) return nullptr;
  pieces_[piece->Guid] = piece;
  if (!piece->Location.empty()) byLocation_[piece->Location][piece->Guid] = piece;
  byClass_[record.ClassId].push_back(piece);
  byType_[static_cast<int32_t>(piece->Type)].push_back(piece);
  // Facilities and products also answer AsLeveled, so that test must come last or they would be
  // listed as premium.
  if (const auto facility = piece->AsFacility()) {
    facilities_.push_back(facility);
  } else if (const auto product = piece->AsProduct()) {
    products_.push_back(product);
  } else if (const auto premium = piece->AsLeveled()) {
    premiums_.push_back(premium);
  }
  return piece;
}

void FurnitureInventory::AddAll(Client& parent, const Seq<Record>& list, bool tellOfEach) {
  const auto properties = Properties(parent);
  std::vector<Ptr<Facility>> added;
  for (const Record& record : list) {
    const auto piece = Add(record);
    if (!piece) continue;
    if (const auto facility = piece->AsFacility()) added.push_back(facility);
    if (tellOfEach) OnFurnituresChanged(EChange::Add, piece->Guid);
  }
  // Handlers of the Add events above run before this, when a new facility has only the running
  // tasks from its record.
  for (const auto facility : added) LoadTasks(properties, *facility);
}

void FurnitureInventory::Load(Client& parent, const Seq<Record>& furnitures) {
  Clear();
  // A null list leaves the inventory empty and raises no event; an empty list does raise Load.
  if (furnitures.IsNull()) return;
  AddAll(parent, furnitures, false);
  OnFurnituresChanged(EChange::Load, 0);
}
void FurnitureInventory::Add(Client& parent, const Seq<Record>& list) { AddAll(parent, list, true); }

bool FurnitureInventory::Remove(uint64_t guid) {
  // This reference keeps the piece alive while the indexes let go of it, as the calls below still
  // read its place, class and type.
  const auto piece = GetByGuid(guid);
  if (!piece) return false;
  pieces_.Remove(guid);
  if (auto* there = byLocation_.Find(piece->Location)) there->Remove(guid);
  Drop(byClass_[piece->IES->ClassId()], *piece);
  Drop(byType_[static_cast<int32_t>(piece->Type)], *piece);
  Drop(facilities_, *piece);
  Drop(products_, *piece);
  Drop(premiums_, *piece);
  OnFurnituresChanged(EChange::Remove, guid);
  return true;
}

void FurnitureInventory::ChangeLocation(uint64_t guid, const Str& newLocation) {
  const auto piece = GetByGuid(guid);
  if (!piece) return;
  // Must come before the new location is set, because the old one is the key under which the piece
  // is found.
  if (auto* there = byLocation_.Find(piece->Location)) there->Remove(guid);
  piece->Location = newLocation;
  byLocation_[newLocation][guid] = piece;
  // A product starts to fill from zero after each move, into the house or out of it.
  if (const auto product = piece->AsProduct()) product->Reset();
  OnFurnituresChanged(EChange::Location, guid);
}

void FurnitureInventory::Clear() {
  pieces_.clear();
  byClass_.clear();
  byLocation_.clear();
  for (Pieces& pieces : byType_) pieces.clear();
  facilities_.clear();
  products_.clear();
  premiums_.clear();
}

Ref<Furniture> FurnitureInventory::GetByGuid(uint64_t guid) const {
  const auto* piece = pieces_.Find(guid);
  return piece ? *piece : nullptr;
}
Ref<Furniture> FurnitureInventory::FirstByClassId(int32_t classId, const Str& location) const {
  for (const auto& piece : GetListByClassId(classId))
    if (piece->Location == location) return piece;
  return nullptr;
}
const FurnitureInventory::Pieces& FurnitureInventory::GetListByClassId(int32_t classId) const {
  // Shared by all misses, so that the returned reference stays valid after the call.
  static const Pieces none;
  const auto* pieces = byClass_.Find(classId);
  return pieces ? *pieces : none;
}
const FurnitureInventory::PiecesByGuid& FurnitureInventory::GetByLocation(const Str& location) const {
  static const PiecesByGuid none;
  const auto* pieces = byLocation_.Find(location);
  return pieces ? *pieces : none;
}

int32_t FurnitureInventory::GetPackagePurchaseCount(int32_t furnitureShopId) const {
  const auto* count = purchases_.Find(furnitureShopId);
  return count ? *count : 0;
}

// Tasks.

void FurnitureInventory::RefreshTask(Client& parent) {
  const auto properties = Properties(parent);
  for (const auto& facility : facilities_) Unlock(properties, *facility);
}
void FurnitureInventory::RefreshTask(Client& parent, Facility& facility) { Unlock(Properties(parent), facility); }

// Times.

FurnitureInventory::ProductTimes FurnitureInventory::GetProductTimes() const {
  ProductTimes times;
  for (const auto& product : products_) {
    if (!product->IsInBarrack()) continue;
    const Str group = product->IES->Group();
    if (product->IsLevelUp) {
      Earliest(times.LevelUpEnd, product->LevelUpEndTime);
    } else if (product->GetCurrentLevelTable() && (group == "Grain" || group == "Fruit" || group == "Meat")) {
      int32_t& seconds = times.SecondsByGroup[group];
      // A group counts as full when its slowest product is: two of "Grain" with 300 and 900
      // seconds left give 900.
      seconds = std::max(seconds, product->SecondsUntilFull());
    }
  }
  return times;
}

void FurnitureInventory::RefreshReddotInvoke() {
  const DateTime now = DateTime::UtcNow();
  auto [first, secondsByGroup] = GetProductTimes();
  // A group that is already full has 0 seconds left and so gives the present moment.
  for (const auto& [group, seconds] : secondsByGroup) Earliest(first, now.AddSeconds(seconds));
  std::optional<DateTime> taskEnd, cookEnd;
  for (const auto& facility : facilities_) {
    if (!facility->IsInBarrack()) continue;
    const Str type = facility->IES->GetStringOrDefault("FacilityType");
    if (facility->IsLevelUp) {
      Earliest(first, facility->LevelUpEndTime);
    } else if (type == "Task" || type == "Cook") {
      // A listed run can lack data if its task was locked when the run was added.
      for (const auto& [guid, task] : facility->ProgressList())
        if (task->ProgressData) Latest(type == "Task" ? taskEnd : cookEnd, task->ProgressData->EndTime);
    }
  }
  // Each kind waits for its last run, then the earlier kind wins: tasks ending at 10:00 and 10:30
  // and cooking at 10:20 give 10:20.
  for (const auto& end : {taskEnd, cookEnd})
    if (end) Earliest(first, *end);
  ReddotInvokeTime = first.value_or(DateTime::MaxValue);
}

std::optional<DateTime> FurnitureInventory::GetProductsLastCompleteTime() const {
  auto [first, secondsByGroup] = GetProductTimes();
  // Full groups are skipped, since their moment has come; the end of an upgrade is kept even if it
  // has passed.
  for (const auto& [group, seconds] : secondsByGroup)
    if (seconds > 0) Earliest(first, DateTime::UtcNow().AddSeconds(seconds));
  return first;
}

std::optional<DateTime> FurnitureInventory::GetLastCompleteTime(std::string_view facilityType) const {
  // One value serves both rules, so order matters. An upgrade ending at 10:00 followed by a run
  // ending at 10:30 gives 10:30; with the facilities swapped, the result is 10:00. Upgrades count
  // for facilities of every type.
  std::optional<DateTime> held;
  for (const auto& facility : facilities_) {
    if (!facility->IsInBarrack()) continue;
    if (facility->IsLevelUp) {
      Earliest(held, facility->LevelUpEndTime);
    } else if (facility->IES->GetStringOrDefault("FacilityType") == facilityType) {
      for (const auto& [guid, task] : facility->ProgressList())
        if (task->ProgressData) Latest(held, task->ProgressData->EndTime);
    }
  }
  // A moment that has passed is no longer worth a notice and gives no value.
  return held && *held >= DateTime::UtcNow() ? held : std::nullopt;
}

}  // namespace ClientLib::Family
