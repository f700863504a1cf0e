/*
 * Downloads a file through HttpClient inside a routine, yielding while the exchange runs, and puts
 * bytes, error and isDone into the shared request.
 */
#include "frontend/shell/HttpDownload.h"

#include "base/Format.h"
#include "services/WebRequestHelper/Http.h"

namespace {

using WebRequestHelper::HttpClient;
using WebRequestHelper::HttpResponse;
using WebRequestHelper::HttpStatusCode;
using WebRequestHelper::ResponseStatus;

constexpr uint64_t kLongest = 64 << 20;  // of files whose length nobody knows

Routine<engine::Wait> Fetch(Ref<DownloadTextRequest> request) {
  const auto exchange =
      HttpClient(Format("{0}{1}", request->baseUrl, request->resource)).Download({}, request->length > 0 ? request->length : kLongest);
  engine::Wait wait = engine::Wait::While([&exchange] { return !exchange.Done(); });
  co_yield wait;
  const HttpResponse& response = exchange.Response();
  request->bytes = response.Content;
  // An answer from 400 on counts as an error even if it arrived whole; its body is still in bytes.
  if (response.StatusCode >= HttpStatusCode::BadRequest) {
    request->error = Format("HTTP/1.1 {0} {1}", static_cast<int32_t>(response.StatusCode), response.StatusDescription);
  } else if (response.Status != ResponseStatus::Completed) {
    request->error = response.ErrorMessage;
  }
  // Last, because whoever waits for isDone reads bytes and error next.
  request->isDone = true;
}

}  // namespace

Routine<engine::Wait> HttpDownloadMethod::Download(const Ref<DownloadTextRequest>& request) { return Fetch(request); }
