// Notices that the zone sends as a row of "NoticeMsg" with arguments.
#pragma once

#include "base/Seq.h"
#include "base/Str.h"
#include "client/Fwd.h"

namespace ClientLib {

namespace Models::NoticeMsgUtil {
// The text, or an absent one, with a line in the log, if row and arguments don't fit together. An argument may name a
// value of a table: "[Item:Sword]" is the row's name, "[Item:5:Grade]" another of its properties.
Str Parse(Ptr<IES::IESClass> noticeClass, const Seq<Str>& args);
}  // namespace Models::NoticeMsgUtil

namespace Device {
// The saved code of the language, "ko" at first.
Str Language();
}  // namespace Device

}  // namespace ClientLib
