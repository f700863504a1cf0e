// The player's mails, in three boxes.
#pragma once

#include "base/Enum.h"
#include "base/Seq.h"
#include "client/Fwd.h"
#include "client/PropertyChanged.h"

namespace ClientLib::Family {

class MailInventory : public PropertyChanged {
 public:
  ENUM(EType, int32_t, Character, Family, Market);

  void Load(EType type, const Seq<ServiceCommon::Util::MailInfo>& mailList) {}
  void Remove(EType type, const Seq<uint64_t>& guids) {}
  void Clear() {}
};

}  // namespace ClientLib::Family
