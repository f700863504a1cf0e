/*
 * Sends HTTP requests through libcurl on one background thread and hands back the answers through
 * a transfer that both sides hold. Begin fills the transfer and its curl handle on the caller's
 * thread, then queues it. From there the loop's thread drives it, the callbacks collect the
 * answer, and Finish publishes it by setting done. Until that flag is seen, the response belongs
 * to the loop's thread. The side that lets go last deletes the transfer, so an exchange may be
 * dropped while its request is under way.
 */
#include "services/WebRequestHelper/Http.h"

#include <curl/curl.h>

#include <atomic>
#include <mutex>
#include <thread>

#include "base/EnumInfo.h"
#include "base/Text.h"

namespace WebRequestHelper {

void HttpHeaders::Remove(std::string_view name) {
  std::erase_if(list_, [&](auto& header) { return EqualsIgnoreCase(header.first, name); });
}

// Add moves the name away, so Remove has to come first.
void HttpHeaders::Set(std::string name, std::string value) {
  Remove(name);
  Add(std::move(name), std::move(value));
}

// Far more than any answer has; files may be longer.
constexpr size_t kAnswerLimit = 64 << 20;

// Held by its exchange and by the thread that works on it.
struct HttpTransfer {
  // Starts at 2, so the exchange can be dropped even before the loop has picked the transfer up.
  std::atomic<int> holders{2};
  std::atomic<bool> done{false};
  HttpRequest request;
  HttpResponse response;
  size_t longest = kAnswerLimit;
  bool isDownload = false;
  CURL* curl = nullptr;
  curl_slist* headers = nullptr;
  char error[CURL_ERROR_SIZE] = {};

  void Release() {
    if (--holders == 0) delete this;
  }
  // A download that broke off keeps its status code and content, while any other partial answer is
  // emptied. The content type is copied before the cleanup, which frees curl's string.
  void Finish(CURLcode result) {
    const bool isWhole = result == CURLE_OK;
    if (isWhole || isDownload) {
      long code = 0;
      const char* type = nullptr;
      curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &code);
      curl_easy_getinfo(curl, CURLINFO_CONTENT_TYPE, &type);
      response.Status = ResponseStatus::Completed;
      response.StatusCode = static_cast<HttpStatusCode>(code);
      if (type) response.ContentType = type;
    } else {
      response = {};
    }
    if (!isWhole) {
      response.Status = result == CURLE_OPERATION_TIMEDOUT    ? ResponseStatus::TimedOut
                        : result == CURLE_ABORTED_BY_CALLBACK ? ResponseStatus::Aborted
                                                              : ResponseStatus::Error;
      // Only AppendContent stops a transfer in this way.
      const char* tooLong = isDownload ? "The file is longer than it should be." : "The answer is longer than 64 MB.";
      response.ErrorMessage = result == CURLE_WRITE_ERROR ? tooLong : *error ? error : curl_easy_strerror(result);
    }
    curl_easy_cleanup(curl);
    curl_slist_free_all(headers);
    // The release order pairs with the acquire in Done and Wait, so all writes to the response
    // must come before it. Notify before Release, which may delete the flag.
    done.store(true, std::memory_order_release);
    done.notify_all();
    Release();
  }
};

namespace {

// One thread carries all transfers of the program. It ends with the program;
// what is still under way then counts as aborted.
class HttpLoop {
 public:
  static HttpLoop& Instance() {
    static HttpLoop loop;
    return loop;
  }

  // Callable from any thread, as only the loop's thread adds handles to multi_. A wake-up sent
  // before the loop reaches its poll isn't lost: that poll then returns at once.
  void Add(HttpTransfer* transfer) {
    {
      std::lock_guard lock(mutex_);
      added_.push_back(transfer);
    }
    curl_multi_wakeup(multi_);
  }

 private:
  HttpLoop() {
    curl_global_init(CURL_GLOBAL_DEFAULT);
    multi_ = curl_multi_init();
    thread_ = std::thread([this] { Run(); });
  }
  // The lists are read without the lock, which is fine only after the join. Queued transfers are
  // ended too, so that whoever waits for them wakes up.
  ~HttpLoop() {
    stopping_ = true;
    curl_multi_wakeup(multi_);
    thread_.join();
    active_.insert(active_.end(), added_.begin(), added_.end());
    for (HttpTransfer* transfer : active_) End(transfer, CURLE_ABORTED_BY_CALLBACK);
    curl_multi_cleanup(multi_);
  }

  void Run() {
    while (!stopping_) {
      {
        std::lock_guard lock(mutex_);
        for (HttpTransfer* transfer : added_) {
          active_.push_back(transfer);
          curl_multi_add_handle(multi_, transfer->curl);
        }
        added_.clear();
      }
      int count;
      curl_multi_perform(multi_, &count);
      // The result is passed by value because the message doesn't outlive the handle's removal in
      // End.
      while (const CURLMsg* message = curl_multi_info_read(multi_, &count)) {
        if (message->msg != CURLMSG_DONE) continue;
        HttpTransfer* transfer;
        curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
        std::erase(active_, transfer);
        End(transfer, message->data.result);
      }
      // Sleeps until there is socket activity, a curl timer or a wake-up, at most a minute.
      curl_multi_poll(multi_, nullptr, 0, 60'000, nullptr);
    }
  }
  // The handle must leave multi_ before Finish frees it.
  void End(HttpTransfer* transfer, CURLcode result) {
    curl_multi_remove_handle(multi_, transfer->curl);
    transfer->Finish(result);
  }

  CURLM* multi_;
  std::mutex mutex_;
  std::vector<HttpTransfer*> added_;
  std::vector<HttpTransfer*> active_;  // the thread's own
  std::atomic<bool> stopping_{false};
  std::thread thread_;
};

size_t AppendContent(char* data, size_t, size_t size, void* to) {
  auto& transfer = *static_cast<HttpTransfer*>(to);
  std::string& content = transfer.response.Content;
  // Content never exceeds the limit, so the subtraction can't wrap. With a limit of 10 and 8 bytes
  // held, 3 more are refused whole and the 8 stay.
  if (size > transfer.longest - content.size()) return 0;  // ends the transfer
  content.append(data, size);
  return size;
}

// Keeps the reason behind "HTTP/1.1 404 ".
size_t ReadHeader(char* data, size_t, size_t size, void* response) {
  const std::string_view line = Trim(std::string_view(data, size));
  if (line.starts_with("HTTP/")) {
    // In "HTTP/1.1 404 Not Found" the spaces are at 8 and 12, so the reason starts at 13. After an
    // interim answer, the later status line overwrites this.
    const size_t code = line.find(' '), reason = code == line.npos ? code : line.find(' ', code + 1);
    static_cast<HttpResponse*>(response)->StatusDescription = reason == line.npos ? "" : line.substr(reason + 1);
  }
  return size;
}

bool IsLoopback(std::string_view url) {
  return url.starts_with("http://127.") || url.starts_with("http://localhost") || url.starts_with("http://[::1]");
}

}  // namespace

// Doesn't cancel the request; an exchange that was moved from holds nothing.
HttpExchange::~HttpExchange() {
  if (transfer_) transfer_->Release();
}
// False for an empty exchange, whereas Response and Wait need one with a transfer.
bool HttpExchange::Done() const noexcept { return transfer_ && transfer_->done.load(std::memory_order_acquire); }
HttpResponse& HttpExchange::Response() const noexcept { return transfer_->response; }
void HttpExchange::Wait() const { transfer_->done.wait(false, std::memory_order_acquire); }

Func<HttpResponse(const HttpRequest&)> HttpClient::Network;

HttpExchange HttpClient::Send(HttpRequest request) const { return Begin(std::move(request), kAnswerLimit, 0); }
HttpExchange HttpClient::Download(HttpRequest request, size_t longest, int32_t silenceSeconds) const {
  return Begin(std::move(request), longest, silenceSeconds);
}

// Without a longest silence it has to be over within the time-out.
HttpExchange HttpClient::Begin(HttpRequest request, size_t longest, int32_t silenceSeconds) const {
  for (auto& [name, value] : DefaultHeaders) request.Headers.Add(name, value);
  // Runs after the default headers are added, so the token replaces an Authorization header from
  // either source.
  if (!Authenticator.AccessToken.empty()) Authenticator.Authenticate(request);
  auto* transfer = new HttpTransfer;
  transfer->longest = longest;
  transfer->isDownload = silenceSeconds > 0;
  HttpExchange exchange(transfer);
  // Answers on the caller's thread and gives up the hold that the loop would have had. Nobody can
  // be waiting yet, so no notify is needed.
  if (Network) {
    transfer->response = Network(request);
    transfer->done = true;
    transfer->Release();
    return exchange;
  }
  HttpLoop& loop = HttpLoop::Instance();
  transfer->curl = curl_easy_init();

  // Joins with a single slash: "a/b" or "a/b/" with "/c" gives "a/b/c".
  std::string url = BaseUrl;
  if (std::string_view path = request.Resource; !path.empty()) {
    if (path.starts_with('/')) path.remove_prefix(1);
    if (!url.ends_with('/')) url += '/';
    url += path;
  }
  if (!request.Query.empty()) url += "?" + request.Query;

  // Curl doesn't copy the body, so the request must live in the transfer until it ends.
  transfer->request = std::move(request);
  HttpRequest& own = transfer->request;
  const auto header = [&](const std::string& line) { transfer->headers = curl_slist_append(transfer->headers, line.c_str()); };
  // A header without a value is written with a semicolon, else it would be left out.
  for (auto& [name, value] : own.Headers) header(value.empty() ? name + ";" : name + ": " + value);

  // The value goes through a C variadic call, so numbers must already have the exact type curl
  // reads, hence the long values below.
  const auto set = [curl = transfer->curl](CURLoption option, auto value) { curl_easy_setopt(curl, option, value); };
  set(CURLOPT_PRIVATE, transfer);
  set(CURLOPT_URL, url.c_str());
  set(CURLOPT_PROTOCOLS_STR, "http,https");
  set(CURLOPT_HTTP_VERSION, long{CURL_HTTP_VERSION_1_1});
  if (IsLoopback(url)) set(CURLOPT_PROXY, "");
  // HEAD as a mere custom method would leave curl waiting for a body.
  if (own.Method == Method::HEAD) {
    set(CURLOPT_NOBODY, 1L);
  } else {
    set(CURLOPT_CUSTOMREQUEST, EnumName(own.Method).c_str());
  }
  // The content type decides whether a body is sent: without one, Body is ignored.
  if (!own.ContentType.empty()) {
    header("Content-Type: " + own.ContentType);
    header("Expect:");  // don't ask before sending a long body
    set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(own.Body.size()));
    set(CURLOPT_POSTFIELDS, own.Body.data());
  }
  set(CURLOPT_HTTPHEADER, transfer->headers);
  // A download has no overall limit; it fails when connecting takes too long or the speed stays
  // below the limit for that time.
  if (transfer->isDownload) {
    set(CURLOPT_CONNECTTIMEOUT, long{silenceSeconds});
    set(CURLOPT_LOW_SPEED_TIME, long{silenceSeconds});
    set(CURLOPT_LOW_SPEED_LIMIT, 1L);  // bytes a second
  } else {
    set(CURLOPT_TIMEOUT_MS, long{TimeoutMilliseconds});
  }
  set(CURLOPT_NOSIGNAL, 1L);
  set(CURLOPT_QUICK_EXIT, 1L);
  set(CURLOPT_ERRORBUFFER, transfer->error);
  set(CURLOPT_WRITEFUNCTION, AppendContent);
  set(CURLOPT_WRITEDATA, transfer);
  set(CURLOPT_HEADERFUNCTION, ReadHeader);
  set(CURLOPT_HEADERDATA, &transfer->response);
  // The loop may finish the transfer at any moment from here on, so every option must be set
  // before.
  loop.Add(transfer);
  return exchange;
}

HttpResponse HttpClient::Execute(HttpRequest request) const {
  const HttpExchange exchange = Send(std::move(request));
  exchange.Wait();
  // Moving the answer out is fine, as the loop's thread doesn't touch it once done is set.
  return std::move(exchange.Response());
}

}  // namespace WebRequestHelper
