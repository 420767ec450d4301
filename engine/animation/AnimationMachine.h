#pragma once
#include <memory>
#include <string>

#include "engine/animation/AnimationClip.h"
#include "engine/object/List.h"
#include "engine/object/Map.h"
#include "engine/object/Shared.h"
#include "engine/object/Struct.h"

namespace engine {

class AnimationMachine;
class Animator;
struct MachinePlan;

ENGINE_ENUM(ParameterKind, Bool, Int, Float, Trigger);

/// In content its first value: true, 3, 0.5, or "trigger".
struct AnimationParameter {
  ParameterKind kind = ParameterKind::Bool;
  float value = 0;
};
void ReadValue(AnimationParameter& value, const Json& node);
Json WriteValue(const AnimationParameter& value);

/// Hangs on a state and hears when an animator enters it. All animators of the machine share it.
class StateBehaviour : public Record {
  ENGINE_CLASS(StateBehaviour, Record)

 public:
  virtual void OnStateEntered(Animator& animator) = 0;
};

/// Clips chosen by parameters. With one parameter, neighbours are blended; with two, the nearest plays.
///   "blend": { "by": "speed", "clips": { "0": "Hero/Walk", "1": "Hero/Run" } }
///   "blend": { "by": "x, z", "clips": { "0, 1": "Hero/RunBack", "1, 0": "Hero/RunSide" } }
struct AnimationBlend {
  std::string by;
  Map<std::string, Ref<AnimationClip>> clips;
  ENGINE_STRUCT(AnimationBlend, by, clips)
};

struct AnimationState {
  Ref<AnimationClip> clip;
  AnimationBlend blend;
  float speed = 1;
  Map<std::string, std::string> to;  // state to condition, the first that holds wins
  List<Shared<StateBehaviour>> behaviours;
  ENGINE_STRUCT(AnimationState, clip, blend, speed, to, behaviours)
};

struct AnimationLayer {
  std::string name;
  float weight = 1;
  Map<std::string, AnimationState> states;
  Map<std::string, std::string> any;
  ENGINE_STRUCT(AnimationLayer, name, weight, states, any)
};

/// What an animator plays: a machine, or an override set over one.
class AnimationController : public DataAsset {
  ENGINE_CLASS(AnimationController, DataAsset)

 public:
  virtual Ref<AnimationMachine> Machine() const = 0;
  /// The clip that replaces the one of this name, none if it isn't replaced.
  virtual Ref<AnimationClip> Replacement(const std::string& slot) const { return {}; }
  /// Changes with every replacement.
  virtual uint32_t Version() const { return 0; }
};

/// States of an animation and the ways between them. In content:
///
///   "Door": { "class": "AnimationMachine",
///     "parameters": { "isOpen": false, "knock": "trigger", "damage": 0 },
///     "states": {
///       "closed":  { "clip": "Animation/Door_Closed", "to": { "opening": "isOpen" } },
///       "opening": { "clip": "Animation/Door_Opening", "to": { "open": "end" } },
///       "open":    { "clip": "Animation/Door_Open", "to": { "closed": "not isOpen over 0.2" } },
///       "shaking": { "clip": "Animation/Door_Shaking", "to": { "closed": "end" } } },
///     "any": { "shaking": "knock and damage >= 2" } }
///
/// The first state is the start. A condition joins terms with "and" and "or": a parameter, "not" a parameter, a
/// comparison
/// (=, !=, <, <=, >, >=), "end" (the clip has played to its end once) or "time" (seconds in the state). "over" gives
/// the seconds of a soft change. "any" leads from every state. Further "layers" go over the first, by weight.
class AnimationMachine : public AnimationController {
  ENGINE_CLASS(AnimationMachine, AnimationController)

 public:
  AnimationMachine();
  ~AnimationMachine() override;

  Ref<AnimationMachine> Machine() const override { return const_cast<AnimationMachine*>(this); }
  const MachinePlan& Plan() const { return *_plan; }

 protected:
  void OnLoaded() override;

 private:
  Map<std::string, AnimationParameter> parameters;
  Map<std::string, AnimationState> states;
  Map<std::string, std::string> any;
  List<AnimationLayer> layers;  // from the second on

  std::unique_ptr<MachinePlan> _plan;
};

/// Other clips in the places of a machine's own, by the name of the clip or of its state.
class AnimationOverrides : public AnimationController {
  ENGINE_CLASS(AnimationOverrides, AnimationController)

 public:
  /// A new set, named after what it lies over, with " runtime" added.
  static Ref<AnimationOverrides> Over(const Ref<AnimationController>& controller);

  /// None brings the machine's own clip back.
  void SetClip(const std::string& slot, const Ref<AnimationClip>& clip);
  /// None where nothing is replaced.
  Ref<AnimationClip> GetClip(const std::string& slot) const { return clips.Get(slot); }

  Ref<AnimationMachine> Machine() const override { return over ? over->Machine() : Ref<AnimationMachine>(); }
  Ref<AnimationClip> Replacement(const std::string& slot) const override;
  uint32_t Version() const override { return _version + (over ? over->Version() : 0); }

 private:
  Ref<AnimationController> over;
  Map<std::string, Ref<AnimationClip>> clips;
  uint32_t _version = 0;
};

}  // namespace engine
