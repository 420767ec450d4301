#pragma once
#include "game/core/Core.h"

namespace gearlock {

class TankView;

/// Drives one tank view for the battle's sequences, the world map and the menus.
class TankController : public Component {
  ENGINE_CLASS(TankController, Component)

 public:
  Ref<TankView> GetView() const;
  bool IsTankEmpty() const;
  int Hard_level() const { return _hard_level; }

  void Init() { _view = GetView(); }
  void ChangeTank(std::string tankName);
  void ReinitTank();
  void EmptyTank();

  void PlayChangeTankAnimation();
  void PlayReadyTankAnimation();
  void PlayFidgetingAnimation();
  void PlayTankDestroyedAnimation();

  // A move takes as long as the tank's acceleration makes it: the durations have no effect.
  /// Not on clients.
  void MoveTank(Vector3 target, float duration, Callback<void()> onFinished = {});
  void MoveTank(List<Vector3> targets, float duration, Callback<void()> onFinished = {});
  /// In the world, on every peer.
  void SetPosition(Vector3 position);

  void ChangeColor(Color color);
  void SetTankScaleFromDifficulty(bool isHard);
  static Color HardTint() { return {1, 0.5f, 0.5f}; }
  void SetTankVisualBasedOnDifficulty(bool isHard) { ChangeColor(isHard ? HardTint() : Color::White()); }
  void EmitHardAura(int hardLevel);

 private:
  Ref<TankView> _view;  // the one beside it unless set
  int _hard_level = 0;
};

}  // namespace gearlock
