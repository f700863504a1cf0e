// Mails as the services list them.
#pragma once

#include <cstdint>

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

}  // namespace ServiceCommon::Util
