#pragma once
#include "game/core/Core.h"
#include "game/core/ui/BaseController.h"

namespace engine {
class NetworkAnimator;
}

namespace gearlock {

class CharacterPosSynch;
class CharacterView;
class GameEventBool;
class GrabableIndicator;
class GrabInteractible;
class ParentNetworkedObject;
class PlayerDataVariable;

/// The root of one player's hero. Makes the CharacterView and points out what a grab would take.
class CharacterController : public BaseControllerScenebound {
  ENGINE_CLASS(CharacterController, BaseControllerScenebound)

 public:
  /// The hero stays hidden until AnimateIntro.
  void InitPlayerCharacter(Ref<PlayerDataVariable> newPlayerData, Ref<GrabableIndicator> assignedIndicator,
                           bool inputenabled);
  void InitCharacterSynch();
  /// To the player's spawner, or else to any empty cell.
  void InitiatePosition();
  void AnimateIntro();

  /// What the hero's mark stands over.
  Ref<GrabInteractible> SeenItem() const { return _seenItem; }
  double SeenSince() const { return _seenSince; }
  /// What a press in this frame means: the mark that was to be seen on the screen.
  Ref<GrabInteractible> MeantItem() const;
  /// The hero has neither moved nor turned since the frame before.
  bool StandsStill() const { return _standsStill; }
  /// The hero still moves, if only by their own weight.
  bool Coasts() const { return _step.Length() >= kStep; }
  /// Long enough for the player to have seen what is marked.
  bool HasSettled() const { return Time::NowExact() - _movedAt > 0.1f; }
  /// When the player last set off, or turned clearly.
  double SetOffAt() const { return _setOffAt; }
  /// What was marked or lay underfoot when they steered away then: they could have taken it, and seem to mean another.
  bool HasLeft(const GrabInteractible& thing) const;
  /// How far the hero came in the latest frame.
  Vector2 Step() const { return _step; }
  Ref<CharacterView> characterView() const { return _characterView; }
  Ref<PlayerDataVariable> playerData() const { return _playerData; }
  Ref<engine::NetworkAnimator> NetworkAnimator() const { return _networkAnimator; }
  /// What held items hang under in a session.
  Ref<ParentNetworkedObject> ParentGrabNetworked() const { return _parentGrabNetworked; }

 private:
  static constexpr float kStep = 0.02f;  // in a frame; whoever moves less stands

  void OnUpdate() override;
  void OnDisabled() override;
  void CheckGrabable();
  void NoteWhereTo(const Vector2& before);
  void See(const Ref<GrabInteractible>& thing);
  void HoldItem(bool isHolding);
  void ThrowAim(bool isAiming);

  Ref<CharacterView> charViewTemplate;
  Ref<CharacterPosSynch> _characterPosSynch;
  Ref<engine::NetworkAnimator> _networkAnimator;
  Ref<ParentNetworkedObject> _parentGrabNetworked;

  Ref<CharacterView> _characterView;
  Ref<PlayerDataVariable> _playerData;
  Ref<GameEventBool> _seeItemEvent, _holdItemEvent, _throwAimTrigger;
  Ref<GrabInteractible> _seenItem;
  Ref<GrabInteractible> _formerlySeen, _leftItem;
  double _seenSince = -1, _movedAt = 0, _setOffAt = 0, _coastedAt = -1;
  bool _hasLostItem = false;                      // the formerly seen one, without doing anything
  bool _hasChangedUnasked = false;                // the mark, while the hero came to a stop
  bool _seesItem = false;                         // outlasts a seen item that is destroyed
  bool _standsStill = false, _hasTurned = false;  // since the frame before
  bool _isSteered = false;
  Vector3 _stand;
  std::optional<Vector3> _leftPlace;
  Vector2 _facing, _step;
};

}  // namespace gearlock
