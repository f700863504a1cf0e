// A family's cash: what it paid for and what it was given, with the two orders of
// spending them.
#pragma once

#include <cstdint>

#include "rules/ServiceCommon/Services.h"

namespace ServiceCommon {

class FamilyCash {
 public:
  FamilyCash(int32_t payCash, int32_t freeCash) : CurrPayCash(payCash), CurrFreeCash(freeCash) {}

  int32_t CurrPayCash, CurrFreeCash;
  int32_t CurrCash() const { return CurrPayCash + CurrFreeCash; }
  CashSimpleInfo GetInfo() const { return {CurrPayCash, CurrFreeCash}; }

  // compare is a cost, given as a negative number.
  bool IsEnoughPaidCash(int32_t compare) const { return compare + CurrPayCash >= 0; }
  bool IsEnoughFreeCash(int32_t compare) const { return compare + CurrFreeCash >= 0; }

  // Both return the new balance.
  int32_t AddPayCash(int32_t addPay) { return CurrPayCash += addPay; }
  int32_t AddFreeCash(int32_t addFreeCash) { return CurrFreeCash += addFreeCash; }

  // Spends -using of the first kind, then of the second: paid cash first, or free
  // cash first. Does nothing when it is positive or more than there is.
  void VirtualUsing(int32_t using_) { Spend(using_, CurrPayCash, CurrFreeCash, _usingPayCash, _usingFreeCash); }
  void VirtualUsing_1(int32_t using_) { Spend(using_, CurrFreeCash, CurrPayCash, _usingFreeCash, _usingPayCash); }

  // The amounts of the last spending. UsingCash sets them without spending.
  void UsingCash(int32_t payCash, int32_t freeCash) { _usingPayCash = payCash, _usingFreeCash = freeCash; }
  int32_t GetUsingPayCash() const { return _usingPayCash; }
  int32_t GetUsingFreeCash() const { return _usingFreeCash; }

 private:
  static void Spend(int32_t change, int32_t& first, int32_t& second, int32_t& usingFirst, int32_t& usingSecond) {
    const int64_t cost = -int64_t{change};
    if (cost < 0 || int64_t{first} + second < cost) return;
    usingFirst = static_cast<int32_t>(cost < first ? cost : first);
    usingSecond = static_cast<int32_t>(cost - usingFirst);
    first -= usingFirst;
    second -= usingSecond;
  }

  int32_t _usingPayCash = 0, _usingFreeCash = 0;
};

}  // namespace ServiceCommon
