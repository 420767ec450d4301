#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Asks for a layout of the on-screen gamepad while it is enabled.
class MobileGameGamepadModeRequester : public Component {
  ENGINE_CLASS(MobileGameGamepadModeRequester, Component)

 public:
  const std::string& ModeRequested() const { return _modeRequested; }
  int Priority() const { return _priority; }

 private:
  void OnEnabled() override;
  void OnDisabled() override;

  std::string _modeRequested;
  int _priority = 0;
};

/// Shows one layout of the on-screen gamepad: that of the highest request, and among equals of the newest.
class MobileGameGamepadController : public Component {
  ENGINE_CLASS(MobileGameGamepadController, Component)

 public:
  struct ControllerMode {
    std::string _name;
    List<Ref<SceneObject>> _enabledObjects;
    ENGINE_STRUCT(ControllerMode, _name, _enabledObjects)
  };

  static inline GameLocal<Ref<MobileGameGamepadController>> Instance;

  /// An unknown name changes nothing.
  void ChangeMode(const std::string& target);
  const ControllerMode* GetMode(const std::string& name) const;
  void RegisterRequester(Ref<MobileGameGamepadModeRequester> requester);
  void UnregisterRequester(Ref<MobileGameGamepadModeRequester> requester);

 private:
  void OnWake() override;
  void OnStart() override { FollowRequests(); }
  void FollowRequests();

  List<Ref<SceneObject>> _managedObjects;  // all that any layout shows
  List<ControllerMode> _modes;
  std::string _defaultMode;

  List<Ref<MobileGameGamepadModeRequester>> _modeRequests;
  std::optional<std::string> _currentMode;
};

}  // namespace gearlock
