#pragma once
#include "engine/ui/Selectable.h"

namespace engine {

class Button : public Selectable {
  ENGINE_CLASS(Button, Selectable)

 public:
  WiredEvent<> onClick;

  /// As a player would, if it is active and interactable.
  void Click();

  void OnPointerClick(const PointerEvent& event) override;
  bool OnSubmit(const UiEvent& event) override;
};

}  // namespace engine
