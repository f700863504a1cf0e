// Mails as the services list them, as they are sent and as they are stored.
#pragma once

#include <cstdint>

#include "base/DateTime.h"
#include "base/Fields.h"
#include "base/Seq.h"
#include "base/Str.h"

namespace ServiceCommon::Util {

struct MailAttached {
  uint64_t MailGuid{};
  int32_t Type{}, Value{}, Value2{};
  bool IsCharacterScope{};  // belongs to one character, not to the family
  FIELDS(MailGuid, Type, Value, Value2, IsCharacterScope)
};

struct MailBase {
  uint64_t MailGuid{};
  Str Sender, Title;
  Seq<MailAttached> AttachList{empty};
  FIELDS(MailGuid, Sender, Title, AttachList)
};

struct MailInfo : MailBase {
  bool AnyCharacterScope{};  // some attachment belongs to one character
  double RemainTimeSec{};    // until it expires, when it was loaded
  FIELDS_OF(MailBase, AnyCharacterScope, RemainTimeSec)
};

struct MailSentBase : MailBase {
  uint64_t FamilyGuid{};  // the receiver
  int32_t Duration{};     // hours until it expires
  FIELDS_OF(MailBase, FamilyGuid, Duration)
};

struct FamilyMail : MailSentBase {};

struct CharMail : MailSentBase {
  uint64_t CharGuid{};
  FIELDS_OF(MailSentBase, CharGuid)
};

struct DbMailInfo {
  uint64_t MailGuid{};
  Str Sender, Title;
  Str attach;                       // see MailUtil::ConvertToAttach
  DateTime createTime, expireTime;  // local
  FIELDS(MailGuid, Sender, Title, attach, createTime, expireTime)
};

// Goods that come back from the market, sold or not.
struct DbMarketMailInfo {
  uint64_t mailId{}, itemId{};
  uint32_t itemClassId{}, amount{};
  FIELDS(mailId, itemId, itemClassId, amount)
};

}  // namespace ServiceCommon::Util
