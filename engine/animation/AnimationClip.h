#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/asset/Asset.h"
#include "engine/tween/Ease.h"

namespace engine {

class Component;
class Json;
struct AnimationTrack;
struct AnimationEvent;

/// Properties and their values over time, by object.
struct AnimationTracks {
  std::vector<std::shared_ptr<const AnimationTrack>> tracks;
  std::shared_ptr<const Json> source;
};
void ReadValue(AnimationTracks& value, const Json& node);
Json WriteValue(const AnimationTracks& value);

struct AnimationEvents {
  std::vector<std::shared_ptr<const AnimationEvent>> events;  // by time
  std::shared_ptr<const Json> source;
};
void ReadValue(AnimationEvents& value, const Json& node);
Json WriteValue(const AnimationEvents& value);

/// Changes of an object and of what lies below it, over time. In content:
///
///   "Hero_Idle": { "class": "AnimationClip", "length": 0.8, "loops": true, "ease": "InOutSine",
///     "keys": {
///       "Body": { "scale": { "0": [1, 1, 1], "0.4": [1.02, 0.97, 1], "0.8": [1, 1, 1] },
///                 "SpriteRenderer.sprite": ["Hero/idle1", "Hero/idle2"] },
///       ".": { "position.y": { "ease": "Linear", "0": 0, "0.4": 0.1, "0.8": 0 } } },
///     "events": [ { "at": 0.4, "call": "OnAnimationEvent", "with": "breath" } ] }
///
/// Keyed are "position", "rotation" (degrees), "scale" and "active" of an object, and described fields of its
/// components, which are written by their operation "Set…" where it is described. ".x" or ".a" picks a part. A list of
/// values stands at even distances over the length. Numbers, vectors and colours change gradually, everything else at
/// its key. Events call a described operation of the components beside the animator.
class AnimationClip : public DataAsset {
  ENGINE_CLASS(AnimationClip, DataAsset)

 public:
  /// Seconds at normal speed.
  float Length() const { return length; }
  bool Loops() const { return loops; }

  const AnimationTracks& Keys() const { return keys; }
  const AnimationEvents& Events() const { return events; }
  Ease GetEase() const { return ease; }

 protected:
  void OnLoaded() override;

 private:
  float length = 0;  // untold, up to the last key or event
  bool loops = false;
  Ease ease = Ease::Linear;  // between keys
  AnimationTracks keys;
  AnimationEvents events;
};

}  // namespace engine
