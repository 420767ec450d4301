#include "engine/input/Input.h"
#include "engine/online/Application.h"
#include "engine/ui/Canvas.h"
#include "game/core/Core.h"
#include "game/core/util/Singleton.h"

namespace gearlock {

/// The canvas of the debug panels, which F1 opens. The first one lives as long as the game.
class MainDebugger : public Component {
  ENGINE_CLASS(MainDebugger, Component)

  void OnWake() override { ClaimInstance(_instance, this); }

  void OnStart() override {
    LogInfo("Main Debugger Spawn");
    KeepAcrossLoadsIfRoot(GetObject());
    const Application& application = Application::Current();
    if (_versionText) _versionText->SetText("v" + (_versionVariable ? _versionVariable->Value() : application.version));
    if (application.isDebugBuild) LogInfo("This is a debug build!");
    Find<Canvas>()->SetEnabled(application.isDebugBuild);
  }

  void OnUpdate() override {
    if (_panels && Input::Current().GetKeyDown(KeyCode::F1) && Find<Canvas>()->IsEnabled())
      _panels->SetActive(!_panels->IsActiveSelf());
  }

  /// For a tool's own debugger, when the game proper begins.
  void Dismiss() { Destroy(Ref(&GetObject())); }

  static inline GameLocal<Ref<MainDebugger>> _instance;

  Ref<StringVariable> _versionVariable;  // in place of the program's version
  Ref<Label> _versionText;
  Ref<SceneObject> _panels;
};

DESCRIBE(MainDebugger) {
  FIELDS(_versionVariable, _versionText, _panels);
  REQUIRES(Canvas);
  OPERATIONS(Dismiss);
}

}  // namespace gearlock
