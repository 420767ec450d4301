#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Small operations on an object for content to wire, and events around its life.
class GameObjectUtilityComponent : public Component {
  ENGINE_CLASS(GameObjectUtilityComponent, Component)

 public:
  void Despawn();
  void DespawnTarget(Ref<SceneObject> target) { Destroy(target); }
  void SetAutoDestroy(bool isAuto, float newAutoDestroy);
  void ResetOrientation() { GetObject().SetRotation({}); }
  void GameObjectActivate() { SetActive(true); }
  void GameObjectDeactivate() { SetActive(false); }
  void ExecuteEvents();
  void AddListenerOnDisable(Callback<void()> act);
  void RemoveListenerOnDisable(const Callback<void()>& act) { _onDisabledEvents.Remove(act); }
  void DebugMessage(const std::string& message) { LogInfo(message); }

 private:
  void OnEnabled() override;
  void OnUpdate() override;
  void OnDisabled() override;

  bool _enableAdvanceFeature = false;  // without it none of the fields below has an effect
  WiredEvent<> _executableEvents, _onEnabledEvents, _onDisabledEvents, _onDespawningSelf;
  bool _autoDestroy = false;
  float _autoDestroyTimer = 1;  // seconds after being enabled
  List<Ref<SceneObject>> _spawnedObjectOnEnable;

  float _timer = 0;
};

}  // namespace gearlock
