#pragma once
#include "engine/ui/UiEvents.h"
#include "game/core/Core.h"

namespace engine {
class Button;
}  // namespace engine

namespace gearlock {

class GameEvent;

/// Raises channels when the button beside it is selected, pointed at or clicked.
class UICustomButton : public Component, public IControlListener {
  ENGINE_CLASS(UICustomButton, Component)

 public:
  Ref<Button> GetButton() const;
  /// Also runs when a pointer enters.
  void AddOnSelect(Callback<void()> action);
  void RemoveOnSelect(const Callback<void()>& action);
  void PlayDefaultOnSelectSound();
  /// Of a selection and a pointer's entering, whichever comes first.
  void SkipNextOnSelect() { _skipNextOnSelect = true; }

  void OnSelect(const UiEvent& event) override;
  void OnPointerEnter(const PointerEvent& event) override;
  void OnClicked();

 protected:
  void OnEnabled() override;

 private:
  void Announce(const List<Ref<GameEvent>>& channels, const WiredEvent<>& listeners);

  WiredEvent<> _onSelects;
  List<Ref<GameEvent>> _eventRaisedOnSelect;
  WiredEvent<> _onPointerEnters;
  List<Ref<GameEvent>> _eventRaisedOnEnter, _eventRaisedOnClicked;

  bool _skipNextOnSelect = false;
  bool isInitialized = false;
};

}  // namespace gearlock
