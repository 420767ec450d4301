/*
 * Shows how the connection is doing, as a polled round-trip time on a client or a fixed host text
 * on a connected host. While enabled, one routine measures, ShowPing writes the text and ShowLevel
 * picks the icon and colour. If automatic disconnect is on, a reading above the limit also starts
 * a second routine that counts up in _currentTimer, which ShowPing turns into the seconds left.
 * One reading back within the limit cancels that countdown.
 */
#include "game/session/matchmaking/NetworkPingInfo.h"

#include "engine/data/Text.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/core/events/GameEvent.h"
#include "game/data/registry/VariableGetter.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/session/Role.h"
#include "game/session/matchmaking/Matchmaker.h"
#include "game/session/matchmaking/SessionTexts.h"

namespace gearlock {

DESCRIBE(NetworkPingInfo) {
  FIELDS(IconImage, speedTextInfo, updateInterval, PingPropertiesList, HOST_TEXT, HOST_TEXT_COLOR, hostIcon,
         maxPingShowed, autoDisconnectOnMaxPing, autoDisconnectTimeout);
  OPERATIONS(StopDisconnectTimer, EventDestroyWhenDisconnected);
}

void NetworkPingInfo::OnWake() {
  if (instance) return Destroy(Ref<Component>(this));
  instance = this;
  SceneManager::KeepAcrossLoads(GetObject());
}

void NetworkPingInfo::OnEnabled() {
  if (!Role::IsConnected() || Role::IsClient()) {
    StartRoutine(UpdatePing());
  } else if (hostIcon && speedTextInfo && IconImage) {
    IconImage->SetSprite(hostIcon);
    speedTextInfo->SetColor(HOST_TEXT_COLOR);
    ShowHost();
    WhileEnabled(VariableGetter::GetLanguageChangeTrigger()->RuntimeActions, {this, &Self::ShowHost});
  }
}

void NetworkPingInfo::ShowHost() {
  speedTextInfo->SetText(GameTextManager::GetTextOr("multiplayer_ui_host", HOST_TEXT));
}

void NetworkPingInfo::OnDisabled() {
  StopDisconnectTimer();
  StopAllRoutines();
  if (instance == this) instance = nullptr;
}

void NetworkPingInfo::EventDestroyWhenDisconnected() { Destroy(&GetObject()); }

Routine NetworkPingInfo::UpdatePing() {
  for (;;) {
    if (Role::IsConnected()) {
      const Ref<NetworkRunner> runner = Matchmaker::Instance->Runner();
      ShowPing(std::floor(static_cast<float>(runner->RoundTripTime(runner->LocalPlayer())) * 1000));
    }
    // The wait stands outside the check so that the loop also yields while there is no connection;
    // without it the loop would never give control back.
    co_await Seconds(updateInterval);
  }
}

void NetworkPingInfo::ShowPing(double milliseconds) {
  if (autoDisconnectOnMaxPing && milliseconds > maxPingShowed) {
    if (!_timeoutCoroutine.IsRunning()) _timeoutCoroutine = StartRoutine(ToggleDisconnectTimer());
    speedTextInfo->SetText(FormatPattern("{0} {1}", GameTextManager::GetText(SessionTexts::HIGH_PING_INFO_DISCONNECT),
                                         std::max(0.0f, autoDisconnectTimeout - _currentTimer)));
  } else {
    StopDisconnectTimer();
    // Readings above the limit are shown as the limit: with 500, a ping of 730 reads "500ms".
    milliseconds = std::min(milliseconds, maxPingShowed);
    speedTextInfo->SetText(FormatPattern("{0}ms", milliseconds));
  }
  ShowLevel(milliseconds);
}

// The highest speedLevel whose threshold is reached wins, whatever the list order. With thresholds
// 0, 100 and 200 for levels 1, 2 and 3, 150 ms gives level 2. When no threshold is reached, the
// previous icon and colour stay.
void NetworkPingInfo::ShowLevel(double milliseconds) {
  const PingProperties* best = nullptr;
  for (const PingProperties& level : PingPropertiesList)
    if (level.minThreshold <= milliseconds && (!best || level.speedLevel > best->speedLevel)) best = &level;
  if (!best) return;
  IconImage->SetSprite(best->icon);
  speedTextInfo->SetColor(best->statColor);
}

Routine NetworkPingInfo::ToggleDisconnectTimer() {
  // With a timeout of 10 the body runs eleven times, so giving up comes after about eleven
  // seconds. The last pass takes the timer to 11, which is why ShowPing clamps the remaining time
  // at zero.
  while (_currentTimer <= autoDisconnectTimeout) {
    ++_currentTimer;
    co_await Seconds(1);
  }
  _currentTimer = 0;
  if (Role::IsConnected()) Matchmaker::Instance->GiveUpConnection();
}

void NetworkPingInfo::StopDisconnectTimer() {
  _timeoutCoroutine.Stop();
  _currentTimer = 0;
}

}  // namespace gearlock
