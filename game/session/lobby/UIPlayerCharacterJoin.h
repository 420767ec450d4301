#pragma once
#include "engine/scene/Activity.h"
#include "engine/tween/Tween.h"
#include "game/core/ui/BaseView.h"
#include "game/session/lobby/PlayerJoinModel.h"

namespace engine {
class Label;
class Rectangle;
}  // namespace engine

namespace gearlock {

class GameEvent;
class PlalerJoinCharacterSpawner;
class UIPlayerCharacter;

/// The lobby: a card for each seat, and the countdown that runs once every seated player is ready. In a session the
/// host starts and stops it for all.
class UIPlayerCharacterJoin : public BaseView {
  ENGINE_CLASS(UIPlayerCharacterJoin, BaseView)

 public:
  void Init(const Shared<PlayerJoinModel>& model);
  void Invalidate() override;
  void Activate() override;

  /// That of this device's first player.
  Ref<UIPlayerCharacter> OwnCard() const;
  bool TakesInput() const;
  void SetActiveControl(bool isActive);
  void SetQuitable(bool isQuitable);
  /// As if the first player had pressed "cancel".
  void Back();
  void UnassignCharacter();

  void OnPlayerReady();
  void OnPlayerUnready();
  void OnQuit();
  void CheckAllReady();
  void StartCountDown();
  void StopCountdown();

  void SpawnAllCharacter();
  void HideAllCharacter();
  void HideCharacter(int seat);

  List<Ref<UIPlayerCharacter>> playerCharacterUI;  // in seat order

 private:
  void OnEnabled() override;
  void OnDisabled() override { _gathering.End(); }

  void CreateCards();
  bool IsEverybodyReady() const;
  Routine Countdown();
  void SetOff();
  void AnimateIn();
  Tween AnimateOut();
  Tween Slide(const Vector2& container, const Vector2& title);

  Ref<UIPlayerCharacter> playerCharacterUITemplate;
  Ref<Rectangle> _containerRT, _titleRT, _navigationRT;
  Ref<Label> _countdownText;
  List<Ref<PlalerJoinCharacterSpawner>> _characterSpawners;  // one for each card
  float _inOutAnimationTime = 0.5f;
  Vector2 _originalContainerAnchor, _originalTitleAnchor;  // where they rest
  Ref<GameEvent> disableMultiplayerCreateRoomView, _Trigger_Room_Closed, _Trigger_Room_Open;

  Shared<PlayerJoinModel> _model;
  Activity _gathering{*this};
  Routine _countdownEnumerator;
  Tween _countdownTween;
};

}  // namespace gearlock
