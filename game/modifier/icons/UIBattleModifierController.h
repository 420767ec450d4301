#pragma once
#include "game/core/AssetPath.h"
#include "game/core/ui/BaseView.h"

namespace gearlock {

class ModifierData;
class VariableModifiers;

class UIBattleModifierModel : public IBaseModel {
 public:
  ASSET(VariableModifiers, ActiveModifier, "Variable/Modifiers/Variable_Modifiers_Active");

  /// Those of the list that have an icon.
  List<Ref<ModifierData>> Shown() const;
};

class UIBattleModifierItemModel : public IBaseModel {
 public:
  explicit UIBattleModifierItemModel(Ref<ModifierData> modifier) : Modifier(modifier) {}
  Ref<ModifierData> Modifier;
};

class UIBattleModifierItemView : public View<UIBattleModifierItemModel> {
  ENGINE_CLASS(UIBattleModifierItemView, BaseView)

 public:
  void Invalidate() override;
};

/// As wide as its icons need, and hidden without any.
class UIBattleModifierView : public View<UIBattleModifierModel> {
  ENGINE_CLASS(UIBattleModifierView, BaseView)

 public:
  void Invalidate() override;

 private:
  float widthPerModifier = 120, margin = 10, spacingPerModifier = 10;
};

/// A plain row of the icons of one list of modifiers, without their counters.
class UIBattleModifierController : public Component {
  ENGINE_CLASS(UIBattleModifierController, Component)

 public:
  /// Shows the list as it is now.
  void Open();
  void Close();

 private:
  void OnStart() override;

  Ref<UIBattleModifierView> _view;
  List<Ref<UIBattleModifierItemView>> _icons;
};

}  // namespace gearlock
