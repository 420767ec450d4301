#pragma once
#include <fmt/format.h>

#include "engine/input/InputScript.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderSystem.h"
#include "engine/ui/Rectangle.h"
#include "game/core/Core.h"

namespace gearlock {

/// On a battle's on-screen gamepad the left one stays on the stick, and the right one presses.
class Thumbs {
 public:
  void Push(const Vector2& way) {
    if (!Control("Stick")->IsActiveInHierarchy()) {
      if (!std::exchange(_isOnStick, false)) Send("touch", {900, 500}, 2);  // any touch makes the gamepad show
      return Send("lift", {900, 500}, 2);
    }
    if (!std::exchange(_isOnStick, true)) return Send("touch", PlaceOf("Stick"), 0);
    Send("drag", PlaceOf("Stick") + way * 120, 0);
  }
  /// A third finger on the floor, until the next press.
  void PointAt(const Vector3& place) {
    _pointed = Camera::Main()->WorldToScreenPoint(place).XY();
    Send(std::exchange(_isPointing, true) ? "drag" : "touch", _pointed, 2);
  }
  /// On whatever lies at that button's place.
  void Press(const std::string& button) {
    if (std::exchange(_isPointing, false)) Send("lift", _pointed, 2);
    Send("touch", _pressed = PlaceOf(button), 1);
  }
  void Lift() { Send("lift", _pressed, 1); }

  /// `point`: pixels from the lower left.
  static void Send(const char* step, const Vector2& point, int finger) {
    const float height = static_cast<float>(RenderSystem::Current().ScreenSize().y);
    InputScript(fmt::format("{} {} {} {}", step, point.x, height - point.y, finger)).Step();
  }

 private:
  static Ref<SceneObject> Control(const std::string& name) {
    return SceneManager::FindByName("Thumb pad/" + name, true);
  }
  static Vector2 PlaceOf(const std::string& name) {
    const Ref<Rectangle> control = Control(name)->Find<Rectangle>();
    return control->LocalToScreen(control->LocalRect().Center());
  }

  bool _isOnStick = false, _isPointing = false;
  Vector2 _pressed, _pointed;
};

}  // namespace gearlock
