/*
 * Converts a character's appearance between its single string and separate values. The constructor
 * splits off version and hair and keeps the rest as one keyed text, which ToTempInfo takes apart
 * on request. The writers add separators without escaping, so values must not contain a semicolon
 * or colon.
 */
#include "services/WebGameService/Customize.h"

#include <cstdio>

#include "base/Format.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "services/WebGameService/StoredCharacter.h"

namespace WebGameService::Contracts::Models {

CustomizeInfo::CustomizeInfo(std::string_view rawString) {
  // Empty text keeps the defaults: version 0 and no values.
  if (rawString.empty()) return;
  const auto parts = Split(rawString, ';');
  Version = ParseInt32(parts[0]);
  if (parts.size() > 1) CustomizeHairValue = parts[1];
  // The parts are views into rawString, so the pointer difference is the offset of the third one.
  // "2;h1;Skin:1 2 3;Voice:4" thus keeps "Skin:1 2 3;Voice:4" whole, inner semicolon included.
  if (parts.size() > 3) TempVariable = rawString.substr(parts[2].data() - rawString.data());
}

Str CustomizeInfo::ToRawString() const { return Format("{0};{1};{2}", Version, CustomizeHairValue, TempVariable); }

Str CustomizeInfo::ToRawString(int32_t version, std::string_view hairName, std::string_view skinX, std::string_view skinY,
                               std::string_view skinZ, std::string_view eyebrow, std::string_view voice, std::string_view faceTatoo) {
  return Format("{0};{1};Skin:{2} {3} {4};Eyebrow:{5};Voice:{6};FaceTatoo:{7}", version, hairName, skinX, skinY, skinZ, eyebrow, voice,
                faceTatoo);
}

Str CustomizeInfo::ToRawString(const Persistency::CharacterStyleInfo& styleInfo) {
  // Goes through the parsing constructor, so the stored values follow the same rules as a received
  // string.
  return CustomizeInfo(Format("{0};{1};{2}", styleInfo.Ver, styleInfo.HairValue, styleInfo.TempVariable)).ToRawString();
}

CustomizeInfo::CustomizeTempInfo CustomizeInfo::ToTempInfo(std::string_view temp) {
  CustomizeTempInfo info;
  for (std::string_view part : Split(temp, ';')) {
    const auto pair = Split(part, ':');
    // A part without exactly one colon is logged and skipped, and the rest is still read. Unknown
    // keys are skipped silently.
    if (pair.size() != 2) {
      std::printf("ToTempString split error!! - %.*s\n", static_cast<int>(part.size()), part.data());
    } else if (pair[0] == "Skin") {
      info.SkinXYZ = pair[1];
    } else if (pair[0] == "Eyebrow") {
      info.Eyebrow = pair[1];
    } else if (pair[0] == "Voice") {
      info.Voice = pair[1];
    } else if (pair[0] == "FaceTatoo") {
      info.FaceTatoo = pair[1];
    }
  }
  return info;
}

// Writes all four keys, even for empty values.
Str CustomizeInfo::ToTempString(const CustomizeTempInfo& temp) {
  return Format("Skin:{0};Eyebrow:{1};Voice:{2};FaceTatoo:{3}", temp.SkinXYZ, temp.Eyebrow, temp.Voice, temp.FaceTatoo);
}

Dict<Str, Str> CustomizeInfo::ToDictionary() const {
  Dict<Str, Str> values(empty);
  const auto add = [&](Str key, const Str& value) {
    // Leaves out empty values, so a missing key means that nothing is set.
    if (!value.empty()) values.Set(key, value);
  };
  add("Hair", CustomizeHairValue);
  if (TempVariable.empty()) return values;
  const CustomizeTempInfo temp = ToTempInfo(TempVariable);
  add("Eyebrow", temp.Eyebrow);
  add("Voice", temp.Voice);
  add("Skin", temp.SkinXYZ);
  add("FaceTatoo", temp.FaceTatoo);
  return values;
}

}  // namespace WebGameService::Contracts::Models
