// Where a request record goes: WEB_ROUTE(POST, "/character", Response) names the
// HTTP method, the path below the service's address, and the answer that the
// sender reads (void: only the status matters).
#pragma once

namespace DTOAttribute {

struct Kv7DTOAttribute {
  const char *Url, *Method;
  bool IsGrpcCompatibleRequest = false;  // sent by the zone server, not by the client
};

}  // namespace DTOAttribute

#define WEB_ROUTE(method, url, ...) \
  using Answer = __VA_ARGS__;       \
  static constexpr ::DTOAttribute::Kv7DTOAttribute Route{url, #method};

#define ZONE_ROUTE(method, url, ...) \
  using Answer = __VA_ARGS__;        \
  static constexpr ::DTOAttribute::Kv7DTOAttribute Route{url, #method, true};
