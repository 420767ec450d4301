#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/input/ControllerMap.h"

namespace engine {

class Json;

/// Actions, controllers and first bindings of the game, as content/input/Controls.json states them.
struct InputSetup {
  struct Action {
    int id;
    std::string name;
  };
  struct CustomController {
    std::string name, hardwareTypeId;
    std::vector<Controller::Element> elements;
    bool needsTouch = false;
  };
  struct Bindings {
    std::string controller;  // "keyboard", "mouse", "gamepad" or the name of a custom one
    int categoryId;
    List<ElementMap> elements;
  };

  int playerCount = 4;
  std::vector<Action> actions;
  std::vector<std::string> categories;
  std::vector<CustomController> customControllers;
  std::vector<Bindings> bindings;

  int ActionId(std::string_view name) const;    // -1 when there is none
  int CategoryId(std::string_view name) const;  // -1 when there is none
  /// The bindings that a controller starts with.
  const List<ElementMap>& DefaultMaps(const Controller& controller, int categoryId) const;

  /// Raises a JsonError that names the line and what is wrong there.
  static InputSetup Read(const Json& content);

  static const std::vector<Controller::Element>& GamepadElements();
  static const std::vector<Controller::Element>& MouseElements();
};

}  // namespace engine
