#pragma once
#include "game/core/Core.h"

namespace engine {
class Image;
class Label;
class Sprite;
}  // namespace engine

namespace gearlock {

/// Shows a client's round-trip time, or "HOST". Can end a session that has become too slow to play.
class NetworkPingInfo : public Component {
  ENGINE_CLASS(NetworkPingInfo, Component)

 public:
  struct PingProperties {
    int speedLevel = 0;
    Ref<Sprite> icon;
    Color32 statColor;
    int minThreshold = 0;  // ms
    ENGINE_STRUCT(PingProperties, speedLevel, icon, statColor, minThreshold)
  };

  static inline GameLocal<Ref<NetworkPingInfo>> instance;

  void StopDisconnectTimer();
  void EventDestroyWhenDisconnected();

 private:
  void OnWake() override;
  void OnEnabled() override;
  void OnDisabled() override;

  void ShowHost();
  Routine UpdatePing();
  void ShowPing(double milliseconds);
  void ShowLevel(double milliseconds);
  Routine ToggleDisconnectTimer();

  Ref<Image> IconImage;
  Ref<Label> speedTextInfo;
  float updateInterval = 1;
  List<PingProperties> PingPropertiesList;
  std::string HOST_TEXT = "HOST";
  Color HOST_TEXT_COLOR = Color::White();
  Ref<Sprite> hostIcon;
  double maxPingShowed = 500;  // also where a ping counts as too high
  bool autoDisconnectOnMaxPing = false;
  float autoDisconnectTimeout = 10;

  float _currentTimer = 0;
  Routine _timeoutCoroutine;
};

}  // namespace gearlock
