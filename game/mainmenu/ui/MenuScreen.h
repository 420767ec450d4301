#pragma once
#include "game/core/input/InputButtons.h"
#include "game/core/ui/BaseView.h"
#include "game/data/definitions/ButtonChoiceVariable.h"
#include "game/presentation/widgets/MenuInput.h"

namespace engine {
class CanvasGroup;
class Selectable;
}  // namespace engine

namespace gearlock {

/// Base of the screens at home and at merchants. While it takes input one of its controls is selected, and it is locked
/// while the confirmation pop-up asks for it.
class MenuScreen : public BaseView {
  ENGINE_CLASS(MenuScreen, BaseView)

 public:
  void SetActiveControl(bool isActive);
  void ActivateInteractable() { SetActiveControl(true); }
  void DeactivateInteractable() { SetActiveControl(false); }
  bool TakesInput() const;

  void SelectFirstItem();
  /// The control that was selected last, or else the first.
  void SelectLastButton();

  /// The screen is unlocked again before the answer runs.
  void Ask(YesNoQuestion question);
  void Tell(const std::string& message, Callback<void()> onOk = {});

 protected:
  void OnLateUpdate() final;
  bool TakePress(InputButtons button) const { return TakesInput() && MenuInput::TakePress(button); }

 private:
  Callback<void()> Unlocking(Callback<void()> action);
  bool Owns(const Ref<Selectable>& control) const;

  Ref<CanvasGroup> _canvasGroup;
  Ref<Selectable> _firstSelected;  // the first in the hierarchy unless set

  Ref<Selectable> _lastSelectedButton;
};

}  // namespace gearlock
