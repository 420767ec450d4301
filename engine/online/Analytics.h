#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/data/Json.h"
#include "engine/object/Shared.h"
#include "engine/online/Http.h"

namespace engine {

struct AnalyticsSettings {
  /// Secret of the deployment, and where events go. Nothing is kept or sent while either is empty.
  std::string writeKey, address;
  std::string folder;        // keeps events until they are sent, across starts of the game
  int flushAt = 20;          // events queued before a send
  float flushInterval = 30;  // seconds between sends

  /// Key and address from GEARLOCK_ANALYTICS_KEY and GEARLOCK_ANALYTICS_ADDRESS, the folder below the user's data.
  static AnalyticsSettings FromEnvironment();
};

/// Reports what players do, in batches.
class AnalyticsClient : public Record {
 public:
  explicit AnalyticsClient(AnalyticsSettings settings);
  ~AnalyticsClient() override;

  void Track(const std::string& name, Json properties = {});
  void Screen(const std::string& title, Json properties = {}, const std::string& category = {});
  /// Later events belong to this user.
  void Identify(const std::string& user, Json traits = {});
  void Group(const std::string& group, Json traits = {});

  /// Sees every event before it is queued and may add to its "context" and other members.
  using Step = std::function<void(Json& event)>;
  void AddStep(Step step) { _steps.push_back(std::move(step)); }

  /// Sends what is queued without waiting for more.
  void Flush();

 private:
  friend class Analytics;

  void Send(const char* kind, Json event);
  void OpenQueue();
  void Store();
  void Update();

  AnalyticsSettings _settings;
  std::vector<Step> _steps;
  std::string _user, _session;
  int _count = 0;

  std::vector<std::string> _queue;  // events as JSON, oldest first
  int _file = -1;
  HttpRequest _request;
  size_t _sending = 0;  // events in the request, the first of the queue
  double _nextSend = 0;
  int _failures = 0;
};

class Analytics : public System {
  ENGINE_SYSTEM(Analytics)

 public:
  static Shared<AnalyticsClient> Open(AnalyticsSettings settings);

  /// For tests: events end here instead of in a queue.
  bool isRecording = false;
  std::vector<Json> recorded;

  void Receive() override;

 private:
  std::vector<Ref<AnalyticsClient>> _clients;
};

}  // namespace engine
