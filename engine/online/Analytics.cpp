#include "engine/online/Analytics.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <random>

#include "engine/object/Log.h"
#include "engine/online/Application.h"
#include "engine/scene/Game.h"
#include "engine/scene/Time.h"

namespace engine {

ENGINE_SYSTEM_NODE(Analytics, 11)

namespace {

constexpr size_t kLongestQueue = 1000, kLargestBatch = 100;
constexpr double kLongestPause = 600;  // seconds between tries while there is no way through

std::string UtcText(int64_t secondsSince1970) {
  const std::time_t seconds = secondsSince1970;
  std::tm utc{};
  gmtime_r(&seconds, &utc);
  char text[32];
  std::strftime(text, sizeof text, "%Y-%m-%dT%H:%M:%SZ", &utc);
  return text;
}

}  // namespace

AnalyticsSettings AnalyticsSettings::FromEnvironment() {
  auto Read = [](const char* name) {
    const char* value = std::getenv(name);
    return std::string(value ? value : "");
  };
  AnalyticsSettings settings;
  settings.writeKey = Read("GEARLOCK_ANALYTICS_KEY");
  settings.address = Read("GEARLOCK_ANALYTICS_ADDRESS");
  settings.folder = Application::Current().persistentFolder + "/analytics";
  return settings;
}

Shared<AnalyticsClient> Analytics::Open(AnalyticsSettings settings) {
  auto client = Make<AnalyticsClient>(std::move(settings));
  Game::Current().Get<Analytics>()._clients.push_back(client.Get());
  return client;
}

void Analytics::Receive() {
  std::erase_if(_clients, [](const Ref<AnalyticsClient>& client) { return !client; });
  for (const Ref<AnalyticsClient>& client : _clients) client->Update();
}

AnalyticsClient::AnalyticsClient(AnalyticsSettings settings) : _settings(std::move(settings)) {
  std::random_device random;  // the game's own source must not notice
  _session = fmt::format("{:08x}{:08x}", random(), random());
  if (!_settings.writeKey.empty() && !_settings.address.empty() && !Game::Current().Get<Analytics>().isRecording)
    OpenQueue();
}

AnalyticsClient::~AnalyticsClient() {
  if (_file >= 0) close(_file);
}

void AnalyticsClient::Track(const std::string& name, Json properties) {
  Json event = Json::MakeObject();
  event.Set("name", name);
  event.Set("properties", std::move(properties));
  Send("track", std::move(event));
}

void AnalyticsClient::Screen(const std::string& title, Json properties, const std::string& category) {
  Json event = Json::MakeObject();
  event.Set("name", title);
  event.Set("category", category);
  event.Set("properties", std::move(properties));
  Send("screen", std::move(event));
}

void AnalyticsClient::Identify(const std::string& user, Json traits) {
  _user = user;
  Json event = Json::MakeObject();
  event.Set("traits", std::move(traits));
  Send("identify", std::move(event));
}

void AnalyticsClient::Group(const std::string& group, Json traits) {
  Json event = Json::MakeObject();
  event.Set("group", group);
  event.Set("traits", std::move(traits));
  Send("group", std::move(event));
}

void AnalyticsClient::Send(const char* kind, Json event) {
  event.Set("kind", kind);
  event.Set("id", fmt::format("{}-{}", _session, ++_count));
  event.Set("time", UtcText(Time::LocalNow().secondsSince1970));
  event.Set("user", _user);
  event.Set("context", Json::MakeObject());
  for (const Step& step : _steps) step(event);

  Analytics& analytics = Game::Current().Get<Analytics>();
  if (analytics.isRecording) {
    analytics.recorded.push_back(std::move(event));
    return;
  }
  if (_file < 0) return;
  _queue.push_back(event.Write());
  if (_queue.size() > kLongestQueue && _sending == 0) {
    _queue.erase(_queue.begin());
    Store();
  } else {
    const std::string line = _queue.back() + "\n";
    if (write(_file, line.data(), line.size()) < 0) LogWarning("An analytics event could not be kept");
  }
}

/// Each running client has a file of its own; what an earlier one left is taken over.
void AnalyticsClient::OpenQueue() {
  std::error_code error;
  std::filesystem::create_directories(_settings.folder, error);
  for (int i = 0; i < 16 && _file < 0; ++i) {
    const std::string name = fmt::format("{}/queue-{}.jsonl", _settings.folder, i);
    _file = open(name.c_str(), O_RDWR | O_CREAT | O_APPEND | O_CLOEXEC, 0600);
    if (_file < 0) break;
    if (flock(_file, LOCK_EX | LOCK_NB) != 0) {
      close(_file);
      _file = -1;
    }
  }
  if (_file < 0) {
    LogWarning("No analytics: their queue cannot be opened in " + _settings.folder);
    return;
  }
  std::string text;
  char buffer[65536];
  for (ssize_t count; (count = read(_file, buffer, sizeof buffer)) > 0;)
    text.append(buffer, static_cast<size_t>(count));
  for (size_t at = 0, end; (end = text.find('\n', at)) != std::string::npos; at = end + 1) {
    const std::string line = text.substr(at, end - at);
    if (Json::TryParse(line)) _queue.push_back(line);  // a full disk leaves half lines
  }
  if (_queue.size() > kLongestQueue) _queue.erase(_queue.begin(), _queue.end() - kLongestQueue);
  if (!text.empty()) Store();
}

void AnalyticsClient::Store() {
  std::string text;
  for (const std::string& event : _queue) text += event + "\n";
  if (ftruncate(_file, 0) != 0 || write(_file, text.data(), text.size()) < 0)
    LogWarning("Analytics events could not be kept");
}

void AnalyticsClient::Flush() {
  if (_file < 0 || _queue.empty() || _sending > 0) return;
  _sending = std::min(_queue.size(), kLargestBatch);
  std::string body = "{\"events\":[";
  for (size_t i = 0; i < _sending; ++i) body += (i ? "," : "") + _queue[i];
  _request = Http::Send({_settings.address, body + "]}", {"Authorization: Bearer " + _settings.writeKey}});
}

void AnalyticsClient::Update() {
  const double now = Time::RealNow();
  if (_sending > 0 && _request.IsDone()) {
    const int status = _request.Status();
    // What the other side will never take must not block the rest.
    const bool isRefused =
        status >= 400 && status < 500 && status != 401 && status != 403 && status != 408 && status != 429;
    if (_request.Result() == HttpResult::Success || isRefused) {
      _queue.erase(_queue.begin(), _queue.begin() + static_cast<std::ptrdiff_t>(_sending));
      Store();
      _failures = 0;
    } else {
      ++_failures;
    }
    _sending = 0;
    _nextSend = now + std::min(kLongestPause, _settings.flushInterval * std::pow(2.0, std::min(_failures, 10)));
  }
  const bool isFull = _failures == 0 && static_cast<int>(_queue.size()) >= _settings.flushAt;
  if (isFull || now >= _nextSend) {
    Flush();
    if (_sending == 0) _nextSend = now + _settings.flushInterval;
  }
}

}  // namespace engine
