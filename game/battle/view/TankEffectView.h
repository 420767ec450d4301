#pragma once
#include "game/core/Core.h"

namespace gearlock {

class TankBuff;

/// The effects on a tank's visual. Each is made when it is first needed, and only hidden after that.
class TankEffectView : public Component {
  ENGINE_CLASS(TankEffectView, Component)

 public:
  static Ref<SceneObject> LoadEffect(const std::string& name);

  void TankMove(bool isMoving);
  // The tank's clips call these.
  void Explosion1Start() { Show(_explosion1, LoadEffect("Prefab_VFX_Explosion 1"), VFXParent); }
  void Explosion1End() { Hide(_explosion1); }
  void Explosion2Start() { Show(_explosion2, LoadEffect("Prefab_VFX_Explosion 2"), VFXParent); }
  void Explosion2End() { Hide(_explosion2); }
  void TankShotVFX();

  void DisplayBuffVFX(Ref<TankBuff> buff);
  void RemoveBuffVFX(Ref<TankBuff> buff) { Hide(_buffEffects.Get(buff)); }

  void AddVFX(const std::string& vfxID, Ref<SceneObject> effect);
  /// The path below the folder of tank effects is also its id.
  void AddVFX(const std::string& effectPath);
  void DisplayVFX(std::string vfxID);
  void HideVFX(std::string vfxID) { Hide(_namedEffects.Get(vfxID)); }

 private:
  static void Show(Ref<SceneObject>& instance, Ref<SceneObject> effect, Ref<SceneObject> parent);
  static void Hide(Ref<SceneObject> instance);
  Routine Flash();

  Ref<SceneObject> VFXParent, MuzzleParent, MoveTrailParent;

  Ref<SceneObject> _explosion1, _explosion2, _muzzle, _trail;
  Map<Ref<TankBuff>, Ref<SceneObject>> _buffEffects;
  Map<std::string, Ref<SceneObject>> _namedEffects;
  Routine _flash;
};

}  // namespace gearlock
