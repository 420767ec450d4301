#pragma once
#include "engine/ui/Button.h"
#include "game/core/Core.h"

namespace engine {
class EventSystem;
}  // namespace engine

namespace gearlock {

class SablewickEventSystemProvider;

/// A button that belongs to one player on a screen that several share. The provider beside it says to whom.
class MultiButton : public Button {
  ENGINE_CLASS(MultiButton, Button)

 public:
  void Select() override;
  void OnPointerDown(const PointerEvent& event) override;
  Ref<Selectable> FindSelectableOnUp() override;
  Ref<Selectable> FindSelectableOnDown() override;
  Ref<Selectable> FindSelectableOnLeft() override;
  Ref<Selectable> FindSelectableOnRight() override;

  Ref<EventSystem> eventSystem;

 private:
  void OnWake() override;

  Ref<SablewickEventSystemProvider> _provider;
};

}  // namespace gearlock
