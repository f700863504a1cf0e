// Records of stored things that are made of others.
#include "services/WebGameService/StoredCharacter.h"
#include "services/WebGameService/StoredFamily.h"
#include "services/WebGameService/StoredItem.h"

namespace WebGameService::Contracts::Models::Persistency {

// Builds two stored records from others: a character copied whole and then cleared of its times
// and place, and a companion read from a generic object's properties.
CharInfoWithCT CharInfoWithCT::Create(const BasicCharInfo& basic, Str customize) {
  CharInfoWithCT info{basic, customize};
  info.CreateTime = info.LastLoginTime = {};
  info.ZoneId = 0;
  info.PosX = info.PosY = 0;
  return info;
}

// AccountIdx and FollowCharIdx stay 0; the status is narrowed to 16 bits.
DbCompanionInfo::DbCompanionInfo(const DbIESObject& iesObj)
    : ClassId(iesObj.ClassId),
      Level(iesObj.Props["level"]),
      Exp(iesObj.Props["exp"]),
      Status(static_cast<int16_t>(iesObj.Props["status"])) {}

}  // namespace WebGameService::Contracts::Models::Persistency
