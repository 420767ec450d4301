#pragma once
#include "game/core/Core.h"

namespace engine {
class Label;
}

namespace gearlock {

/// Says why a session has ended, over the scene change that follows.
class SessionNotice : public Component {
  ENGINE_CLASS(SessionNotice, Component)

 public:
  void Show(const std::string& textId);
  void Hide();

 private:
  Routine HideLater();

  Ref<SceneObject> _banner;
  Ref<Label> _text;
  float _duration = 8;  // real seconds
};

}  // namespace gearlock
