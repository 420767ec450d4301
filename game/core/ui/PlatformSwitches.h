// What content can make depend on the platform. The game runs on none of those that are named here.
#pragma once
#include "engine/input/KeyCode.h"
#include "engine/object/Struct.h"
#include "engine/ui/Label.h"
#include "game/core/Core.h"

namespace gearlock {

ENGINE_ENUM(PlatformType, PC, XBOX, PS4, Nintendo_Switch, PS5);

/// Keeps its object to one platform, or away from it.
class PlatformDetector : public Component {
  ENGINE_CLASS(PlatformDetector, Component)

 private:
  void OnStart() override { SetActive(_reverseTarget); }

  PlatformType _targetPlatform = PlatformType::PC;
  bool _reverseTarget = false;
};

/// A text for the keyboard; those for controllers show on their consoles alone.
class TextByPlatform : public Component {
  ENGINE_CLASS(TextByPlatform, Component)

 public:
  void ChangeTextTo(bool isController);
  std::string GetTextByPlatform(bool isController) const { return isController ? "" : _keyboardText; }

 private:
  void OnEnabled() override { ChangeTextTo(true); }

  std::string _keyboardText, _xboxText, _ps4Text, _switchText;
  Ref<Label> _targetText;  // the one beside it unless set
};

struct CustomActionInvoker {
  KeyCode button = KeyCode::None;
  WiredEvent<> onPress;
  ENGINE_STRUCT(CustomActionInvoker, button, onPress)
};

/// Lists keys for builds on those platforms; here they are not listened to.
class StandaloneActionInvoker : public Component {
  ENGINE_CLASS(StandaloneActionInvoker, Component)

 public:
  List<CustomActionInvoker> actionInvokers;
};

/// Marks where builds on those platforms shut the mouse out.
class MouseBlocker : public Component {
  ENGINE_CLASS(MouseBlocker, Component)
};

}  // namespace gearlock
