#pragma once
#include "game/core/Core.h"

namespace engine {
class AnalyticsClient;
}

namespace gearlock {

/// How often usage events leave the device. Their key and address come from the deployment, never from content.
class AppConfiguration : public DataAsset {
  ENGINE_CLASS(AppConfiguration, DataAsset)

 public:
  int flushAt = 20;          // events
  float flushInterval = 30;  // seconds
};

/// Reports usage events with the time and a description of app and device. Switched off, it only logs them.
class AnalyticsTracker : public Component {
  ENGINE_CLASS(AnalyticsTracker, Component)

 public:
  enum class Actions { GameCompleted };
  enum class MetaDataKeyNames { Timestamp };

  static inline GameLocal<Ref<AnalyticsTracker>> Instance;

  void Track(Actions name, const Json& properties = {});
  void Screen(Actions title, const Json& properties = {});
  void Identify(const std::string& userId, const Json& traits = {});
  void Group(const std::string& groupId, const Json& traits = {});
  Routine TrackDelayed(Actions name, Json properties = {});
  Routine IdentifyDelayed(std::string userId, Json traits = {});

  /// For every later event. A text stays once it is set, a number replaces what was there.
  void SetGlobalMetaData(MetaDataKeyNames key, const std::string& value);
  void SetGlobalMetaData(MetaDataKeyNames key, int value);
  Json ApplyGlobalMetaData(const Json& traits) const;

 private:
  void OnWake() override;
  void OnStart() override;

  Json Announce(std::string_view call, std::string_view subject, const Json& traits) const;

  Ref<AppConfiguration> config;
  bool analyticsEnabled = false;

  Shared<AnalyticsClient> analytics;
  Json globalMetaData = Json::MakeObject();
};

}  // namespace gearlock
