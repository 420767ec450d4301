#pragma once
#include "engine/tween/Tween.h"
#include "game/core/ui/BaseView.h"
#include "game/session/lobby/PlayerJoinModel.h"

namespace engine {
class Image;
class Label;
class Rectangle;
}  // namespace engine

namespace gearlock {

class AtlasUIPicker;
class GameEvent;
class SwipeTouchInputDetect;
class TextImageByPlatform;

/// One seat's card in the lobby: empty, choosing a hero, or ready. Without a session it decides for its player; in one
/// it asks the host, who also deals out the heroes.
class UIPlayerCharacter : public BaseView {
  ENGINE_CLASS(UIPlayerCharacter, BaseView)

 public:
  void Init(int id, const Shared<PlayerJoinModel>& model);
  void SetupEvent(Callback<void()> onReady, Callback<void()> onUnready, Callback<void()> onQuit);
  void Invalidate() override;

  /// The player of this device whom the card drives, from 0.
  int Id() const { return _id; }
  void InitID(int id) { _id = id; }
  /// The session's player who sits here, or -1.
  int NetworkId() const { return _network_id; }
  void Init_network_id(int id) { _network_id = id; }
  bool haveNetworkInitiated() const { return _network_id >= 0; }
  /// Empty when there are no heroes.
  std::string FocusedCharacter() const;
  bool IsReady() const { return !_model->CharacterOf(_id).empty(); }

  void SetActiveControl(bool isActive);
  /// Not while a controller is missing.
  bool TakesInput() const;
  void SetQuitable(bool isQuitable) { _isQuitable = isQuitable; }
  void DetectTouchInput(bool detects);
  void SetArrowActive(bool isActive);
  void EnableMyCharacterIndicator(bool isShown);
  void SetBGColor(Color color);
  void SetPlayerIDText(int number);
  void DisableActivePlayer() { ShowSeatTaken(false); }

  // What the host has decided.
  void SetNetworkedCharacter(int focusedIndex);
  void NetworkedSetReadyVisual(bool isReady);
  void SetReady(bool isReady);
  void PlayReadyFeedback();

  // What the player does, with a controller or by pointing at the card.
  void Submit();
  void Cancel();
  /// To the next hero for a positive axis, else to the one before.
  void Cycle(float axis);

  void ButtonSelectedOk();
  void OkAction();
  void CancelReady();
  /// A player other than the first leaves the seat.
  void ButtonUnselectChar();
  /// The first player leaves the lobby.
  void ButtonCancel();
  void SendSelectedOk();
  void Unassign() { _model->UnsetCharacter(_id); }

  int ChildIndex = 0;  // its place in the panel

 private:
  void OnEnabled() override;
  void OnUpdate() override;
  void OnDisabled() override;

  void ShowSeatTaken(bool isTaken);
  void ShowInvitation();
  void ShowChoice();
  void SetChar();
  bool IsFocusTaken() const;
  void OnSwipeTouchAction(float axis);
  void RequestReady(bool isReady);
  void OnChangeCharacter(bool toRight);
  void OnCharacterSelectError();
  void Nudge(const Vector2& offset);
  void RestPivot();

  Ref<Image> _background, characterColorBG;
  Ref<Label> _playerID, _playerName, _emptySeatText;
  Ref<AtlasUIPicker> charPortrait;
  Ref<SceneObject> _unactiveTransform, _activeTransform, _onSelectPlayerTransform, _onReadyTransform;
  Ref<SceneObject> _characterUsedTransform, _backButtonTransform, _myCharacterIndicator;
  List<Ref<SceneObject>> _ownPrompts;  // not on the cards of other devices, nor once it is too late to press
  Ref<TextImageByPlatform> _joinButtonText, _backButtonText;
  Ref<Rectangle> leftArrow, rightArrow;
  Ref<SwipeTouchInputDetect> _swipeTouchInputDetect;
  Ref<GameEvent> _onCharacterChangedTrigger;
  Color _readyColor = Color::White();
  float _offsetXBasedOnId = 60;
  float _pivotPositionAnimationDuration = 0.2f;
  Vector2 _pivotPositionOnConfirmed, _pivotPositionOnError;
  float _selectionXDeltaPos = 0;
  float _arrowScaleOnSelect = 1;
  float _axisInputDelay = 0.2f;  // seconds between two steps by stick

  Shared<PlayerJoinModel> _model;
  int _id = -1;
  int _network_id = -1;
  int _focusedCharacterIndex = -1;  // until it is first drawn
  Callback<void()> _onReady, _onUnready, _onQuit;
  bool _controlable = true, _isQuitable = false;
  float _shownAt = 0;
  float _currentDelay = 0;
  Ref<Rectangle> _pivotRectTransform;
  Vector2 _pivotTargetPosition;
  Tween _pivotPositionTween, _arrowTween;
};

}  // namespace gearlock
