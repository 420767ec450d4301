#pragma once
#include "game/core/Core.h"

namespace engine {
class Animator;
class Image;
class Label;
}  // namespace engine

namespace gearlock {

class AtlasUIPicker;
class ModifierController;
class ModifierData;

/// All that an icon shows, for those who repeat it.
struct ModIconFigures {
  bool isShown = false, isInEffect = true;
  int activations = 0;
  int stack = 0;
  int counter = 0, maxCounter = 0;
  float fill = -1;  // negative without a bar

  bool operator==(const ModIconFigures&) const = default;
  ENGINE_STRUCT(ModIconFigures, isShown, isInEffect, activations, stack, counter, maxCounter, fill)
};

/// A modifier's icon on the battle screen, with a fan of counter pips, a stack number and a bar.
class UIModIconOnBattleView : public Component {
  ENGINE_CLASS(UIModIconOnBattleView, Component)

 public:
  void Init(Ref<ModifierData> data, Ref<ModifierController> controller);
  /// The picture and its frame alone.
  void ShowModifier(Ref<ModifierData> data);
  bool IsAlly() const { return _isAlly; }
  Ref<ModifierData> Modifier() const { return _modifier; }

  void SetCounterValue(int currentCounter, int maxCounter);
  /// The value is the share that is filled; without a maximum the bar is full.
  void SetProgressBarFill(float currentValue, float maxValue);
  void SetStackValue(int stack);
  void SetIsInEffect(bool isInEffect);
  void OnEffectActivated();
  /// Showing it has it mirrored too.
  void SetVisibility(bool show);

  const ModIconFigures& Figures() const { return _figures; }
  void ShowFigures(const ModIconFigures& figures);
  /// On the host of a session: has the icon mirrored, once.
  void SendModData();

 private:
  void SetPipCount(int count);

  Ref<Label> _stackCountText;
  Ref<AtlasUIPicker> _iconAtlasPicker;
  Ref<AtlasUIPicker> _framePicker;  // optional: shaped by the modifier's kind, tinted by its tier
  Ref<SceneObject> _containerStackCountText, _containerProgressBar, _containerCounter;
  Ref<Image> _progressBarFill;
  Ref<Animator> _animator;                // flags show, inactive, ready; trigger activated
  Ref<Animator> _counterElementTemplate;  // flag filled; trigger used
  float _anglePerCounter = 16;            // degrees

  List<Ref<Animator>> _counterElements;
  Ref<ModifierData> _modifier;
  ModIconFigures _figures;
  bool _isAlly = false;
  bool is_sendModData = false;
};

}  // namespace gearlock
