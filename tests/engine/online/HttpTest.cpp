#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <thread>

#include "engine/online/Http.h"

namespace engine {
namespace {

/// Answers one connection on this machine with fixed bytes, or never.
class Server {
 public:
  explicit Server(std::string reply) : _reply(std::move(reply)) {
    _socket = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    EXPECT_EQ(bind(_socket, reinterpret_cast<sockaddr*>(&address), size), 0);
    EXPECT_EQ(listen(_socket, 4), 0);
    getsockname(_socket, reinterpret_cast<sockaddr*>(&address), &size);
    port = ntohs(address.sin_port);
    if (!_reply.empty()) _thread = std::thread([this] { Serve(); });
  }
  ~Server() {
    if (_thread.joinable()) _thread.join();
    close(_socket);
  }
  std::string Address() const { return fmt::format("http://127.0.0.1:{}/version.json", port); }

  std::string request;  // complete once an answer has arrived
  int port = 0;

 private:
  void Serve() {
    const int connection = accept(_socket, nullptr, nullptr);
    char buffer[4096];
    do {
      const ssize_t count = read(connection, buffer, sizeof buffer);
      if (count <= 0) break;
      request.append(buffer, static_cast<size_t>(count));
    } while (request.find("\r\n\r\n") == std::string::npos || (request.starts_with("POST") && !request.ends_with("}")));
    EXPECT_EQ(write(connection, _reply.data(), _reply.size()), static_cast<ssize_t>(_reply.size()));
    close(connection);
  }

  std::string _reply;
  int _socket;
  std::thread _thread;
};

HttpAnswer Ask(HttpMessage message, int longestSeconds = 10) {
  HttpThread http(longestSeconds);
  http.Send(std::move(message), std::make_shared<HttpAnswer>());
  for (int i = 0; i < 1500; ++i) {
    auto finished = http.TakeFinished();
    if (!finished.empty()) return finished[0].second;
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  }
  return {};
}

TEST(Http, TellsHowARequestEnded) {
  struct Case {
    const char* reply;
    HttpResult result;
    const char* body;
  };
  for (const Case& c : std::initializer_list<Case>{
           {"HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\n{}", HttpResult::Success, "{}"},
           {"HTTP/1.1 404 Not Found\r\nContent-Length: 4\r\n\r\nlost", HttpResult::ProtocolError, "lost"},
           {"HTTP/1.1 200 OK\r\nContent-Length: 20\r\n\r\nhalf", HttpResult::DataProcessingError, "half"},
           {"HTTP/1.1 302 Found\r\nLocation: file:///etc/hostname\r\nContent-Length: 0\r\n\r\n",
            HttpResult::ProtocolError, ""}}) {
    SCOPED_TRACE(c.reply);
    Server server(c.reply);
    const HttpAnswer answer = Ask({server.Address(), {}, {}});
    EXPECT_EQ(answer.result, c.result);
    EXPECT_EQ(answer.body, c.body);
    EXPECT_EQ(answer.error.empty(), c.result == HttpResult::Success) << answer.error;
    EXPECT_TRUE(server.request.starts_with("GET /version.json ")) << server.request;
  }
}

TEST(Http, SendsABody) {
  Server server("HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n");
  EXPECT_EQ(Ask({server.Address(), R"({"a":1})", {"Authorization: Bearer x"}}).result, HttpResult::Success);
  EXPECT_TRUE(server.request.starts_with("POST ")) << server.request;
  EXPECT_NE(server.request.find("Authorization: Bearer x"), std::string::npos);
  EXPECT_TRUE(server.request.ends_with(R"({"a":1})"));
}

TEST(Http, EndsWithoutAnAnswer) {
  EXPECT_EQ(Ask({"http://127.0.0.1:1/", {}, {}}).result, HttpResult::ConnectionError);
  Server silent("");
  EXPECT_EQ(Ask({silent.Address(), {}, {}}, 1).result, HttpResult::ConnectionError);
}

TEST(Http, EndsAtOnceWithItsGame) {
  Server silent("");
  const auto start = std::chrono::steady_clock::now();
  {
    HttpThread http;
    http.Send({silent.Address(), {}, {}}, std::make_shared<HttpAnswer>());
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
  }
  EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(2));
}

}  // namespace
}  // namespace engine
