// What has come into the bag, and what became of the thing that was used or upgraded: itemState().NewItemList
#pragma once

#include <vector>

#include "base/DateTime.h"
#include "base/Enum.h"
#include "base/Str.h"
#include "frontend/session/SessionState.h"

namespace UI {

ENUM(ITEM_USE_RESULT, int32_t, SUCCESS, FAILED_NOTFOUND_ITEM, FAILED_INVALID_STATE, FAILED_INVALID_USEALL, FAILED_COOLDOWN_ITEM,
     ABOVE_USAGE_LEVEL, FAILED_TIME_EXPIRED, FAILED_IN_BATTLE_FIELD, FAILED_USABLE, FAILED);
ENUM(RewardPopUpUI, int32_t, WAIT, SUCCESS, SUCCES_RATE_FAIL, FAIL, DISASSEMBLE);

// Things that the player has got, summed up since the list was last emptied.
class ItemLog {
 public:
  struct NewItemInfo {
    Str IdSpace;  // "Item", "FamilyItem", "GameMoney" or "Exp"
    int32_t classId = 0, Count = 0;
  };
  void Add(const Str& idspace, int32_t classId, int32_t count);
  void Clear();
  const std::vector<NewItemInfo>& ItemList() const { return items_; }
  DateTime Time() const { return start_; }

 private:
  std::vector<NewItemInfo> items_;
  DateTime start_ = DateTime::Now();
};

struct NewItemInstance {
  Str IdSpace;  // "Item" or "FamilyItem"
  int32_t classId = 0, Handle = 0, Count = 0;
};

struct ItemState {
  std::vector<NewItemInstance> NewItemList;
  ItemLog NewItemLog;
  bool IsSucceedUsedItem = false;
  ITEM_USE_RESULT ItemUseResponse = ITEM_USE_RESULT::FAILED;
  RewardPopUpUI rewardPopUpUI{};  // what came of the upgrade, once succesCheck is true
  bool succesCheck = false;
  struct {
    int32_t classId = 0, Count = 0;
  } DisassembledItemInfo;
};
inline ItemState& itemState() { return OfSession<ItemState>(); }

}  // namespace UI
