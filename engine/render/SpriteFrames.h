#pragma once
#include "engine/object/List.h"
#include "engine/scene/Component.h"

namespace engine {

class Sprite;

/// A part of a jointed figure with several drawings: shows one of them in the sprite renderer beside it.
class SpriteFrames : public Component {
  ENGINE_CLASS(SpriteFrames, Component)

 public:
  int Frame() const { return frame; }
  /// A number beyond the drawings shows the nearest one.
  void SetFrame(int value);

 private:
  void OnEnabled() override { SetFrame(frame); }

  List<Ref<Sprite>> frames;
  int frame = 0;
};

}  // namespace engine
