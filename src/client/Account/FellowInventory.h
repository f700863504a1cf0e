// The family's fellows: partners that are sent out on the tasks of the house, and of which one walks with the player.
#pragma once

#include "base/DateTime.h"
#include "base/Enum.h"
#include "base/OrderedMap.h"
#include "base/Seq.h"
#include "client/PropertyChanged.h"
#include "data/IES/IESClass.h"
#include "services/WebGameService/Fwd.h"

namespace ClientLib::Family {

class FamilyInfo;

// Tells of "Level", "Rank", "Stamina", "Locked", "Exp", "Equip", "RankUpCost" and "Status".
class FellowItem final : public PropertyChanged {
 public:
  explicit FellowItem(Ptr<IES::IESClass> row) : BaseClass(row) {}

  const Ptr<IES::IESClass> BaseClass;  // in "Fellow"
  int32_t FOHandle = 0;                // of its field object, while it walks with the player
  Str RankUpCostItem;                  // the class name of the family item that the next rank costs
  OrderedMap<Str, double> Status;      // by the stats' names

  int32_t ClassId() const { return BaseClass->ClassId(); }
  int32_t Grade() const { return BaseClass->GetIntOrDefault("Grade", 1); }
  int32_t MaxStamina() const { return BaseClass->GetIntOrDefault("MaxStamina"); }
  // The abilities that its rank has unlocked.
  Seq<Str> Abilities() const;

  int32_t Level() const { return level_; }
  void Level(int32_t value) { SetField(level_, value, "Level"); }
  int32_t Rank() const { return rank_; }
  void Rank(int32_t value) { SetField(rank_, value, "Rank"); }
  // A resting fellow gains a point each "ResumeStamina" seconds; this raises no event.
  int32_t Stamina() const { return StaminaAt(DateTime::UtcNow()); }
  int32_t StaminaAt(DateTime now) const;
  void Stamina(int32_t value);
  int32_t Exp() const { return exp_; }
  void Exp(int32_t value) { SetField(exp_, value, "Exp"); }
  // Busy with a task.
  bool Locked() const { return locked_; }
  void Locked(bool value) { SetField(locked_, value, "Locked"); }
  // Stays with a hero: in the field at his side, and at home, too.
  bool Equip() const { return equip_; }
  void Equip(bool value);
  int32_t RankUpCost() const { return rankUpCost_; }
  void RankUpCost(int32_t value) { SetField(rankUpCost_, value, "RankUpCost"); }

 private:
  int32_t level_ = 0, rank_ = 0, stamina_ = 0, exp_ = 0, rankUpCost_ = 0;
  DateTime restsSince_;
  bool locked_ = false, equip_ = false;
};

// A fellow's stat at that rank and level, with those common abilities that the rank has unlocked, each rounded up.
double FellowStatAt(const IES::IESClass& fellow, int32_t rank, int32_t level, std::string_view stat);

// How much of what its next rank costs the family has.
int32_t RankUpItemCount(const FamilyInfo& family, const FellowItem& fellow);

// Tells of "EquipFellowId".
class FellowInventory : public PropertyChanged {
 public:
  using FellowData = WebGameService::Contracts::FellowData;
  ENUM(EChanged, int32_t, Load, Add, Update);

  base::Event<EChanged, int32_t> InvenChanged;  // the change, and the class id

  // Fellows that the tables don't know are logged and left out.
  void Load(const Seq<FellowData>& fellowList);
  // Makes a new fellow if there is none yet.
  void Update(const FellowData& data, int32_t foHandle);
  // The one that walks with the player; 0 and 0 for none.
  void Equip(int32_t fellowId, int32_t foHandle);
  int32_t EquipFellowId() const { return equipFellow_; }
  Ref<FellowItem> EquipFellow() const { return GetFellowData(equipFellow_); }
  int32_t EquipFellowHandle() const;
  // Null if the family doesn't have it.
  Ref<FellowItem> GetFellowData(int32_t classId) const;
  // In the order in which they came.
  const OrderedMap<int32_t, Ref<FellowItem>>& All() const { return fellows_; }
  // Leaves the handle of the fellow that walks with the player as it is.
  void Clear() { fellows_.clear(); }

 private:
  void Set(const FellowData& data, int32_t foHandle);

  OrderedMap<int32_t, Ref<FellowItem>> fellows_;
  int32_t equipFellow_ = 0;
};

}  // namespace ClientLib::Family
