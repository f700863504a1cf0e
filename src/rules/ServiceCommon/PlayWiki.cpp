#include "rules/ServiceCommon/PlayWiki.h"

#include "base/EnumInfo.h"
#include "base/Errors.h"

namespace ServiceCommon {

EPlayWikiCategory PlayWiki::ParseNameToEnum(std::string_view name) {
  const EnumInfo::Member* member = EnumInfoOf<EPlayWikiCategory>().Find(name);
  if (!member) throw ArgumentError("No category of the wiki has this name.", "name");
  return static_cast<EPlayWikiCategory>(member->Value);
}

}  // namespace ServiceCommon
