#pragma once
#include "game/core/Core.h"

namespace engine {
class Button;
}  // namespace engine

namespace gearlock {

ENGINE_ENUM(LocalizationContentType, none, projectile, mod, screens, cutscenes, tank, COUNT);

/// A panel of the text review, shown in one mode.
class LocalizationMode : public Component {
  ENGINE_CLASS(LocalizationMode, Component)

 public:
  LocalizationContentType contentType = LocalizationContentType::none;
};

/// For translators: a button for each mode, and the way to the menu.
class LocalizationSceneManager : public Component {
  ENGINE_CLASS(LocalizationSceneManager, Component)

 public:
  void ChangeModeTo(LocalizationContentType targetMode);

 private:
  void OnStart() override;

  Ref<Button> _modeChangeButtonTemplate, _toMainMenuButton;
  List<Ref<LocalizationMode>> _modes;
};

}  // namespace gearlock
