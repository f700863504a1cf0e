// HTTP requests that are sent in the background. Everything here is plain text and
// numbers, because an answer is written on another thread than it is read.
#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "base/Enum.h"
#include "base/Func.h"

namespace WebRequestHelper {

ENUM(Method, int32_t, GET, POST, PUT, DELETE, HEAD, OPTIONS, PATCH, MERGE, COPY);

ENUM(HttpStatusCode, int32_t, Continue = 100, SwitchingProtocols, Processing, EarlyHints, OK = 200, Created, Accepted,
     NonAuthoritativeInformation, NoContent, ResetContent, PartialContent, MultiStatus, AlreadyReported, IMUsed = 226,
     MultipleChoices = 300, MovedPermanently, Found, SeeOther, NotModified, UseProxy, Unused, TemporaryRedirect, PermanentRedirect,
     BadRequest = 400, Unauthorized, PaymentRequired, Forbidden, NotFound, MethodNotAllowed, NotAcceptable, ProxyAuthenticationRequired,
     RequestTimeout, Conflict, Gone, LengthRequired, PreconditionFailed, RequestEntityTooLarge, RequestUriTooLong, UnsupportedMediaType,
     RequestedRangeNotSatisfiable, ExpectationFailed, MisdirectedRequest = 421, UnprocessableEntity, Locked, FailedDependency,
     UpgradeRequired = 426, PreconditionRequired = 428, TooManyRequests, RequestHeaderFieldsTooLarge = 431,
     UnavailableForLegalReasons = 451, InternalServerError = 500, NotImplemented, BadGateway, ServiceUnavailable, GatewayTimeout,
     HttpVersionNotSupported, VariantAlsoNegotiates, InsufficientStorage, LoopDetected, NotExtended = 510, NetworkAuthenticationRequired);

// How the transfer itself went.
ENUM(ResponseStatus, int32_t, None, Completed, Error, TimedOut, Aborted);

class HttpHeaders {
 public:
  void Add(std::string name, std::string value) { list_.emplace_back(std::move(name), std::move(value)); }
  // In place of all headers of that name, in any letter case.
  void Set(std::string name, std::string value);
  void Remove(std::string_view name);
  auto begin() const { return list_.begin(); }
  auto end() const { return list_.end(); }

 private:
  std::vector<std::pair<std::string, std::string>> list_;
};

struct HttpRequest {
  WebRequestHelper::Method Method{};
  std::string Resource{};  // the path below the client's base address; empty for that address itself
  std::string Query{};     // without its "?"
  HttpHeaders Headers{};
  std::string Body{}, ContentType{};
};

struct HttpResponse {
  ResponseStatus Status{};
  HttpStatusCode StatusCode{};  // 0 without an answer
  std::string StatusDescription;
  std::string Content, ContentType;  // of a download that broke off: what had come
  std::string ErrorMessage;          // unless Completed
};

struct HttpTransfer;

// A request on its way. It ends within its time-out, or once nothing comes any more, also when its client is gone.
class HttpExchange {
 public:
  HttpExchange() = default;
  HttpExchange(HttpExchange&& other) noexcept : transfer_(std::exchange(other.transfer_, nullptr)) {}
  HttpExchange& operator=(HttpExchange other) noexcept {
    std::swap(transfer_, other.transfer_);
    return *this;
  }
  ~HttpExchange();

  bool Done() const noexcept;
  // Good once it is done.
  HttpResponse& Response() const noexcept;
  void Wait() const;

 private:
  friend class HttpClient;
  explicit HttpExchange(HttpTransfer* transfer) : transfer_(transfer) {}
  HttpTransfer* transfer_ = nullptr;
};

// Puts the access token into every request.
struct SimpleAuthenticator {
  std::string AccessToken;
  void Authenticate(HttpRequest& request) const { request.Headers.Set("Authorization", AccessToken); }
};

// Sends requests to one service, with its address and headers.
class HttpClient {
 public:
  explicit HttpClient(std::string baseUrl = {}) : BaseUrl(std::move(baseUrl)) {}

  std::string BaseUrl;
  HttpHeaders DefaultHeaders;
  SimpleAuthenticator Authenticator;  // used while it has a token
  int32_t TimeoutMilliseconds = 5000;

  // Stands in for the network while it is set, and answers at once; for tests.
  static Func<HttpResponse(const HttpRequest&)> Network;

  HttpExchange Send(HttpRequest request) const;
  // For files: it ends only once nothing has come for so long, or more than `longest` bytes.
  HttpExchange Download(HttpRequest request, size_t longest, int32_t silenceSeconds = 15) const;
  HttpResponse Execute(HttpRequest request) const;

 private:
  HttpExchange Begin(HttpRequest request, size_t longest, int32_t silenceSeconds) const;
};

}  // namespace WebRequestHelper
