#include "services/WebRequestHelper/RequestHelper.h"

#include <mutex>
#include <random>

#include "base/Errors.h"
#include "base/Format.h"
#include "base/Json.h"
#include "base/Text.h"

namespace WebRequestHelper::RequestHelper {

static std::string NewKey() {
  static std::random_device random;
  static std::mutex lock;
  const std::lock_guard guard(lock);
  return Format("{0:X8}{1:X8}{2:X8}{3:X8}", random(), random(), random(), random()).c_str();
}

bool HasRequestBody(Method method) {
  return method != Method::GET && method != Method::DELETE && method != Method::HEAD && method != Method::OPTIONS;
}

HttpRequest GetRequest(const DTOAttribute::Kv7DTOAttribute& route, const Type& type, const void* record, std::string_view apiPrefix) {
  HttpRequest request;
  const EnumInfo::Member* method = EnumInfoOf<Method>().Find(route.Method);
  if (!method) throw InvalidOperationError(Format("value {0} is not a valid '{1}' value", route.Method, EnumInfoOf<Method>().Name()));
  request.Method = static_cast<Method>(method->Value);
  request.Resource = apiPrefix.empty() ? std::string(route.Url) : Replace(Format("{0}/{1}", apiPrefix, route.Url), "//", "/");
  if (request.Method != Method::GET) request.Headers.Add(kKeyHeader, NewKey());
  if (HasRequestBody(request.Method)) {
    request.Body = Json::Encode(type, record);
    request.ContentType = "application/json";
  } else {
    request.Query = Json::EncodeQuery(type, record);
  }
  return request;
}

}  // namespace WebRequestHelper::RequestHelper
