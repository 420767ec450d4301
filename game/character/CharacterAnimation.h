#pragma once
#include "game/core/Core.h"

namespace engine {
class AnimationOverrides;
class Animator;
class NetworkAnimator;
}  // namespace engine

namespace gearlock {

class CharacterView;
class GameEventBool;
struct WeaponSwing;

/// How a hero's figure moves: its animator, the swings, the dance of one who is left alone, the way through a portal.
class CharacterAnimation : public Record {
 public:
  explicit CharacterAnimation(Ref<CharacterView> hero) : _hero(hero) {}
  /// `playerId` names the event that tells of the dance.
  void Init(int playerId);
  void Start();
  void CleanUp();

  Ref<Animator> GetValidAnimator();
  void SetAnimatorFloat(const std::string& name, float value);
  void SetAnimatorInt(const std::string& name, int value) { SetAnimatorFloat(name, static_cast<float>(value)); }
  /// On every peer.
  void SetAnimatorTrigger(const std::string& name);
  void SetAnimatorLayerWeight(int layer, float weight);
  /// Makes changed parameters take effect at once.
  void UpdateAnimator();

  void UpdateSwingAnimation(const WeaponSwing& swing);
  /// The figure stands still for a moment when a blow has struck.
  void StopForHit();
  void LandingLayerBlendStart();
  void SetFootstepParticleActive(bool isActive);
  Routine IdleDance();
  void StopDancing();
  /// A passage through a portal, as every peer sees it.
  void ShrinkAndGrow(float shrinkSeconds, float growSeconds);

 private:
  Ref<NetworkAnimator> SharedAnimator() const;
  bool IsLeftAlone() const;
  Routine HitStop(float seconds);
  Routine Resize(float shrinkSeconds, float growSeconds);

  Ref<CharacterView> _hero;
  Ref<Animator> _animator;
  Ref<AnimationOverrides> _ownOverrides;  // made when the template names none
  Ref<GameEventBool> _danceTrigger;
  Routine _resizing, _hitStop;
};

}  // namespace gearlock
