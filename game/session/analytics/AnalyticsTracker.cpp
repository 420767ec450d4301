#include "game/session/analytics/AnalyticsTracker.h"

#include "engine/object/Describe.h"
#include "engine/online/Analytics.h"
#include "engine/online/Application.h"
#include "game/core/util/Singleton.h"

namespace gearlock {

DESCRIBE(AppConfiguration) { FIELDS(flushAt, flushInterval); }
DESCRIBE(AnalyticsTracker) { FIELDS(config, analyticsEnabled); }

namespace {

std::string KeyOf(AnalyticsTracker::Actions action) {
  static constexpr const char* names[] = {"Game Completed"};
  return names[static_cast<int>(action)];
}

std::string KeyOf(AnalyticsTracker::MetaDataKeyNames key) {
  static constexpr const char* names[] = {"timestamp"};
  return names[static_cast<int>(key)];
}

Json ObjectOf(std::vector<Json::Member> members) {
  Json object = Json::MakeObject();
  object.Members() = std::move(members);
  return object;
}

std::vector<Json::Member> ContextSections() {
  const Application& app = Application::Current();
  return {
      {"locale", app.locale},
      {"timezone", Time::TimeZoneName()},
      {"app", ObjectOf({{"name", app.productName}, {"namespace", app.identifier}, {"version", app.version}})},
      {"device",
       ObjectOf({{"id", app.deviceId}, {"model", app.deviceModel}, {"name", app.deviceName}, {"type", "android"}})},
      {"os", ObjectOf({{"name", app.systemDescription}})},
      {"screen",
       ObjectOf({{"width", app.ScreenWidth()}, {"height", app.ScreenHeight()}, {"density", app.ScreenDensity()}})},
  };
}

}  // namespace

void AnalyticsTracker::OnWake() {
  if (ClaimInstance(Instance, this)) SceneManager::KeepAcrossLoads(GetObject());
}

void AnalyticsTracker::OnStart() {
  if (!analyticsEnabled) return;
  AnalyticsSettings settings = AnalyticsSettings::FromEnvironment();
  if (config) {
    settings.flushAt = config->flushAt;
    settings.flushInterval = config->flushInterval;
  }
  analytics = Analytics::Open(std::move(settings));
  analytics->AddStep([sections = ContextSections()](Json& event) {
    Json* context = event.Find("context");
    if (!context) context = &event.Set("context", Json::MakeObject());
    for (const auto& [name, section] : sections) context->Set(name, section);
  });
}

/// Logs the call and gives its properties as they are sent.
Json AnalyticsTracker::Announce(std::string_view call, std::string_view subject, const Json& traits) const {
  Json properties = ApplyGlobalMetaData(traits);
  LogInfo(fmt::format("{}{} {}: {}", analytics ? "" : "Analytics disabled - Attempted to fire ", call, subject,
                      properties.Write()));
  return properties;
}

void AnalyticsTracker::Track(Actions name, const Json& properties) {
  const Json all = Announce("Track", KeyOf(name), properties);
  if (analytics) analytics->Track(KeyOf(name), all);
}

void AnalyticsTracker::Screen(Actions title, const Json& properties) {
  const Json all = Announce("Screen", KeyOf(title), properties);
  if (analytics) analytics->Screen(KeyOf(title), all);
}

void AnalyticsTracker::Identify(const std::string& userId, const Json& traits) {
  const Json all = Announce("Identify", userId, traits);
  if (analytics) analytics->Identify(userId, all);
}

void AnalyticsTracker::Group(const std::string& groupId, const Json& traits) {
  if (analytics) analytics->Group(groupId, ApplyGlobalMetaData(traits));
}

Routine AnalyticsTracker::TrackDelayed(Actions name, Json properties) {
  co_await NextFrame();
  Track(name, properties);
}

Routine AnalyticsTracker::IdentifyDelayed(std::string userId, Json traits) {
  co_await NextFrame();
  Identify(userId, traits);
}

void AnalyticsTracker::SetGlobalMetaData(MetaDataKeyNames key, const std::string& value) {
  if (!globalMetaData.Find(KeyOf(key))) globalMetaData.Set(KeyOf(key), value);
}

void AnalyticsTracker::SetGlobalMetaData(MetaDataKeyNames key, int value) { globalMetaData.Set(KeyOf(key), value); }

Json AnalyticsTracker::ApplyGlobalMetaData(const Json& traits) const {
  Json all = traits.IsObject() ? traits : Json::MakeObject();
  for (const auto& [key, value] : globalMetaData.Members())
    if (!all.Find(key)) all.Set(key, value);
  const Time::Local now = Time::LocalNow();
  all.Set(KeyOf(MetaDataKeyNames::Timestamp), fmt::format("{:04}-{:02}-{:02} {:02}:{:02}:{:02}", now.year, now.month,
                                                          now.day, now.hour, now.minute, now.second));
  return all;
}

}  // namespace gearlock
