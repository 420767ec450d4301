#pragma once
#include "engine/ui/Selectable.h"

namespace engine {

/// On or off.
class Toggle : public Selectable {
  ENGINE_CLASS(Toggle, Selectable)

 public:
  WiredEvent<bool> onValueChanged;

  bool IsOn() const { return isOn; }
  void SetOn(bool value);
  void SetOnWithoutNotice(bool value);

  void OnPointerClick(const PointerEvent& event) override;
  bool OnSubmit(const UiEvent& event) override;

 protected:
  void OnEnabled() override;

 private:
  void Show();

  bool isOn = false;
  Ref<SceneObject> mark;     // shown while on
  Ref<SceneObject> offMark;  // shown while off
};

}  // namespace engine
