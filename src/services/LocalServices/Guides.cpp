/*
 * Marks every tutorial guide as read for new families by inserting one entry per "Tutorial" row
 * right after the opening of "Props" in the family's JSON.
 */
#include "services/LocalServices/Guides.h"

#include "base/Format.h"
#include "base/Text.h"

namespace LocalServices {

void KnowGuides(WebGameServer::Options& options) {
  constexpr std::string_view kProps = "\"Props\": {";
  std::string read(kProps);
  for (const auto* guide : options.Data.OfCategory("SyncFamilyProperties", "Tutorial")) read += Format("\"{0}\": 1, ", guide->ClassName);
  options.Family = Replace(options.Family, kProps, read);
}

}  // namespace LocalServices
