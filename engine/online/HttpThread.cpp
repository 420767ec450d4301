#include <curl/curl.h>

#include <atomic>
#include <mutex>
#include <thread>
#include <utility>

#include "engine/online/Http.h"

namespace engine {

namespace {

constexpr size_t kLargestBody = 16 << 20;

struct Transfer {
  ~Transfer() {
    curl_easy_cleanup(handle);
    curl_slist_free_all(headers);
  }
  CURL* handle = curl_easy_init();
  curl_slist* headers = nullptr;
  HttpMessage message;
  std::shared_ptr<HttpAnswer> receiver;
  HttpAnswer answer;
  char error[CURL_ERROR_SIZE] = "";
};

size_t Receive(char* bytes, size_t size, size_t count, void* transfer) {
  std::string& body = static_cast<Transfer*>(transfer)->answer.body;
  if (body.size() + size * count > kLargestBody) return 0;
  body.append(bytes, size * count);
  return size * count;
}

HttpResult ResultOf(CURLcode code) {
  switch (code) {
    case CURLE_OK:
      return HttpResult::Success;
    case CURLE_WRITE_ERROR:
    case CURLE_PARTIAL_FILE:
    case CURLE_BAD_CONTENT_ENCODING:
    case CURLE_FILESIZE_EXCEEDED:
      return HttpResult::DataProcessingError;
    case CURLE_TOO_MANY_REDIRECTS:
    case CURLE_WEIRD_SERVER_REPLY:
    case CURLE_UNSUPPORTED_PROTOCOL:
      return HttpResult::ProtocolError;
    case CURLE_URL_MALFORMAT:
    case CURLE_OUT_OF_MEMORY:
    case CURLE_FAILED_INIT:
      return HttpResult::Other;
    default:
      return HttpResult::ConnectionError;
  }
}

}  // namespace

struct HttpThread::State {
  std::mutex mutex;
  std::vector<std::unique_ptr<Transfer>> waiting;
  std::vector<Job> finished;
  std::atomic<bool> ends = false;
  long longestSeconds = 30;
  CURLM* multi = nullptr;
  std::thread thread;

  void Begin(std::unique_ptr<Transfer> transfer, std::vector<std::unique_ptr<Transfer>>& running) {
    CURL* handle = transfer->handle;
    curl_easy_setopt(handle, CURLOPT_PRIVATE, transfer.get());
    curl_easy_setopt(handle, CURLOPT_URL, transfer->message.address.c_str());
    curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(handle, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(handle, CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(handle, CURLOPT_MAXREDIRS, 5L);
    curl_easy_setopt(handle, CURLOPT_TIMEOUT, longestSeconds);
    curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(handle, CURLOPT_QUICK_EXIT, 1L);  // a name server that is silent must not hold up the game's end
    curl_easy_setopt(handle, CURLOPT_USERAGENT, "gearlock/" GEARLOCK_VERSION);
    curl_easy_setopt(handle, CURLOPT_ERRORBUFFER, transfer->error);
    curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, &Receive);
    curl_easy_setopt(handle, CURLOPT_WRITEDATA, transfer.get());
    if (!transfer->message.body.empty()) {
      curl_easy_setopt(handle, CURLOPT_POSTFIELDS, transfer->message.body.data());
      curl_easy_setopt(handle, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(transfer->message.body.size()));
      transfer->headers = curl_slist_append(transfer->headers, "Content-Type: application/json");
    }
    for (const std::string& header : transfer->message.headers)
      transfer->headers = curl_slist_append(transfer->headers, header.c_str());
    curl_easy_setopt(handle, CURLOPT_HTTPHEADER, transfer->headers);
    curl_multi_add_handle(multi, handle);
    running.push_back(std::move(transfer));
  }

  void End(Transfer& transfer, CURLcode code) {
    HttpAnswer& answer = transfer.answer;
    long status = 0;
    curl_easy_getinfo(transfer.handle, CURLINFO_RESPONSE_CODE, &status);
    answer.status = static_cast<int>(status);
    answer.result = ResultOf(code);
    if (code != CURLE_OK) {
      answer.error = transfer.error[0] ? transfer.error : curl_easy_strerror(code);
    } else if (status >= 400) {
      answer.result = HttpResult::ProtocolError;
      answer.error = fmt::format("HTTP status {}", status);
    }
    curl_multi_remove_handle(multi, transfer.handle);
    const std::lock_guard lock(mutex);
    finished.emplace_back(std::move(transfer.receiver), std::move(answer));
  }

  void Run() {
    std::vector<std::unique_ptr<Transfer>> running;
    while (!ends) {
      std::vector<std::unique_ptr<Transfer>> next;
      {
        const std::lock_guard lock(mutex);
        next.swap(waiting);
      }
      for (auto& transfer : next) Begin(std::move(transfer), running);
      int active = 0;
      curl_multi_perform(multi, &active);
      int left = 0;
      while (const CURLMsg* message = curl_multi_info_read(multi, &left)) {
        if (message->msg != CURLMSG_DONE) continue;
        CURL* const handle = message->easy_handle;
        const CURLcode code = message->data.result;
        const auto done = std::find_if(running.begin(), running.end(), [&](auto& t) { return t->handle == handle; });
        End(**done, code);
        running.erase(done);
      }
      curl_multi_poll(multi, nullptr, 0, 1000, nullptr);
    }
    for (auto& transfer : running) curl_multi_remove_handle(multi, transfer->handle);
  }
};

HttpThread::HttpThread(int longestSeconds) : _state(std::make_unique<State>()) {
  static const CURLcode started = curl_global_init(CURL_GLOBAL_DEFAULT);
  (void)started;
  _state->longestSeconds = longestSeconds;
  _state->multi = curl_multi_init();
  _state->thread = std::thread([state = _state.get()] { state->Run(); });
}

HttpThread::~HttpThread() {
  _state->ends = true;
  curl_multi_wakeup(_state->multi);
  _state->thread.join();
  curl_multi_cleanup(_state->multi);
}

void HttpThread::Send(HttpMessage message, std::shared_ptr<HttpAnswer> answer) {
  auto transfer = std::make_unique<Transfer>();
  transfer->message = std::move(message);
  transfer->receiver = std::move(answer);
  {
    const std::lock_guard lock(_state->mutex);
    _state->waiting.push_back(std::move(transfer));
  }
  curl_multi_wakeup(_state->multi);
}

std::vector<HttpThread::Job> HttpThread::TakeFinished() {
  const std::lock_guard lock(_state->mutex);
  return std::exchange(_state->finished, {});
}

}  // namespace engine
