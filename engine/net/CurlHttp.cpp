#include "engine/net/CurlHttp.h"

#include <algorithm>
#include <curl/curl.h>
#include <limits>
#include <list>
#include <stdexcept>

#include "engine/core/Clock.h"
#include "engine/core/Loop.h"
#include "engine/core/Runtime.h"
#include "engine/data/Encoding.h"
#include "engine/data/Text.h"

namespace Engine {

namespace {

constexpr std::size_t BodyLimit = 100 << 20;
constexpr std::size_t HeaderLimit = 256 << 10;
// Seconds after which a connection isn't reused. A phone that has changed its network has only dead ones, and each
// would keep a request waiting until its time-out.
constexpr long LongestRest = 10;
// Bytes per second. A response that arrives faster isn't given up: a phone whose data plan is used up needs 15 s for
// 100 KB.
constexpr double SlowestDownload = 1024;

template <auto Free>
struct Release {
  void operator()(auto* handle) const { Free(handle); }
};

// One request and what has arrived of its response. curl keeps pointers into it.
struct Transfer {
  Transfer(HttpRequest sent, double until) : request(std::move(sent)), deadline(until) {}

  void Prepare();
  void GiveTimeFor(std::size_t bytes);
  void ReportProgress() const;
  bool IsAborted() const { return request.Progress && request.Progress->IsAborted; }
  HttpResponse Result(CURLcode code);

  HttpRequest request;
  double deadline;
  Completion<HttpResponse> completion;
  HttpResponse response;
  std::string problem;  // why we aborted the transfer
  bool wasSent = false;
  std::size_t headerBytes = 0;
  char error[CURL_ERROR_SIZE] = "";
  std::unique_ptr<curl_slist, Release<curl_slist_free_all>> headers;
  std::unique_ptr<CURL, Release<curl_easy_cleanup>> handle{curl_easy_init()};
};

// However much has arrived, a response that stops is given up after the request's time-out.
void Transfer::GiveTimeFor(std::size_t bytes) {
  if (request.Timeout == 0) return;
  const double latest = System<Clock>().RealTime() + request.Timeout;
  deadline = std::min(deadline + static_cast<double>(bytes) / SlowestDownload, latest);
}

std::size_t OnBody(char* bytes, std::size_t, std::size_t count, void* target) {
  auto& transfer = *static_cast<Transfer*>(target);
  if (transfer.response.Body.size() + count > BodyLimit) {
    transfer.problem = "The response is too large";
    return 0;
  }
  transfer.response.Body.append(bytes, count);
  transfer.GiveTimeFor(count);
  transfer.ReportProgress();
  return count;
}

std::size_t OnHeader(char* bytes, std::size_t, std::size_t count, void* target) {
  auto& transfer = *static_cast<Transfer*>(target);
  if ((transfer.headerBytes += count) > HeaderLimit) {
    transfer.problem = "The response's headers are too large";
    return 0;
  }
  const std::string_view line(bytes, count);
  if (line.starts_with("HTTP/")) {
    transfer.response.Headers.clear();  // the earlier headers belong to an interim response or a redirect
    transfer.wasSent = false;
  } else if (const std::size_t colon = line.find(':'); colon != std::string_view::npos) {
    transfer.response.Headers.push_back(
        {std::string(line.substr(0, colon)), std::string(Trim(line.substr(colon + 1)))});
  }
  return count;
}

// A reused connection that ends without a response makes curl send the request once more. The first one may have been
// carried out, so a payment would be made twice.
int SendOnce(void* target, char*, char*, int, int) {
  auto& transfer = *static_cast<Transfer*>(target);
  if (!std::exchange(transfer.wasSent, true)) return CURL_PREREQFUNC_OK;
  transfer.problem = "The connection ended without a response";
  return CURL_PREREQFUNC_ABORT;
}

// curl would send the headers to the next server too, and any but the content type may hold a token.
bool FollowsRedirects(const HttpRequest& request) {
  const auto isContentType = [](const HttpHeader& header) { return EqualsIgnoreCase(header.Name, "Content-Type"); };
  return request.Method == "GET" && std::ranges::all_of(request.Headers, isContentType);
}

void Transfer::Prepare() {
  const auto add = [this](const std::string& line) {
    curl_slist* longer = curl_slist_append(headers.get(), line.c_str());
    headers.release();
    headers.reset(longer);
  };
  for (const HttpHeader& header : request.Headers)
    add(header.Name + (header.Value.empty() ? ";" : ": " + header.Value));
  // An empty header keeps curl from adding its own.
  for (const char* own : {"Accept", "Content-Type", "Expect"})
    if (std::ranges::none_of(request.Headers, [&](auto& header) { return EqualsIgnoreCase(header.Name, own); }))
      add(std::string(own) + ":");

  const auto set = [this](CURLoption option, auto value) { curl_easy_setopt(handle.get(), option, value); };
  set(CURLOPT_URL, EncodeAddress(request.Url).c_str());
  set(CURLOPT_PROTOCOLS_STR, "http,https");
  set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
  set(CURLOPT_FOLLOWLOCATION, FollowsRedirects(request) ? 1L : 0L);
  set(CURLOPT_MAXREDIRS, 5L);
  set(CURLOPT_PROXY, "");
  set(CURLOPT_NOSIGNAL, 1L);
  set(CURLOPT_QUICK_EXIT, 1L);  // or the frame that ends a request waits for a silent name server
  set(CURLOPT_MAXAGE_CONN, LongestRest);
  set(CURLOPT_BUFFERSIZE, 512L << 10);
  set(CURLOPT_HTTPHEADER, headers.get());
  if (request.Method != "GET") {
    set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.Body.size()));
    set(CURLOPT_POSTFIELDS, request.Body.c_str());
    set(CURLOPT_CUSTOMREQUEST, request.Method.c_str());
  }
  set(CURLOPT_PRIVATE, this);
  set(CURLOPT_ERRORBUFFER, error);
  set(CURLOPT_WRITEFUNCTION, OnBody);
  set(CURLOPT_WRITEDATA, this);
  set(CURLOPT_HEADERFUNCTION, OnHeader);
  set(CURLOPT_HEADERDATA, this);
  set(CURLOPT_PREREQFUNCTION, SendOnce);
  set(CURLOPT_PREREQDATA, this);
}

void Transfer::ReportProgress() const {
  if (!request.Progress) return;
  curl_off_t total = -1;
  curl_easy_getinfo(handle.get(), CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &total);
  request.Progress->ReceivedBytes = response.Body.size();
  request.Progress->TotalBytes = total > 0 ? static_cast<std::size_t>(total) : 0;
}

HttpResponse Transfer::Result(CURLcode code) {
  if (!problem.empty()) return NetworkError(problem);
  if (code != CURLE_OK) return NetworkError(*error ? error : curl_easy_strerror(code));
  long status = 0;
  curl_easy_getinfo(handle.get(), CURLINFO_RESPONSE_CODE, &status);
  response.Status = static_cast<int>(status);
  return WithErrorText(std::move(response));
}

}  // namespace

class CurlHttp::Client {
 public:
  Client() : multi(curl_multi_init()) {
    polling = System<Loop>().Polling.Listen([this] { Step(); });
  }
  ~Client() {
    for (auto& transfer : transfers) curl_multi_remove_handle(multi.get(), transfer->handle.get());
  }

  Task<HttpResponse> Start(HttpRequest request) {
    const double deadline =
        request.Timeout > 0 ? System<Clock>().RealTime() + request.Timeout : std::numeric_limits<double>::infinity();
    Transfer& transfer = *transfers.emplace_back(std::make_unique<Transfer>(std::move(request), deadline));
    transfer.Prepare();
    curl_multi_add_handle(multi.get(), transfer.handle.get());
    Perform();  // sends it now, not in the next frame
    return transfer.completion.Task();
  }

  void Wait(int milliseconds) {
    if (!transfers.empty()) curl_multi_poll(multi.get(), nullptr, 0, milliseconds, nullptr);
  }

 private:
  void Perform() {
    int running = 0;
    curl_multi_perform(multi.get(), &running);
  }

  void Step() {
    if (transfers.empty()) return;
    Perform();
    int left = 0;
    while (const CURLMsg* message = curl_multi_info_read(multi.get(), &left)) {
      Transfer* transfer = nullptr;
      curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
      End(*transfer, message->data.result);
    }
    EndAbortedAndTimedOut();
  }

  void EndAbortedAndTimedOut() {
    const double now = System<Clock>().RealTime();
    const auto isOver = [now](const auto& transfer) { return transfer->IsAborted() || transfer->deadline <= now; };
    for (auto over = std::ranges::find_if(transfers, isOver); over != transfers.end();
         over = std::ranges::find_if(transfers, isOver)) {
      Transfer& transfer = **over;
      transfer.problem = transfer.IsAborted() ? AbortedError : TimeoutError(transfer.request);
      End(transfer, CURLE_ABORTED_BY_CALLBACK);
    }
  }

  // The completion's handlers may send the next request inside this call.
  void End(Transfer& transfer, CURLcode code) {
    curl_multi_remove_handle(multi.get(), transfer.handle.get());
    HttpResponse response = transfer.Result(code);
    const Completion<HttpResponse> completion = transfer.completion;
    std::erase_if(transfers, [&](const auto& known) { return known.get() == &transfer; });
    completion.Complete(std::move(response));
  }

  std::unique_ptr<CURLM, Release<curl_multi_cleanup>> multi;
  std::list<std::unique_ptr<Transfer>> transfers;
  Subscription polling;
};

CurlHttp::CurlHttp() {
  static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
  if (ready != CURLE_OK) throw std::runtime_error(curl_easy_strerror(ready));
  client = std::make_unique<Client>();
}

CurlHttp::~CurlHttp() = default;

Task<HttpResponse> CurlHttp::Send(HttpRequest request) {
  if (std::string problem = ValidationError(request); !problem.empty()) {
    Completion<HttpResponse> refused;
    System<Loop>().Post([refused, problem] { refused.Complete(NetworkError(problem)); });
    return refused.Task();
  }
  return client->Start(std::move(request));
}

void CurlHttp::WaitForActivity(int milliseconds) { client->Wait(milliseconds); }

}  // namespace Engine
