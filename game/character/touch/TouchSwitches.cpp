// Small parts of screens for touch. Only content names these classes, so they have no header.
#include "engine/input/Input.h"
#include "engine/render/Sprite.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "game/core/AssetPath.h"
#include "game/core/events/GameEvent.h"
#include "game/core/ui/TextImageByPlatform.h"
#include "game/data/registry/zuEventMonitor.h"
#include "game/presentation/widgets/UIPauseBlocker.h"
#include "game/session/Role.h"

namespace gearlock {

/// Shows the on-screen gamepad where there is a touch screen, until its holder takes up keys or a gamepad.
class TouchControlsPresence : public Component {
  ENGINE_CLASS(TouchControlsPresence, Component)

  void OnUpdate() override {
    const Input& input = Input::Current();
    const List<Controller*> touch = input.Controllers(ControllerType::Custom);
    const InputPlayer* player = touch.IsEmpty() ? nullptr : input.HolderOf(touch.First());
    const Controller* last = player ? player->LastActiveController() : nullptr;
    const bool prefersOther = last && last->Type() != ControllerType::Custom && last->LastActive() > input.LastTouch();
    _controls->SetActive(player && player != input.SystemPlayer() && !prefersOther);
  }

  Ref<SceneObject> _controls;
};
DESCRIBE(TouchControlsPresence) {
  FIELDS(_controls);
  REQUIRED(_controls);
}

/// The pause button in the corner. It names its key to those who have keys, and is pale while there is no pause.
class PauseButton : public Component {
  ENGINE_CLASS(PauseButton, Component)

  void OnUpdate() override {
    constexpr float kPale = 0.35f;
    _key->SetActive(!TextImageByPlatform::IsTouching());
    // A guest may always ask to leave.
    const bool works = Role::IsClient() || !UIPauseBlocker::IsPauseCurrentlyBlocked();
    Find<CanvasGroup>()->alpha = works ? 1 : kPale;
  }

  Ref<SceneObject> _key;
};
DESCRIBE(PauseButton) {
  FIELDS(_key);
  REQUIRED(_key);
  REQUIRES(CanvasGroup);
}

/// On a line that tells of buttons: it hides from those who touch things themselves.
class ButtonHint : public Component {
  ENGINE_CLASS(ButtonHint, Component)

  void OnUpdate() override { Find<Label>()->SetEnabled(!Find<TextImageByPlatform>()->IsForTouch()); }
};
DESCRIBE(ButtonHint) { REQUIRES(Label, TextImageByPlatform); }

/// Switches some objects on and others off, when it is enabled or when channels are raised.
class MobileGameObjectEnablerDisabler : public Component {
  ENGINE_CLASS(MobileGameObjectEnablerDisabler, Component)

  void OnEnabled() override {
    if (checkOnEnable) EnableDisableGO();
    if (!checkOnGameEvents) return;
    for (const Ref<GameEvent>& channel : targetEvent)
      if (channel) WhileEnabled(channel->RuntimeActions, {this, &Self::EnableDisableGO});
  }

  void EnableDisableGO() {
    for (const Ref<SceneObject>& object : _enabledObjects)
      if (object) object->SetActive(true);
    for (const Ref<SceneObject>& object : _disabledObjects)
      if (object) object->SetActive(false);
  }

  List<Ref<SceneObject>> _enabledObjects, _disabledObjects;
  bool checkOnEnable = true, checkOnGameEvents = false;
  List<Ref<GameEvent>> targetEvent;
};
DESCRIBE(MobileGameObjectEnablerDisabler) {
  FIELDS(_enabledObjects, _disabledObjects, checkOnEnable, checkOnGameEvents, targetEvent);
  OPERATIONS(EnableDisableGO);
}

/// Shows the numbers of the flying projectiles for one frame.
class MobileShowInfo : public Component {
  ENGINE_CLASS(MobileShowInfo, Component)

  ASSET(GameEvent, ShowInfo, "EventTrigger/Trigger_Gameplay_ShowInfo");

  void TriggerShowInfo() {
    if (!zuEventMonitor::IsShowProjectileInfo()) ShowInfo()->Raise();
  }
};
DESCRIBE(MobileShowInfo) { OPERATIONS(TriggerShowInfo); }

class VirtualSettingsButton : public Component {
  ENGINE_CLASS(VirtualSettingsButton, Component)

  void OnSettingsClicked() {
    if (!UIPauseBlocker::IsPauseCurrentlyBlocked()) RaiseIfSet(openSettingsEvent);
  }

  Ref<GameEvent> openSettingsEvent;
};
DESCRIBE(VirtualSettingsButton) {
  FIELDS(openSettingsEvent);
  OPERATIONS(OnSettingsClicked);
}

}  // namespace gearlock
