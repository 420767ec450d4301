#pragma once
#include "game/core/Core.h"

namespace gearlock {

class ModifierController;
class ModifierData;
class UIModIconOnBattleView;

/// One side's strip of modifier icons in a battle. It shows those that the side had when it was last enabled.
class UIModIconOnBattleManager : public Component {
  ENGINE_CLASS(UIModIconOnBattleManager, Component)

 public:
  /// The controller of the strip's side answers with Init.
  static inline GameLocal<Chain<void(Ref<UIModIconOnBattleManager>)>> OnModIconOnBattleManagerActivated;

  bool IsAlly() const { return _isAlly; }
  void Init(Ref<ModifierController> controller);
  /// One icon after the other.
  void Show() { StartRoutine(ShowRoutine()); }

 private:
  void OnEnabled() override { OnModIconOnBattleManagerActivated->Invoke(this); }
  void OnDisabled() override { _listening = nullptr; }
  void OnLateUpdate() override;
  Routine ShowRoutine();
  template <class... Values>
  void Forward(Chain<void(Ref<ModifierData>, Values...)>& report, void (UIModIconOnBattleView::*show)(Values...));

  Ref<UIModIconOnBattleView> _iconTemplate;
  bool _isAlly = false;

  Map<Ref<ModifierData>, Ref<UIModIconOnBattleView>> _activeIcons;
  Shared<Record> _listening;  // owns its callbacks on the controller
};

}  // namespace gearlock
