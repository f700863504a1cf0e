// Makes HTTP requests of the records of the web game service.
#pragma once

#include "base/Reflect.h"
#include "services/WebGameService/Route.h"
#include "services/WebRequestHelper/Http.h"

namespace WebRequestHelper::RequestHelper {

// Of requests that may change something. It stays the same when one is sent again because no answer came, so that the
// service can tell that it has done it.
inline constexpr char kKeyHeader[] = "Idempotency-Key";

// False for GET, DELETE, HEAD and OPTIONS, which carry a record in the query.
bool HasRequestBody(Method method);

// InvalidOperationError if the route's method isn't one.
HttpRequest GetRequest(const DTOAttribute::Kv7DTOAttribute& route, const Type& type, const void* record, std::string_view apiPrefix = {});
template <class Record>
HttpRequest GetRequest(const Record& record, std::string_view apiPrefix = {}) {
  return GetRequest(Record::Route, TypeOf<Record>, &record, apiPrefix);
}

}  // namespace WebRequestHelper::RequestHelper
