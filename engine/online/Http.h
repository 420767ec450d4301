#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/System.h"

namespace engine {

enum class HttpResult {
  InProgress,
  Success,
  ConnectionError,      // no answer: no network, unknown host, out of time
  ProtocolError,        // the answer is an HTTP error status
  DataProcessingError,  // the answer broke off or is too large
  Other,
};

struct HttpMessage {
  std::string address;
  std::string body;  // a GET request when empty, else a POST request with JSON
  std::vector<std::string> headers;
};

struct HttpAnswer {
  HttpResult result = HttpResult::InProgress;
  int status = 0;
  std::string body;
  std::string error;  // in words, empty after success
};

/// An HTTP request on its way. Ends after 30 seconds at the latest, always at the start of a frame; routines can await
/// it.
class HttpRequest {
 public:
  HttpRequest() = default;
  explicit HttpRequest(std::shared_ptr<HttpAnswer> answer) : _answer(std::move(answer)) {}

  bool IsDone() const { return !_answer || _answer->result != HttpResult::InProgress; }
  HttpResult Result() const { return _answer ? _answer->result : HttpResult::Other; }
  int Status() const { return _answer ? _answer->status : 0; }
  std::string Body() const { return _answer ? _answer->body : std::string(); }
  std::string Error() const { return _answer ? _answer->error : std::string(); }

 private:
  std::shared_ptr<HttpAnswer> _answer;
};

/// Sends requests and reads their answers on a thread of its own.
class HttpThread {
 public:
  using Job = std::pair<std::shared_ptr<HttpAnswer>, HttpAnswer>;

  explicit HttpThread(int longestSeconds = 30);
  ~HttpThread();

  void Send(HttpMessage message, std::shared_ptr<HttpAnswer> answer);
  /// What has ended since the last call, in the order in which it ended.
  std::vector<Job> TakeFinished();

 private:
  struct State;
  std::unique_ptr<State> _state;
};

class Http : public System {
  ENGINE_SYSTEM(Http)

 public:
  static HttpRequest Get(std::string address) { return Send({std::move(address), {}, {}}); }
  static HttpRequest Send(HttpMessage message);

  /// When set, it answers every request and nothing reaches the network.
  std::function<HttpAnswer(const HttpMessage&)> answers;

  void Receive() override;

 private:
  std::unique_ptr<HttpThread> _thread;
  std::vector<HttpThread::Job> _answered;
};

}  // namespace engine
