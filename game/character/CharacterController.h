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
  Ref<CharacterView> characterView() const { return _characterView; }
  Ref<PlayerDataVariable> playerData() const { return _playerData; }
  Ref<engine::NetworkAnimator> NetworkAnimator() const { return _networkAnimator; }
  /// What held items hang under in a session.
  Ref<ParentNetworkedObject> ParentGrabNetworked() const { return _parentGrabNetworked; }

 private:
  void OnUpdate() override;
  void OnDisabled() override;
  void CheckGrabable();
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
  bool _seesItem = false;  // outlasts a seen item that is destroyed
};

}  // namespace gearlock
