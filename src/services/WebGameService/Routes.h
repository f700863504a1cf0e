// The catalogue of all routes of the web game service, for what serves or checks them.
#pragma once

#include <span>
#include <string>

#include "base/Reflect.h"
#include "services/WebGameService/Route.h"

namespace WebGameService::Contracts {

struct RouteInfo {
  const DTOAttribute::Kv7DTOAttribute* Route;
  const Type* Request;
  const Type* Answer;  // null when it isn't read
};

// In the order of their subjects.
std::span<const RouteInfo> Routes();

namespace Util::AssemblyHelper {
// "{route}, {method}, {sent by the client only}, {record}", a line each, by route.
std::string CollectKv7DTO();
// The records that travel in a CommandWrapper, a line each, by name.
std::string CollectCommand();
}  // namespace Util::AssemblyHelper

}  // namespace WebGameService::Contracts
