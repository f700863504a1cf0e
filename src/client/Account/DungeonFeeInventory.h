// How often the family can still enter the dungeons of each category, and have that reset.
#pragma once

#include "base/Func.h"
#include "base/OrderedMap.h"
#include "base/Ref.h"
#include "base/Seq.h"
#include "client/PropertyChanged.h"
#include "services/WebGameService/Fwd.h"

namespace ClientLib::Family {

// Tells of "CurFee" and "ResettableCount".
class DungeonFee final : public PropertyChanged {
 public:
  const int32_t CategoryId;
  const int32_t MaxFee;

  // Of a row of the table "DungeonCategory". Nothing may be entered without one.
  explicit DungeonFee(int32_t categoryId);
  // The fee and the resets that are left.
  int32_t CurFee() const { return MaxFee - usedFee_; }
  int32_t ResettableCount() const { return maxResettableCount_ - resetCount_; }
  void SetUsedFee(int32_t usedFee);
  void SetResetCount(int32_t resetCount);

 private:
  const int32_t maxResettableCount_;
  int32_t usedFee_ = 0, resetCount_ = 0;
};

struct DungeonFeeInvenChangedEventArgs {
  int32_t CategoryId = 0;
  int32_t CurFee = 0, ResetCount = 0;  // what is left
};

class DungeonFeeInventory {
 public:
  using Fees = OrderedMap<int32_t, Ref<DungeonFee>>;

  base::Event<const DungeonFeeInvenChangedEventArgs&> ChangedEventHandler;

  // Makes an unspent fee for each row of the table.
  void Init();
  // Categories that aren't listed stay as they are.
  void Load(const Seq<WebGameService::Contracts::Models::Persistency::DbFamilyDungeonFee>& feeList);
  void UpdateUsedFee(int32_t categoryId, int32_t usedFee);
  void UpdateResetCount(int32_t categoryId, int32_t resetCount);
  void Clear() { feeList_.clear(); }

  const Fees& All() const { return feeList_; }
  // The fee of a category; a new, unspent one if there is none yet.
  Ref<DungeonFee> GetDungeonFee(int32_t categoryId) const;
  // The first that fits, or null.
  Ref<DungeonFee> GetDungeonFee(const Func<bool(const DungeonFee&)>& pred) const;

 private:
  DungeonFee& Fee(int32_t categoryId);
  void OnFeeChanged(const DungeonFee& fee);

  Fees feeList_;
};

}  // namespace ClientLib::Family
