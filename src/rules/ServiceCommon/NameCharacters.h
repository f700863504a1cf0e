// Japanese characters that players' texts may hold besides kana, each list in ascending order.
#pragma once

#include <string_view>

namespace ServiceCommon {

extern const std::u16string_view Japanese_Kigou_Sorted;  // symbols
extern const std::u16string_view Japanese_CJK_Sorted;    // kanji

}  // namespace ServiceCommon
