#pragma once
#include "game/core/rules/GameplayEventRequirements.h"
#include "game/core/ui/BaseModel.h"
#include "game/core/ui/BaseView.h"

namespace engine {
class Label;
}

namespace gearlock {

class ScriptableRules;

struct HintRequirement {
  RequirementGroup Requirements;
  ENGINE_STRUCT(HintRequirement, Requirements)
};

/// A tip in the folder "Variable/Hint".
class HintData : public DataAsset {
  ENGINE_CLASS(HintData, DataAsset)

 public:
  static List<Ref<HintData>> GetAllHint();
  std::string Hint() const;
  /// One of its groups of requirements passes, or it has none.
  bool IsPickable() const;

 private:
  std::string _hint;  // a text id
  List<HintRequirement> _requirements;
};

/// The tips that apply now, in a ring that begins anywhere.
class HintModel : public IBaseModel {
 public:
  HintModel() { GenerateHints(); }

  void GenerateHints();
  int HintCount() const { return activeHints.Count(); }
  /// Empty when none applies.
  std::string GetHint() const { return activeHints.IsEmpty() ? "" : activeHints[_currentIndex]; }
  std::string NextHint() { return Step(1); }
  std::string PreviousHint() { return Step(-1); }

 private:
  std::string Step(int way);

  List<std::string> activeHints;
  int _currentIndex = 0;
};

/// Shows one tip, and another after a while or when a player asks.
class HintView : public View<HintModel> {
  ENGINE_CLASS(HintView, BaseView)

 public:
  void Invalidate() override;
  // As the buttons do; for a tap on the arrows.
  void Next() { Turn(&HintModel::NextHint); }
  void Previous() { Turn(&HintModel::PreviousHint); }

 private:
  void ShowHint();
  void OnUpdate() override;
  bool CanTurn() const;
  void Turn(std::string (HintModel::*step)());
  Routine AnimateTransition();

  Ref<Label> _hintText;
  float _changeTime = 5;                       // seconds
  Ref<SceneObject> _hintButtonTutorialParent;  // optional: the prompts

  float _changeHintTimer = 0;
  Routine _transition;
};

/// Draws the tips anew whenever it is enabled.
class HintController : public Component {
  ENGINE_CLASS(HintController, Component)

  void OnEnabled() override;

  Ref<HintView> _view;
  Ref<ScriptableRules> _activeRule;  // optional; no tips unless it passes
};

}  // namespace gearlock
