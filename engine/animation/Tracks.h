#pragma once
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/animation/AnimationClip.h"
#include "engine/data/Json.h"
#include "engine/object/Class.h"
#include "engine/scene/Component.h"
#include "engine/tween/Tween.h"

namespace engine {

/// One property of an object or of one of its components: how to find, read and write it.
struct AnimatedProperty {
  enum class Kind : uint8_t { Position, Rotation, Scale, Active, Member };

  std::string path;  // of the object below the animator's, empty for its own
  Kind kind = Kind::Member;
  int part = -1;  // of a vector or colour, -1 for all of it
  const Class* component = nullptr;
  const Field* field = nullptr;          // null where only an operation writes it
  const Operation* operation = nullptr;  // null where the field is written itself
  const Type* type = nullptr;

  /// Changes gradually between keys.
  bool IsNumeric() const;
  bool IsSame(const AnimatedProperty& other) const {
    return kind == other.kind && part == other.part && field == other.field && operation == other.operation;
  }

  /// The object or component that has it, none if there is none.
  Ref<Object> FindIn(const SceneObject& animated) const;
  TweenValue GetNumber(Object& target) const;
  void SetNumber(Object& target, const TweenValue& value) const;
  /// Null where it can't be read.
  std::shared_ptr<void> GetValue(Object& target) const;
  void SetValue(Object& target, void* value) const;

 private:
  TweenValue GetWhole(Object& target) const;
};

struct AnimationTrack {
  struct Key {
    float time;
    TweenValue number;
    std::shared_ptr<void> value;  // of what doesn't change gradually
  };
  AnimatedProperty property;
  std::vector<Key> keys;  // by time
  int ease = -1;          // the clip's own when negative

  const Key& At(float time) const;
  TweenValue NumberAt(float time, Ease clipEase) const;
};

struct AnimationEvent {
  float at = 0;
  std::string operation;
  Json argument;
  bool hasArgument = false;

  /// On every component beside the animator that has such an operation.
  void CallOn(SceneObject& object) const;

 private:
  mutable std::vector<std::pair<const Type*, std::shared_ptr<void>>> _arguments;
  mutable bool _isReported = false;
};

}  // namespace engine
