#include "frontend/shell/HttpDownload.h"

#include "base/Format.h"
#include "services/WebRequestHelper/Http.h"

namespace {

using WebRequestHelper::HttpClient;
using WebRequestHelper::HttpResponse;
using WebRequestHelper::HttpStatusCode;
using WebRequestHelper::ResponseStatus;

constexpr uint64_t kLongest = 64 << 20;  // of files whose length nobody knows

// A server that can't go on in the middle sends the whole file again.
Routine<engine::Wait> Fetch(Ref<DownloadTextRequest> request) {
  WebRequestHelper::HttpRequest rest;
  if (!request->bytes.empty()) rest.Headers.Add("Range", Format("bytes={0}-", request->bytes.size()));
  const auto exchange = HttpClient(Format("{0}{1}", request->baseUrl, request->resource))
                            .Download(std::move(rest), request->length > 0 ? request->length : kLongest);
  engine::Wait wait = engine::Wait::While([&exchange] { return !exchange.Done(); });
  co_yield wait;
  const HttpResponse& response = exchange.Response();
  if (response.StatusCode == HttpStatusCode::PartialContent)
    request->bytes = std::string(request->bytes) + response.Content;
  else if (response.StatusCode != HttpStatusCode{})
    request->bytes = response.Content;
  if (response.StatusCode >= HttpStatusCode::BadRequest) {
    request->bytes = {};
    request->error = Format("HTTP/1.1 {0} {1}", static_cast<int32_t>(response.StatusCode), response.StatusDescription);
  } else if (response.Status != ResponseStatus::Completed) {
    request->error = response.ErrorMessage;
  }
  request->isDone = true;
}

}  // namespace

Routine<engine::Wait> HttpDownloadMethod::Download(const Ref<DownloadTextRequest>& request) { return Fetch(request); }
