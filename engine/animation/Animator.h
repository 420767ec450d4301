#pragma once
#include <memory>
#include <optional>
#include <string>

#include "engine/animation/AnimationMachine.h"
#include "engine/scene/Component.h"

namespace engine {

struct AnimatorState;

/// Plays an animation machine, or single clips, on its object and what lies below it.
///
/// What no playing clip keys any more goes back to the value it had before. Deactivating the object resets machine,
/// parameters and pose; disabling only the animator freezes them.
class Animator : public Component {
  ENGINE_CLASS(Animator, Component)

 public:
  Animator();
  ~Animator() override;

  Ref<AnimationController> GetController() const { return controller; }
  /// An override set over the present machine leaves state and parameters as they are.
  void SetController(const Ref<AnimationController>& value);

  // Parameters. A machine ignores names that it doesn't have and answers false or 0; without a machine every value is
  // kept. A trigger reads true until a transition consumes it.
  void SetBool(const std::string& name, bool value) { Write(name, value ? 1 : 0); }
  void SetInteger(const std::string& name, int value) { Write(name, static_cast<float>(value)); }
  void SetFloat(const std::string& name, float value) { Write(name, value); }
  void SetTrigger(const std::string& name) { Write(name, 1); }
  void ResetTrigger(const std::string& name) { Write(name, 0); }
  bool GetBool(const std::string& name) const { return Read(name) != 0; }
  int GetInteger(const std::string& name) const { return static_cast<int>(Read(name)); }
  float GetFloat(const std::string& name) const { return Read(name); }
  /// None for a name that the machine doesn't have.
  std::optional<ParameterKind> FindParameter(const std::string& name) const;
  bool HasParameter(const std::string& name) const { return FindParameter(name).has_value(); }

  float GetSpeed() const { return speed; }
  void SetSpeed(float value) { speed = value; }
  float GetLayerWeight(int layer) const;
  void SetLayerWeight(int layer, float weight);

  /// At once, from its start. Without a layer, on the first that has such a state.
  void Play(const std::string& state, int layer = -1);
  /// Lets time pass now; 0 makes changed parameters take effect.
  void AdvanceBy(float seconds);
  /// Empty when nothing is playing.
  std::string StateName(int layer = 0) const;
  std::string ClipName(int layer = 0) const;
  Ref<AnimationClip> CurrentClip(int layer = 0) const;

  /// A single clip over everything else, once. Its last pose stays if there is no machine to go on.
  void PlayClip(const Ref<AnimationClip>& single, Callback<void()> onEnd = {});
  void LoopClip(const Ref<AnimationClip>& single);
  void StopClip();

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  friend class AnimationSystem;
  void Write(const std::string& name, float value);
  float Read(const std::string& name) const;
  AnimatorState& Open() const;
  void Reset();

  Ref<AnimationController> controller;
  Ref<AnimationClip> clip;  // looped from the start on, for things without a machine
  float speed = 1;
  bool isUnscaled = false;  // goes on while the game is paused

  std::unique_ptr<AnimatorState> _state;
};

}  // namespace engine
