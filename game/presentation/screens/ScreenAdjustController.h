#pragma once
#include "game/core/AssetPath.h"
#include "game/core/ui/BaseView.h"

namespace gearlock {

/// The scale of the whole picture. Every step is stored and shown at once.
class ScreenAdjustModel : public IBaseModel {
 public:
  static constexpr float kLeast = 0.9f, kMost = 1.1f, kStep = 0.05f;

  ASSET(GameEvent, ScreenAdjustVariable, "/UI/Screen Adjust/Trigger_Screen_Adjust_Confirm");

  /// Stores 1 where no scale was ever chosen.
  ScreenAdjustModel();

  bool IsIncrease() const { return IsPushed(1); }
  bool IsReduce() const { return IsPushed(-1); }
  bool IsConfirm() const;
  bool IsCancel() const;

  float Aspect() const;
  void AddAspect(float step);
  void SaveCurrentAspect() { _screenAspect = Aspect(); }
  void RevertAspect() { SetAspect(_screenAspect); }

 private:
  static bool IsPushed(int direction);
  void SetAspect(float scale);

  float _screenAspect = 1;  // when the screen opened
};

class ScreenAdjustView : public View<ScreenAdjustModel> {
  ENGINE_CLASS(ScreenAdjustView, BaseView)

 public:
  void SetupEvent(Callback<void()> onComplete) { _onComplete = std::move(onComplete); }

 private:
  void OnUpdate() override;
  void Increase() { Step(ScreenAdjustModel::kStep); }
  void Reduce() { Step(-ScreenAdjustModel::kStep); }
  void Step(float step);
  void Confirm();
  void Cancel();
  void Finish();

  float _cooldownTime = 0.1f;  // real seconds between two steps

  float _cooldownAxis = 0;
  Callback<void()> _onComplete;
};

/// Lets the players shrink or enlarge the picture, for displays that cut off its edges.
class ScreenAdjustController : public Component {
  ENGINE_CLASS(ScreenAdjustController, Component)

 public:
  /// The one at which the picture is shown; 1 is unscaled.
  static float Scale();
  static void ApplyScale(float scale);
  /// At the start of the game.
  void ApplySavedScale();

  /// `onComplete` runs when the scale is confirmed, or put back.
  void StartAdjust(Callback<void()> onComplete);

 private:
  ASSET(SceneObject, ViewTemplate, "/UI/Screen Adjust/Prefab_Screen_Adjust");

  void OnStart() override;
  void OnDisabled() override;

  Ref<ScreenAdjustView> _view;
};

}  // namespace gearlock
