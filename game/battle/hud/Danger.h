#pragma once
#include "game/core/Core.h"

namespace engine {
class SpriteRenderer;
}  // namespace engine

namespace gearlock {

/// On what harms the crew: buttons at heroes leave it to be seen.
class Danger : public Component {
  ENGINE_CLASS(Danger, Component)

 public:
  static const List<Ref<Danger>>& All() { return *_all; }

  /// The picture of a boarder's trunk. Bats and spiders have it far above the place where they are.
  Ref<SpriteRenderer> Body() const { return _body; }

 private:
  void OnEnabled() override { _all->Add(this); }
  void OnStart() override;
  void OnDisabled() override { _all->Remove(this); }

  static inline GameLocal<List<Ref<Danger>>> _all;

  Ref<SpriteRenderer> _body;
};

}  // namespace gearlock
