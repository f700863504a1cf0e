// For whatever is to be seen without somebody explaining it.
#pragma once

#include "services/LocalServices/WebGameServer.h"

namespace LocalServices {

// New families have read all guides: the rows of "SyncFamilyProperties" in the category "Tutorial".
void KnowGuides(WebGameServer::Options& options);

}  // namespace LocalServices
